/*
 * Checks two points above a place, one low and one high, against a slightly widened camera
 * picture; either one inside it is enough.
 */
#include "game/adventures/enemies/adventure_sight.h"

#include "engine/render/cameras/camera.h"

namespace adventures {

using engine::Vec3;

bool AdventureSight::IsInFrame(const engine::Camera& camera, Vec3 point) {
  Vec3 seen = camera.ViewMatrix().Point(point);
  if (seen.z <= 0) return false;
  engine::Matrix projection = camera.Projection();
  // From -1 to 1 across the picture.
  constexpr float edge = 1 + 2 * FrameMargin;
  // Comparing with edge * z replaces a division by z, which is above 0 here. The edge is 1.3, so
  // 15 % of the picture is added on each side.
  return std::fabs(seen.x * projection.At(0, 0)) < edge * seen.z &&
         std::fabs(seen.y * projection.At(1, 1)) < edge * seen.z;
}

bool AdventureSight::IsInView(const engine::Camera& camera, Vec3 place) {
  return IsInFrame(camera, place + Vec3::Up() * LowProbe) ||
         IsInFrame(camera, place + Vec3::Up() * HighProbe);
}

}  // namespace adventures
