#pragma once
// The weapons of a vehicle as a designer describes them (content/vehicles/armaments.json). A vehicle's record names
// one under "armament". Places are metres in the vehicle's shape.

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/tags_layers.h"
#include "game/vehicles/features/weapons/ai_gunnery.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"

namespace engine {
class Feedback;
}

namespace vehicles {

// How the shape's turret, which carries all mounts, is turned towards a target.
ENGINE_ENUM(TurretMotion, None, Level, Free);
// Which driver who is not the player can fire its first weapon.
ENGINE_ENUM(AiGunner, None, Tank, Helicopter);

struct WeaponMount {
  engine::Vec3 position;  // where a projectile starts
  float barrel = 0;       // m from there forwards to the muzzle
  VehicleWeaponSettings weapon;
  const engine::Feedback* feedback = nullptr;  // at the muzzle, once for each series
  void Fields(engine::Archive& a);
};

// The box in which targets are found for the player, as TargetFinder has it.
struct Sight {
  engine::Vec3 position;
  float pitch = 0;  // degrees downwards
  float range = 60, frontDistance = 3;
  engine::Vec2 size{12, 6};
  bool followCrosshair = false;
  float findTargetDelay = 0.25f;  // seconds
  core::LayerSet targets = core::TagsLayers::VehiclesLayer | core::TagsLayers::AICharacterLayer;
  core::LayerSet obstacles = core::TagsLayers::GroundLayers;
  void Fields(engine::Archive& a);
};

class Armament : public engine::Asset {
 public:
  std::vector<WeaponMount> mounts;  // primary weapons take turns in this order
  TurretMotion turret = TurretMotion::None;
  float rotationSpeed = 5;         // of the turret, as WeaponFollower has it
  engine::Vec3 restAim{0, 1, 60};  // where shots go while there is no target
  Sight sight;

  AiGunner gunner = AiGunner::None;
  TankTurretSettings tank;
  PoliceHelicopterSettings helicopter;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace vehicles
