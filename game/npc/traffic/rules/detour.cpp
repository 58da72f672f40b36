#include "game/npc/traffic/rules/detour.h"

#include <algorithm>
#include <array>

#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/physics.h"

namespace npc {

using engine::Vec3;
using vehicles::TrafficRoute;
using vehicles::TrafficRouteSample;

Vec3 RightOf(const TrafficRouteSample& sample) { return Vec3::Cross(Vec3::Up(), sample.Forward).Flat(); }

float Detour::At(float distance) const {
  return aside * engine::SmoothStep(begins, isOut, distance) *
         (1 - engine::SmoothStep(turnsBack, isBack, distance));
}

Vec3 Detour::PositionAt(const TrafficRoute& route, float distance) const {
  const TrafficRouteSample sample = route.Evaluate(distance);
  return sample.Position + RightOf(sample) * At(distance);
}

// The corners behind it keep their points, or the new curves would be a little too tight to steer.
vehicles::TrafficPath Detour::PathAlong(const TrafficRoute& route, float here) const {
  constexpr float kStep = 1.5f;
  std::vector<Vec3> points;
  for (float at = std::max(here - kTail, 0.0f); at < isBack + kStep; at += kStep) {
    points.push_back(PositionAt(route, at));
  }
  const std::vector<Vec3> rest = route.GetRemainingPoints(isBack + kTail);
  const int passed = std::min(route.FindNextPointIndex(isBack + kTail), TrafficRoute::kPointsBefore);
  points.insert(points.end(), rest.begin() + passed, rest.end());
  return std::make_shared<const std::vector<Vec3>>(std::move(points));
}

bool Detour::IsFree(const TrafficRoute& route, uint32_t layers) const {
  constexpr float kStep = 4;
  for (float at = isOut; at < turnsBack + kStep; at += kStep) {
    std::array<engine::Found, 1> found;
    if (engine::ThePhysics().OverlapBox(
            PositionAt(route, at) + Vec3::Up() * 0.9f, {kHalfWidth, 0.35f, kStep / 2},
            engine::Quat::LookRotation(route.Evaluate(at).Forward), layers, found) > 0) {
      return false;
    }
  }
  return true;
}

}  // namespace npc
