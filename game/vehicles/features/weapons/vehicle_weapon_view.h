#pragma once
// A weapon on a mount: of a vehicle, a pet, a guard. It keeps one projectile ready at its own node and fires it, or a
// short series, at its aim node.
//
//   weapon.Init(damageHandler, attacker, effectsHandler);
//   weapon.Charge();
//   if (weapon.IsReady()) weapon.Fire();

#include <unordered_map>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/enums.h"
#include "game/scene/objects/pool_handler.h"
#include "game/vehicles/features/weapons/i_vehicle_weapon.h"

namespace engine {
class Archive;
class MeshRenderer;
class ParticleSystem;
}  // namespace engine
namespace weapons {
class ThrowableBullet;
}

namespace vehicles {

struct VehicleWeaponSettings {
  state::WeaponObject* weaponItem = nullptr;  // says what a bullet does; what explodes needs none
  const engine::Template* bulletTemplate = nullptr;
  core::EffectName fireEffect = core::EffectName::None;  // at the muzzle, for each shot
  bool isSecondary = false;
  int typeId = 0;                            // of a secondary one, as in IVehicleWeapon
  float spread = 0;                          // m around the aim node
  float minFireDelay = 0, maxFireDelay = 0;  // seconds from one series to the next
  int shotSeries = 1;
  float minFireSeriesDelay = 0, maxFireSeriesDelay = 0;  // seconds between its shots
  bool isHoming = false;                                 // homing rockets follow what SetTarget has named
  bool hideCharged = false;                              // a projectile is not seen before it is fired
  void Fields(engine::Archive& a);
};

class VehicleWeaponView : public engine::Component, public IVehicleWeapon {
 public:
  VehicleWeaponView(const VehicleWeaponSettings& settings, engine::Node& target, engine::Node& muzzle);

  engine::Event<> onFireStart, onFire;  // the second after a series that was not cut short

  void Init(scene::DamageHandler* damageHandler, scene::IAttackerProvider* attacker,
            scene::EffectsHandler* effectsHandler) override;
  void Charge() override;
  void Fire() override;
  bool IsSecondary() const override { return _settings.isSecondary; }
  int GetTypeId() const override { return _settings.typeId; }
  float CooldownLeft() const override;
  bool IsCharged() const;
  bool IsReady() const { return CooldownLeft() <= 0; }

  engine::Node& Muzzle() const { return *_muzzle; }
  void SetTarget(engine::Node* target) { _currentTarget = target; }  // null: none
  // Its projectiles pass through these, besides what their attacker calls his own.
  void IgnoreOwnerColliders(std::vector<engine::Ref<engine::Collider>> colliders);

  void OnDestroyed() override { _bullets.DestroyAll(); }

 private:
  struct BulletParts {
    std::vector<engine::Ref<engine::MeshRenderer>> renderers;
    std::vector<engine::Ref<engine::ParticleSystem>> particles;
    std::vector<engine::Ref<engine::Collider>> colliders;
  };

  engine::Routine FireSeries();
  void Shoot(weapons::ThrowableBullet& bullet);
  engine::Vec3 AimFor(weapons::ThrowableBullet& bullet) const;
  void SetVisible(weapons::ThrowableBullet& bullet, bool visible);
  const BulletParts& PartsOf(weapons::ThrowableBullet& bullet);

  const VehicleWeaponSettings& _settings;
  const engine::Ref<engine::Node> _target, _muzzle;
  scene::PoolHandler<weapons::ThrowableBullet> _bullets;
  engine::Ref<scene::PooledItem<weapons::ThrowableBullet>> _lastBullet;  // the one on the mount
  std::vector<engine::Ref<engine::Collider>> _ownerColliders;
  std::unordered_map<int, BulletParts> _bulletParts;  // by the id of the projectile's node
  engine::Ref<scene::DamageHandler> _damageHandler;
  engine::Ref<scene::EffectsHandler> _effectsHandler;
  engine::Ref<scene::IAttackerProvider> _attacker;
  engine::Ref<engine::Node> _currentTarget;
  bool _initialized = false;
  float _delay = 0;  // game time before which it cannot fire again
};

}  // namespace vehicles
