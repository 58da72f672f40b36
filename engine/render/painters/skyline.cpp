#include "engine/render/painters/skyline.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float kNearestWall = 0.6f;  // m: nearer, the camera's near plane may cut into it

// In place of an angle: once round a square that stands on its corner, from 0 to 4. It is cheaper, and grows as the
// angle does.
float TurnOf(Vec2 way) {
  const float share = way.x / (std::fabs(way.x) + std::fabs(way.y));
  return way.y >= 0 ? 1 - share : 3 + share;
}

Vec2 WayOf(float turn) {
  const float x = turn < 2 ? 1 - turn : turn - 3, y = 1 - std::fabs(x);
  return Vec2(x, turn < 2 ? y : -y).Normalized();
}

// How far a ray that meets a rectangle around the origin goes until then.
float WayInto(Vec2 half, Vec2 from, Vec2 way) {
  auto toSide = [](float half, float from, float way) {
    return std::fabs(from) > half ? (std::fabs(from) - half) / std::max(std::fabs(way), 1e-6f) : 0;
  };
  return std::max(toSide(half.x, from.x, way.x), toSide(half.y, from.y, way.y));
}

}  // namespace

// The eye stands outside the corners, so they lie within half a turn of each other.
Skyline::Span Skyline::SpanOf(const std::array<Vec2, 4>& corners) {
  const float first = TurnOf(corners[0]);
  float from = 0, to = 0;
  for (size_t i = 1; i < corners.size(); ++i) {
    float off = TurnOf(corners[i]) - first;
    off += off > 2 ? -4.0f : off < -2 ? 4.0f : 0.0f;
    from = std::min(from, off), to = std::max(to, off);
  }
  constexpr float kEach = kDirections / 4.0f;
  return {(4 + first + from) * kEach, (4 + first + to) * kEach};
}

void Skyline::Begin(Vec3 eye) {
  _eye = eye;
  for (auto& line : _slopes) line.fill(0);
}

void Skyline::Add(const SolidBlock& block) {
  // From above one sees what lies behind a block; from below, under it.
  const float height = block.foot.y + block.size.y - _eye.y;
  if (height <= 0 || _eye.y < block.foot.y) return;
  const Vec2 middle(block.foot.x - _eye.x, block.foot.z - _eye.z), half(block.size.x / 2, block.size.z / 2);
  const Vec2 ahead(std::sin(block.yaw * kDegToRad), std::cos(block.yaw * kDegToRad)),
      right(ahead.y, -ahead.x);
  auto local = [&](Vec2 way) { return Vec2(Vec2::Dot(way, right), Vec2::Dot(way, ahead)); };
  const Vec2 eye = local(-middle);
  const float gap = std::max(std::fabs(eye.x) - half.x, std::fabs(eye.y) - half.y);
  if (gap < kNearestWall || gap > kReach) return;

  const Vec2 x = right * half.x, z = ahead * half.y;
  const Span span = SpanOf({middle - x - z, middle + x - z, middle + x + z, middle - x + z});
  auto wallAt = [&](int edge) {
    return WayInto(half, eye, local(WayOf(float(edge % kDirections) * 4 / kDirections)));
  };
  // Only the directions that it fills from edge to edge.
  int direction = int(span.from) + 1;
  for (float before = wallAt(direction); float(direction + 1) < span.to; ++direction) {
    const float after = wallAt(direction + 1), distance = std::max(before, after);
    before = after;
    const auto ring = std::ranges::lower_bound(kRings, distance);
    if (ring == kRings.end()) continue;
    float& slope = _slopes[size_t(ring - kRings.begin())][size_t(direction % kDirections)];
    slope = std::max(slope, height / distance);
  }
}

void Skyline::Finish() {
  for (size_t ring = 1; ring < kRings.size(); ++ring) {
    for (size_t i = 0; i < kDirections; ++i)
      _slopes[ring][i] = std::max(_slopes[ring][i], _slopes[ring - 1][i]);
  }
}

bool Skyline::Hides(const Bounds& bounds) const {
  const float distance = (bounds.ClosestPoint(_eye) - _eye).Flat().Length();
  const auto beyond = std::ranges::upper_bound(kRings, distance);
  if (beyond == kRings.begin()) return false;
  const auto& line = _slopes[size_t(beyond - kRings.begin()) - 1];

  const Vec3 low = bounds.min - _eye, high = bounds.max - _eye;
  const Span span = SpanOf({{{low.x, low.z}, {high.x, low.z}, {high.x, high.z}, {low.x, high.z}}});
  const float slope = std::max(high.y, 0.0f) / distance;
  for (int direction = int(span.from); direction <= int(span.to); ++direction) {
    if (line[size_t(direction % kDirections)] <= slope) return false;
  }
  return true;
}

}  // namespace engine
