/*
 * Looks one physics step ahead with a ray along the velocity and, if a fast body would end up too
 * deep in a steep, immovable wall, moves it back along its path without touching its velocity.
 */
#include "game/vehicles/physics/dynamics/assists/wall_guard.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"

namespace vehicles {

using engine::Vec3;

void WallGuard::OnFixedUpdate() {
  constexpr float kLeastWay = 0.9f, kTouch = 0.15f,
                  kSteep = 0.5f;  // m a step, m, most slope of a wall's normal
  auto& body = GetNode().Require<engine::RigidBody>();
  const Vec3 way = body.Velocity() * engine::TheClock().FixedDeltaTime();
  const float length = way.Length();
  if (length < kLeastWay || body.IsKinematic()) return;
  engine::Hit wall;
  const Vec3 middle = GetNode().Position() + GetNode().Up() * _height;
  if (!engine::ThePhysics().Raycast(middle, way, _halfLength + length,
                                    engine::LayerMask(core::TagsLayers::GetGroundLayers()), &wall) ||
      wall.body || std::fabs(wall.normal.y) > kSteep || wall.distance < _halfLength)  // it touches already
    return;
  // With a half length of 2 m, a step of 1 m and a wall 2.5 m from the middle, it moves back 0.35
  // m; the step then ends 0.15 m inside the wall, enough for a contact.
  const float tooFar = _halfLength + length - wall.distance - kTouch;
  if (tooFar > 0) body.MoveTo(body.Position() - way * (std::min(tooFar, length) / length), body.Rotation());
}

}  // namespace vehicles
