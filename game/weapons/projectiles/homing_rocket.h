#pragma once

#include "game/weapons/projectiles/throwable_bullet.h"

namespace weapons {

// Starts along its nose, turns towards its target for a while, and then flies straight on. It is not seen
// before it is fired, and needs no weapon.
class HomingRocket : public FlyingBullet {
 public:
  using FlyingBullet::FlyingBullet;

  void SetTarget(engine::Node* target) { _target = target; }  // between Init and Fire
  float Speed() const;                                        // m/s

  void Prepare() override;
  void Fire(engine::Vec3 hitPoint) override;
  void OnFixedUpdate() override;
  void OnContactEnter(const engine::Contact& contact) override;

 protected:
  float LifeTime() const override { return 5.5f; }
  void OnLifeEnded() override { ExplodeHere(); }

 private:
  void SetVisible(bool visible) const;

  engine::Ref<engine::Node> _target;
  float _homingTimer = 0;  // seconds left
};

}  // namespace weapons
