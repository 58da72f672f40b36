#include "engine/render/trail.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/painters/scene_lists.h"
#include "engine/scene/node.h"

namespace engine {

void TrailRenderer::Clear() {
  points.clear();
  _times.clear();
}

void TrailRenderer::OnEnabled() {
  Clear();
  LineRenderer::OnEnabled();
}

// The first point moves with the node, until it is far enough from the second to be left behind.
void TrailRenderer::OnLateUpdate() {
  float now = TheClock().Time();
  while (!_times.empty() && now - _times.back() > time) {
    _times.pop_back();
    points.pop_back();
  }
  if (!emitting) return;
  if (points.size() < 2 || Vec3::Distance(points[0], points[1]) >= minDistance) {
    points.emplace(points.begin());
    _times.emplace(_times.begin());
  }
  points[0] = GetNode().Position();
  _times[0] = now;
}

void Ribbon::OnEnabled() { TheSceneLists().ribbons.push_back(this); }
void Ribbon::OnDisabled() { SceneLists::Remove(TheSceneLists().ribbons, this); }

}  // namespace engine
