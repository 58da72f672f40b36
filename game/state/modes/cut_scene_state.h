#pragma once
// The player watches: a property is shown or toured, somebody talks, or a cinematic plays.

#include "game/core/base/enums.h"
#include "game/state/modes/base_state.h"

namespace player {
class PropertyPresentRig;
}  // namespace player
namespace story {
class DialogueItem;
}

namespace state {

class OverviewCameraRig;
class PropertyOverviewRig;

class CutSceneState : public BaseState {
 public:
  engine::Event<player::PropertyPresentRig*> OnPresentPropertyEnterEvent;
  engine::Event<> OnPresentPropertyExitEvent;
  engine::Event<PropertyOverviewRig*> OnOverviewPropertyEnterEvent;
  engine::Event<> OnOverviewPropertyExitEvent;
  engine::Event<OverviewCameraRig*> OnOverviewCameraChangedEvent;
  engine::Event<story::DialogueItem*> OnDialogueEnterEvent, OnContinueDialogueEvent;
  engine::Event<float> OnProgressDialogueEvent;
  engine::Event<> OnDialogueExitEvent;
  engine::Event<core::Cinematic> OnCinematicEnterEvent;
  engine::Event<> OnCinematicExitEvent;

  bool IsPropertyPresented() const { return _isPropertyPresented; }
  bool IsPropertyOverviewed() const { return _isPropertyOverviewed; }
  bool IsDialoguePresented() const { return _isDialoguePresented; }
  bool IsCinematicPresented() const { return _isCinematicPresented; }

  // Called by the player machine. Each exit without its enter does nothing, and a second enter neither.
  void OnExitState() override;  // ends first what is still being shown
  void PresentEnter(player::PropertyPresentRig* rig);
  void PresentExit();
  void OverviewEnter(PropertyOverviewRig* rig);
  void OverviewExit();
  void ChangeCamera(int step);  // after the last comes the first
  void DialogueEnter(story::DialogueItem* item);
  void DialogueContinue(story::DialogueItem* item);
  void DialogueProgress(float percent);
  void DialogueExit();
  void CinematicEnter(core::Cinematic cinematic);
  void CinematicExit();

 private:
  engine::Ref<PropertyOverviewRig> _lastPropertyOverviewRig;
  int _propertyOverviewCameraIndex = 0;
  bool _isPropertyPresented = false, _isPropertyOverviewed = false;
  bool _isDialoguePresented = false, _isCinematicPresented = false;
};

}  // namespace state
