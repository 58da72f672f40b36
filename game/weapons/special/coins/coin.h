#pragma once

#include "engine/base/event.h"
#include "game/weapons/projectiles/throwable_bullet.h"

namespace weapons {

// Hurts the first thing that it hits, then lies there until the player walks over it.
class Coin : public FlyingBullet {
 public:
  using FlyingBullet::FlyingBullet;
  engine::Event<Coin&> OnPickedUpEvent;

  void Prepare() override;
  void Fire(engine::Vec3 hitPoint) override;
  void OnContactEnter(const engine::Contact& contact) override;
  void OnTriggerStay(engine::Collider& other) override;

 protected:
  float LifeTime() const override { return 30.5f; }
};

}  // namespace weapons
