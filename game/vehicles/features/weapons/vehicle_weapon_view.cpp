/*
 * Keeps a weapon loaded with one pooled projectile and turns it into shots. Charge hangs a
 * projectile on the weapon's node; Fire checks cooldown and charge, sets the next cooldown and
 * starts FireSeries, which calls Shoot for each shot. Shoot sends the projectile to the point that
 * AimFor picks and calls Charge again, so that the series finds its next one. They share
 * _lastBullet, which refers to what is on the mount. Init has to come before Charge, which does
 * nothing until then.
 */
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "game/npc/brain/npc_targets.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/scene/effects/effects_handler.h"
#include "game/state/inventory/items.h"
#include "game/weapons/projectiles/homing_rocket.h"

namespace vehicles {

using engine::Node;
using engine::TheClock;
using engine::TheRandom;
using engine::Vec3;
using weapons::ThrowableBullet;

namespace {

// Refs instead of plain pointers, because the lists are kept in _bulletParts and their users test
// each entry before touching it.
template <class T>
std::vector<engine::Ref<T>> AllBelow(const Node& node) {
  std::vector<T*> found = node.GetBelow<T>(true);
  return {found.begin(), found.end()};
}

}  // namespace

void VehicleWeaponSettings::Fields(engine::Archive& a) {
  a("weaponItem", weaponItem, engine::MayBeMissing)("bulletTemplate", bulletTemplate)("fireEffect",
                                                                                      fireEffect);
  a("isSecondary", isSecondary)("typeId", typeId)("spread", spread);
  a("minFireDelay", minFireDelay)("maxFireDelay", maxFireDelay)("shotSeries", shotSeries);
  a("minFireSeriesDelay", minFireSeriesDelay)("maxFireSeriesDelay", maxFireSeriesDelay);
  a("isHoming", isHoming)("hideCharged", hideCharged);
}

VehicleWeaponView::VehicleWeaponView(const VehicleWeaponSettings& settings, Node& target, Node& muzzle)
    : _settings(settings), _target(target), _muzzle(muzzle) {}

// May be called again for a new gunner. It does not charge: after a change of attacker, Charge has
// to follow to put up a projectile that carries the new one.
void VehicleWeaponView::Init(scene::DamageHandler* damageHandler, scene::IAttackerProvider* attacker,
                             scene::EffectsHandler* effectsHandler) {
  // What the last gunner has left on the mount would be credited to him.
  if (IsCharged() && _attacker != attacker) _lastBullet->GetItem().Release();
  _damageHandler = damageHandler;
  _attacker = attacker;
  _effectsHandler = effectsHandler;
  _initialized = true;
}

void VehicleWeaponView::IgnoreOwnerColliders(std::vector<engine::Ref<engine::Collider>> colliders) {
  _ownerColliders = std::move(colliders);
}

// A projectile can be released or die while it is still on the mount, so a set _lastBullet alone
// proves nothing.
bool VehicleWeaponView::IsCharged() const {
  return _lastBullet && _lastBullet->IsSpawned() && _lastBullet->IsAlive();
}

float VehicleWeaponView::CooldownLeft() const { return std::max(_delay - TheClock().Time(), 0.0f); }

void VehicleWeaponView::Charge() {
  if (!_settings.bulletTemplate || !_initialized || IsCharged() || GetNode().IsBeingDestroyed()) return;
  auto& entry = _bullets.Pool(*_settings.bulletTemplate);
  _lastBullet = entry;
  ThrowableBullet& bullet = entry.GetItem();
  bullet.Init(_settings.weaponItem, _damageHandler.Get(), entry, _attacker.Get());
  bullet.GetNode().SetParent(&GetNode(), false);
  // Right on the weapon's node, whatever pose the projectile came with.
  bullet.GetNode().SetLocalPose({}, {});
  if (_settings.hideCharged) SetVisible(bullet, false);
}

// --- firing ---

void VehicleWeaponView::Fire() {
  if (!IsReady() || !IsCharged() || !IsActive()) return;
  // Counts from the first shot, not the last: with a delay of 1 s and five shots 0.12 s apart,
  // 0.48 s of it have passed when the last one leaves.
  _delay = TheClock().Time() + TheRandom().Range(_settings.minFireDelay, _settings.maxFireDelay);
  StartCoroutine(FireSeries());
  onFireStart();
}

engine::Routine VehicleWeaponView::FireSeries() {
  for (int shot = 0; shot < _settings.shotSeries; ++shot) {
    // Asked before each shot, since Shoot may have been unable to recharge. The series then ends
    // without onFire.
    if (!IsCharged()) co_return;
    Shoot(_lastBullet->GetItem());
    float pause = TheRandom().Range(_settings.minFireSeriesDelay, _settings.maxFireSeriesDelay);
    // The last shot has its pause too, so onFire comes after it: five shots with 0.12 s each end
    // 0.6 s after Fire.
    if (pause > 0) co_yield engine::Wait::Seconds(pause);
  }
  onFire();
}

void VehicleWeaponView::Shoot(ThrowableBullet& bullet) {
  bullet.GetNode().SetParent(nullptr);
  if (_settings.hideCharged) SetVisible(bullet, true);
  bullet.Fire(AimFor(bullet));
  for (const auto& own : PartsOf(bullet).colliders) {
    for (const auto& owners : _ownerColliders) {
      if (own && own->IsActive() && owners) engine::ThePhysics().IgnoreCollision(*own, *owners);
    }
  }
  // Must come before Charge: the projectile in flight is still spawned and alive, so IsCharged
  // would hold and nothing new would be put up.
  _lastBullet.Clear();
  npc::NpcTargets::MakeNoise(_muzzle->Position());
  if (_effectsHandler && _settings.fireEffect != core::EffectName::None)
    _effectsHandler->PlayEffect(_settings.fireEffect, _muzzle->Position(), _muzzle->Rotation());
  Charge();
}

Vec3 VehicleWeaponView::AimFor(ThrowableBullet& bullet) const {
  auto* rocket = _settings.isHoming ? dynamic_cast<weapons::HomingRocket*>(&bullet) : nullptr;
  if (rocket && _currentTarget) {
    rocket->SetTarget(_currentTarget.Get());
    return _currentTarget->Position();
  }
  // The offset is in metres across the aim node, not an angle: a spread of 2 is about 2.3 degrees
  // for an aim 50 m away, and more for a nearer one.
  engine::Vec2 off = TheRandom().InsideCircle() * _settings.spread;
  return _target->Position() + _target->Up() * off.y + _target->Right() * off.x;
}

// --- projectiles ---

void VehicleWeaponView::SetVisible(ThrowableBullet& bullet, bool visible) {
  const BulletParts& parts = PartsOf(bullet);
  // Cleared on showing, so that what they gave off on the mount does not appear with the shot.
  for (const auto& particles : parts.particles) {
    if (particles && visible) particles->Clear();
  }
  for (const auto& renderer : parts.renderers) {
    if (renderer) renderer->SetEnabled(visible);
  }
}

const VehicleWeaponView::BulletParts& VehicleWeaponView::PartsOf(ThrowableBullet& bullet) {
  const Node& node = bullet.GetNode();
  // Searched once for each projectile node and then looked up, so parts added to a projectile
  // later are not noticed.
  auto [found, isNew] = _bulletParts.try_emplace(node.ObjectId());
  if (isNew) {
    found->second = {AllBelow<engine::MeshRenderer>(node), AllBelow<engine::ParticleSystem>(node),
                     AllBelow<engine::Collider>(node)};
  }
  return found->second;
}

}  // namespace vehicles
