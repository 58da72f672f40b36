#pragma once
// The actions that change what the player sees, holds or does. Cues call this one by name.

#include "game/map/navigation/target_options.h"
#include "game/story/tutorial/parts/tutorial_action.h"

namespace story {

// Leads him to a target, or nowhere, for as long as its step lasts: a mission that starts meanwhile has to wait. Only a
// job that he takes leads him itself.
class TutorialAction_NavigationArrowControl : public InstantAction {
 public:
  void HideNavigationArrow();

  void Fields(engine::Archive& a) override;
  void OnLateUpdate() override;

 private:
  void AtStart(const TutorialStepData* step) override;
  void AtEnd() override;
  void Lead();

  bool _hideOnStart = false, _hideOnEnd = true, _recoverTargetStateOnHide = false;
  Named<engine::Node> _target;
  map::TargetOptions _options;
  std::optional<std::string> _listId;  // while it has the navigator
  bool _isAside = false;               // for a job
};

}  // namespace story
