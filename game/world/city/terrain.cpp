/*
 * Computes the height and cover of the ground from coasts, hills and the lines of roads. Find
 * measures where a point lies relative to the shore, and the height and cover methods work from
 * that result. Natural height comes first; the beds recorded by Follow then cut into it or fill it
 * up, so a line must be followed before heights near it are asked for.
 */
#include "game/world/city/terrain.h"

#include "engine/math/measures.h"

namespace world {

namespace {
constexpr float kBankSlope = 0.8f, kBedReach = 90;  // of cuts and fills; metres
constexpr float kQuayDepth = 4;                     // metres

}  // namespace

Terrain::Terrain(const LandData& land) : _land(land) {
  for (const IslandData& island : land.islands) {
    Coast& coast = _coasts.emplace_back(Area{INFINITY, INFINITY, -INFINITY, -INFINITY});
    for (size_t k = 0; k < island.coast.size(); ++k) {
      const CoastCorner& a = island.coast[k];
      // The modulo closes the ring. An edge takes its beach and top from the corner it starts at.
      coast.edges.push_back({a.at, island.coast[(k + 1) % island.coast.size()].at, a.beach, a.top});
      coast.box = {std::min(coast.box.x0, a.at.x), std::min(coast.box.z0, a.at.y),
                   std::max(coast.box.x1, a.at.x), std::max(coast.box.z1, a.at.y)};
    }
  }
}

Terrain::Shore Terrain::Find(Vec2 p) const {
  Shore shore;
  float nearest = 1e18f, weights = 0, beach = 0, top = 0;
  bool inside = false;
  // Only islands that may be nearer than the nearest so far are looked at.
  for (size_t island = 0; island < _coasts.size() && !inside; ++island) {
    const float toBox = _coasts[island].box.DistanceTo(p);
    // An island whose box is farther away than the nearest shore so far can neither be nearer nor
    // contain the point.
    if (toBox * toBox > nearest) continue;
    for (const Edge& edge : _coasts[island].edges) {
      Vec2 way = edge.to - edge.from, off = p - edge.from;
      float t = engine::Clamp01(Vec2::Dot(off, way) / way.SqrLength());
      float distance = (off - way * t).SqrLength();
      if (distance < nearest) nearest = distance, shore.island = int(island);
      // Shores with different beaches blend into each other.
      float weight = 1 / ((distance + 4) * (distance + 4));
      weights += weight, beach += weight * edge.beach, top += weight * edge.top;
      // Counts the edges crossed by a ray towards greater x; an odd number means inside. Comparing
      // with > on both ends counts a shared corner once and skips level edges, for which the
      // division would fail.
      if ((edge.from.y > p.y) != (edge.to.y > p.y) &&
          p.x < edge.from.x + (p.y - edge.from.y) * way.x / way.y) {
        inside = !inside;
      }
    }
  }
  shore.inland = inside ? std::sqrt(nearest) : -std::sqrt(nearest);
  shore.beach = beach / weights, shore.top = top / weights;
  return shore;
}

void Terrain::Follow(const std::vector<Vec3>& line, float verge) {
  for (size_t i = 1; i < line.size(); ++i) {
    // Only the end point of a piece is entered, with kBedReach around it, so the pieces of a line
    // must be short compared with that.
    _bedGrid.Add(int(_beds.size()), Area::Around({line[i].x, line[i].z}, {}).Grown(kBedReach));
    _beds.push_back({line[i - 1], line[i], verge});
  }
}

float Terrain::Height(Vec2 p, const Shore& shore, float coarseness) const {
  float lowest = -1e9f, highest = 1e9f;
  _bedGrid.Any(Area::Around(p, {}), [&](int index) {
    const Bed& bed = _beds[size_t(index)];
    Vec3 way = bed.to - bed.from, off = Vec3(p.x, 0, p.y) - bed.from.Flat();
    float t = Vec3::Dot(off, way) / way.Flat().SqrLength(), on = engine::Clamp01(t);
    float height = bed.from.y + way.y * on, aside = (off - way.Flat() * on).Length() - bed.verge;
    // Beyond its ends a piece allows more than any road climbs, so that it leaves its neighbours their own height.
    float slack = std::fabs(t - on) * way.Length() * 0.12f;
    // Each bed limits the ground from below and above. For a bed at height 10, a point 10 m beyond
    // the verge may lie between 2 and 18: natural ground at 30 is cut to 18, ground at 0 is filled
    // to 2. Coarseness delays only the rise of cuts.
    lowest = std::max(lowest, height - slack - kBankSlope * std::max(aside, 0.0f));
    highest = std::min(highest, height + slack + kBankSlope * std::max(aside - coarseness, 0.0f));
    return false;
  });
  // Where the limits of several beds contradict each other, the upper one wins.
  return std::min(std::max(NaturalHeight(p, shore), lowest), highest);
}

float Terrain::NaturalHeight(Vec2 p, const Shore& shore) const {
  float surface = _land.seaSurface, out = -shore.inland;
  if (out > 0) {
    float dredged =
        (1 - engine::SmoothStep(1, 4, shore.beach)) * std::min(out, kQuayDepth);  // where there is no beach
    return std::max(-_land.seaDepth, surface - dredged - 0.05f * out - out * out / 2500);
  }
  if (shore.inland < shore.beach) {
    // The beach is wider than 0 here, since inland is not negative. Squaring makes it level out
    // towards the top: halfway up, the ground has dropped only a quarter of the way to the sea.
    float t = 1 - shore.inland / shore.beach;
    return engine::LerpUnclamped(shore.top, surface, t * t);
  }
  float y = engine::Lerp(shore.top, kLevel, engine::SmoothStep(shore.beach, shore.beach + 4, shore.inland));
  float hills = 0;
  for (const HillData& hill : _land.hills) {
    float r = (p - hill.at).SqrLength() / (hill.radius * hill.radius);
    // Overlapping hills take the higher value instead of adding up. Halfway out r is 0.25, which
    // leaves about 56 percent of the height.
    if (r < 1) hills = std::max(hills, hill.height * (1 - r) * (1 - r));
  }
  if (hills == 0) return y;
  float room = shore.inland - shore.beach;
  for (const Area& area : _flat) {
    // Hills fade in over 60 m, starting 6 m from a flat area, so beyond 66 m the area has no
    // influence.
    if (area.Grown(66).Contains(p)) room = std::min(room, area.DistanceTo(p) - 6);
  }
  return y + hills * engine::SmoothStep(0, 60, room);
}

bool Terrain::IsSteep(Vec2 p) const {
  if (IsLevelAround(p, 0)) return false;
  // The samples lie 2 m apart, hence the halving below.
  Vec2 rise(Height(p + Vec2(1, 0)) - Height(p - Vec2(1, 0)), Height(p + Vec2(0, 1)) - Height(p - Vec2(0, 1)));
  return rise.Length() / 2 > 0.7f;
}

bool Terrain::IsLevelAround(Vec2 p, float reach) const {
  return std::none_of(_land.hills.begin(), _land.hills.end(),
                      [&](const HillData& hill) { return Vec2::Distance(p, hill.at) < hill.radius + reach; });
}

float Terrain::RockShare(float height, float slope) {
  return std::max(engine::SmoothStep(0.55f, 0.85f, slope) * engine::SmoothStep(2, 5, height),
                  engine::SmoothStep(62, 78, height));
}

Cover Terrain::CoverAt(const Shore& shore) const {
  return shore.BeyondBeach() < 0 ? Cover::Sand : GroundAt(shore);
}

Cover Terrain::GroundAt(const Shore& shore) const {
  // Coasts are built in the order of the islands, so the index found on a coast fits here too.
  return _land.islands.empty() ? Cover::Sand : _land.islands[size_t(shore.island)].ground;
}

}  // namespace world
