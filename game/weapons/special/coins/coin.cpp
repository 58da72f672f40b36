#include "game/weapons/special/coins/coin.h"

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/damage/damage_handler.h"

namespace weapons {

constexpr float kSpentSpeed = 3;  // m/s after its hit, so that it drops where he can find it

void Coin::Prepare() {
  FlyingBullet::Prepare();
  Grow();
}

void Coin::Fire(engine::Vec3 hitPoint) {
  LaunchAt(hitPoint);
  rb->SetUsesGravity(true);
}

void Coin::OnContactEnter(const engine::Contact& contact) {
  if (!AcceptHit(contact.other.node)) return;
  rb->SetVelocity(engine::Vec3::ClampLength(rb->Velocity(), kSpentSpeed));
  GetNode().SetRotation({});
  DamageByWeapon(contact);
}

// Also while it stays: it may come to rest at his feet.
void Coin::OnTriggerStay(engine::Collider& other) {
  if (!_isFired || !_isCollided || !other.IsTrigger() || !DamageHandler) return;
  if (!DamageHandler->IsPlayer(other.GetNode().Parent())) return;
  OnPickedUpEvent(*this);
  Release();
}

}  // namespace weapons
