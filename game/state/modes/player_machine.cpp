#include "game/state/modes/player_machine.h"

#include <utility>

#include "game/core/diagnostics/crash_logger.h"

namespace state {

ENGINE_ENUM(PlayerTrigger, Start, Walk, Drive, Pause, UnPause, TryEnterVehicle, TryLeaveVehicle, Arrest,
            EnterCage, LeaveCage, Release, Kill, EnterBed, LeaveBed, KilledRespawn, ArrestedRespawn, Heal,
            StartCutScene, StartPresentProperty, FinishPresentProperty, StartOverviewProperty,
            FinishOverviewProperty, NextOverviewPropertyCamera, PreviousOverviewPropertyCamera, StartDialogue,
            ContinueDialogue, ProgressDialogue, FinishDialogue, FinishCutScene, StartCinematic,
            FinishCinematic, StartTutorial, EndTutorial, StartRagdoll);
ENGINE_ENUM(WalkingTrigger, NormalWalk, SelfieWalk, MakePhoto, Unset);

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

void PlayerMachine::Configure() {
  using State = PlayerState;
  using T = PlayerTrigger;
  auto& exploration = ExplorationState;
  auto& cutScene = CutSceneState;
  auto configure = [this](State state, BaseState & object) -> auto& {
    return _stateMachine.In(state).OnEntry([&object] { object.OnEnterState(); }).OnExit([&object] {
      object.OnExitState();
    });
  };
  // The pause of a prison or hospital screen, and of one that was opened before the player came here.
  auto confined = [&](State state, ConfinedState & object) -> auto& {
    return configure(state, object)
        .template Internal<PlayerPauseType>(T::Pause, [&object](PlayerPauseType type) { object.Pause(type); })
        .Internal(T::UnPause,
                  [&object, &exploration] {
                    if (object.IsPause()) {
                      object.UnPause();
                    } else {
                      exploration.UnPauseOnReturn();
                    }
                  })
        .Ignore(T::StartDialogue)
        .Ignore(T::ProgressDialogue)
        .Ignore(T::ContinueDialogue)
        .Ignore(T::FinishDialogue)
        .Ignore(T::StartCutScene)
        .Ignore(T::StartCinematic);
  };
  auto leave = [](ConfinedState& object) {
    return std::function<void(LeaveState)>([&object](LeaveState way) { object.Leave(way); });
  };
  auto unPauseOnReturn = [&exploration] { exploration.UnPauseOnReturn(); };

  _stateMachine.In(State::Init)
      .Permit(T::Start, State::Exploration)
      .Ignore(T::Pause)
      .Ignore(T::UnPause)
      .Ignore(T::FinishCinematic)
      .Ignore(T::FinishCutScene);

  configure(State::Exploration, exploration)
      .OnEntry([&exploration] { exploration.Walk(); })
      .OnEntry([&exploration] { exploration.OnReturned(); })
      .Permit(T::Kill, State::Hospital)
      .Permit(T::Arrest, State::Prison)
      .Permit(T::StartCutScene, State::CutScene)
      .Permit(T::StartTutorial, State::Tutorial)
      .Permit(T::StartRagdoll, State::Ragdoll)
      .Internal(T::Walk, [&exploration] { exploration.Walk(); })
      .Internal(T::Drive, [&exploration] { exploration.Drive(); })
      .Internal<PlayerPauseType>(T::Pause, [&exploration](PlayerPauseType type) { exploration.Pause(type); })
      .Internal(T::UnPause, [&exploration] { exploration.UnPause(); })
      .Internal<vehicles::IEnterableVehicle*>(
          T::TryEnterVehicle, [&exploration](auto* vehicle) { exploration.OnTryEnterVehicleEvent(vehicle); })
      .Internal<VehicleExitReason>(
          T::TryLeaveVehicle, [&exploration](auto reason) { exploration.OnTryLeaveVehicleEvent(reason); })
      .Ignore(T::Heal)
      .Ignore(T::Release)
      .Ignore(T::LeaveBed)
      .Ignore(T::LeaveCage)
      .Ignore(T::FinishCinematic)
      .Ignore(T::FinishCutScene);

  confined(State::Hospital, HospitalState)
      .Permit(T::Heal, State::Exploration)
      .Internal(T::EnterBed, [this] { HospitalState.OnInsideEvent(); })
      .Internal<LeaveState>(T::LeaveBed, leave(HospitalState))
      .Internal<LeaveState>(T::KilledRespawn, leave(HospitalState));
  confined(State::Prison, PrisonState)
      .Permit(T::Release, State::Exploration)
      .Internal(T::EnterCage, [this] { PrisonState.OnInsideEvent(); })
      .Internal<LeaveState>(T::LeaveCage, leave(PrisonState))
      .Internal<LeaveState>(T::ArrestedRespawn, leave(PrisonState));

  configure(State::CutScene, cutScene)
      .Permit(T::Arrest, State::Prison)
      .Permit(T::Kill, State::Hospital)
      .Permit(T::FinishCutScene, State::Exploration)
      .Internal<player::PropertyPresentRig*>(T::StartPresentProperty,
                                             [&cutScene](auto* rig) { cutScene.PresentEnter(rig); })
      .Internal(T::FinishPresentProperty, [&cutScene] { cutScene.PresentExit(); })
      .Internal<PropertyOverviewRig*>(T::StartOverviewProperty,
                                      [&cutScene](auto* rig) { cutScene.OverviewEnter(rig); })
      .Internal(T::FinishOverviewProperty, [&cutScene] { cutScene.OverviewExit(); })
      .Internal(T::NextOverviewPropertyCamera, [&cutScene] { cutScene.ChangeCamera(1); })
      .Internal(T::PreviousOverviewPropertyCamera, [&cutScene] { cutScene.ChangeCamera(-1); })
      .Internal<story::DialogueItem*>(T::StartDialogue,
                                      [&cutScene](auto* item) { cutScene.DialogueEnter(item); })
      .Internal<story::DialogueItem*>(T::ContinueDialogue,
                                      [&cutScene](auto* item) { cutScene.DialogueContinue(item); })
      .Internal<float>(T::ProgressDialogue,
                       [&cutScene](float percent) { cutScene.DialogueProgress(percent); })
      .Internal(T::FinishDialogue, [&cutScene] { cutScene.DialogueExit(); })
      .Internal<core::Cinematic>(T::StartCinematic,
                                 [&cutScene](auto which) { cutScene.CinematicEnter(which); })
      .Internal(T::FinishCinematic, [&cutScene] { cutScene.CinematicExit(); })
      .Ignore(T::Pause)
      .Internal(T::UnPause, unPauseOnReturn);

  configure(State::Tutorial, TutorialState)
      .Permit(T::EndTutorial, State::Exploration)
      .Ignore(T::Pause)
      .Internal(T::UnPause, unPauseOnReturn);

  configure(State::Ragdoll, RagdollState)
      .Permit(T::Kill, State::Hospital)
      .Permit(T::Arrest, State::Prison)
      .Permit(T::Walk, State::Exploration)
      .Ignore(T::Pause)
      .Internal(T::UnPause, unPauseOnReturn);
}

void PlayerMachine::ConfigureWalking() {
  using State = WalkingState;
  using T = WalkingTrigger;
  auto configure = [this](State state, BaseState & object) -> auto& {
    return _walkingMachine.In(state)
        .OnEntry([&object] { object.OnEnterState(); })
        .OnExit([&object] { object.OnExitState(); })
        .Permit(T::Unset, State::None);
  };
  _walkingMachine.In(State::None)
      .Permit(T::NormalWalk, State::Normal)
      .Permit(T::SelfieWalk, State::Selfie)
      .Ignore(T::Unset);
  configure(State::Normal, WalkingNormalState).Permit(T::SelfieWalk, State::Selfie).Ignore(T::MakePhoto);
  configure(State::Selfie, WalkingSelfieState)
      .Permit(T::MakePhoto, State::Photo)
      .Permit(T::NormalWalk, State::Normal);
  configure(State::Photo, WalkingMakePhotoState)
      .Permit(T::NormalWalk, State::Normal)
      .Permit(T::SelfieWalk, State::Selfie);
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
