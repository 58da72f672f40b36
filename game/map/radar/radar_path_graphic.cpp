#include "game/map/radar/radar_path_graphic.h"

#include "engine/ui/pictures/painter.h"

namespace map {

using engine::Vec2;

void RadarPathGraphic::Draw(engine::Painter& painter, engine::Rect) {
  if (_points.size() < 2) return;
  // A route of 2 km has a thousand points, most of them out of sight or in a straight line.
  constexpr float kStraight = 0.9999f;  // cosine
  _triangles.clear();
  size_t from = 0;
  for (size_t to = 1; to < _points.size(); ++to) {
    Vec2 a = _points[from], b = _points[to];
    bool isLast = to + 1 == _points.size();
    if (!isLast && Vec2::Dot((b - a).Normalized(), (_points[to + 1] - b).Normalized()) > kStraight) continue;
    engine::Rect around{std::min(a.x, b.x) - _thickness, std::min(a.y, b.y) - _thickness,
                        std::fabs(b.x - a.x) + 2 * _thickness, std::fabs(b.y - a.y) + 2 * _thickness};
    if (!painter.IsCutOff(around)) {
      if (from == 0) AddJoint(a);
      AddSegment(a, b);
      AddJoint(b);
    }
    from = to;
  }
  if (!_triangles.empty()) painter.Triangles(_triangles, nullptr);
}

void RadarPathGraphic::AddSegment(Vec2 a, Vec2 b) {
  if ((b - a).SqrLength() <= 0.0001f) return;
  Vec2 along = (b - a).Normalized(), side = Vec2(-along.y, along.x) * (_thickness / 2);
  for (Vec2 corner : {a - side, a + side, b + side, a - side, b + side, b - side})
    _triangles.push_back({corner, {}, color});
}

void RadarPathGraphic::AddJoint(Vec2 at) {
  int segments = roundJoinSegments >= 3 ? roundJoinSegments : 8;
  auto rim = [&](int i) {
    float angle = -2 * engine::kPi * float(i) / float(segments);
    return at + Vec2(std::cos(angle), std::sin(angle)) * (_thickness / 2);
  };
  for (int i = 0; i < segments; ++i) {
    for (Vec2 corner : {at, rim(i), rim(i + 1)}) _triangles.push_back({corner, {}, color});
  }
}

}  // namespace map
