#pragma once
// A boat as the judges of stunts see it. It flies once it has touched neither water nor land for a moment.

#include <limits>

#include "engine/scene/component.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_combo.h"

namespace vehicles {

class BoatController;

class BoatStuntVehicle : public engine::Component, public IStuntVehicle {
 public:
  explicit BoatStuntVehicle(BoatController& controller) : _controller(controller) {}

  bool IsGrounded() const override;
  bool IsCrashing() const override;
  engine::Vec3 Position() const override;
  float Speed() const override;
  engine::Vec3 LocalVelocity() const override;
  engine::Vec3 LocalAngularVelocity() const override;
  engine::Vec3 AngularVelocity() const override;
  void AddBoost(float amount) override;

  void OnFixedUpdate() override;
  void OnContactStay(const engine::Contact& contact) override;

 private:
  BoatController& _controller;
  float _airTime = 0;  // s
  float _lastContactTime = -std::numeric_limits<float>::infinity();
};

}  // namespace vehicles
