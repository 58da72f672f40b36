/*
 * Sets up what single-body vehicles share: camera views, marker points and the parts that affect
 * people nearby, all derived from the build's shape. It also offers the levelling and engine power
 * rules.
 */
#include "game/vehicles/physics/body_vehicle.h"

#include "engine/nav/nav_obstacle.h"
#include "engine/physics/rigid_body.h"
#include "game/vehicles/physics/cars/vehicle_npc_damage_collider.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace vehicles {

using engine::Node;
using engine::Quat;
using engine::Vec3;

BodyVehicle::BodyVehicle(VehicleBuild& build) : body(build.body), cameraSettings(build.data.cameraSettings) {
  const VehicleShape& shape = build.shape;
  const engine::Bounds bounds = shape.Bounds();
  cameraPositions = {&build.Add("Driver's view", shape.eyes, Quat::FromEuler(4, 0, 0)),
                     &build.Add("Bonnet view", shape.bonnetView, Quat::FromEuler(3, 0, 0))};
  topPoint = build.Add("Top point", {0, bounds.max.y + 0.2f, bounds.Center().z});
  ejectionPoint = build.Add("Ejection point", {shape.driver.x, bounds.max.y + 0.3f, shape.driver.z + 1.2f});
  build.root.AddComponent<VehicleNpcDamageCollider>(build.collision);
  build.root.AddComponent<engine::NavObstacle>(bounds.Size(), bounds.Center() + build.ground.LocalPosition());
}

// Falls back on the vehicle's own node, whereas the ejection point may be null.
Node* BodyVehicle::GetTopPoint() const { return topPoint ? topPoint.Get() : &GetNode(); }
Node* BodyVehicle::GetEjectionPoint() const { return ejectionPoint.Get(); }

void BodyVehicle::LevelOut(float lift) {
  GetNode().SetPose(body.Position() + Vec3::Up() * lift, Quat::Yaw(body.Rotation().Euler().y));
  // A kinematic body isn't driven by velocity, so there is nothing to stop.
  if (body.IsKinematic()) return;
  body.SetVelocity({});
  body.SetAngularVelocity({});
}

// Waits for a physics step first, so the levelling comes after that step's result.
engine::Routine BodyVehicle::LevelOutAfterStep(float lift) {
  co_yield engine::Wait::Step();
  LevelOut(lift);
}

float PowerAtHealth(float health) {
  // Health 0.2 gives 0.2 / 0.4 = 0.5 of the power; from 0.4 up the clamp holds it at 1.
  constexpr float kMinSensitiveDamage = 0.4f;
  return engine::Clamp01(health / kMinSensitiveDamage);
}

}  // namespace vehicles
