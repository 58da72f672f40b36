/*
 * Each update either engages the player or follows the path, as CanShoot decides. Engaging stops
 * the tank, points the turret and fires once it is aligned; nothing happens until Init has given a
 * turret.
 */
#include "game/vehicles/features/ai/tank_driver_brain.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/weapons/targeting/weapon_follower.h"

namespace vehicles {

using engine::Vec3;

void TankDriverBrain::Init(TankTurret& turret, scene::DamageHandler* damageHandler,
                           scene::EffectsHandler* effectsHandler) {
  _turret = turret;
  turret.Weapon.Init(damageHandler, &turret, effectsHandler);
  turret.Weapon.Charge();
}

void TankDriverBrain::Update(float deltaTime) {
  if (!_turret) return;
  if (CanShoot()) return Engage(deltaTime);
  _turret->WeaponFollower.FollowTarget({});
  FollowPath(deltaTime);
}

bool TankDriverBrain::CanShoot() {
  Vec3 target = _player.Position();
  float distance = Vec3::Distance(CurrentPosition, target), now = engine::TheClock().Time();
  // Range and being wanted are checked at each call, so he ceases fire at once.
  if (distance > _turret->MaxShotDistance || !_player.IsWanted()) return _canShoot = false;
  // The ray is cast once per ShootCheckInterval; in between the last answer stands. A player who
  // comes back into range therefore waits for the next look.
  if (now < _nextShootCheckTime) return _canShoot;
  _nextShootCheckTime = now + _turret->ShootCheckInterval;
  Vec3 gun = _turret->Weapon.GetNode().Position();
  auto obstacles = engine::LayerMask(_turret->CheckObstacleLayerMask.mask);
  return _canShoot = !engine::ThePhysics().Raycast(gun, target - gun, distance, obstacles);
}

void TankDriverBrain::Engage(float deltaTime) {
  _turret->WeaponFollower.FollowTarget(_player.AimPoint(_turret->ShiftingShotRobot));
  Stop();
  Input.SetSteering(0);  // on its tracks it would go on turning on the spot
  if (_turret->WeaponFollower.HasWeaponAlignedWithTarget) _turret->Weapon.Fire();
  CheckOverturnState(deltaTime);
}

}  // namespace vehicles
