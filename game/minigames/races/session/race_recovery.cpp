/*
 * Decides when a racer is due to be put back and tests whether his vehicle fits at a given pose.
 * RaceRecoveryState turns speed and time spent wrecked into a yes or no for each frame.
 * RaceRecoveryProtection needs RefreshGeometry before its room tests, since they work on the
 * colliders gathered there. Begin then widens the set of layers that the bodies ignore, and
 * OnUpdate narrows it again once the place is clear.
 */
#include "game/minigames/races/session/race_recovery.h"

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"

ENGINE_ASSET(minigames::RacesRecoveryConfig);

namespace minigames {

using engine::Collider;
using engine::Pose;
using engine::Vec3;

namespace {

bool IsSolid(const engine::Ref<Collider>& volume) {
  return volume && volume->IsActive() && !volume->IsTrigger();
}
Pose PoseOf(const engine::Node& node) { return {node.Position(), node.Rotation()}; }

}  // namespace

void RaceRecoverySettings::Fields(engine::Archive& a) {
  a("MissedDistance", MissedDistance)("RecoveryDistance", RecoveryDistance)("SpeedSampleInterval",
                                                                            SpeedSampleInterval);
  a("StuckSpeedKmh", StuckSpeedKmh)("MovingSpeedKmh", MovingSpeedKmh)("StuckDuration", StuckDuration);
  a("DestroyedDelay", DestroyedDelay)("CollisionProtectionDuration", CollisionProtectionDuration);
  a("CollisionRetryInterval", CollisionRetryInterval)("IgnoredCollisionLayers", IgnoredCollisionLayers);
  a("RecoverySearchStep", RecoverySearchStep)("DirectionSampleDistance", DirectionSampleDistance);
  a("PenetrationTolerance", PenetrationTolerance);
}

void RacesRecoveryConfig::Fields(engine::Archive& a) { a("Settings", Settings); }

void RacesRecoveryConfig::Check(const std::function<void(std::string)>& report) const {
  if (Settings.RecoverySearchStep <= 0) report("Settings.RecoverySearchStep must be above 0");
  // Sample divides by this interval, so 0 has no usable result.
  if (Settings.SpeedSampleInterval <= 0) report("Settings.SpeedSampleInterval must be above 0");
}

bool RaceRecoveryState::Update(float deltaTime, float speedKmh, bool destroyed, bool isBot) {
  const float passed = std::max(deltaTime, 0.0f);
  _retryTime = std::max(_retryTime - passed, 0.0f);
  if (destroyed) {
    _sampleTime = _slowTime = 0;
    _isStuck = false;
    _destroyedTime += passed;
  } else {
    _destroyedTime = 0;
    if ((_sampleTime += passed) >= _settings->SpeedSampleInterval) Sample(speedKmh);
  }
  // The clocks above run on during the wait after a failed try. A request made by Retry stays
  // until Reset, so the racer is put back even if he has come free meanwhile.
  if (_retryTime > 0) return false;
  return _requested || (destroyed ? _destroyedTime >= _settings->DestroyedDelay : isBot && _isStuck);
}

// Counts whole intervals and keeps the rest: with an interval of 1 s and 2.3 s gathered, 2 s are
// judged by the present speed and 0.3 s stay. At 4 km/h that is enough to be stuck under the
// default 2 s. Between 5 and 10 km/h the slow time starts over, but a racer already stuck stays
// so.
void RaceRecoveryState::Sample(float speedKmh) {
  const float sampled =
      _settings->SpeedSampleInterval * std::floor(_sampleTime / _settings->SpeedSampleInterval);
  _sampleTime -= sampled;
  _slowTime = speedKmh < _settings->StuckSpeedKmh ? _slowTime + sampled : 0;
  if (speedKmh > _settings->MovingSpeedKmh) {
    _isStuck = false;
  } else if (_slowTime > 0 && _slowTime >= _settings->StuckDuration) {
    _isStuck = true;
  }
}

void RaceRecoveryState::Retry() {
  _requested = true;
  _retryTime = _settings->CollisionRetryInterval;
}

void RaceRecoveryProtection::RefreshGeometry(float penetrationTolerance) {
  _penetrationTolerance = penetrationTolerance;
  if (_protection) return;  // the bodies' layers are not their own now
  _volumes.clear();
  _bodies.clear();
  for (Collider* volume : GetNode().GetBelow<Collider>(true)) _volumes.push_back(volume);
  for (auto* body : GetNode().GetBelow<engine::RigidBody>(true))
    _bodies.push_back({body, body->ExcludedLayers()});
}

// Turns the box around the solid colliders from the present pose to the given one and boxes it
// anew. The result can be larger than the vehicle, which does for a first sifting before
// Intersects. With no solid collider it shrinks to the point of the pose.
engine::Bounds RaceRecoveryProtection::GetBounds(const Pose& pose) const {
  engine::Bounds now, there;
  for (auto& volume : _volumes) {
    if (IsSolid(volume)) now.Add(volume->GetBounds());
  }
  if (now.IsEmpty()) return {pose.position, pose.position};
  const engine::Quat turn = pose.rotation * GetNode().Rotation().Inverse();
  for (int i = 0; i < 8; ++i) {
    // The three bits of i choose min or max for x, y and z: i = 5 gives max.x, min.y, max.z.
    const Vec3 corner((i & 1 ? now.max : now.min).x, (i & 2 ? now.max : now.min).y,
                      (i & 4 ? now.max : now.min).z);
    there.Add(pose.position + turn * (corner - GetNode().Position()));
  }
  return there;
}

bool RaceRecoveryProtection::Intersects(const Pose& pose, const Collider& other) const {
  engine::Physics& physics = engine::ThePhysics();
  const engine::Quat turn = pose.rotation * GetNode().Rotation().Inverse();
  return std::ranges::any_of(_volumes, [&](const engine::Ref<Collider>& volume) {
    if (!IsSolid(volume)) return false;
    const engine::Node& node = volume->GetNode();
    if (!physics.DoLayersCollide(node.layer, other.GetNode().layer) ||
        physics.IsCollisionIgnored(*volume, other))
      return false;
    const Pose placed{pose.position + turn * (node.Position() - GetNode().Position()),
                      turn * node.Rotation()};
    Vec3 push;
    return physics.Penetrates(*volume, placed, other, PoseOf(other.GetNode()), &push) &&
           push.Length() > _penetrationTolerance;
  });
}

bool RaceRecoveryProtection::IsClear(const Pose& pose, engine::LayerMask layers) const {
  const engine::Bounds box = GetBounds(pose);
  for (const engine::Found& found :
       engine::ThePhysics().OverlapBox(box.Center(), box.Extents(), {}, layers)) {
    // The vehicle itself still stands in the world and may touch the box, so its own colliders are
    // passed over.
    if (!found.collider->GetNode().IsBelow(GetNode()) && Intersects(pose, *found.collider)) return false;
  }
  return true;
}

bool RaceRecoveryProtection::Overlaps(const RaceRecoveryProtection& other, const Pose& pose) const {
  return GetBounds(pose).Intersects(other.GetBounds(PoseOf(other.GetNode()))) &&
         std::ranges::any_of(other._volumes,
                             [&](auto& volume) { return IsSolid(volume) && Intersects(pose, *volume); });
}

void RaceRecoveryProtection::Begin(const RaceRecoverySettings& settings, std::function<bool()> canRestore) {
  // Ends a protection still running, as RefreshGeometry would otherwise keep the old lists and not
  // read the bodies' own layers.
  Restore();
  RefreshGeometry(settings.PenetrationTolerance);
  const auto ignored = engine::LayerMask(settings.IgnoredCollisionLayers.mask);
  _protection = {settings.CollisionProtectionDuration, settings.CollisionRetryInterval, ignored,
                 std::move(canRestore)};
  for (auto& [body, own] : _bodies) body->SetExcludedLayers(own | ignored);
  SetEnabled(true);
}

void RaceRecoveryProtection::Restore() {
  // Emptied before SetEnabled, whose OnDisabled may call Restore again; that second call then
  // returns here.
  if (!std::exchange(_protection, std::nullopt)) return;
  for (auto& [body, own] : _bodies) {
    if (body) body->SetExcludedLayers(own);
  }
  SetEnabled(false);
}

void RaceRecoveryProtection::Detach() {
  if (_protection) _protection->CanRestore = nullptr;
}

void RaceRecoveryProtection::OnUpdate() {
  const float deltaTime = engine::TheClock().DeltaTime();
  if (!_protection || deltaTime <= 0 || (_protection->Remaining -= deltaTime) > 0) return;
  // With the defaults the first test comes after 2 s, and a failed one is repeated every 0.5 s. A
  // vehicle still inside another stays protected meanwhile.
  _protection->Remaining = _protection->RetryInterval;
  if (IsClear(PoseOf(GetNode()), _protection->IgnoredLayers) &&
      (!_protection->CanRestore || _protection->CanRestore()))
    Restore();
}

}  // namespace minigames
