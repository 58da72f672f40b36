#include "game/vehicles/physics/dynamics/assists/crash_guard.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/contact.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/vehicles/physics/dynamics/global_control.h"

namespace vehicles {

using engine::Vec3;

void CrashGuard::OnFixedUpdate() {
  constexpr float kLeastWay = 0.3f, kDeep = 0.4f, kTouch = 0.15f;  // m a step: its own, of both; m
  constexpr float kFastest = 50, kHalfHeight = 0.3f;               // m/s of somebody who comes towards it; m
  auto& body = GetNode().Require<engine::RigidBody>();
  const float step = engine::TheClock().FixedDeltaTime();
  const Vec3 way = body.Velocity() * step;
  const float length = way.Length();
  if (length < kLeastWay || body.IsKinematic()) return;

  const Vec3 ahead = way / length, middle = GetNode().Position() + GetNode().Up() * _height;
  std::array<engine::Hit, 8> hits;
  const int count = engine::ThePhysics().BoxCastAll(
      middle, {_halfWidth, kHalfHeight, _halfLength}, GetNode().Rotation(), ahead, length + kFastest * step,
      engine::LayerMask(core::TagsLayers::GetVehiclesLayer()), hits);
  float tooFar = 0;
  for (const engine::Hit& hit : std::span(hits).first(size_t(count))) {
    if (!hit.body || hit.body == &body || hit.distance <= 0) continue;  // it touches already
    const float closing = length - Vec3::Dot(hit.body->Velocity(), ahead) * step;
    if (closing < kDeep) continue;
    // The other one holds back for its own part of the way.
    tooFar = std::max(tooFar, (closing - hit.distance - kTouch) * std::min(length / closing, 1.0f));
  }
  if (tooFar > 0) body.MoveTo(body.Position() - ahead * std::min(tooFar, length), body.Rotation());
}

void CrashGuard::OnContactEnter(const engine::Contact& crash) {
  constexpr float kLeast = 4, kPause = 0.3f, kHeavy = 3;  // m/s, s, times its weight
  constexpr float kSteep = 0.5f, kStep = 0.1f;            // most slope of a wall's normal; m below the middle
  constexpr float kRebound = 0.22f;                       // of the speed
  constexpr float kDive = 0.2f, kMostDive = 4;            // radians a second: for each m/s, and at most
  auto& body = GetNode().Require<engine::RigidBody>();
  const Vec3 normal = crash.points.front().normal;
  const float speed = Vec3::Dot(crash.relativeVelocity, normal);
  if (speed < kLeast || std::fabs(normal.y) > kSteep || body.IsKinematic()) return;
  // People don't hold it up.
  if (!(engine::MaskOf(crash.other.layer) & GlobalControl::damageMaskStatic)) return;
  // A vehicle gives way itself, unless it is far heavier.
  if (crash.other.body && crash.other.body->Mass() < body.Mass() * kHeavy) return;
  const bool isStep = std::ranges::all_of(crash.points, [&](const engine::ContactPoint& touched) {
    return GetNode().ToLocal(touched.point).y < _height - kStep;
  });
  if (isStep) return;
  const float now = engine::TheClock().Time();
  if (now < std::exchange(_nextBlow, now + kPause)) return;  // it touches with several parts at once
  body.SetVelocity(body.Velocity() + normal * (speed * kRebound));
  const Vec3 right = GetNode().Right();
  const float dive = Vec3::Dot(Vec3::Cross(normal, GetNode().Up()), right);
  body.SetAngularVelocity(body.AngularVelocity() + right * (dive * std::min(speed * kDive, kMostDive)));
}

}  // namespace vehicles
