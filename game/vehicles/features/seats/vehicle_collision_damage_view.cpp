/*
 * Turns the contacts of a vehicle into damage. Each new contact first goes to the physics bridge,
 * which also says whether it is a light one; then layer, cooldown and relative speed decide
 * whether it hurts. The attacker of a light contact is remembered only while the damage is dealt,
 * so IsLightContactDamage must be asked from within DoDamage.
 */
#include "game/vehicles/features/seats/vehicle_collision_damage_view.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/markers/virtual_values.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

namespace vehicles {

using engine::Vec3;
using scene::VirtualValues;

void VehicleCollisionDamageView::OnCreated() {
  _damage = GetNode().GetComponent<scene::IDamage>();
  _rigidbody = GetNode().GetComponent<engine::RigidBody>();
}

void VehicleCollisionDamageView::OnContactEnter(const engine::Contact& collision) {
  bool isLightContact = false;
  VehiclePhysicsBridge::ProcessCollision(_rigidbody.Get(), collision, isLightContact);
  const engine::Found& other = collision.other;
  float now = engine::TheClock().Time();
  if (!core::TagsLayers::IsVehicleDamageContainsLayer(other.layer)) return;
  if (now - _lastHitTime < CollisionTimeCooldown) return;
  _lastHitTime = now;

  Vec3 relative = VirtualValues::GetRelativeVelocity(other.node, collision);
  if (relative.Length() <= MinimumSpeed) return;
  // Only the part of the body's velocity along the relative velocity counts, capped at
  // MaximumSpeed.
  auto pointsFor = [direction = relative.Normalized()](const engine::RigidBody& body) {
    return std::min(Vec3::Dot(body.Velocity(), direction), MaximumSpeed) * DamagePerMeter;
  };
  // Without a body on the other side the vehicle's own speed counts: 20 m/s gives 13 points, a
  // fifth of that is 2.6, and 2 is dealt. Otherwise the other's speed and mass count: 1000 kg at
  // 10 m/s gives 13 times 6, so 78.
  if (!other.body) {
    Hurt(std::abs(int(std::floor(pointsFor(*_rigidbody) * StaticDamageMultiplier))), other.node, false);
  } else if (float points = pointsFor(*other.body); points >= 0) {
    // Its real weight: the virtual one is for people and props, who are killed and broken by far less.
    Hurt(int(std::ceil(other.body->Mass() / MassPerMultiplier)) * int(points), other.node, isLightContact);
  }
}

void VehicleCollisionDamageView::Hurt(int amount, engine::Node* attacker, bool isLightContact) {
  if (!_damage) return;
  // The former value is put back, also after an error, so that a crash within a crash does not
  // wipe the outer one's mark.
  auto before = std::exchange(_lightContactAttacker, isLightContact ? attacker : nullptr);
  try {
    _damage->DoDamage(amount, attacker, false);
  } catch (...) {
    _lightContactAttacker = before;
    throw;
  }
  _lightContactAttacker = before;
}

}  // namespace vehicles
