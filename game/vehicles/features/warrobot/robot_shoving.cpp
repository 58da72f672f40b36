/*
 * Handles one hit of the robot's capsule. What can be destroyed gets the first chance to break,
 * and only if it holds is it pushed like any other body.
 */
#include "game/vehicles/features/warrobot/robot_shoving.h"

#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/damage/destructible.h"
#include "game/scene/markers/virtual_values.h"
#include "game/vehicles/features/warrobot/war_robot_controller.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

namespace vehicles::warrobot {

using engine::Vec3;

void Shove(const WarRobotController& robot, const engine::CapsuleHit& hit) {
  constexpr float kStandsOn = 0.9f;  // of the normal, upwards
  const float mass = robot.GetRigidBody()->Mass();
  if (auto* fragile = hit.collider->GetNode().GetInParents<scene::IDestructible>()) {
    float force =
        scene::VirtualValues::GetMass(robot.GetRigidBody()) * Vec3::Dot(robot.Velocity(), -hit.normal);
    if (fragile->Destruct(force, hit.point, &robot.GetNode())) return;
  }
  // A normal above 0.9 is within about 26 degrees of upright: that is a floor, which its weight
  // must not push away.
  if (!hit.body || hit.normal.y > kStandsOn) return;

  Vec3 away = -hit.normal.Flat().Normalized();
  float speed = Vec3::Dot(robot.Velocity(), away);
  if (speed <= 0) return;
  engine::RigidBody* body = VehiclePhysicsBridge::Prepare(VehiclePhysicsBridge::Capture(hit.collider), true);
  if (!body || body->IsKinematic()) return;
  // As if the two had collided without a bounce: a crate flies, a tank hardly stirs.
  float lacking = speed * mass / (mass + body->Mass()) - Vec3::Dot(body->Velocity(), away);
  // Only the missing speed is added, so hits in a row don't pile up. A robot of 3 t at 4 m/s
  // brings a crate of 1 t to 3 m/s; if that already does 1, it gets 2.
  if (lacking > 0) body->AddForce(away * lacking, engine::ForceMode::VelocityChange);
}

}  // namespace vehicles::warrobot
