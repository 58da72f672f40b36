#pragma once
// What the menus have in common: a panel beside the right thumb that pops up, and a way to use it with keys and
// mouse. A menu with one button to press lets the interact key press it; any other frees the mouse.

#include "engine/ui/make.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/ui/menus/abstract_interaction_menu_ui.h"

namespace ui {

class AbstractRunnable;

class PanelMenu : public AbstractInteractionMenuUi {
 public:
  // For a while after he has looked away its keys are for what he looks at now.
  void ShowHideCountdown(float) override { SetKeysFor(core::KeyFor::Glimpse); }
  void StopHideCountdown() override { SetKeysFor(core::KeyFor::Sight); }
  // The HUD may go for a while, as in a cut scene. What it showed is open when it comes back.
  void OnDisabled() override { _isOpen = _isOpen && IsVisible(); }

 protected:
  // What a tall panel leaves of its room, to keep clear of the mission at the left.
  static constexpr float kBesideMission = 24;

  // Builds it below the menu's node, which is switched off. `keyButtons`: of which only one is seen, and pressed by the
  // key; none: the mouse is freed.
  void BuildPanel(engine::make::Element panel, std::vector<std::string> keyButtons = {});
  // A closed panel is not seen, though for the HUD the menu is visible until the player looks away.
  void Open();
  void Close();
  // Before each opening: the width in units that is free between the thumbs. A wider panel is narrowed.
  virtual void FitInto(float room);
  virtual core::ScreenSpot Spot() const;
  // For a panel round a grid named "Cards": they shrink a little, then break into rows. Returns their width.
  float FitCards(float room, engine::Vec2 fullSize, float narrowest = 160);

 private:
  void SetOpen(bool open);
  void SetKeysFor(core::KeyFor use);
  engine::Ref<AbstractRunnable> _show, _hide;
  engine::Ref<engine::Box> _panel;
  float _fullWidth = 0;
  bool _isOpen = false;
};

}  // namespace ui
