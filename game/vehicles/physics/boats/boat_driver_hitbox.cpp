/*
 * Keeps a hit box on an AI driver's hips and takes damage for him apart from the boat's own
 * health. Getting in and out switches the box, and getting in also restores the health. A fatal
 * hit records the kill, tells the listeners and then puts the driver out of his seat.
 */
#include "game/vehicles/physics/boats/boat_driver_hitbox.h"

#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/npc/model/skeleton.h"
#include "game/player/rigs/rig_universal.h"
#include "game/player/rigs/rigged_actor.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"

namespace vehicles {

using engine::Node;
using engine::Vec3;

namespace {

constexpr float kFollowTolerance = 0.05f;  // m
// Added in the frame of the node's parent, so the box doesn't lean with the driver's body.
constexpr Vec3 kHipsToCenter(0, 0.3f, -0.15f);

}  // namespace

bool BoatDriverHitbox::WasDriverKilled(const Node* boat, Node*& killer) {
  const auto* hitbox = boat ? boat->GetFirstBelow<BoatDriverHitbox>() : nullptr;
  // The attacker is given out only after a kill; a mere wound leaves killer null.
  const bool isKilled = hitbox && hitbox->_isKilled;
  killer = isKilled ? hitbox->GetLastAttacker() : nullptr;
  return isKilled;
}

Node* BoatDriverHitbox::GetLastAttacker() const { return _lastAttacker.Get(); }

void BoatDriverHitbox::OnCreated() {
  _collider = &GetNode().Require<engine::BoxCollider>();
  _collider->SetEnabled(false);
  _enterable = GetNode().GetInParents<VehicleEnterableView>();
  if (!_enterable) return;
  _enterable->OnEnter.Add(this, &BoatDriverHitbox::OnDriverChanged);
  _enterable->OnEnter.Add(this, &BoatDriverHitbox::ResetHealth);
  _enterable->OnExit.Add(this, &BoatDriverHitbox::OnDriverChanged);
}

void BoatDriverHitbox::OnDriverChanged() {
  _collider->SetEnabled(_enterable->IsDrivenByAI());
  // The next driver has another skeleton, so his hips are looked up afresh.
  _driverHips.Clear();
}

void BoatDriverHitbox::ResetHealth() {
  _isKilled = false;
  _health = maxHealth;
  OnReset();
}

bool BoatDriverHitbox::DoDamage(int amount, Node* attacker, bool) {
  // Health is 0 until somebody first gets in, so an empty boat refuses damage on that ground too.
  if (!_collider || !_collider->IsEnabled() || _isImmortal || IsDead()) return false;
  _lastAttacker = attacker;
  _health = std::max(0, _health - amount);
  OnDamaged();
  if (!IsDead()) return true;
  // Set before the event and the ejection, so that whoever reacts to them can already ask for the
  // killer.
  _isKilled = true;
  OnDead();
  _enterable->EjectDriver();
  return true;
}

Node* BoatDriverHitbox::FindHips() const {
  const auto* rig = _enterable->GetNode().GetComponent<player::RigUniversal>();
  const auto* bones = rig && rig->Actor ? rig->Actor->GetNode().GetFirstBelow<npc::Skeleton>() : nullptr;
  return bones ? &bones->Get(npc::Bone::Hips) : nullptr;
}

void BoatDriverHitbox::OnLateUpdate() {
  if (!_collider->IsEnabled()) return;
  // Tried again in each frame until the driver's model is there.
  if (!_driverHips) _driverHips = FindHips();
  if (!_driverHips) return;
  const Vec3 target = GetNode().Parent()->ToLocal(_driverHips->Position()) + kHipsToCenter;
  if (Vec3::Distance(target, GetNode().LocalPosition()) > kFollowTolerance)
    GetNode().SetLocalPosition(target);
}

}  // namespace vehicles
