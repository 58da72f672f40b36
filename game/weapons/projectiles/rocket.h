#pragma once

#include "game/weapons/projectiles/throwable_bullet.h"

namespace weapons {

// Flies straight at the point that was aimed at, or steers there on a curve (RocketCurve): it climbs, turns
// towards the point, and dives on it.
class Rocket : public FlyingBullet {
 public:
  static constexpr float AngleThreshold = 0.1f;      // degrees
  static constexpr float TargetProximity = 2;        // m
  static constexpr float TargetCheckDistance = 500;  // m
  static constexpr float RayOffset = 2.5f;           // m: clear of whoever fires it

  using FlyingBullet::FlyingBullet;

  void Prepare() override;
  void Fire(engine::Vec3 targetPosition) override;
  void SetTargetPoint(engine::Vec3 targetPosition);  // the first thing on the way there

  void OnFixedUpdate() override;
  void OnContactEnter(const engine::Contact& contact) override;
  void OnTriggerEnter(engine::Collider& other) override;

 protected:
  float LifeTime() const override { return 3.5f; }
  void OnLifeEnded() override { Burst(); }

 private:
  void Climb(float seconds);
  void Steer(float seconds);
  void PitchTowards(float pitch, float mostDegrees);
  void Burst();

  engine::Vec3 _targetPoint;
  float _angleUpwardRotation = 0;  // degrees of this climb
  float _speedMultiplier = 1, _speedAdjuster = 0;
  bool _isTurningUp = false, _isTargetFound = false;
};

}  // namespace weapons
