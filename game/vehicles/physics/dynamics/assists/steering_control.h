#pragma once

#include <vector>

#include "engine/anim/curve.h"
#include "engine/scene/component.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace engine {
class Archive;
}

namespace vehicles {

class Suspension;
class VehicleParent;

struct SteeringSettings {
  float steerRate = 0.1f;                                            // of the way that is left, in 0.01 s
  engine::Curve steerCurve = engine::Curve::Linear(0, 1, 30, 0.1f);  // how much of the lock is used, by m/s
  bool limitSteer = true;
  float steerCurveStretch = 1;
  bool applyInReverse = true;
  bool rotate = false;  // its node is a steering wheel that turns about z
  float maxDegreesRotation = 0, rotationOffset = 0;
  void Fields(engine::Archive& a);
};

// Turns the steered wheels, less far the faster the vehicle goes.
class SteeringControl : public engine::Component, public SteeringSettings {
 public:
  explicit SteeringControl(const SteeringSettings& settings = {}) : SteeringSettings(settings) {}
  std::vector<Suspension*> steeredWheels;
  float steerAmount = 0, steerRot = 0;

  void OnCreated() override;
  void OnFixedUpdate() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepSteering; }

 private:
  VehicleParent* _vp = nullptr;
};

}  // namespace vehicles
