/*
 * Turns a robot's record into a working robot. Fields reads the tuning, Check reports values with
 * which it could not stand, fall or walk, and BuildKind hangs the capsule, legs, controller,
 * animator and effects on the vehicle's root. The part registered at the end then ties the weapons
 * to the controller, which it looks up on the built vehicle, so it has an effect only where
 * BuildKind made a robot.
 */
#include "game/vehicles/features/warrobot/war_robot_data.h"

#include "engine/anim/motion_player.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "game/vehicles/features/warrobot/robot_animator.h"
#include "game/vehicles/features/warrobot/robot_shoving.h"
#include "game/vehicles/features/warrobot/war_robot_controller.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/vehicles/physics/cars/vehicle_npc_damage_collider.h"
#include "game/vehicles/physics/vehicle_part.h"

ENGINE_ASSET(vehicles::warrobot::WarRobotData);

namespace vehicles::warrobot {

using engine::Node;
using engine::Vec3;

void WarRobotData::Fields(engine::Archive& a) {
  VehicleData::Fields(a);
  a("radius", radius)("skinWidth", skinWidth)("stepHeight", stepHeight)("slopeLimit", slopeLimit);
  a("centerOfMassHeight", centerOfMassHeight)("cameraHeight", cameraHeight);
  a("collisions", collisions)("movement", movement)("gravityForce", gravityForce)("jumping", jumping);
  a("motions", motions)("effects", effects);
}

void WarRobotData::Check(const std::function<void(std::string)>& report) const {
  VehicleData::Check(report);
  // The capsule is 2 * (rootHeight - skinWidth) high and must be higher than its two round ends, 2
  // * radius. With the defaults, rootHeight must exceed 1.2 + 0.08 = 1.28. The negated comparison
  // also catches NaN.
  if (!(rootHeight > radius + skinWidth)) report("rootHeight: must be half of its height");
  if (!(gravityForce < 0)) report("gravityForce: must be below 0, or it never comes down");
  if (!motions) report("motions: it needs them to walk");
}

IVehicle* WarRobotData::BuildKind(VehicleBuild& build) const {
  Node& root = build.root;
  // The record counts from the ground, the body from its root: 0.5 with a rootHeight of 2.25 gives
  // -1.75.
  build.body.SetCenterOfMass({0, centerOfMassHeight - rootHeight, 0});
  // The skin is taken off at both ends, so that capsule and skin together span the full height.
  auto& capsule = root.AddComponent<engine::CharacterCapsule>(2 * (rootHeight - skinWidth), radius);
  capsule.skinWidth = skinWidth;
  capsule.stepHeight = stepHeight;
  capsule.slopeLimit = slopeLimit;
  capsule.SetEnabled(false);

  // The shape's stiff legs give way to jointed ones.
  build.model.Body().Require<engine::MeshRenderer>().SetEnabled(false);
  Node& legs = build.Add("Legs");
  float top = build.shape.Bounds().max.y;
  auto& animation = legs.AddComponent<engine::MotionPlayer>(motions);
  // The controller keeps a reference to this record, which must therefore outlive the robot.
  auto& robot = root.AddComponent<WarRobotController>(
      *this, RobotBindings{.characterController = capsule,
                           .rb = build.body,
                           .animatorController = animation,
                           .tower = root,
                           .legs = legs,
                           .directionTarget = build.Add("Feet", {0, skinWidth, 0}),
                           .cameraTarget = build.Add("Camera target", {0, cameraHeight, 0}),
                           .topPoint = build.Add("Top point", {0, top, 0}),
                           .ejectionPoint = build.Add("Ejection point", {0, top + 0.5f, 0.6f})});

  auto& animator = legs.AddComponent<RobotAnimator>(robot, animation, *build.model.Turret());
  AddEffects(effects, robot, animator);
  // Capturing the reference binds the component itself and not the local name, so the handler
  // stays valid after this method returns.
  capsule.OnHit.Add(&robot, [&robot](const engine::CapsuleHit& hit) { Shove(robot, hit); });
  root.AddComponent<VehicleNpcDamageCollider>(build.collision);
  root.AddComponent<engine::NavObstacle>(build.shape.Bounds().Size(), Vec3());
  return &robot;
}

// Its body answers its weapons.
static const VehiclePart part("Weapons of a robot", [](VehicleBuild& build) {
  auto* robot = build.vehicle->GetController<WarRobotController>();
  if (!robot) return;
  for (VehicleWeaponView* weapon : build.root.GetBelow<VehicleWeaponView>(true)) {
    // A secondary weapon without a button of its own gets no handler here.
    if (!weapon->IsSecondary()) {
      weapon->onFireStart.Add(robot, &WarRobotController::OnPrimaryFire);
    } else if (weapon->GetTypeId() == IVehicleWeapon::kOnOwnButton) {
      weapon->onFireStart.Add(robot, &WarRobotController::OnAeoFire);
    }
  }
});

}  // namespace vehicles::warrobot
