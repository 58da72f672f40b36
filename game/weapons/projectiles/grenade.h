#pragma once
// What explodes when its time has come, wherever it is by then.

#include "game/weapons/projectiles/throwable_bullet.h"

namespace weapons {

class Grenade : public ThrowableBullet {
 public:
  static constexpr float ExplosionDelay = 3;  // seconds
  using ThrowableBullet::ThrowableBullet;
  void Fire(engine::Vec3) override { Lob(); }

 protected:
  float LifeTime() const override { return ExplosionDelay; }
  void OnLifeEnded() override { ExplodeHere(); }
};

// Stays where it is let go: a robot's stomp.
class Explosion : public ThrowableBullet {
 public:
  static constexpr float ExplosionDelay = 0.3f;  // seconds
  using ThrowableBullet::ThrowableBullet;
  void Fire(engine::Vec3) override { Launch(); }

 protected:
  float LifeTime() const override { return ExplosionDelay; }
  void OnLifeEnded() override { ExplodeHere(); }
};

}  // namespace weapons
