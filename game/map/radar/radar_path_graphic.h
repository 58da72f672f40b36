#pragma once
// A thick line with round joints through points in its box's units.

#include <span>
#include <vector>

#include "engine/render/ui_canvas.h"
#include "engine/ui/graphic.h"

namespace map {

class RadarPathGraphic : public engine::Graphic {
 public:
  int roundJoinSegments = 8;

  float Thickness() const { return _thickness; }
  void SetThickness(float value) { _thickness = std::max(value, 1.0f); }
  const std::vector<engine::Vec2>& Points() const { return _points; }
  void SetPoints(std::span<const engine::Vec2> points) { _points.assign(points.begin(), points.end()); }

 protected:
  void Draw(engine::Painter& painter, engine::Rect area) override;

 private:
  void AddSegment(engine::Vec2 a, engine::Vec2 b);
  void AddJoint(engine::Vec2 at);

  float _thickness = 12;
  std::vector<engine::Vec2> _points;
  std::vector<engine::UiPoint> _triangles;  // kept for its memory
};

}  // namespace map
