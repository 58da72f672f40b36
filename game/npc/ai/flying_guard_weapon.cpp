#include "game/npc/ai/flying_guard_weapon.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/npc/brain/npc_brain.h"
#include "game/scene/damage/i_target_position_modifier.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/features/weapons/i_vehicle_weapon.h"
#include "game/weapons/targeting/weapon_follower.h"

namespace npc {

using engine::Node;
using engine::Vec3;

FlyingGuardWeapon::FlyingGuardWeapon(NpcBrain& brain, weapons::WeaponFollower& follower,
                                     vehicles::IVehicleWeapon& weaponView, Node& muzzle)
    : _brain(brain), _follower(follower), _weaponView(weaponView), _muzzle(muzzle) {}

void FlyingGuardWeapon::SetTarget(Node* target) { _targetOverride = target; }
Node* FlyingGuardWeapon::GetAttacker() const { return &_brain.GetNode(); }
bool FlyingGuardWeapon::IsAttacker(const Node* node) const { return node && node->IsBelow(_brain.GetNode()); }

bool FlyingGuardWeapon::TryBind() {
  auto* game = scene::GamePlayHandler::Instance;
  if (_initialized || !game || !game->DamageHandler) return _initialized;
  _weaponView.Init(game->DamageHandler, this, game->EffectsHandler);
  _weaponView.Charge();
  return _initialized = true;
}

Vec3 FlyingGuardWeapon::TrackAimPoint(Node& target) {
  bool isNew = _target != &target;
  if (isNew) {
    _target = target;
    _targetModifier = target.GetComponent<scene::ITargetPositionModifier>();
    _targetVelocity = {};
  }
  Vec3 point = _targetModifier && _targetModifier->IsAlive()
                   ? _targetModifier->GetTargetPosition(_muzzle.Position())
                   : target.Position() + Vec3::Up() * aiming.fallbackHeight;
  if (!isNew) {
    float delta = engine::TheClock().DeltaTime();
    Vec3 velocity = (point - _lastAimPoint) / std::max(delta, 0.0001f);
    if (velocity.Length() > MaxTrackedSpeed) velocity = {};
    _targetVelocity = Vec3::Lerp(_targetVelocity, velocity, aiming.velocitySmoothing * delta);
  }
  return _lastAimPoint = point;
}

void FlyingGuardWeapon::OnUpdate() {
  if (!TryBind()) return;
  Node* target = _targetOverride ? _targetOverride.Get() : _brain.CurrentTarget();
  if (_brain.IsDead() || !target || Vec3::Distance(target->Position(), GetNode().Position()) > aiming.range) {
    _follower.FollowTarget({});
    _target.Clear();
    return;
  }
  Vec3 point = TrackAimPoint(*target);
  float leadTime = Vec3::Distance(_muzzle.Position(), point) / aiming.projectileSpeed;
  _follower.FollowTarget(point + _targetVelocity * leadTime);
  if (_follower.HasWeaponAlignedWithTarget) _weaponView.Fire();
}

}  // namespace npc
