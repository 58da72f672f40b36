#pragma once

#include <memory>
#include <optional>

#include "game/vehicles/physics/dynamics/step_order.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_strategies.h"

namespace vehicles {

class Motor;

// Runs the stunts of one vehicle and turns them into nitro. On its root; a component beside it that is an
// IStuntVehicle speaks for the vehicle, else the VehicleParent does.
class StuntDetect : public engine::Component {
 public:
  explicit StuntDetect(Motor* engine = nullptr) : engine(engine) {}

  Motor* engine;  // gets the nitro; may be missing
  bool detectDrift = true, detectJump = true, detectFlips = true;
  float Score = 0;  // these two are kept by whoever shows them
  std::string StuntString;

  StuntCombo& GetStunts() { return _stunts; }
  DriftStrategy& GetDriftStunt() { return *_driftStrategy; }
  JumpStrategy& GetJumpStunt() { return *_jumpStrategy; }
  FlipStrategy& GetFlipStunt() { return *_flipStrategy; }
  static bool NitroFillDisabled();

  // Until it has come down: it may just have been called, and drop onto the road with him in it.
  void AwaitLanding();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override { _stunts.RemoveListeners(); }
  void OnFixedUpdate() override;
  int UpdateOrder() const override { return kStepEffects; }

 private:
  bool WasPutElsewhere();
  void AddBoost(float amount);
  void OnJumpComplete();
  void OnFlipComplete() { AddBoost(_flipStrategy->GetBoost()); }

  std::unique_ptr<IStuntVehicle> _adapter;
  IStuntVehicle* _vehicle = nullptr;
  std::optional<DriftStrategy> _driftStrategy;
  std::optional<JumpStrategy> _jumpStrategy;
  std::optional<FlipStrategy> _flipStrategy;
  StuntCombo _stunts;
  engine::Vec3 _place;              // in the step before
  float _speed = 0, _dropTime = 0;  // m/s, s
};

}  // namespace vehicles
