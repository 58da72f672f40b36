#include "game/weapons/projectiles/rocket.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/math/turning.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/weapons/projectiles/projectile_data.h"

namespace weapons {

using core::TagsLayers;
using engine::Lerp;
using engine::Quat;
using engine::Vec3;

constexpr float kFlightIntoNothing = 3;  // seconds, when nothing lies ahead

void Rocket::Prepare() {
  FlyingBullet::Prepare();
  Grow();
}

void Rocket::Fire(Vec3 targetPosition) {
  const RocketCurve& curve = _data.curve;
  if (!curve.followCurve) return LaunchAt(targetPosition);
  _isTurningUp = curve.isTurnsUpAtStart;
  _angleUpwardRotation =
      engine::TheRandom().Range(curve.minAngleUpwardRotation, curve.maxAngleUpwardRotation);
  _isTargetFound = false;
  SetTargetPoint(targetPosition);
  Launch();
}

void Rocket::SetTargetPoint(Vec3 targetPosition) {
  Vec3 position = GetNode().Position(), direction = (targetPosition - position).Normalized();
  engine::Hit hit;
  if (engine::ThePhysics().Raycast(position + direction * RayOffset, direction, TargetCheckDistance,
                                   engine::LayerMask(TagsLayers::ShotLayers), &hit)) {
    _targetPoint = hit.point;
    _isTargetFound = true;
  } else if (!_isTargetFound) {
    _targetPoint = position + direction * (_data.velocitySpeed * kFlightIntoNothing);
  }
}

// --- steering ---

void Rocket::OnFixedUpdate() {
  FlyingBullet::OnFixedUpdate();
  if (!_isFired || !_data.curve.followCurve) return;
  float seconds = engine::TheClock().DeltaTime();
  _isTurningUp ? Climb(seconds) : Steer(seconds);
  Vec3 wanted = GetNode().Forward() * (_data.velocitySpeed * _speedMultiplier);
  rb->SetVelocity(engine::Slerp(rb->Velocity(), wanted, _speedAdjuster * seconds));
}

void Rocket::PitchTowards(float pitch, float mostDegrees) {
  Quat now = GetNode().Rotation();
  Vec3 angles = now.Euler();
  GetNode().SetRotation(Quat::RotateTowards(now, Quat::FromEuler(pitch, angles.y, angles.z), mostDegrees));
}

void Rocket::Climb(float seconds) {
  const RocketCurve& c = _data.curve;
  float top = 360 - _angleUpwardRotation;
  PitchTowards(top, c.rotationSpeedUp * seconds);
  float pitch = engine::Repeat(GetNode().Rotation().Euler().x, 360), t = pitch / _angleUpwardRotation;
  _speedMultiplier =
      Lerp(c.maxTurnUpSpeedMultiplier, c.minTurnUpSpeedMultiplier, std::pow(t, c.turnUpSpeedPowerFactor));
  _speedAdjuster = Lerp(c.maxTurnUpSpeedAdjuster, c.minTurnUpSpeedAdjuster, 1 - t);
  if (pitch <= top + AngleThreshold) _isTurningUp = false;
}

// The farther it has to turn, the slower it flies and the sharper it turns.
void Rocket::Steer(float seconds) {
  const RocketCurve& c = _data.curve;
  engine::Node& node = GetNode();
  Vec3 way = _targetPoint - node.Position();
  float t = Vec3::Angle(node.Forward(), way) / 180;
  _speedMultiplier = Lerp(c.maxSpeedMultiplier, c.minSpeedMultiplier, std::pow(t, c.speedPowerFactor));
  _speedAdjuster = Lerp(c.maxSpeedAdjuster, c.minSpeedAdjuster, 1 - t);
  if (way.Length() <= TargetProximity) return PitchTowards(90, c.rotationSpeedUp * seconds);
  float turn = Lerp(c.maxRotationAdjuster, c.minRotationAdjuster, 1 - t) * c.rotationSpeed * seconds;
  node.SetRotation(Quat::RotateTowards(node.Rotation(), Quat::LookRotation(way), turn));
}

// --- bursting ---

void Rocket::OnContactEnter(const engine::Contact& contact) {
  if (AcceptHit(contact.other.node)) Burst();
}

void Rocket::OnTriggerEnter(engine::Collider& other) {
  static const core::LayerSet projectileLayers =
      TagsLayers::MaskOf({TagsLayers::LayerDynamics, TagsLayers::LayerBullet});
  if (!col->IsTrigger() || other.IsTrigger() || projectileLayers.Contains(other.GetNode().layer)) return;
  if (AcceptHit(&other.GetNode())) Burst();
}

void Rocket::Burst() { IsAttackerGone() ? Release() : ExplodeHere(); }

}  // namespace weapons
