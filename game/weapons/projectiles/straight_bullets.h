#pragma once
// What flies straight at the point that was aimed at, and does not explode.

#include "game/weapons/projectiles/throwable_bullet.h"

namespace weapons {

// Hurts what it hits, and is gone.
class Bullet : public FlyingBullet {
 public:
  using FlyingBullet::FlyingBullet;
  void Fire(engine::Vec3 hitPoint) override { LaunchAt(hitPoint); }
  void OnContactEnter(const engine::Contact& contact) override;

 protected:
  float LifeTime() const override { return 3; }
};

// Sticks in what it hurts, and rides along with it for a while.
class Shuriken : public FlyingBullet {
 public:
  using FlyingBullet::FlyingBullet;
  void Prepare() override;
  void Fire(engine::Vec3 hitPoint) override { LaunchAt(hitPoint); }
  void OnContactEnter(const engine::Contact& contact) override;

 protected:
  float LifeTime() const override { return _isCollided ? 5.5f : 3.5f; }
};

// Bursts over what it hits.
class PumpkinThrowable : public FlyingBullet {
 public:
  using FlyingBullet::FlyingBullet;
  void Prepare() override;
  void Fire(engine::Vec3 hitPoint) override { LaunchAt(hitPoint); }
  void OnContactEnter(const engine::Contact& contact) override;

 protected:
  float LifeTime() const override { return 3.5f; }
};

}  // namespace weapons
