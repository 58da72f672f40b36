#include "game/vehicles/physics/dynamics/assists/crash_guard.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"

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

}  // namespace vehicles
