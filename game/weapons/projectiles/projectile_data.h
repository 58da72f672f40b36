#pragma once
// A projectile as content, and the template that makes it (content/weapons/projectiles.json):
//
//   { "ProjectileData": { "projectiles/tank_shell": { "kind": "Rocket", "model": "rocket", "velocitySpeed": 80 } } }

#include <string>

#include "engine/content/content.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/explosion.h"

namespace core {
class SoundsCatalog;
}

namespace weapons {

ENGINE_ENUM(ProjectileKind, Bullet, Shuriken, PumpkinThrowable, Explosion, Grenade, HomingRocket, Rocket,
            Coin, AutoMine, RemoteMine, FartMine, VomitMine, BalloonMine, DancingGrenade);

// How a rocket steers. Degrees and seconds; "adjusters" say how fast its flight follows its nose, and its nose
// the target.
struct RocketCurve {
  bool followCurve = false;
  float rotationSpeed = 100;
  float maxSpeedMultiplier = 1, minSpeedMultiplier = 0.25f, speedPowerFactor = 0.3f;
  float maxSpeedAdjuster = 100, minSpeedAdjuster = 5;
  float maxRotationAdjuster = 20, minRotationAdjuster = 5;
  bool isTurnsUpAtStart = false;  // climbs first
  float rotationSpeedUp = 80;     // of the climb, and of the dive at the end
  float maxAngleUpwardRotation = 30, minAngleUpwardRotation = 15;
  float maxTurnUpSpeedMultiplier = 1, minTurnUpSpeedMultiplier = 0.5f, turnUpSpeedPowerFactor = 0.5f;
  float maxTurnUpSpeedAdjuster = 50, minTurnUpSpeedAdjuster = 20;
  float maxTurnUpRotationAdjuster = 30, minTurnUpRotationAdjuster = 10;
  void Fields(engine::Archive& a);
};

class ProjectileData : public engine::Template {
 public:
  ProjectileData();

  ProjectileKind kind = ProjectileKind::Bullet;
  std::string model;     // a name of game/weapons/model; empty: nothing is seen
  engine::Vec3 spin;     // of the model in flight, degrees a second
  float mass = 0.2f;     // kg
  float radius = 0.06f;  // m, of the ball that collides
  engine::Vec3 box;      // m; when given, this collides in place of the ball
  float angularDrag = 0.05f, bounciness = 0;
  float velocitySpeed = 40;  // m/s, of what flies straight
  scene::ExplosionType explosionType = scene::ExplosionType::Grenade;

  engine::Color trailColor{1, 1, 1, 0};         // alpha 0: no streak
  float trailWidth = 0.06f, trailTime = 0.25f;  // m, seconds
  engine::Template* particles = nullptr;        // while it flies

  RocketCurve curve;
  float rotationSpeed = 12, homingDuration = 2;            // of a homing rocket: radians a second, seconds
  float detectionRadius = 1;                               // m, of a mine
  float explosionRadius = 10;                              // m, of a dancing grenade
  core::LayerSet explosionLayers;                          // what sets that off at a touch
  engine::ContentReference<core::SoundsCatalog> playlist;  // and what it plays

  bool IsBox() const { return box != engine::Vec3(); }
  float Thickness() const { return IsBox() ? box.y : radius * 2; }

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  void Build(engine::Node& node) const;
};

}  // namespace weapons
