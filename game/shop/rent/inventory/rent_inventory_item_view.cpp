#include "game/shop/rent/inventory/rent_inventory_item_view.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pieces.h"
#include "game/state/inventory/items.h"
#include "game/ui/widgets/ribbon.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Place;

float RentInventoryItemView::Width() {
  constexpr float kLeast = 228, kBeside = 464;  // what the window, its categories and its edges take
  const float room = engine::TheUi().ScreenSize().x / engine::Canvas::Scale() - kBeside + kGap;
  return room / std::floor(room / (kLeast + kGap)) - kGap;
}

make::Element RentInventoryItemView::Make(const std::string& name) {
  auto shade = make::Picture("Cooldown", 0, 0).Fill().Hidden().Do([](engine::Node& node) {
    auto& image = node.Require<engine::Image>();
    image.color = engine::Color::Hex(0x0A1122, 0.7f);
    image.radius = 24;
    image.filling = engine::Image::Filling::Up;
  });
  auto skins = make::Button("Skins", "", "normal", "family/stripes")
                   .Edge(Place::Bottom, kSkinsHeight)
                   .Hidden()
                   .With(pieces::Badge("star", "danger", 32).Named("New").At(Place::RightTop, -8, -8));
  auto card = pieces::ItemCard(name, Width(), kHeight).At(Place::Top).With(shade);
  return make::Element("Thing")
      .With(card, skins)
      .Component<RentInventoryItemView>()
      .Do([](engine::Node& node) {
        auto& self = node.Require<RentInventoryItemView>();
        self._card = node.GetFirstBelow<core::ItemCardView>(true);
        self._cooldown = node.FindBelow("Cooldown")->Require<engine::Image>();
        self._rays = ui::Rays(150, {1, 1, 1, 0.4f}).Build(*node.FindBelow("Backdrop"));
        self._skinsButton = node.Find("Skins")->Require<engine::Button>();
        self._skinsNewBadge = node.Find("Skins")->Find("New");
        self._card->button->OnClick.Add(&self, [&self] { self.OnClicked(self); });
        self._skinsButton->OnClick.Add(&self, [&self] { self.OnSkinsClicked(self.Item()); });
      });
}

void RentInventoryItemView::Initialize(state::ItemObject& item, engine::Color rarity) {
  _data = &item;
  RefreshIcon();
  _card->SetTexts(item.GetNameTranslation());
  _card->SetColor(rarity);
  _rays->SetActive(item.rarity == state::ItemRarity::Legendary);
  SetSkins(false, 0, 0, false);
  EnableBorder(false);
}
void RentInventoryItemView::SetRemark(const std::string& text) {
  _card->SetTexts(_data->GetNameTranslation(), text);
}
void RentInventoryItemView::RefreshIcon() { _icons.Bind(_card->icon, _data->Icon()); }

void RentInventoryItemView::SetSkins(bool hasSkins, int owned, int total, bool hasNew) {
  _skinsButton->GetNode().SetActive(hasSkins);
  _skinsNewBadge->SetActive(hasSkins && hasNew);
  if (!hasSkins) return;
  _skinsButton->label->SetText(fmt::format("{}/{}", owned, total));
  _skinsButton->SetInteractable(owned >= 1);
}
void RentInventoryItemView::EnableBorder(bool enabled) { _card->SetSelected(enabled); }

void RentInventoryItemView::StartCooldown(float startTime, float cooldown) {
  _startTime = startTime, _spawnCooldown = cooldown;
  _cooldown->GetNode().SetActive(true);
  OnUpdate();
}
float RentInventoryItemView::GetCooldownPercent() const {
  if (_spawnCooldown <= 0) return 0;
  return 1 - engine::Clamp01((engine::TheClock().Time() - _startTime) / _spawnCooldown);
}
void RentInventoryItemView::OnUpdate() {
  if (!_cooldown->GetNode().IsActiveSelf()) return;
  _cooldown->fill = GetCooldownPercent();
  _card->button->SetInteractable(_cooldown->fill <= 0);
  if (_cooldown->fill <= 0) _cooldown->GetNode().SetActive(false);
}

}  // namespace shop
