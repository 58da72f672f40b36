#pragma once
// Engine and steering of a vehicle that floats.

#include "game/vehicles/physics/dynamics/drivetrain/motor.h"

namespace vehicles {

class HoverWheel;

struct HoverMotorSettings {
  engine::Curve forceCurve = engine::Curve::EaseInOut(0, 1, 50, 0);  // by m/s; its last key is the top speed
  void Fields(engine::Archive& a);
};

class HoverMotor : public Motor, public HoverMotorSettings {
 public:
  HoverMotor(const MotorSettings& motor, const HoverMotorSettings& own)
      : Motor(motor), HoverMotorSettings(own) {}
  std::vector<HoverWheel*> wheels;

  void OnFixedUpdate() override;
  void OnUpdate() override;
};

struct HoverSteerSettings {
  float steerRate = 1;
  engine::Curve steerCurve = engine::Curve::Linear(0, 1, 30, 0.1f);  // by m/s
  float steerCurveStretch = 1;
  bool rotate = false;  // its node is a steering wheel
  float maxDegreesRotation = 0, rotationOffset = 0;
  void Fields(engine::Archive& a);
};

class HoverSteer : public engine::Component, public HoverSteerSettings {
 public:
  explicit HoverSteer(const HoverSteerSettings& settings = {}) : HoverSteerSettings(settings) {}
  std::vector<HoverWheel*> steeredWheels;
  float steerAmount = 0, steerRot = 0;

  void OnCreated() override;
  void OnFixedUpdate() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepSteering; }

 private:
  VehicleParent* _vp = nullptr;
};

}  // namespace vehicles
