#pragma once
// A walking robot as a designer tunes it (content/vehicles/robot.json). Its root lies in the middle of its height.

#include "game/vehicles/features/warrobot/collisions.h"
#include "game/vehicles/features/warrobot/default_movement.h"
#include "game/vehicles/features/warrobot/robot_effects.h"
#include "game/vehicles/features/warrobot/vertical_motion.h"
#include "game/vehicles/physics/vehicle_data.h"

namespace engine {
class MotionSet;
}

namespace vehicles::warrobot {

class WarRobotData : public VehicleData {
 public:
  float radius = 1.2f, skinWidth = 0.08f, stepHeight = 0.6f;  // m, of the capsule in which it walks
  float slopeLimit = 50;                                      // degrees
  float centerOfMassHeight = 0.5f;                            // m above the ground, while nobody drives
  float cameraHeight = 3.3f;                                  // m above the ground
  CollisionSettings collisions;
  MovementSettings movement;
  float gravityForce = -20;  // m/s², upwards
  JumpSettings jumping;
  const engine::MotionSet* motions = nullptr;
  RobotEffectSettings effects;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 protected:
  IVehicle* BuildKind(VehicleBuild& build) const override;
};

}  // namespace vehicles::warrobot
