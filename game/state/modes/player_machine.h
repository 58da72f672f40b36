#pragma once
// What the player character is doing: roaming, held in prison or hospital, watching a cut scene, in a
// tutorial step, or thrown to the ground. It decides nothing: others fire its triggers and listen to its
// states. A trigger that does not fit the present state throws InvalidTransition, unless said otherwise. A
// second, smaller machine tells plain walking from holding the phone's camera.

#include "engine/base/state_machine.h"
#include "game/state/modes/cut_scene_state.h"
#include "game/state/modes/exploration_state.h"
#include "game/state/modes/player_states.h"

namespace state {

enum class PlayerTrigger : int;
enum class WalkingTrigger : int;

class PlayerMachine : public engine::Tracked {
 public:
  PlayerMachine();

  ::state::ExplorationState ExplorationState;
  ::state::PrisonState PrisonState;
  ::state::HospitalState HospitalState;
  ::state::CutSceneState CutSceneState;
  ::state::TutorialState TutorialState;
  ::state::RagdollState RagdollState;
  NormalState WalkingNormalState;
  SelfieState WalkingSelfieState;
  MakePhotoState WalkingMakePhotoState;

  PlayerState GetCurrentState() const { return _stateMachine.Current(); }

  // Makes the walking machine follow the player; before Start.
  void AddListeners();
  void RemoveListeners();
  void Start();

  void Walk();
  void Drive();
  // Asks the seat control to do it. Refused, the first only leaves a line in the log.
  void TryEnterVehicle(vehicles::IEnterableVehicle* vehicle);
  void TryLeaveVehicle(VehicleExitReason reason);

  // For screens that cover the game. Pauses do not nest: a second one is dropped, and the first UnPause ends
  // it. A pause of the exploration whose screen closes elsewhere ends when the player is back.
  void Pause(PlayerPauseType pauseType);
  void UnPause();

  // Arrest and Kill also end a tutorial step; its own later EndTutorial then does nothing.
  void Arrest();
  void EnterCage();
  void LeaveCage(LeaveState way);
  void ArrestedRespawn(LeaveState way);
  void Release();
  void Kill();
  void EnterBed();
  void LeaveBed(LeaveState way);
  void KilledRespawn(LeaveState way);
  void Heal();

  // Cut scenes: each enters the cut-scene state first and leaves it last.
  void StartPresentProperty(player::PropertyPresentRig* rig);
  void FinishPresentProperty();
  void StartOverviewProperty(PropertyOverviewRig* rig);
  void FinishOverviewProperty();
  void NextOverviewPropertyCamera();
  void PreviousOverviewPropertyCamera();
  void StartDialogueCutScene(story::DialogueItem* item);
  void ContinueDialogue(story::DialogueItem* item);
  void ProgressDialogue(float percent);
  void FinishDialogueCutScene();
  void StartCinematic(core::Cinematic cinematic);
  void FinishCinematic();

  void StartTutorial();
  void EndTutorial();
  void StartRagdoll();

  // The phone's camera. Refused, the first two only leave a line in the log.
  void NormalWalking();
  void SelfieWalking();
  void MakePhotoWalking();
  void UnsetWalking();

 private:
  void Configure();
  void ConfigureWalking();
  void CutTutorialShort();

  engine::StateMachine<PlayerState, PlayerTrigger> _stateMachine{PlayerState::Init};
  engine::StateMachine<WalkingState, WalkingTrigger> _walkingMachine{WalkingState::None};
  bool _tutorialWasCutShort = false;
};

}  // namespace state
