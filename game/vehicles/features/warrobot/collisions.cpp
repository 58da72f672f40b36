/*
 * Probes the world around a capsule with casts, and turns the results into a falling time and
 * landing events. Update probes first, since falling time and landing are both judged by the
 * ground found in the same call. The height of a fall is measured from where the vertical speed
 * was first seen to point down.
 */
#include "game/vehicles/features/warrobot/collisions.h"

#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/scene/node.h"

namespace vehicles::warrobot {

using engine::Hit;
using engine::Vec3;

void CollisionSettings::Fields(engine::Archive& a) {
  a("groundLayer", groundLayer)("ignoredLayers", ignoredLayers);
}

void Collisions::Update(float seconds, float verticalSpeed) {
  Probe();
  _fallingTime = isGrounded ? 0 : _fallingTime + seconds;
  DetectLanding(verticalSpeed);
}

void Collisions::Reset() {
  _fallingTime = 0;
  _landed = true;
  _fallingStarted = false;
}

bool Collisions::IsTooSteep() const { return slopeAngle > _capsule.slopeLimit; }
// With height 4 and skin 0.1, a roof straight overhead must be at least 4.2 m above the feet.
bool Collisions::HasHeadroom() const { return aboveDistance >= _capsule.Height() / 2 + _capsule.skinWidth; }

// All casts start inside the robot, and so never find it.
void Collisions::Probe() {
  engine::Physics& physics = engine::ThePhysics();
  const auto ground = engine::LayerMask(_settings.groundLayer.mask);
  const auto solids = ~engine::LayerMask(_settings.ignoredLayers.mask);
  const float height = _capsule.Height(), radius = _capsule.Radius(), skin = _capsule.skinWidth;
  const float toLowerBall = height / 2 - radius, far = (height + skin) * 2;
  const Vec3 up = Vec3::Up(), feet = _directionTarget.Position(), middle = feet + up * (height / 2);

  // The ball fits the capsule's lower end after toLowerBall. With height 4, radius 1 and skin 0.1
  // it goes 1.2 m, so ground up to 0.2 m below the feet still counts.
  isGrounded = physics.SphereCast(middle, radius, -up, toLowerBall + 2 * skin, ground);
  Hit hit;
  // This cast goes farther than the one above, so the slope is already known shortly before a
  // landing. Over nothing it counts as level.
  slopeNormal = physics.SphereCast(middle, radius, -up, height + 2 * skin, ground, &hit) ? hit.normal : up;
  slopeAngle = Vec3::Angle(up, slopeNormal);
  frontCollision =
      physics.SphereCast(middle - up * toLowerBall, radius, _directionTarget.Forward(), radius / 2, solids);
  aboveDistance = physics.SphereCast(middle, radius, up, far, solids, &hit)
                      ? Vec3::Distance(feet, hit.point) - (height / 2 + skin)
                      : far;
  slopeAngle1 = physics.Raycast(middle, -up, far, solids, &hit) ? Vec3::Angle(up, hit.normal) : 0;
}

void Collisions::DetectLanding(float verticalSpeed) {
  float y = _directionTarget.Position().y;
  if (!isGrounded) {
    if (!_fallingStarted && verticalSpeed < 0) _lastYPos = y, _fallingStarted = true;
    _landed = false;
  } else if (!_landed) {
    _landed = true;
    _fallingStarted = false;
    if (float fallen = std::exchange(_lastYPos, y) - y; fallen > 0) {
      OnLand();
      onFall(fallen);
    }
  }
}

}  // namespace vehicles::warrobot
