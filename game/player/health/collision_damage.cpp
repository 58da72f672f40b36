/*
 * Turns contacts with other bodies into damage to the health manager. OnContactEnter drops
 * contacts that have no body and those that IsIgnored excuses. What is left is scaled from force
 * to whole points, and has to pass a minimum and a pause since the last hit.
 */
#include "game/player/health/collision_damage.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/pets/body/pet_view.h"
#include "game/player/health/player_health.h"
#include "game/player/movement/collisions.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/markers/virtual_values.h"

namespace player {
namespace {

// Also a body that only stands in for the other one.
bool IsSameBody(engine::RigidBody& body, const engine::RigidBody* other) {
  return other && (&body == other || scene::VirtualValues::GetTransform(body.GetNode()) == &other->GetNode());
}

}  // namespace

void CollisionDamage::Init(HealthManager& health) { _health = health; }

// A new call replaces the previous vehicle and restarts the grace.
void CollisionDamage::IgnoreExitedVehicle(engine::RigidBody* body) {
  _exitedVehicle = body;
  _exitedVehicleUntil = engine::TheClock().Time() + exitedVehicleGrace;
}

bool CollisionDamage::IsIgnored(engine::RigidBody& body) const {
  if (body.GetNode().GetComponent<pets::PetView>()) return true;  // his own pet brushes past him
  if (engine::TheClock().Time() < _exitedVehicleUntil && IsSameBody(body, _exitedVehicle.Get())) return true;
  auto* collisions = GetNode().GetComponent<Collisions>();
  // The body he stands on can't hurt him, but just while he is grounded on it.
  return collisions && collisions->isGrounded && IsSameBody(body, collisions->GroundBody());
}

void CollisionDamage::OnContactEnter(const engine::Contact& contact) {
  if (!_health || !contact.other.body || IsIgnored(*contact.other.body)) return;
  float force = scene::DamageHandler::GetCollisionDamageForce(contact);
  // With a maxDamageForce of 1000 and a maxDamage of 50, a force of 300 comes to 15.
  int amount = scene::WholeDamage(force / maxDamageForce * float(maxDamage));
  float now = engine::TheClock().Time();
  if (force < minDamageForce || amount < 1 || now - _lastDamageTime < damageTimeout) return;
  // Set just for hits that count, so ignored knocks don't prolong the pause.
  _lastDamageTime = now;
  _health->Damage(amount, &contact.other.collider->GetNode());
}

}  // namespace player
