#include "game/weapons/projectiles/homing_rocket.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/turning.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/weapons/projectiles/projectile_data.h"

namespace weapons {

using engine::Vec3;

float HomingRocket::Speed() const { return _data.velocitySpeed; }

void HomingRocket::SetVisible(bool visible) const { GetNode().Find("Visual")->SetActive(visible); }

void HomingRocket::Prepare() {
  FlyingBullet::Prepare();
  _target.Clear();
  _homingTimer = _data.homingDuration;
  SetVisible(false);
}

void HomingRocket::Fire(Vec3) {
  if (_isFired) return;
  Launch();
  rb->SetVelocity(GetNode().Forward() * Speed());
  SetVisible(true);
}

void HomingRocket::OnFixedUpdate() {
  FlyingBullet::OnFixedUpdate();
  if (!_isFired || _homingTimer <= 0) return;
  float seconds = engine::TheClock().DeltaTime();
  _homingTimer -= seconds;
  if (!_target) return;
  Vec3 forward = engine::TurnTowards(rb->Rotation().Forward(), _target->Position() - rb->Position(),
                                     _data.rotationSpeed * seconds * engine::kRadToDeg);
  GetNode().SetRotation(engine::Quat::LookRotation(forward));
  rb->SetVelocity(forward * Speed());
}

void HomingRocket::OnContactEnter(const engine::Contact& contact) {
  if (AcceptHit(contact.other.node)) ExplodeHere();
}

}  // namespace weapons
