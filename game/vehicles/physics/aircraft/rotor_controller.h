#pragma once
// Spins its node: a rotor or a propeller.

#include "engine/physics/collider.h"
#include "engine/scene/component.h"

namespace vehicles {

class RotorController : public engine::Component {
 public:
  static constexpr float MinRotorSpeed = 0, MaxRotorSpeed = 3000;  // degrees a second
  static constexpr float FullRotorCycle = 360;

  explicit RotorController(engine::Axis rotateAxis) : rotateAxis(rotateAxis) {}

  engine::Axis rotateAxis;
  bool inverseRotate = false;

  void SetRotorSpeed(float speed) { _rotorSpeed = engine::Clamp(speed, MinRotorSpeed, MaxRotorSpeed); }
  float RotorSpeed() const { return _rotorSpeed; }

  void OnCreated() override;
  void OnUpdate() override;

 private:
  float _rotorSpeed = 0, _rotateDegree = 0;
  engine::Vec3 _originalRotate;
};

}  // namespace vehicles
