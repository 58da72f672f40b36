#include "engine/render/scenery/sea.h"

#include "engine/render/painters/scene_lists.h"
#include "engine/render/scenery/sea_mask.h"
#include "engine/scene/node.h"

namespace engine {

CoastMap CoastMap::FromIslands(const std::vector<std::vector<Vec2>>& islands, Rect area, int size) {
  CoastMap map;
  map.area = area;
  map.size = size;
  map.distance.resize(size_t(size) * size_t(size));
  std::vector<Bounds> boxes;  // an island whose box is farther than a coast already found is passed over
  for (const auto& island : islands) {
    Bounds& box = boxes.emplace_back();
    for (Vec2 corner : island) box.Add(Vec3(corner.x, 0, corner.y));
  }
  for (int row = 0; row < size; ++row) {
    for (int column = 0; column < size; ++column) {
      Vec2 p(area.x + (float(column) + 0.5f) * area.width / float(size),
             area.y + (float(row) + 0.5f) * area.height / float(size));
      float nearest = 1e12f;
      bool inside = false;
      for (size_t k = 0; k < islands.size(); ++k) {
        const Vec3 point(p.x, 0, p.y);
        if ((boxes[k].ClosestPoint(point) - point).SqrLength() > nearest) continue;
        const auto& island = islands[k];
        for (size_t i = 0, j = island.size() - 1; i < island.size(); j = i++) {
          Vec2 a = island[i], b = island[j], way = b - a, to = p - a;
          float t = Clamp01(Vec2::Dot(to, way) / std::max(way.SqrLength(), 1e-6f));
          nearest = std::min(nearest, (to - way * t).SqrLength());
          if ((a.y > p.y) != (b.y > p.y) && p.x < way.x * (p.y - a.y) / way.y + a.x) inside = !inside;
        }
      }
      float distance = std::min(std::sqrt(nearest), 1000.0f);
      map.distance[size_t(row) * size_t(size) + size_t(column)] = inside ? -distance : distance;
    }
  }
  return map;
}

float CoastMap::At(Vec2 point) const {
  if (size < 2) return 1000;
  float x = Clamp((point.x - area.x) / area.width * float(size) - 0.5f, 0.0f, float(size) - 1.001f);
  float y = Clamp((point.y - area.y) / area.height * float(size) - 0.5f, 0.0f, float(size) - 1.001f);
  const float* at = &distance[size_t(y) * size_t(size) + size_t(x)];
  float u = x - std::floor(x), v = y - std::floor(y);
  return LerpUnclamped(LerpUnclamped(at[0], at[1], u), LerpUnclamped(at[size], at[size + 1], u), v);
}

void Sea::OnEnabled() { TheSceneLists().seas.push_back(this); }
void Sea::OnDisabled() { SceneLists::Remove(TheSceneLists().seas, this); }

std::optional<float> SeaHeight() {
  const auto& seas = TheSceneLists().seas;
  return seas.empty() ? std::nullopt : std::optional(seas.back()->GetNode().Position().y);
}

void SeaMask::OnEnabled() { TheSceneLists().seaMasks.push_back(this); }
void SeaMask::OnDisabled() { SceneLists::Remove(TheSceneLists().seaMasks, this); }

}  // namespace engine
