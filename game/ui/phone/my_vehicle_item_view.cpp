#include "game/ui/phone/my_vehicle_item_view.h"

#include "game/core/screens/pieces.h"
#include "game/state/inventory/items.h"

namespace ui {

namespace make = engine::make;

make::Element MyVehicleItemView::Look() {
  auto shade = make::Picture("Cooldown", 0, 0).Fill().Do([](engine::Node& node) {
    auto& image = node.Require<engine::Image>();
    image.color = engine::Color::Hex(0x0A1122, 0.7f);
    image.radius = 24;
    image.filling = engine::Image::Filling::Up;
  });
  return core::pieces::ItemCard("Vehicle", 210, 216).With(shade).Do([](engine::Node& node) {
    auto& view = node.AddComponent<MyVehicleItemView>();
    view._card = node.Require<core::ItemCardView>();
    view._cooldown = node.Find("Cooldown")->Require<engine::Image>();
  });
}

void MyVehicleItemView::Init(AppMyVehicles::Vehicle item, AppMyVehicles* app) {
  _item = item;
  _app = app;
  GetNode().name = "Call " + item->Key().substr(item->Key().rfind('/') + 1);
  _card->SetTexts(item->GetNameTranslation());
  app->Icons().Bind(_card->icon, item->Icon());
  _card->button->OnClick.Add(app, [this] { _app->OnVehicleClicked(*this); });
  UpdateState();
}

void MyVehicleItemView::UpdateState() {
  float left = _app ? _app->GetCooldownPercent(_item) : 0;
  _card->button->SetInteractable(left <= 0);
  _cooldown->GetNode().SetActive(left > 0);
  _cooldown->fill = left;
}

}  // namespace ui
