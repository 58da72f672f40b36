#include "game/ui/menus/panel_menu.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/finger_rules.h"
#include "engine/ui/ui.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/screen_shape.h"
#include "game/ui/animation/shows.h"

namespace ui {

namespace make = engine::make;

void PanelMenu::BuildPanel(make::Element panel, std::vector<std::string> keyButtons) {
  engine::Node& node = GetNode();
  node.SetActive(false);
  engine::Ref<engine::Node> built;
  make::Screen(node.name, core::CanvasOrder::kMenus)
      .With(core::ScreenPlan::kMenu(panel)
                .Component<core::KeepsMarkersOff>()
                .Component<engine::PressedAtRest>()
                .Keep(built))
      .Build(node);
  _panel = built->Require<engine::Box>();
  _fullWidth = _panel->Size().x;
  _show = shows::PopIn(*built, 0.8f);
  _hide = shows::FadeOut(*built);
  for (const std::string& name : keyButtons)
    node.FindBelow(name)->AddComponent<core::PressedByKey>("Interact");
  const bool freesCursor = keyButtons.empty();
  if (freesCursor) node.AddComponent<core::FreesCursor>();
  // It comes up in the middle of a swipe, which looks on. A click beside a button would take the mouse away.
  _panel->touchFilter = [freesCursor](engine::Vec2) {
    return freesCursor && engine::TheInput().Device() != engine::InputDevice::Touch;
  };
}

void PanelMenu::Open() {
  float width = engine::TheUi().SafeArea().width / GetNode().GetFirstBelow<engine::Canvas>(true)->Scale();
  const core::ScreenSpot spot = Spot();
  _panel->SetPlace(spot.place, {-spot.x, spot.y});
  FitInto(width - core::ScreenPlan::kThumbWidth - spot.x);
  SetKeysFor(core::KeyFor::Sight);
  SetOpen(true);
}

void PanelMenu::Close() { SetOpen(false); }

void PanelMenu::FitInto(float room) {
  if (!_panel->fitsWidth) _panel->SetSize({std::min(room, _fullWidth), _panel->Size().y});
}

core::ScreenSpot PanelMenu::Spot() const {
  core::ScreenSpot spot = core::ScreenPlan::kMenu;
  spot.x *= core::SizedForThumbs::Scale();
  return spot;
}

float PanelMenu::FitCards(float room, engine::Vec2 fullSize, float narrowest) {
  constexpr float kFrame = 2 * 24;
  engine::Node& cards = *GetNode().FindBelow("Cards");
  auto& grid = cards.Require<engine::LayoutGroup>();
  const float width = room - kFrame - kBesideMission + grid.spacing;
  const int shown =
      int(std::ranges::count_if(cards.Children(), [](auto& card) { return card->IsActiveSelf(); }));
  const int most = std::max(1, std::min(int(width / (narrowest + grid.spacing)), shown));
  // A full board on a narrow screen would grow out of it: then its cards are smaller than they like to be.
  constexpr int kMostRows = 4;
  constexpr float kTallest = 640;
  const int rows = std::clamp((shown + most - 1) / most, 1, kMostRows);
  grid.columns = std::max(1, (shown + rows - 1) / rows);  // rows of equal length
  const float lost = std::max(0.0f, fullSize.x - (width / float(grid.columns) - grid.spacing));
  grid.cell = {fullSize.x - lost, std::min(fullSize.y - lost / 2, kTallest / float(rows))};
  grid.Mark();
  return grid.cell.x;
}

void PanelMenu::SetOpen(bool open) {
  _isOpen = open;
  if (auto* cursor = GetNode().GetComponent<core::FreesCursor>()) cursor->SetEnabled(open);
  _show->Stop();
  _hide->Stop();
  (open ? _show : _hide)->Run();
}

void PanelMenu::SetKeysFor(core::KeyFor use) {
  for (auto* key : GetNode().GetBelow<core::PressedByKey>(true)) key->SetUse(use);
}

}  // namespace ui
