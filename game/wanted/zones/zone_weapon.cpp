#include "game/wanted/zones/zone_weapon.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/scene/markers/view.h"

namespace wanted {

using engine::Vec3;

void ZoneWeapon::Shoot(Vec3 target) {
  const float now = engine::TheClock().Time();
  const Vec3 muzzle = _view->Position();
  if (Vec3::Distance(muzzle, target) > _view->MaxShootingDistance || now < _delay) return;
  if (scene::View::IsViewBlocked(muzzle, target, _obstaclesMask)) return;

  const engine::Quat aim = engine::Quat::LookRotation(target - muzzle);
  _view->GetNode().SetRotation(aim);
  if (_view->shotSound) _view->shotSound->Play();
  auto& entry = _bullets.Pool(*_view->Bullet);
  weapons::ThrowableBullet& bullet = entry.GetItem();
  bullet.Init(_view->Weapon, &_damageHandler, entry, _view.Get());
  bullet.GetNode().SetPose(muzzle, aim);
  bullet.Fire(target);
  _delay = now + _view->ShootingRate;
}

}  // namespace wanted
