#pragma once
// The place in a hand or a launcher where the next projectile waits, taken from a pool of its own.

#include <memory>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class Template;
}
namespace scene {
class DamageHandler;
class IAttackerProvider;
template <class T>
class PoolHandler;
template <class T>
class PooledItem;
}  // namespace scene

namespace weapons {

class ItemManager;
class ThrowableBullet;

class Throwable : public engine::Component {
 public:
  explicit Throwable(const engine::Template* projectile);
  ~Throwable() override;

  void Init(state::WeaponObject* weapon, scene::DamageHandler* damageHandler,
            scene::IAttackerProvider* attacker, ItemManager& itemManager);
  bool IsCharged() const;
  void Charge();  // nothing while its node is off
  void Fire();    // towards what the crosshair rests on
  engine::Vec3 GetHitPoint() const;

 protected:
  virtual void OnFired(ThrowableBullet& bullet) { (void)bullet; }

 private:
  void KeepOnThisSideOfWalls(engine::Node& bullet) const;

  const engine::Template* _projectile;
  state::WeaponObject* _weaponItem = nullptr;
  scene::DamageHandler* _damageHandler = nullptr;
  scene::IAttackerProvider* _attacker = nullptr;
  ItemManager* _itemManager = nullptr;
  std::unique_ptr<scene::PoolHandler<ThrowableBullet>> _bullets;
  engine::Ref<scene::PooledItem<ThrowableBullet>> _lastBullet;
};

}  // namespace weapons
