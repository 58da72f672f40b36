#include "game/weapons/kit/throwable.h"

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/scene/objects/pool_handler.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/projectiles/throwable_bullet.h"

namespace weapons {

using engine::Node;

constexpr float kWallGap = 0.2f;  // m: room for the projectile itself

Throwable::Throwable(const engine::Template* projectile)
    : _projectile(projectile), _bullets(std::make_unique<scene::PoolHandler<ThrowableBullet>>()) {}
Throwable::~Throwable() = default;

void Throwable::Init(state::WeaponObject* weapon, scene::DamageHandler* damageHandler,
                     scene::IAttackerProvider* attacker, ItemManager& itemManager) {
  _weaponItem = weapon;
  _damageHandler = damageHandler;
  _attacker = attacker;
  _itemManager = &itemManager;
}

bool Throwable::IsCharged() const { return _lastBullet && _lastBullet->IsSpawned(); }

void Throwable::Charge() {
  if (!_itemManager || !_projectile || !GetNode().IsActive() || IsCharged()) return;
  auto& entry = _bullets->Pool(*_projectile);
  _lastBullet = entry;
  ThrowableBullet& bullet = entry.GetItem();
  Node& node = bullet.GetNode();
  node.SetParent(&GetNode(), false);
  node.SetLocalPose({}, {});
  node.SetLayerOfAll(GetNode().layer);
  bullet.Init(_weaponItem, _damageHandler, entry, _attacker);
}

void Throwable::Fire() {
  if (!IsCharged()) return;
  ThrowableBullet& bullet = _lastBullet->GetItem();
  _lastBullet.Clear();
  KeepOnThisSideOfWalls(bullet.GetNode());
  bullet.Fire(GetHitPoint());
  OnFired(bullet);
}

engine::Vec3 Throwable::GetHitPoint() const { return _itemManager->GetAimPoint(); }

// The hands are drawn over the world, and may well be inside of it.
void Throwable::KeepOnThisSideOfWalls(Node& bullet) const {
  const player::CameraRayCast& sight = *_itemManager->CameraRayCast;
  engine::Vec3 eye = _itemManager->GetNode().Position(), way = bullet.Position() - eye;
  engine::Hit hit;
  if (engine::ThePhysics().Raycast(eye, way, way.Length() + kWallGap, ~sight.raycastIgnoredLayers, &hit))
    bullet.SetPosition(eye + way.Normalized() * std::max(hit.distance - kWallGap, 0.0f));
}

}  // namespace weapons
