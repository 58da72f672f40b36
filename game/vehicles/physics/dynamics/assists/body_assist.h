#pragma once

#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles {

// What the assists have in common: they sit on the vehicle's root, come last in its step, and push it whatever it
// weighs.
class BodyAssist : public engine::Component {
 public:
  void OnCreated() override {
    vp = &GetNode().Require<VehicleParent>();
    rb = &GetNode().Require<engine::RigidBody>();
  }
  int UpdateOrder() const override { return kStepAssists; }

 protected:
  void Push(engine::Vec3 world) { rb->AddForce(world, engine::ForceMode::Acceleration); }
  void PushLocal(engine::Vec3 local) { rb->AddRelativeForce(local, engine::ForceMode::Acceleration); }
  void Turn(engine::Vec3 world) { rb->AddTorque(world, engine::ForceMode::Acceleration); }
  void TurnLocal(engine::Vec3 local) { rb->AddRelativeTorque(local, engine::ForceMode::Acceleration); }

  VehicleParent* vp = nullptr;
  engine::RigidBody* rb = nullptr;
};

}  // namespace vehicles
