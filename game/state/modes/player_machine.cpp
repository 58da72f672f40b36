#include "game/state/modes/player_machine.h"

#include <utility>

#include "game/core/diagnostics/crash_logger.h"
#include "game/state/modes/player_machine_triggers.h"

namespace state {

namespace {

// Refusals go to the log instead of the caller.
template <class Work>
void LogRefusal(Work work) {
  try {
    work();
  } catch (const engine::InvalidTransition& refusal) {
    core::CrashLogger::Log(refusal.what());
  }
}

}  // namespace

PlayerMachine::PlayerMachine() {
  Configure();
  ConfigureWalking();
}

void PlayerMachine::AddListeners() {
  ExplorationState.OnWalkingEvent.Add(this, &PlayerMachine::NormalWalking);
  ExplorationState.OnDrivingEvent.Add(this, &PlayerMachine::UnsetWalking);
  ExplorationState.OnExitStateEvent.Add(this, &PlayerMachine::UnsetWalking);
}
void PlayerMachine::RemoveListeners() {
  ExplorationState.OnWalkingEvent.Remove(this, &PlayerMachine::NormalWalking);
  ExplorationState.OnDrivingEvent.Remove(this, &PlayerMachine::UnsetWalking);
  ExplorationState.OnExitStateEvent.Remove(this, &PlayerMachine::UnsetWalking);
}

void PlayerMachine::Start() { _stateMachine.Fire(PlayerTrigger::Start); }
void PlayerMachine::Walk() { _stateMachine.Fire(PlayerTrigger::Walk); }
void PlayerMachine::Drive() { _stateMachine.Fire(PlayerTrigger::Drive); }
void PlayerMachine::TryEnterVehicle(vehicles::IEnterableVehicle* vehicle) {
  LogRefusal([&] { _stateMachine.FireWith(PlayerTrigger::TryEnterVehicle, vehicle); });
}
void PlayerMachine::TryLeaveVehicle(VehicleExitReason reason) {
  _stateMachine.FireWith(PlayerTrigger::TryLeaveVehicle, reason);
}
void PlayerMachine::Pause(PlayerPauseType pauseType) {
  _stateMachine.FireWith(PlayerTrigger::Pause, pauseType);
}
void PlayerMachine::UnPause() { _stateMachine.Fire(PlayerTrigger::UnPause); }

void PlayerMachine::CutTutorialShort() {
  if (!_stateMachine.IsIn(PlayerState::Tutorial)) return;
  _stateMachine.Fire(PlayerTrigger::EndTutorial);
  _tutorialWasCutShort = true;
}
void PlayerMachine::Arrest() {
  CutTutorialShort();
  _stateMachine.Fire(PlayerTrigger::Arrest);
}
void PlayerMachine::EnterCage() { _stateMachine.Fire(PlayerTrigger::EnterCage); }
void PlayerMachine::LeaveCage(LeaveState way) { _stateMachine.FireWith(PlayerTrigger::LeaveCage, way); }
void PlayerMachine::ArrestedRespawn(LeaveState way) {
  _stateMachine.FireWith(PlayerTrigger::ArrestedRespawn, way);
}
void PlayerMachine::Release() { _stateMachine.Fire(PlayerTrigger::Release); }
void PlayerMachine::Kill() {
  CutTutorialShort();
  _stateMachine.Fire(PlayerTrigger::Kill);
}
void PlayerMachine::EnterBed() { _stateMachine.Fire(PlayerTrigger::EnterBed); }
void PlayerMachine::LeaveBed(LeaveState way) { _stateMachine.FireWith(PlayerTrigger::LeaveBed, way); }
void PlayerMachine::KilledRespawn(LeaveState way) {
  _stateMachine.FireWith(PlayerTrigger::KilledRespawn, way);
}
void PlayerMachine::Heal() { _stateMachine.Fire(PlayerTrigger::Heal); }

void PlayerMachine::StartPresentProperty(player::PropertyPresentRig* rig) {
  _stateMachine.Fire(PlayerTrigger::StartCutScene);
  _stateMachine.FireWith(PlayerTrigger::StartPresentProperty, rig);
}
void PlayerMachine::FinishPresentProperty() {
  _stateMachine.Fire(PlayerTrigger::FinishPresentProperty);
  _stateMachine.Fire(PlayerTrigger::FinishCutScene);
}
void PlayerMachine::StartOverviewProperty(PropertyOverviewRig* rig) {
  _stateMachine.Fire(PlayerTrigger::StartCutScene);
  _stateMachine.FireWith(PlayerTrigger::StartOverviewProperty, rig);
}
void PlayerMachine::FinishOverviewProperty() {
  _stateMachine.Fire(PlayerTrigger::FinishOverviewProperty);
  _stateMachine.Fire(PlayerTrigger::FinishCutScene);
}
void PlayerMachine::NextOverviewPropertyCamera() {
  _stateMachine.Fire(PlayerTrigger::NextOverviewPropertyCamera);
}
void PlayerMachine::PreviousOverviewPropertyCamera() {
  _stateMachine.Fire(PlayerTrigger::PreviousOverviewPropertyCamera);
}
void PlayerMachine::StartDialogueCutScene(story::DialogueItem* item) {
  _stateMachine.Fire(PlayerTrigger::StartCutScene);
  _stateMachine.FireWith(PlayerTrigger::StartDialogue, item);
}
void PlayerMachine::ContinueDialogue(story::DialogueItem* item) {
  _stateMachine.FireWith(PlayerTrigger::ContinueDialogue, item);
}
void PlayerMachine::ProgressDialogue(float percent) {
  _stateMachine.FireWith(PlayerTrigger::ProgressDialogue, percent);
}
void PlayerMachine::FinishDialogueCutScene() {
  _stateMachine.Fire(PlayerTrigger::FinishDialogue);
  _stateMachine.Fire(PlayerTrigger::FinishCutScene);
}
void PlayerMachine::StartCinematic(core::Cinematic cinematic) {
  _stateMachine.Fire(PlayerTrigger::StartCutScene);
  _stateMachine.FireWith(PlayerTrigger::StartCinematic, cinematic);
}
void PlayerMachine::FinishCinematic() {
  _stateMachine.Fire(PlayerTrigger::FinishCinematic);
  _stateMachine.Fire(PlayerTrigger::FinishCutScene);
}

void PlayerMachine::StartTutorial() {
  _stateMachine.Fire(PlayerTrigger::StartTutorial);
  _tutorialWasCutShort = false;
}
void PlayerMachine::EndTutorial() {
  if (!std::exchange(_tutorialWasCutShort, false)) _stateMachine.Fire(PlayerTrigger::EndTutorial);
}
void PlayerMachine::StartRagdoll() { _stateMachine.Fire(PlayerTrigger::StartRagdoll); }

void PlayerMachine::NormalWalking() {
  LogRefusal([this] { _walkingMachine.Fire(WalkingTrigger::NormalWalk); });
}
void PlayerMachine::SelfieWalking() {
  LogRefusal([this] { _walkingMachine.Fire(WalkingTrigger::SelfieWalk); });
}
void PlayerMachine::MakePhotoWalking() { _walkingMachine.Fire(WalkingTrigger::MakePhoto); }
void PlayerMachine::UnsetWalking() { _walkingMachine.Fire(WalkingTrigger::Unset); }

}  // namespace state
