#pragma once
// The object behind a state of a state machine: it knows when the state was entered and how long the last
// visit took, and tells everybody else. Screens and handlers react to these events, never to the machine.

#include "engine/base/event.h"

namespace state {

class BaseState : public engine::Tracked {
 public:
  engine::Event<> OnEnterPrepareStateEvent;  // first of all: screens get ready here
  engine::Event<> OnEnterStateEvent;
  engine::Event<> OnExitPrepareStateEvent;
  engine::Event<> OnExitStateEvent;

  BaseState() = default;
  BaseState(const BaseState&) = delete;
  BaseState& operator=(const BaseState&) = delete;
  virtual ~BaseState() = default;

  virtual void OnEnterState();
  virtual void OnExitState();

  // Seconds: game time, and time that goes on in a pause.
  float StateEnterTime() const { return _stateEnterTime; }
  float StateEnterTimeUnscaled() const { return _stateEnterTimeUnscaled; }
  // Of the last visit that has ended.
  float StateDuration() const { return _stateDuration; }
  float StateDurationUnscaled() const { return _stateDurationUnscaled; }
  bool IsActive() const { return _isActive; }

 private:
  float _stateEnterTime = 0, _stateEnterTimeUnscaled = 0, _stateDuration = 0, _stateDurationUnscaled = 0;
  bool _isActive = false;
};

}  // namespace state
