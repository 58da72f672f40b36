// Which trigger does what in which state of the player.

#include "game/state/modes/mode.h"
#include "game/state/modes/player_machine.h"
#include "game/state/modes/player_machine_triggers.h"

namespace state {

namespace {

using T = PlayerTrigger;
using Machine = engine::StateMachine<PlayerState, PlayerTrigger>;

void ConfigureExploration(Machine& machine, ExplorationState& state) {
  using S = ExplorationState;
  Mode(machine, PlayerState::Exploration, state)
      .Permit(T::Kill, PlayerState::Hospital)
      .Permit(T::Arrest, PlayerState::Prison)
      .Permit(T::StartCutScene, PlayerState::CutScene)
      .Permit(T::StartTutorial, PlayerState::Tutorial)
      .Permit(T::StartRagdoll, PlayerState::Ragdoll)
      .On(T::Walk, &S::Walk)
      .On(T::Drive, &S::Drive)
      .On(T::Pause, &S::Pause)
      .On(T::UnPause, &S::UnPause)
      .On(T::TryEnterVehicle, &S::OnTryEnterVehicleEvent)
      .On(T::TryLeaveVehicle, &S::OnTryLeaveVehicleEvent)
      .Ignore(T::Heal, T::Release, T::LeaveBed, T::LeaveCage, T::FinishCinematic, T::FinishCutScene);
  machine.In(PlayerState::Exploration).OnEntry([&state] {
    state.Walk();
    state.OnReturned();
  });
}

// Prison and hospital. A pause is that of their own screen, or of one that was opened before the player came here.
Mode<PlayerState, T, ConfinedState> ConfigureConfinement(Machine& machine, PlayerState id,
                                                         ConfinedState& state,
                                                         ExplorationState& exploration) {
  machine.In(id).Internal(T::UnPause, [&state, &exploration] {
    state.IsPause() ? state.UnPause() : exploration.UnPauseOnReturn();
  });
  return Mode(machine, id, state)
      .On(T::Pause, &ConfinedState::Pause)
      .Ignore(T::StartDialogue, T::ProgressDialogue, T::ContinueDialogue, T::FinishDialogue, T::StartCutScene,
              T::StartCinematic);
}

void ConfigureCutScene(Machine& machine, CutSceneState& state) {
  using S = CutSceneState;
  Mode(machine, PlayerState::CutScene, state)
      .Permit(T::Arrest, PlayerState::Prison)
      .Permit(T::Kill, PlayerState::Hospital)
      .Permit(T::FinishCutScene, PlayerState::Exploration)
      .On(T::StartPresentProperty, &S::PresentEnter)
      .On(T::FinishPresentProperty, &S::PresentExit)
      .On(T::StartOverviewProperty, &S::OverviewEnter)
      .On(T::FinishOverviewProperty, &S::OverviewExit)
      .On(T::StartDialogue, &S::DialogueEnter)
      .On(T::ContinueDialogue, &S::DialogueContinue)
      .On(T::ProgressDialogue, &S::DialogueProgress)
      .On(T::FinishDialogue, &S::DialogueExit)
      .On(T::StartCinematic, &S::CinematicEnter)
      .On(T::FinishCinematic, &S::CinematicExit);
  machine.In(PlayerState::CutScene)
      .Internal(T::NextOverviewPropertyCamera, [&state] { state.ChangeCamera(1); })
      .Internal(T::PreviousOverviewPropertyCamera, [&state] { state.ChangeCamera(-1); });
}

}  // namespace

void PlayerMachine::Configure() {
  Machine& machine = _stateMachine;
  machine.In(PlayerState::Init)
      .Permit(T::Start, PlayerState::Exploration)
      .Ignore(T::Pause)
      .Ignore(T::UnPause)
      .Ignore(T::FinishCinematic)
      .Ignore(T::FinishCutScene);
  ConfigureExploration(machine, ExplorationState);
  ConfigureConfinement(machine, PlayerState::Hospital, HospitalState, ExplorationState)
      .Permit(T::Heal, PlayerState::Exploration)
      .On(T::EnterBed, &ConfinedState::OnInsideEvent)
      .On(T::LeaveBed, &ConfinedState::Leave)
      .On(T::KilledRespawn, &ConfinedState::Leave);
  ConfigureConfinement(machine, PlayerState::Prison, PrisonState, ExplorationState)
      .Permit(T::Release, PlayerState::Exploration)
      .On(T::EnterCage, &ConfinedState::OnInsideEvent)
      .On(T::LeaveCage, &ConfinedState::Leave)
      .On(T::ArrestedRespawn, &ConfinedState::Leave);
  ConfigureCutScene(machine, CutSceneState);
  Mode(machine, PlayerState::Tutorial, TutorialState).Permit(T::EndTutorial, PlayerState::Exploration);
  Mode(machine, PlayerState::Ragdoll, RagdollState)
      .Permit(T::Kill, PlayerState::Hospital)
      .Permit(T::Arrest, PlayerState::Prison)
      .Permit(T::Walk, PlayerState::Exploration);
  for (PlayerState busy : {PlayerState::CutScene, PlayerState::Tutorial, PlayerState::Ragdoll}) {
    machine.In(busy).Ignore(T::Pause).Internal(T::UnPause, [this] { ExplorationState.UnPauseOnReturn(); });
  }
}

void PlayerMachine::ConfigureWalking() {
  using State = WalkingState;
  using T = WalkingTrigger;
  _walkingMachine.In(State::None)
      .Permit(T::NormalWalk, State::Normal)
      .Permit(T::SelfieWalk, State::Selfie)
      .Ignore(T::Unset);
  Mode(_walkingMachine, State::Normal, WalkingNormalState)
      .Permit(T::Unset, State::None)
      .Permit(T::SelfieWalk, State::Selfie)
      .Ignore(T::MakePhoto);
  Mode(_walkingMachine, State::Selfie, WalkingSelfieState)
      .Permit(T::Unset, State::None)
      .Permit(T::MakePhoto, State::Photo)
      .Permit(T::NormalWalk, State::Normal);
  Mode(_walkingMachine, State::Photo, WalkingMakePhotoState)
      .Permit(T::Unset, State::None)
      .Permit(T::NormalWalk, State::Normal)
      .Permit(T::SelfieWalk, State::Selfie);
}

}  // namespace state
