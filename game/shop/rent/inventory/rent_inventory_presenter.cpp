#include "game/shop/rent/inventory/rent_inventory_presenter.h"

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/screens/windows/window_hold.h"
#include "game/core/text/word_ids.h"
#include "game/state/events/event_machine.h"
#include "game/ui/animation/shows.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
namespace shows = ui::shows;
using engine::Place;

RentInventoryPresenter::~RentInventoryPresenter() {
  if (_screenView) _screenView->Destroy();
}

void RentInventoryPresenter::Create() {
  std::vector<const RentInventoryCategoryConfig*> kinds{_links.config.VehiclesCategory,
                                                        _links.config.WeaponsCategory};
  if (core::ConfigProvider::Config->PetsRemoteConfig.enabled) kinds.push_back(_links.config.PetsCategory);

  auto buttons = make::Column(16).Named("Categories").Width(240);
  for (const RentInventoryCategoryConfig* kind : kinds) {
    buttons.Add(pieces::WordButton(std::string(engine::NameOf(kind->Type)), kind->Title, "tab")
                    .Height(96)
                    .OnClick(this, [this, type = kind->Type] { ScrollTo(type); }));
  }
  engine::Ref<engine::Node> content, window;
  engine::Ref<engine::Button> close;
  auto list = make::Column(40).Named("Content").Keep(content);
  engine::Node& node = engine::Node::Create("RentInventory");
  _screenView = node;
  constexpr float kHead = 136, kSide = 280;
  auto out = make::IconButton("Close", "close", "danger")
                 .At(Place::RightTop, 28, 24)
                 .Component<core::PressedByKey>(std::string("Menu"))
                 .Keep(close);
  engine::Node& screen =
      make::Screen("Inventory", core::CanvasOrder::kWindows)
          .Component<core::TakesMenuKey>()
          .Component<core::HoldsGame>(core::WindowNeeds{})
          .With(make::Shade(0.45f),
                pieces::Plate("Window", "window")
                    .Fill({64, 40, 64, 40})
                    .Keep(window)
                    .With(pieces::Word(core::WordIDs::inventory_title, "title").At(Place::LeftTop, 36, 36),
                          buttons.At(Place::LeftTop, 32, kHead),
                          make::Scroll("Things", list).Fill({kSide + 24, kHead, 32, 24}).Keep(_scroll), out))
          .Build(node);
  close->OnClick.Add(this, [this] {
    _isUserScreenClosed = true;
    ScreenViewClose();
  });
  _show = shows::InPauseToo(shows::PopIn(*window, 0.9f));
  _hide = shows::InPauseToo(shows::FadeOut(screen));
  _hide->Events().onComplete.Add(this, &RentInventoryPresenter::OnHidden);

  AddCategory(std::make_unique<RentInventoryVehiclesCategoryPresenter>(_links, *kinds[0]), *content);
  AddCategory(std::make_unique<RentInventoryWeaponsCategoryPresenter>(_links, *kinds[1]), *content);
  if (kinds.size() > 2)
    AddCategory(std::make_unique<RentInventoryPetsCategoryPresenter>(_links, *kinds[2]), *content);
}

void RentInventoryPresenter::AddCategory(std::unique_ptr<RentInventoryCategoryPresenter> category,
                                         engine::Node& content) {
  category->Create(content);
  category->OnBuyButtonClicked.Add(this, [this](RentInventoryType type) { OnBuyButtonClicked(type); });
  category->OnItemReceived.Add(this, [this] { OnItemReceived(); });
  _categories.push_back(std::move(category));
}
void RentInventoryPresenter::Populate() {
  for (const auto& category : _categories) category->Populate();
}

void RentInventoryPresenter::Show(RentInventoryType type) {
  if (type != RentInventoryType::Vehicles) ScrollTo(type);
  _show->Run();
}
void RentInventoryPresenter::ScrollTo(RentInventoryType type) {
  for (const auto& category : _categories) {
    if (category->Category().Type != type || !category->View()) continue;
    _links.events.FireInventoryCategorySelect(std::string(engine::NameOf(type)));
    _scroll->ScrollTo(category->View()->Require<engine::Box>());
  }
}

void RentInventoryPresenter::ScreenViewClose() {
  if (!_hide->InProgress()) _hide->Run();
}
void RentInventoryPresenter::OnHidden() {
  if (std::exchange(_isUserScreenClosed, false)) OnUserCloseEvent();
  OnCloseEvent();
}

}  // namespace shop
