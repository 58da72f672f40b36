/*
 * Draws a straight two-point line on a LineRenderer, its own if none was set, and hides it by
 * disabling the renderer and clearing the points.
 */
#include "game/weapons/targeting/laser_line.h"

#include "engine/render/effects.h"

namespace weapons {

void LaserLine::OnCreated() {
  if (!lineRenderer) {
    lineRenderer = GetNode().AddComponent<engine::LineRenderer>();
    lineRenderer->width = lineRenderer->endWidth = 0.04f;
    lineRenderer->color = engine::Color::Hex(0xE23D3D, 0.9f);
    lineRenderer->endColor = engine::Color::Hex(0xE23D3D, 0.5f);
  }
  // A renderer that comes with two points is left as it is; otherwise it waits for Draw.
  if (lineRenderer->points.size() != 2) lineRenderer->SetEnabled(false);
}

void LaserLine::Draw(engine::Vec3 start, engine::Vec3 end) {
  if (!lineRenderer) return;
  lineRenderer->points = {start, end};
  lineRenderer->SetEnabled(true);
}

void LaserLine::StopDrawing() {
  if (!lineRenderer) return;
  lineRenderer->SetEnabled(false);
  lineRenderer->points.clear();
}

}  // namespace weapons
