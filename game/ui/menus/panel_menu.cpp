#include "game/ui/menus/panel_menu.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/ui.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/ui/animation/shows.h"

namespace ui {

namespace make = engine::make;

void PanelMenu::BuildPanel(make::Element panel, std::vector<std::string> keyButtons) {
  engine::Node& node = GetNode();
  node.SetActive(false);
  engine::Ref<engine::Node> built;
  make::Screen(node.name, core::CanvasOrder::kMenus)
      .With(core::ScreenPlan::kMenu(panel).Keep(built))
      .Build(node);
  _panel = built->Require<engine::Box>();
  _fullWidth = _panel->Size().x;
  _show = shows::PopIn(*built, 0.8f);
  _hide = shows::FadeOut(*built);
  for (const std::string& name : keyButtons)
    _keyButtons.emplace_back(node.FindBelow(name)->Require<engine::Button>());
  if (keyButtons.empty()) node.AddComponent<core::FreesCursor>();
}

void PanelMenu::Open() {
  float width = engine::TheUi().SafeArea().width / GetNode().GetFirstBelow<engine::Canvas>(true)->Scale();
  FitInto(width - 2 * core::ScreenPlan::kThumbWidth);
  SetOpen(true);
}

void PanelMenu::Close() { SetOpen(false); }

void PanelMenu::FitInto(float room) {
  if (!_panel->fitsWidth) _panel->SetSize({std::min(room, _fullWidth), _panel->Size().y});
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

void PanelMenu::OnUpdate() {
  if (!_isOpen || engine::TheClock().TimeScale() == 0 || !engine::TheInput().WentDown("Interact")) return;
  auto seen = std::ranges::find_if(_keyButtons, [](auto& button) { return button->IsActive(); });
  if (seen != _keyButtons.end() && core::IsUncovered((*seen)->GetNode())) (*seen)->Click();
}

}  // namespace ui
