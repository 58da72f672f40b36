#pragma once
// What the police's tank driver and helicopter pilot find on their vehicle's own node.

#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_attacker_provider.h"

namespace engine {
class Archive;
}
namespace weapons {
class LaserLine;
class WeaponFollower;
}  // namespace weapons

namespace vehicles {

class VehicleWeaponView;

struct TankTurretSettings {
  float MaxShotDistance = 40;                  // m
  float ShootCheckInterval = 1;                // seconds between two looks along the line of fire
  engine::Vec3 ShiftingShotRobot{0, 3.1f, 0};  // from a robot's node to where it is aimed at
  core::LayerSet CheckObstacleLayerMask;
  void Fields(engine::Archive& a);
};

// It names the tank as the one behind its shots.
class TankTurret : public engine::Component, public TankTurretSettings, public scene::IAttackerProvider {
 public:
  TankTurret(const TankTurretSettings& settings, VehicleWeaponView& weapon, weapons::WeaponFollower& follower)
      : TankTurretSettings(settings), Weapon(weapon), WeaponFollower(follower) {}

  VehicleWeaponView& Weapon;
  weapons::WeaponFollower& WeaponFollower;

  engine::Node* GetAttacker() const override { return &GetNode(); }
  bool IsAttacker(const engine::Node* node) const override { return node && node->IsBelow(GetNode()); }
};

struct PoliceHelicopterSettings {
  core::LayerSet CheckObstacleLayerMask;                 // in the line of fire and in the way
  float MinFiringDistance = 10, MaxFiringDistance = 45;  // m over the ground
  float MaxRiseVelocity = 5, MaxLandingVelocity = 2;     // m/s
  float MinFlightAltitude = 12, MaxFlightAltitude = 22;  // m above the target and above a waypoint
  float MaxAcceleration = 0.5f;                          // of the stick, forwards and backwards
  engine::Vec3 ShiftingShotRobot{0, 3.1f, 0};
  void Fields(engine::Archive& a);
};

class PoliceHelicopter : public engine::Component, public PoliceHelicopterSettings {
 public:
  PoliceHelicopter(const PoliceHelicopterSettings& settings, VehicleWeaponView& weapon,
                   weapons::WeaponFollower& follower, weapons::LaserLine& laser)
      : PoliceHelicopterSettings(settings), Weapon(weapon), WeaponFollower(follower), LaserLine(laser) {}

  VehicleWeaponView& Weapon;
  weapons::WeaponFollower& WeaponFollower;
  weapons::LaserLine& LaserLine;
};

}  // namespace vehicles
