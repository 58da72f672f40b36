#include "game/core/screens/screen_utils.h"

#include <algorithm>
#include <cmath>

#include "engine/render/cameras/camera.h"

namespace core {

using engine::Vec2;
using engine::Vec3;
using engine::Vec4;

namespace {

constexpr int kSides = 4;
constexpr float kOriginDistance = 2;  // metres before the camera, where the lines to the objects begin
constexpr float kSink = 2;            // how fast the mark of what falls behind moves to the lower edge

struct Side {
  Vec2 pivot;
  float rotation;
};
constexpr Side kTable[kSides + 1] = {{{0, 0.5f}, 90},   // left
                                     {{1, 0.5f}, -90},  // right
                                     {{0.5f, 0}, 180},  // bottom
                                     {{0.5f, 1}, 0},    // top
                                     {{0.5f, 0.5f}, 0}};
const Side& At(int side) { return kTable[side >= 0 && side < kSides ? side : kSides]; }

// A line that runs back passes close by the eye, where a few degrees lead from one side of the picture to the other.
// So it is laid into the picture's plane: what lies behind comes to the lower edge, near its middle.
Vec3 AlongThePicture(Vec3 direction, const engine::Node& eye) {
  float behind = -Vec3::Dot(direction, eye.Forward());
  if (behind <= 0) return direction;
  return (direction + (eye.Forward() - eye.Up() * kSink) * behind).Normalized();
}

}  // namespace

Vec2 ScreenUtils::GetPivot(int side) { return At(side).pivot; }
float ScreenUtils::GetRotation(int side) { return At(side).rotation; }

void ScreenUtils::UpdateIntersections(Tracked& tracked, const engine::Camera& camera) {
  engine::Matrix toClip = camera.Projection() * camera.ViewMatrix();
  Vec4 depth = toClip.Row(3), x = toClip.Row(0), y = toClip.Row(1);
  auto plane = [&](Vec4 axis, float sign) {
    return Vec4{depth.x + axis.x * sign, depth.y + axis.y * sign, depth.z + axis.z * sign,
                depth.w + axis.w * sign};
  };
  const Vec4 planes[kSides] = {plane(x, 1), plane(x, -1), plane(y, 1), plane(y, -1)};
  const engine::Node& eye = camera.GetNode();
  Vec3 origin = eye.Position() + eye.Forward() * kOriginDistance;

  std::erase_if(tracked, [](const auto& entry) { return !entry.first.IsAlive(); });
  for (auto& [node, record] : tracked) {
    Vec3 way = node->Position() - origin, direction = way.Normalized();
    record.TargetDistance = std::max(way.Length() - record.OffsetRadius, 0.0f);
    record.IntersectionDistance = record.TargetDistance;
    direction = AlongThePicture(direction, eye);
    int side = -1;
    for (int i = 0; i < kSides; ++i) {
      Vec3 normal(planes[i].x, planes[i].y, planes[i].z);
      float approach = Vec3::Dot(direction, normal);
      if (std::fabs(approach) < 1e-6f) continue;
      float enter = -(Vec3::Dot(normal, origin) + planes[i].w) / approach;
      if (enter <= 0 || enter >= record.IntersectionDistance) continue;
      record.IntersectionDistance = enter;
      side = i;
    }
    record.IsIntersect = side >= 0;
    record.WorldPosition = origin + direction * record.IntersectionDistance;
    record.Pivot = GetPivot(side);
    record.Rotation = GetRotation(side);
  }
}

}  // namespace core
