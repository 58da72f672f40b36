#include "game/weapons/projectiles/straight_bullets.h"

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "game/scene/damage/damage_handler.h"

namespace weapons {

void Bullet::OnContactEnter(const engine::Contact& contact) {
  if (!AcceptHit(contact.other.node)) return;
  if (!IsAttackerGone()) DamageByWeapon(contact);
  Release();
}

void Shuriken::Prepare() {
  FlyingBullet::Prepare();
  Grow();
}

void Shuriken::OnContactEnter(const engine::Contact& contact) {
  if (!AcceptHit(contact.other.node)) return;
  StickAt(contact);
  GetNode().SetParent(&contact.other.collider->GetNode());
  DamageByWeapon(contact);
}

void PumpkinThrowable::Prepare() {
  FlyingBullet::Prepare();
  Grow();
}

// A house or a street has its origin far from where it was hit.
void PumpkinThrowable::OnContactEnter(const engine::Contact& contact) {
  if (!AcceptHit(contact.other.node)) return;
  engine::Vec3 position =
      contact.other.body ? contact.other.collider->GetNode().Position() : contact.points[0].point;
  engine::Node* attacker = AttackerNode();
  Release();
  if (DamageHandler) DamageHandler->TryDamageByPumpkin(position, attacker);
}

}  // namespace weapons
