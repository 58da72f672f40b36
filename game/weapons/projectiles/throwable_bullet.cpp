/*
 * Carries a pooled projectile through one life: Init binds it to weapon, attacker and pool entry
 * and holds it still, a launch frees its body, and Release gives the entry back. A subclass's Fire
 * chooses between a straight launch and a lob, and OnUpdate counts the age only while _isFired is
 * set. In flight its collider ignores the attacker's colliders, and Release undoes that because
 * the same object will be fired again. FlyingBullet adds a ray test before the physics step and a
 * filter that accepts one hit per life.
 */
#include "game/weapons/projectiles/throwable_bullet.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/particles.h"
#include "engine/render/trail.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/scene/markers/virtual_values.h"
#include "game/scene/objects/pool_handler.h"
#include "game/state/inventory/items.h"
#include "game/weapons/projectiles/projectile_data.h"

namespace weapons {

using engine::Node;
using engine::Vec3;

constexpr float kAttackerReach = 12;  // m around the start: all of an aircraft

// Prepare comes last because it needs the fresh rb: without one, SetSolid returns at once.
void ThrowableBullet::Init(state::WeaponObject* weapon, scene::DamageHandler* damageHandler,
                           scene::PooledObject& entry, scene::IAttackerProvider* attacker) {
  Weapon = weapon;
  DamageHandler = damageHandler;
  _item = entry;
  Attacker = attacker;
  rb = GetNode().GetComponent<engine::RigidBody>();
  col = GetNode().GetComponent<engine::Collider>();
  Prepare();
}

void ThrowableBullet::Prepare() {
  _isFired = _isCollided = false;
  // A tween still running would overwrite the scale set next.
  _growing.Stop();
  GetNode().SetLocalScale(Vec3::One());
  SetTrail(false);
  SetSolid(false);
}

// Both members are emptied before they are used. Should the pool switch the node off,
// FlyingBullet::OnDisabled calls this again and finds nothing left to do.
void ThrowableBullet::Release() {
  engine::Ref<scene::PooledObject> item = std::exchange(_item, {});
  Attacker.Clear();
  _isFired = false;
  for (const auto& other : std::exchange(_ignored, {})) {
    if (other) engine::ThePhysics().IgnoreCollision(*col, *other, false);
  }
  if (item) item->Release();
}

void ThrowableBullet::OnUpdate() {
  if (!_isFired) return;
  _age += engine::TheClock().DeltaTime();
  // By default the life is infinite and this never holds; a coin's ends after 30.5 s.
  if (_age >= LifeTime()) OnLifeEnded();
}

// --- flight ---

void ThrowableBullet::Grow() {
  GetNode().SetLocalScale({});
  _growing = engine::TweenLocalScale(GetNode(), {}, Vec3::One(),
                                     {.duration = ShowingDuration, .ease = engine::ease::OutBack});
}

// The layer must be set before PassThroughAttacker, which derives its search mask from it.
// SetSolid zeroes the velocity and turns gravity off, so callers set both after this returns.
void ThrowableBullet::Launch() {
  Node& node = GetNode();
  // Thrown within the 0.2 s of growing, it would otherwise go on changing size in flight.
  _growing.Stop();
  node.SetParent(nullptr);
  node.SetLocalScale(Vec3::One());
  node.SetLayerOfAll(core::TagsLayers::LayerIndex(core::TagsLayers::LayerBullet));
  _isFired = true;
  _age = 0;
  SetTrail(true);
  SetSolid(true);
  PassThroughAttacker();
}

void ThrowableBullet::LaunchAt(Vec3 hitPoint) {
  Vec3 direction = (hitPoint - GetNode().Position()).Normalized();
  // A target at its own position gives no direction: it keeps its rotation and starts without
  // speed.
  if (direction != Vec3()) GetNode().SetRotation(engine::Quat::LookRotation(direction));
  Launch();
  rb->SetVelocity(direction * _data.velocitySpeed);
}

void ThrowableBullet::Lob(float force) {
  // At the default force of 100 this is 100 forwards and 40 upwards, about 22 degrees above where
  // it points.
  Vec3 impulse = (GetNode().Forward() + GetNode().Up() * ThrowUpwardPercent) * force;
  Launch();
  rb->SetUsesGravity(true);
  rb->AddForce(impulse, engine::ForceMode::Impulse);
}

// Resets the motion both ways, so that neither speed nor drag is left over from an earlier flight.
// Without a body the collider is not touched either.
void ThrowableBullet::SetSolid(bool solid) {
  if (!rb) return;
  rb->SetEnabled(solid);
  col->SetEnabled(solid);
  rb->SetUsesGravity(false);
  rb->SetDrag(0);
  rb->SetVelocity({});
  rb->SetAngularVelocity({});
}

void ThrowableBullet::SetTrail(bool on) {
  for (auto* trail : GetNode().GetBelow<engine::TrailRenderer>(true)) trail->SetEnabled(on);
  auto* particles = GetNode().GetFirstBelow<engine::ParticleSystem>(true);
  if (!particles) return;
  particles->Clear();
  on ? particles->Play() : particles->StopEmitting();
}

// By the time that it hears of a contact, it may have bounced off.
void ThrowableBullet::StickAt(const engine::Contact& contact) {
  const engine::ContactPoint& touch = contact.points[0];
  SetSolid(false);
  SetTrail(false);
  // With a thickness of 0.1 m at scale 1, its middle lies 0.05 - 0.02 = 0.03 m off the surface.
  GetNode().SetPosition(touch.point +
                        touch.normal * (_data.Thickness() * GetNode().Scale().y / 2 - ParentingOffset));
}

// --- the attacker ---

// To overlook the contact would not do: it would have bounced off him already.
void ThrowableBullet::PassThroughAttacker() {
  if (!col || !Attacker) return;
  engine::Physics& physics = engine::ThePhysics();
  engine::LayerMask movers = physics.CollidingLayers(GetNode().layer) & ~core::TagsLayers::GetGroundLayers();
  for (const engine::Found& found : physics.OverlapSphere(GetNode().Position(), kAttackerReach, movers)) {
    if (!IsAttacker(found.node)) continue;
    physics.IgnoreCollision(*col, *found.collider);
    // Kept for Release, or the next life would still pass through these colliders.
    _ignored.emplace_back(found.collider);
  }
}

Node* ThrowableBullet::AttackerNode() const { return Attacker ? Attacker->GetAttacker() : nullptr; }
bool ThrowableBullet::IsAttackerGone() const { return AttackerNode() == nullptr; }

bool ThrowableBullet::IsAttacker(Node* node) const {
  return Attacker && node && Attacker->IsAttacker(scene::VirtualValues::GetTransform(node));
}

// --- harm ---

void ThrowableBullet::DamageByWeapon(const engine::Contact& contact) const {
  if (!Weapon || !DamageHandler) return;
  Vec3 direction = -contact.relativeVelocity.Normalized();  // as it flew before the impact
  DamageHandler->TryDamageByWeapon(contact.other.collider, Weapon->weaponDamage, Weapon->weaponForce,
                                   direction, contact.points[0].point, Weapon->GetHitEffect(),
                                   Attacker.Get());
}

void ThrowableBullet::ExplodeHere() {
  // Position and attacker are read before Release, which clears Attacker.
  Vec3 position = GetNode().Position();
  Node* attacker = AttackerNode();
  Release();  // first, or the blast would find its body
  if (DamageHandler) DamageHandler->TryDamageByExplosion(position, attacker, _data.explosionType);
}

// Physics sweeps it only against what would stop it, and somebody who stands merely reports contacts: it would leap
// over him between two steps. So the step in which it would pass him begins at his skin.
void FlyingBullet::OnFixedUpdate() {
  if (!_isFired || _isCollided || !rb) return;
  engine::Physics& physics = engine::ThePhysics();
  // At 100 m/s and a step of 0.02 s the ray is 2 m long.
  const Vec3 way = rb->Velocity() * engine::TheClock().FixedDeltaTime();
  engine::Hit hit;
  if (!physics.Raycast(rb->Position(), way, way.Length(), physics.CollidingLayers(GetNode().layer), &hit))
    return;
  // Anything else that it hits is left to the physics step.
  if (hit.body && hit.body->OnlyReportsContacts() && !IsAttacker(hit.node)) GetNode().SetPosition(hit.point);
}

// A contact that arrives after Release is refused, since _isFired is off and the attacker cleared.
// Prepare makes it ready to accept again.
bool FlyingBullet::AcceptHit(Node* other) {
  if (!_isFired || _isCollided || !HasAttacker() || IsAttacker(other)) return false;
  _isCollided = true;
  return true;
}

}  // namespace weapons
