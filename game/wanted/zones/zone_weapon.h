#pragma once
// A turret of a guarded zone.

#include "engine/scene/component.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/scene/objects/pool_handler.h"
#include "game/weapons/projectiles/throwable_bullet.h"

namespace engine {
class AudioSource;
}

namespace wanted {

// On the gun, which swings round to what it shoots at.
class ZoneWeaponView : public engine::Component, public scene::IAttackerProvider {
 public:
  state::WeaponObject* Weapon = nullptr;  // gives its shots their damage
  const engine::Template* Bullet = nullptr;
  float ShootingRate = 2;          // s between two shots
  float MaxShootingDistance = 40;  // m
  engine::Ref<engine::AudioSource> shotSound;

  engine::Vec3 Position() const { return GetNode().Position(); }
  engine::Node* GetAttacker() const override { return &GetNode(); }
  bool IsAttacker(const engine::Node* node) const override { return node == &GetNode(); }
};

class ZoneWeapon {
 public:
  ZoneWeapon(ZoneWeaponView& view, scene::DamageHandler& damageHandler, core::LayerMask obstacles)
      : _view(view), _damageHandler(damageHandler), _obstaclesMask(obstacles) {}

  // Unless the target is too far or hidden, or the last shot too recent.
  void Shoot(engine::Vec3 target);

 private:
  const engine::Ref<ZoneWeaponView> _view;
  scene::DamageHandler& _damageHandler;
  const core::LayerMask _obstaclesMask;
  scene::PoolHandler<weapons::ThrowableBullet> _bullets;
  float _delay = 0;  // game time of its next shot
};

}  // namespace wanted
