#include "game/state/modes/cut_scene_state.h"

#include <utility>

#include "game/state/modes/property_overview_rig.h"

namespace state {

void CutSceneState::OnExitState() {
  PresentExit();
  OverviewExit();
  DialogueExit();
  CinematicExit();
  BaseState::OnExitState();
}

void CutSceneState::PresentEnter(player::PropertyPresentRig* rig) {
  if (!std::exchange(_isPropertyPresented, true)) OnPresentPropertyEnterEvent(rig);
}
void CutSceneState::PresentExit() {
  if (std::exchange(_isPropertyPresented, false)) OnPresentPropertyExitEvent();
}

void CutSceneState::OverviewEnter(PropertyOverviewRig* rig) {
  if (std::exchange(_isPropertyOverviewed, true)) return;
  _lastPropertyOverviewRig = rig;
  _propertyOverviewCameraIndex = 0;
  OnOverviewPropertyEnterEvent(rig);
  ChangeCamera(0);
}
void CutSceneState::OverviewExit() {
  if (!std::exchange(_isPropertyOverviewed, false)) return;
  OnOverviewPropertyExitEvent();
  _lastPropertyOverviewRig = nullptr;
}
void CutSceneState::ChangeCamera(int step) {
  if (!_isPropertyOverviewed || !_lastPropertyOverviewRig) return;
  const auto& cameras = _lastPropertyOverviewRig->cameras;
  int count = int(cameras.size());
  if (count == 0) return;
  _propertyOverviewCameraIndex = (_propertyOverviewCameraIndex + step + count) % count;
  OnOverviewCameraChangedEvent(cameras[size_t(_propertyOverviewCameraIndex)].Get());
}

void CutSceneState::DialogueEnter(story::DialogueItem* item) {
  if (!std::exchange(_isDialoguePresented, true)) OnDialogueEnterEvent(item);
}
void CutSceneState::DialogueContinue(story::DialogueItem* item) {
  if (_isDialoguePresented) OnContinueDialogueEvent(item);
}
void CutSceneState::DialogueProgress(float percent) {
  if (_isDialoguePresented) OnProgressDialogueEvent(percent);
}
void CutSceneState::DialogueExit() {
  if (std::exchange(_isDialoguePresented, false)) OnDialogueExitEvent();
}

void CutSceneState::CinematicEnter(core::Cinematic cinematic) {
  if (!std::exchange(_isCinematicPresented, true)) OnCinematicEnterEvent(cinematic);
}
void CutSceneState::CinematicExit() {
  if (std::exchange(_isCinematicPresented, false)) OnCinematicExitEvent();
}

}  // namespace state
