#include "game/player/camera/clear_orbit.h"

#include "engine/anim/smooth.h"
#include "engine/engine.h"
#include "engine/math/measures.h"

namespace player {

using engine::Quat;
using engine::Vec3;

float ClearOrbit::Room(Vec3 from, Vec3 way) const {
  const float most = way.Length();
  engine::Hit wall, edge;
  const float free =
      engine::ThePhysics().Raycast(from, way, most, _walls, &wall) ? wall.distance - _gap : most;
  const bool isNarrow = engine::ThePhysics().SphereCast(from, _gap, way, most, _walls, &edge);
  return std::max(isNarrow ? std::min(free, edge.distance) : free, 0.0f);
}

float ClearOrbit::FindSide(Vec3 from, Vec3 way) const { return FindSide(from, way, engine::YawOf(way)); }

float ClearOrbit::FindSide(Vec3 from, Vec3 way, float now) const {
  constexpr float kStep = 45, kWayHome = 0.3f,
                  kNarrow = 180;  // degrees; costs of one of them, and of a metre less
  const float home = engine::YawOf(way);
  float best = now, least = INFINITY;
  for (float off = 0; off < 360; off += kStep) {
    const float side = home + off;
    const float missing = std::max(_enough - Room(from, Quat::Yaw(off) * way), 0.0f);
    const float cost = std::fabs(engine::DeltaAngle(now, side)) +
                       kWayHome * std::fabs(engine::DeltaAngle(home, side)) + kNarrow * missing;
    if (cost < least) least = cost, best = side;
  }
  return best;
}

Vec3 ClearOrbit::Place(Vec3 from, Vec3 way, float seconds) {
  constexpr float kTurnTime = 0.25f, kNearerTime = 0.06f, kAwayTime = 0.35f;  // s
  if (_distance > 0) {
    _side = engine::SmoothDampAngle(_side, FindSide(from, way, _side), _sideVelocity, kTurnTime, seconds);
  } else {
    _side = FindSide(from, way), _sideVelocity = 0;
  }
  const Vec3 turned = Quat::Yaw(_side - engine::YawOf(way)) * way;
  const float room = Room(from, turned);
  const float time = room < _distance ? kNearerTime : kAwayTime;
  _distance = _distance > 0 ? engine::Lerp(_distance, room, 1 - std::exp(-seconds / time)) : room;
  return from + turned.Normalized() * _distance;
}

}  // namespace player
