#pragma once
// What the player character can be doing, and the states that need little of their own.

#include "engine/data/enum.h"
#include "game/state/modes/base_state.h"

namespace state {

ENGINE_ENUM(PlayerState, Init, Exploration, Prison, Hospital, CutScene, Tutorial, Ragdoll);
ENGINE_ENUM(WalkingState, None, Normal, Selfie, Photo);

// How the player gets out of prison or hospital.
ENGINE_ENUM(LeaveState, Escape, Payment, SuperPower);
// Which kind of screen covers the game.
ENGINE_ENUM(PlayerPauseType, None, Shop, RampageRewardsScreen, RampageWeaponsScreen, Collections, VerityQuest,
            PetEggHint);

// Prison and hospital: the player waits inside until a way out is chosen.
class ConfinedState : public BaseState {
 public:
  engine::Event<> OnInsideEvent;  // in the cell or the bed
  engine::Event<LeaveState> OnLeaveEvent;
  engine::Event<PlayerPauseType> OnPauseEvent;
  engine::Event<> OnUnPauseEvent;

  bool IsPause() const { return _isPause; }

  // Called by the player machine.
  void Leave(LeaveState way) {
    _isPause = false;
    OnLeaveEvent(way);
  }
  void Pause(PlayerPauseType type) {
    if (_isPause) return;
    _isPause = true;
    OnPauseEvent(type);
  }
  void UnPause() {
    if (!_isPause) return;
    _isPause = false;
    OnUnPauseEvent();
  }

 private:
  bool _isPause = false;
};
class HospitalState : public ConfinedState {};
class PrisonState : public ConfinedState {};

class TutorialState : public BaseState {};
class RagdollState : public BaseState {};

// On foot, with and without the phone's camera. Entering and leaving twice does nothing.
class OnFootState : public BaseState {
 public:
  void OnEnterState() override {
    if (!IsActive()) BaseState::OnEnterState();
  }
  void OnExitState() override {
    if (IsActive()) BaseState::OnExitState();
  }
};
class NormalState : public OnFootState {};
class SelfieState : public OnFootState {};
class MakePhotoState : public OnFootState {};

}  // namespace state
