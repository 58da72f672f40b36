#include "game/world/city/terrain.h"

namespace world {

namespace {
float Smooth(float from, float to, float value) {
  float t = engine::InverseLerp(from, to, value);
  return t * t * (3 - 2 * t);
}
}  // namespace

Terrain::Terrain(const LandData& land) : _land(land) {
  for (size_t i = 0; i < land.islands.size(); ++i) {
    const auto& coast = land.islands[i].coast;
    Area bounds{1e9f, 1e9f, -1e9f, -1e9f};
    for (size_t k = 0; k < coast.size(); ++k) {
      const CoastCorner& a = coast[k];
      _edges.push_back({a.at, coast[(k + 1) % coast.size()].at, a.beach, a.top, int(i)});
      bounds = {std::min(bounds.x0, a.at.x), std::min(bounds.z0, a.at.y), std::max(bounds.x1, a.at.x),
                std::max(bounds.z1, a.at.y)};
    }
    _islandBounds.push_back(bounds);
  }
}

Terrain::Shore Terrain::Find(Vec2 p) const {
  Shore shore;
  float nearest = 1e18f, weights = 0, beach = 0, top = 0;
  bool inside = false;
  for (const Edge& edge : _edges) {
    Vec2 way = edge.to - edge.from, off = p - edge.from;
    float t = engine::Clamp01(Vec2::Dot(off, way) / way.SqrLength());
    float distance = (off - way * t).SqrLength();
    if (distance < nearest) nearest = distance, shore.island = edge.island;
    // Shores with different beaches blend into each other.
    float weight = 1 / ((distance + 4) * (distance + 4));
    weights += weight, beach += weight * edge.beach, top += weight * edge.top;
    if ((edge.from.y > p.y) != (edge.to.y > p.y) && p.x < edge.from.x + (p.y - edge.from.y) * way.x / way.y) {
      inside = !inside;
    }
  }
  shore.inland = inside ? std::sqrt(nearest) : -std::sqrt(nearest);
  shore.beach = beach / weights, shore.top = top / weights;
  return shore;
}

float Terrain::Height(Vec2 p) const {
  Shore shore = Find(p);
  float surface = _land.seaSurface, out = -shore.inland;
  if (out > 0) return std::max(-_land.seaDepth, surface - 0.05f * out - out * out / 2500);
  if (shore.inland < shore.beach) {
    float t = 1 - shore.inland / shore.beach;
    return engine::LerpUnclamped(shore.top, surface, t * t);
  }
  float y = engine::Lerp(shore.top, kLevel, Smooth(shore.beach, shore.beach + 4, shore.inland));
  float hills = 0;
  for (const HillData& hill : _land.hills) {
    float r = (p - hill.at).SqrLength() / (hill.radius * hill.radius);
    if (r < 1) hills = std::max(hills, hill.height * (1 - r) * (1 - r));
  }
  if (hills == 0) return y;
  float room = shore.inland - shore.beach;
  for (const Area& area : _flat) {
    float dx = std::max({area.x0 - p.x, 0.0f, p.x - area.x1}),
          dz = std::max({area.z0 - p.y, 0.0f, p.y - area.z1});
    room = std::min(room, std::sqrt(dx * dx + dz * dz) - 6);
  }
  return y + hills * Smooth(0, 60, room);
}

bool Terrain::IsLevelAround(Vec2 p, float reach) const {
  return std::none_of(_land.hills.begin(), _land.hills.end(),
                      [&](const HillData& hill) { return Vec2::Distance(p, hill.at) < hill.radius + reach; });
}

Cover Terrain::CoverAt(Vec2 p) const {
  Shore shore = Find(p);
  if (shore.inland < shore.beach + 1) return Cover::Sand;
  float y = Height(p);
  if (y > 3) {
    float slope = std::max(std::fabs(Height({p.x + 2, p.y}) - y), std::fabs(Height({p.x, p.y + 2}) - y)) / 2;
    if (slope > 0.75f || y > 70) return Cover::Rock;
  }
  return _land.islands.empty() ? Cover::Sand : _land.islands[size_t(shore.island)].ground;
}

}  // namespace world
