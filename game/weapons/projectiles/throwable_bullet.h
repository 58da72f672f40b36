#pragma once
// The base of all that is thrown or launched. Each kind is a template in content (projectile_data.h), and whoever
// fires one takes it from a pool of his own:
//
//   auto& entry = _pool.Pool(*rocketTemplate);             // scene::PoolHandler<ThrowableBullet>
//   ThrowableBullet& rocket = entry.GetItem();
//   rocket.Init(weapon, damageHandler, entry, attacker);   // it is held still now
//   rocket.GetNode().SetPose(muzzle, rotation);
//   rocket.Fire(target);                                   // it returns to the pool by itself

#include <limits>
#include <vector>

#include "engine/anim/tween.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace engine {
class RigidBody;
}
namespace scene {
class DamageHandler;
class IAttackerProvider;
class PooledObject;
}  // namespace scene

namespace weapons {

class ProjectileData;

class ThrowableBullet : public engine::Component {
 public:
  explicit ThrowableBullet(const ProjectileData& data) : _data(data) {}

  // The weapon may be missing for those that explode. The attacker must be a Tracked.
  void Init(state::WeaponObject* weapon, scene::DamageHandler* damageHandler, scene::PooledObject& entry,
            scene::IAttackerProvider* attacker);
  virtual void Prepare();                        // still, without a trail, and touching nothing
  virtual void Fire(engine::Vec3 hitPoint) = 0;  // what is lobbed or steers itself ignores the point
  void Release();                                // back to its pool; a second time does nothing

  bool IsFired() const { return _isFired; }
  bool IsAttackerGone() const;

  void OnUpdate() override;

 protected:
  static constexpr float ThrowForce = 100;  // N s, so its mass sets how far it flies
  static constexpr float ThrowUpwardPercent = 0.4f;
  static constexpr float ShowingDuration = 0.2f;   // seconds
  static constexpr float ParentingOffset = 0.02f;  // m that it sinks into what it sticks to

  // Seconds after Fire at which OnLifeEnded is called.
  virtual float LifeTime() const { return std::numeric_limits<float>::infinity(); }
  virtual void OnLifeEnded() { Release(); }

  void Grow();                           // from nothing to its size, in the hand
  void Launch();                         // leaves the hand, with its trail on and its body free
  void LaunchAt(engine::Vec3 hitPoint);  // and flies there
  void Lob(float force = ThrowForce);    // and falls, thrown forwards and upwards
  void SetSolid(bool solid);             // otherwise it stays where it is put, and touches nothing
  void SetTrail(bool on);
  void StickAt(const engine::Contact& contact);

  bool HasAttacker() const { return !Attacker.IsEmpty(); }
  bool IsAttacker(engine::Node* node) const;
  engine::Node* AttackerNode() const;  // null when he is gone
  void DamageByWeapon(const engine::Contact& contact) const;
  void ExplodeHere();  // and returns to its pool

  const ProjectileData& _data;
  engine::Ref<scene::IAttackerProvider> Attacker;
  engine::Ref<scene::DamageHandler> DamageHandler;
  state::WeaponObject* Weapon = nullptr;
  engine::RigidBody* rb = nullptr;  // these two are missing in one that does not move
  engine::Collider* col = nullptr;
  bool _isFired = false, _isCollided = false;
  float _age = 0;  // seconds since Fire

 private:
  void PassThroughAttacker();

  engine::Ref<scene::PooledObject> _item;
  engine::Tween _growing;
  std::vector<engine::Ref<engine::Collider>> _ignored;
};

// One that is of no use once it has been switched off, as it is when its launcher is put away.
class FlyingBullet : public ThrowableBullet {
 public:
  using ThrowableBullet::ThrowableBullet;
  void OnDisabled() override { Release(); }
  void OnFixedUpdate() override;

 protected:
  // The first thing that it meets in flight, the attacker apart; it counts as collided from then on.
  bool AcceptHit(engine::Node* other);
};

}  // namespace weapons
