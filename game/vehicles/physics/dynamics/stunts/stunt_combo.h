#pragma once
// Stunts that overlap make one combo, which is complete when the last of them is.

#include <vector>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/screens/subscriptions.h"
#include "game/vehicles/physics/stunt_data.h"

namespace vehicles {

enum class StuntState { None, Started, Complete, Canceled };

// A change that doesn't fit the state does nothing. The state has changed when the event is raised.
class StateController {
 public:
  engine::Event<> OnStarted, OnComplete, OnCanceled, OnReset;

  StuntState State() const { return _state; }
  bool IsStarted() const { return _state == StuntState::Started; }
  void Start() { Change(!IsStarted(), StuntState::Started, OnStarted); }
  void Complete() { Change(IsStarted(), StuntState::Complete, OnComplete); }
  void Cancel() { Change(IsStarted(), StuntState::Canceled, OnCanceled); }
  void Reset() { Change(_state != StuntState::None, StuntState::None, OnReset); }

 private:
  void Change(bool fits, StuntState state, engine::Event<>& event);
  StuntState _state = StuntState::None;
};

// A vehicle as its stunts see it.
class IStuntVehicle {
 public:
  virtual ~IStuntVehicle() = default;
  virtual bool IsGrounded() const = 0;
  virtual bool IsCrashing() const = 0;
  virtual engine::Vec3 Position() const = 0;
  virtual float Speed() const = 0;  // m/s
  virtual engine::Vec3 LocalVelocity() const = 0;
  virtual engine::Vec3 LocalAngularVelocity() const = 0;
  virtual engine::Vec3 AngularVelocity() const = 0;
  virtual void AddBoost(float amount) = 0;
};

class IStuntStrategy {
 public:
  static constexpr const char* kSeparator = " <color=white>+</color> ";  // between titles

  virtual ~IStuntStrategy() = default;
  virtual StateController& GetStateController() = 0;
  virtual void Update(float deltaTime) = 0;  // once a step
  virtual StuntData GetData() const = 0;
};

class StuntCombo : public engine::Tracked, public IStuntStrategy {
 public:
  void Add(IStuntStrategy& strategy) { _strategies.push_back(&strategy); }
  void AddListeners();
  void RemoveListeners();

  StateController& GetStateController() override { return _state; }
  void Update(float deltaTime) override;
  StuntData GetData() const override;

 private:
  void OnStuntStarted() { _state.Start(); }
  void OnStuntComplete();
  void OnComboStarted();
  void OnComboCanceled();
  void OnComboReset();

  std::vector<IStuntStrategy*> _strategies;
  StateController _state;
  core::Subscriptions _listening;
};

}  // namespace vehicles
