#pragma once

#include "game/weapons/projectiles/throwable_bullet.h"

namespace weapons {

// Clings to whatever it hits and rides along with it, until it is set off or taken back.
class RemoteMine : public ThrowableBullet {
 public:
  using ThrowableBullet::ThrowableBullet;

  bool Exploded() const { return _exploded; }
  void Prepare() override;
  void Fire(engine::Vec3 hitPoint) override;
  void Explode();  // once
  void ReleaseMine() { Release(); }

  void OnContactEnter(const engine::Contact& contact) override;
  void OnLateUpdate() override;

 private:
  // It is no child of its carrier, or it would go into the pool with a car.
  engine::Ref<engine::Node> _carrier;
  engine::Pose _onCarrier;
  bool _exploded = false;
};

}  // namespace weapons
