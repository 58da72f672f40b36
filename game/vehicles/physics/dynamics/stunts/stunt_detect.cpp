#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles {

using engine::Vec3;

namespace {

class DravoStuntVehicle : public IStuntVehicle {
 public:
  DravoStuntVehicle(const VehicleParent& vp, const engine::RigidBody& rb, Motor* engine)
      : _vp(vp), _rb(rb), _engine(engine) {}

  bool IsGrounded() const override { return _vp.groundedWheels > 0; }
  // One that is held in its place, as at a race's start, only sways on its springs.
  bool IsCrashing() const override {
    return _vp.crashing || (uint8_t(_rb.Constraints()) & uint8_t(engine::Freeze::PositionX)) != 0;
  }
  Vec3 Position() const override { return _vp.GetNode().Position(); }
  float Speed() const override { return _vp.velMag; }
  Vec3 LocalVelocity() const override { return _vp.localVelocity; }
  Vec3 LocalAngularVelocity() const override { return _vp.localAngularVel; }
  Vec3 AngularVelocity() const override { return _rb.AngularVelocity(); }
  // Tells it too: while the tank counts as empty, the screen hides the button that would burn what is won here.
  void AddBoost(float amount) override {
    if (_engine) _engine->SetBoost(std::min(_engine->boost + amount, _engine->maxBoost));
  }

 private:
  const VehicleParent& _vp;
  const engine::RigidBody& _rb;
  Motor* _engine;
};

}  // namespace

bool StuntDetect::NitroFillDisabled() {
  const core::Config* config = core::ConfigProvider::Config;
  return config && !config->NitroStuntsFillEnabled;
}

void StuntDetect::OnCreated() {
  engine::Node& node = GetNode();
  _vehicle = node.GetComponent<IStuntVehicle>();
  if (!_vehicle) {
    _adapter = std::make_unique<DravoStuntVehicle>(node.Require<VehicleParent>(),
                                                   node.Require<engine::RigidBody>(), engine);
    _vehicle = _adapter.get();
  }
  _driftStrategy.emplace(*_vehicle);
  _jumpStrategy.emplace(*_vehicle);
  _flipStrategy.emplace(*_vehicle);
  if (detectDrift) _stunts.Add(*_driftStrategy);
  if (detectJump) _stunts.Add(*_jumpStrategy);
  if (detectFlips) _stunts.Add(*_flipStrategy);
  // The rewards come before the combo, which clears what they read.
  _jumpStrategy->GetStateController().OnComplete.Add(this, &StuntDetect::OnJumpComplete);
  _flipStrategy->GetStateController().OnComplete.Add(this, &StuntDetect::OnFlipComplete);
  _stunts.AddListeners();
}

constexpr float kDrop = 0.5f;  // s

void StuntDetect::AwaitLanding() { _dropTime = kDrop; }

void StuntDetect::OnEnabled() {
  _place = _vehicle->Position();
  _jumpStrategy->RequireGroundedStart();
}

void StuntDetect::OnFixedUpdate() {
  if (_vehicle->IsCrashing()) return _stunts.GetStateController().Cancel();
  if (WasPutElsewhere()) _dropTime = kDrop;
  if (_dropTime > 0) {
    _dropTime -= engine::TheClock().FixedDeltaTime();
    _stunts.GetStateController().Cancel();
    _jumpStrategy->RequireGroundedStart();
    return;  // its wheels, or its hull, still tell of the ground where it was
  }
  _stunts.Update(engine::TheClock().FixedDeltaTime());
  float rate = TimeMaster::StepRate();
  if (_jumpStrategy->GetStateController().IsStarted())
    AddBoost(StuntManager::jumpBoostAddStatic * rate * 0.01f);
  if (_driftStrategy->GetStateController().IsStarted()) {
    AddBoost(StuntManager::driftBoostAddStatic * std::fabs(_vehicle->LocalVelocity().x) * rate * 0.0002f);
  }
}

// Lifted by its reset or put back on a track, from where it drops: that is no jump.
bool StuntDetect::WasPutElsewhere() {
  constexpr float kSlack = 0.4f;  // m
  const Vec3 before = std::exchange(_place, _vehicle->Position());
  const float speedBefore = std::exchange(_speed, _vehicle->Speed());
  const float most = std::max(_speed, speedBefore) * engine::TheClock().FixedDeltaTime() + kSlack;
  return Vec3::Distance(before, _place) > most;
}

void StuntDetect::OnJumpComplete() {
  float size = _jumpStrategy->JumpDistance() + _jumpStrategy->JumpTime();
  AddBoost(size * StuntManager::jumpBoostAddStatic * TimeMaster::StepRate() * 0.01f);
}

void StuntDetect::AddBoost(float amount) {
  if (!NitroFillDisabled()) _vehicle->AddBoost(amount);
}

}  // namespace vehicles
