/*
 * Holds a Detour mesh for each agent type and answers where one can walk. Triangles gathered in a
 * NavSource become tiles, and SetTile copies a tile's bytes, moves them from the origin to their
 * place and gives them to Detour. A query first calls Need, so that onNeed can build the ground,
 * and only then fetches the mesh, which may not have existed before. It snaps its points onto
 * polygons with PolygonAt and lets Detour search. FindPath and Raycast share one path buffer in
 * the mesh although they are const, so two must not run at once.
 */
#include "engine/nav/navigation.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/base/errors.h"
#include "engine/base/rng.h"
#include "engine/nav/nav_crowd.h"
#include "engine/nav/nav_mesh.h"
#include "engine/nav/tile_builder.h"

namespace engine {
namespace {

// Twelve bits number the tiles and ten the polygons of one tile. Detour needs the other ten of a
// 32-bit reference for its salt, and init fails when it gets fewer.
constexpr int kMostTiles = 4096, kMostPolygons = 1024;  // together 22 bits of a polygon's number
constexpr int kSearchNodes = 32768, kShortSearchNodes = 2048;
constexpr int kLongestPath = 4096;  // polygons
constexpr float kDetour = 48;       // m beside the straight line in which a path is looked for at least

const float* Floats(const Vec3& v) { return &v.x; }

// A tile is built at the origin.
void MoveTile(unsigned char* bytes, int x, int z, float tileSize) {
  auto* header = reinterpret_cast<dtMeshHeader*>(bytes);
  header->x = x, header->y = z;
  // Height stays as it was, since the grid lies in x and z: tile (2, -1) of 64 m adds 128 to x and
  // takes 64 from z. The header's y holds the z index.
  auto move = [&](float* points, int count) {
    for (int i = 0; i < count; ++i)
      points[i * 3] += float(x) * tileSize, points[i * 3 + 2] += float(z) * tileSize;
  };
  // Steps over one section, padded to four bytes, and returns where the next begins. The calls
  // below must keep Detour's order: header, vertices, polygons, links, detail meshes, detail
  // vertices.
  auto skip = [&](size_t size) { return bytes += dtAlign4(int(size)); };
  move(header->bmin, 1), move(header->bmax, 1);
  move(reinterpret_cast<float*>(skip(sizeof(dtMeshHeader))), header->vertCount);
  skip(sizeof(float) * 3 * size_t(header->vertCount));
  skip(sizeof(dtPoly) * size_t(header->polyCount));
  skip(sizeof(dtLink) * size_t(header->maxLinkCount));
  move(reinterpret_cast<float*>(skip(sizeof(dtPolyDetail) * size_t(header->detailMeshCount))),
       header->detailVertCount);
}

}  // namespace

dtQueryFilter NavFilter(const NavSettings& settings, int agent, AreaMask areas) {
  dtQueryFilter filter;
  const bool isKnown = agent >= 0 && size_t(agent) < settings.agents.size();
  // Costs count only for an agent type open to all areas. With the default settings a Boat pays
  // Detour's standard 1 a metre on Water, not 4.
  const bool goesEverywhere = isKnown && settings.agents[size_t(agent)].areas.empty();
  for (size_t area = 0; goesEverywhere && area < settings.costs.size(); ++area)
    filter.setAreaCost(int(area), settings.costs[area]);
  // Detour's polygon flags have 16 bits, hence the cut here and the limit in SetUp. A mask of 0
  // lets no polygon through.
  filter.setIncludeFlags(static_cast<unsigned short>(areas & 0xFFFF));
  filter.setExcludeFlags(0);
  return filter;
}

// Both queries keep a pointer to tiles, so a Mesh must not move once it is built. The origin stays
// zero, which is where MoveTile counts from.
Navigation::Mesh::Mesh(float tileSize) : path(kLongestPath) {
  dtNavMeshParams parameters{};
  parameters.tileWidth = parameters.tileHeight = tileSize;
  parameters.maxTiles = kMostTiles, parameters.maxPolys = kMostPolygons;
  if (dtStatusFailed(tiles.init(&parameters)) || dtStatusFailed(query.init(&tiles, kSearchNodes)) ||
      dtStatusFailed(shortQuery.init(&tiles, kShortSearchNodes))) {
    throw InvalidOperation("The navigation mesh could not be set up.");
  }
}

// --- sources -----------------------------------------------------------------------------------------------------

void NavSource::Add(std::span<const Vec3> corners, int area) {
  if (corners.size() % 3 != 0) throw ArgumentError("Triangles have three corners each.");
  _corners.insert(_corners.end(), corners.begin(), corners.end());
  _areas.insert(_areas.end(), corners.size() / 3, static_cast<uint8_t>(area));
}

void NavSource::AddBox(const Pose& pose, Vec3 size, int area) {
  // Bits 1, 2 and 4 of the number choose the far side in x, y and z: corner 5 is +x, -y, +z.
  auto corner = [&](int i) {
    Vec3 side(i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f);
    return pose.position + pose.rotation * (side * size);
  };
  constexpr int kSides[12][3] = {{0, 4, 6}, {0, 6, 2}, {1, 3, 7}, {1, 7, 5}, {0, 1, 5}, {0, 5, 4},
                                 {2, 6, 7}, {2, 7, 3}, {0, 2, 3}, {0, 3, 1}, {4, 5, 7}, {4, 7, 6}};
  for (auto& side : kSides) {
    Vec3 triangle[3] = {corner(side[0]), corner(side[1]), corner(side[2])};
    Add(triangle, area);
  }
  // Only sides are looked at, so the ground within a house would be a room in which people appear and stay for good.
  // Floors too close to stand between fill it, as far up as ground may lie in it.
  constexpr float kStorey = 1.5f, kFilled = 6, kNarrowest = 1, kBelowTop = 0.5f;  // m
  if (std::min(size.x, size.z) < kNarrowest) return;
  // A box 5 m high gets floors at 1.5, 3 and 4.5 m above its bottom; one of 1.8 m gets none, as
  // floors must end at 1.3 m there.
  for (float height = kStorey; height <= std::min(kFilled, size.y - kBelowTop); height += kStorey) {
    const Vec3 up = pose.rotation * Vec3(0, height, 0);
    const Vec3 floor[6] = {corner(0) + up, corner(4) + up, corner(5) + up,
                           corner(0) + up, corner(5) + up, corner(1) + up};
    Add(floor, kNotWalkable);
  }
}

// --- tiles -------------------------------------------------------------------------------------------------------

Navigation::Navigation(const NavSettings& settings) : _crowd(std::make_unique<NavCrowd>()) {
  SetUp(settings);
}
Navigation::~Navigation() = default;

void Navigation::SetUp(const NavSettings& settings) {
  if (settings.areas.size() > 16) throw ArgumentError("There can be 16 navigation areas at most.");
  _settings = settings;
  _meshes.clear();
  _meshes.resize(settings.agents.size());
}

const Navigation::Mesh* Navigation::MeshOf(int agent) const {
  // Null stands for an unknown type, such as the -1 of FindAgentType, and for a type without a
  // tile yet; the queries treat both as no ground.
  return agent >= 0 && agent < int(_meshes.size()) ? _meshes[size_t(agent)].get() : nullptr;
}

int Navigation::FindAgentType(std::string_view name) const {
  for (size_t i = 0; i < _settings.agents.size(); ++i) {
    if (_settings.agents[i].name == name) return int(i);
  }
  return -1;
}
int Navigation::FindArea(std::string_view name) const {
  for (size_t i = 0; i < _settings.areas.size(); ++i) {
    if (_settings.areas[i] == name) return int(i);
  }
  return -1;
}
AreaMask Navigation::MaskOf(std::initializer_list<std::string_view> areas) const {
  AreaMask mask = 0;
  for (std::string_view name : areas) {
    if (int area = FindArea(name); area >= 0) mask |= 1u << area;
  }
  return mask;
}

void Navigation::SetTile(int x, int z, const NavTile& tile) {
  for (size_t agent = 0; agent < _meshes.size(); ++agent) {
    auto& mesh = _meshes[agent];
    // The old tile goes first because Detour refuses a second one at the same place. An empty
    // NavTile thus only removes, as the loop then skips the rest.
    if (dtTileRef old = mesh ? mesh->tiles.getTileRefAt(x, z, 0) : 0)
      mesh->tiles.removeTile(old, nullptr, nullptr);
    if (agent >= tile.size() || tile[agent].empty()) continue;
    if (!mesh) mesh = std::make_unique<Mesh>(_settings.tileSize);
    // MoveTile and Detour write into these bytes, so they get a copy. It must come from dtAlloc,
    // since DT_TILE_FREE_DATA has Detour release it with dtFree; when addTile fails it is still
    // ours to free.
    auto* bytes = static_cast<unsigned char*>(dtAlloc(tile[agent].size(), DT_ALLOC_PERM));
    std::memcpy(bytes, tile[agent].data(), tile[agent].size());
    MoveTile(bytes, x, z, _settings.tileSize);
    if (dtStatusFailed(mesh->tiles.addTile(bytes, int(tile[agent].size()), DT_TILE_FREE_DATA, 0, nullptr))) {
      dtFree(bytes);
      throw InvalidOperation("The navigation mesh has no room for another tile.");
    }
  }
}

void Navigation::BuildNow(const NavSource& source, Bounds bounds) {
  if (bounds.IsEmpty()) return;
  auto tile = [&](float v) { return int(std::floor(v / _settings.tileSize)); };
  std::vector<std::pair<int, int>> places;
  for (int z = tile(bounds.min.z); z <= tile(bounds.max.z); ++z) {
    for (int x = tile(bounds.min.x); x <= tile(bounds.max.x); ++x) places.emplace_back(x, z);
  }
  std::vector<NavTile> tiles(places.size());
  OnAllCores(places.size(), [&](size_t i) {
    tiles[i] = BuildNavTile(TileSource(source, _settings, places[i].first, places[i].second), _settings);
  });
  // Only the building is spread over the cores. A Detour mesh must not be changed by several
  // threads at once, so the tiles go in one by one.
  for (size_t i = 0; i < places.size(); ++i) SetTile(places[i].first, places[i].second, tiles[i]);
}

void Navigation::Need(const Bounds& bounds) const {
  if (onNeed) onNeed(bounds);
}

void Navigation::NeedWay(Vec3 from, Vec3 to) const {
  Bounds bounds = Bounds::FromCenter(from, Vec3::One() * (2 * kDetour));
  bounds.Add(Bounds::FromCenter(to, Vec3::One() * (2 * kDetour)));
  Need(bounds);
}

// --- queries -----------------------------------------------------------------------------------------------------

dtPolyRef PolygonAt(const dtNavMeshQuery& query, Vec3 point, float distance, const dtQueryFilter& filter,
                    Vec3* on) {
  dtPolyRef polygon = 0;
  // Half the size of the box that Detour searches, so a result can lie farther off than the
  // distance. When 0 comes back, the point may not be set.
  Vec3 reach(distance, distance, distance);
  if (!point.IsFinite() ||
      dtStatusFailed(query.findNearestPoly(Floats(point), Floats(reach), &filter, &polygon, &on->x))) {
    return 0;
  }
  return polygon;
}

bool Navigation::FindNearest(Vec3 point, float distance, int agent, AreaMask areas, NavHit* found) const {
  Need(Bounds::FromCenter(point, Vec3::One() * (2 * distance)));
  const Mesh* there = MeshOf(agent);
  if (!there) return false;
  const Mesh& mesh = *there;
  dtQueryFilter filter = NavFilter(_settings, agent, areas);
  Vec3 on;
  dtPolyRef polygon = PolygonAt(mesh.query, point, distance, filter, &on);
  // Weeds out the corners of that box: with a distance of 3, a point off by 2 m on each axis is
  // 3.46 m away.
  if (!polygon || Vec3::Distance(on, point) > distance) return false;
  if (found) {
    unsigned char area = 0;
    mesh.tiles.getPolyArea(polygon, &area);
    *found = {on, {}, Vec3::Distance(on, point), area};
  }
  return true;
}

PathState Navigation::FindPath(Vec3 from, Vec3 to, int agent, AreaMask areas,
                               std::vector<Vec3>& corners) const {
  corners.clear();
  NeedWay(from, to);
  const Mesh* there = MeshOf(agent);
  if (!there) return PathState::None;
  const Mesh& mesh = *there;
  dtQueryFilter filter = NavFilter(_settings, agent, areas);
  Vec3 start, end;
  dtPolyRef first = PolygonAt(mesh.query, from, kNavSnap, filter, &start);
  dtPolyRef last = PolygonAt(mesh.query, to, kNavSnap, filter, &end);
  if (!first || !last) return PathState::None;
  int length = 0;
  dtStatus status =
      mesh.query.findPath(first, last, &start.x, &end.x, &filter, mesh.path.data(), &length, kLongestPath);
  if (dtStatusFailed(status) || length == 0) return PathState::None;
  // Detour also succeeds when it cannot reach the goal, and then gives the way to the nearest
  // polygon it found, so the last polygon tells a whole path from a partial one.
  bool isComplete = mesh.path[size_t(length - 1)] == last;
  if (!isComplete) {
    Vec3 nearest;
    if (dtStatusSucceed(
            mesh.query.closestPointOnPoly(mesh.path[size_t(length - 1)], &end.x, &nearest.x, nullptr))) {
      end = nearest;
    }
  }
  corners.resize(size_t(length) + 2);
  int count = 0;
  status = mesh.query.findStraightPath(&start.x, &end.x, mesh.path.data(), length, &corners[0].x, nullptr,
                                       nullptr, &count, int(corners.size()));
  corners.resize(size_t(count));
  if (dtStatusFailed(status) || count == 0) return PathState::None;
  return isComplete ? PathState::Complete : PathState::Partial;
}

bool Navigation::Raycast(Vec3 from, Vec3 to, int agent, AreaMask areas, NavHit* hit) const {
  // Set before the early returns: without a mesh or a polygon near the start, the answer is
  // blocked on the spot, at distance 0 and with no normal.
  if (hit) *hit = {from, {}, 0, 0};
  Bounds way = Bounds::FromCenter(from, Vec3::One() * (2 * kNavSnap));
  way.Add(to);
  Need(way);
  const Mesh* there = MeshOf(agent);
  if (!there) return true;
  const Mesh& mesh = *there;
  dtQueryFilter filter = NavFilter(_settings, agent, areas);
  Vec3 start;
  dtPolyRef first = PolygonAt(mesh.query, from, kNavSnap, filter, &start);
  if (!first) return true;
  dtRaycastHit ray{};
  ray.path = mesh.path.data(), ray.maxPath = kLongestPath;
  if (dtStatusFailed(mesh.query.raycast(first, &start.x, &to.x, &filter, 0, &ray))) return true;
  // Detour gives t as a share of the way, and a huge value when nothing was hit. From x = 0 to 10,
  // t = 0.4 ends at 4.
  bool isBlocked = ray.t < 1;
  if (hit) {
    Vec3 end = isBlocked ? start + (to - start) * ray.t : to;
    if (ray.pathCount > 0) {
      dtPolyRef last = ray.path[ray.pathCount - 1];
      float height = end.y;
      Vec3 on;
      // The ray runs in x and z only, so the height comes from the last polygon it crossed. When
      // the end falls just outside that polygon, its closest point is taken.
      if (dtStatusSucceed(mesh.query.getPolyHeight(last, &end.x, &height))) {
        end.y = height;
      } else if (dtStatusSucceed(mesh.query.closestPointOnPoly(last, &end.x, &on.x, nullptr))) {
        end = on;
      }
      unsigned char area = 0;
      mesh.tiles.getPolyArea(last, &area);
      hit->area = area;
    }
    hit->position = end;
    hit->distance = Vec3::Distance(from, end);
    if (isBlocked) hit->normal = {ray.hitNormal[0], ray.hitNormal[1], ray.hitNormal[2]};
  }
  return isBlocked;
}

bool Navigation::FindRandomPoint(Vec3 center, float radius, int agent, AreaMask areas, Rng& random,
                                 Vec3* point) const {
  Need(Bounds::FromCenter(center, Vec3::One() * (2 * std::max(radius, kNavSnap))));
  const Mesh* there = MeshOf(agent);
  if (!there) return false;
  const Mesh& mesh = *there;
  dtQueryFilter filter = NavFilter(_settings, agent, areas);
  Vec3 start;
  dtPolyRef first = PolygonAt(mesh.query, center, std::max(radius, kNavSnap), filter, &start);
  if (!first) return false;
  static Rng* source = nullptr;  // Detour's callback takes no argument
  // Set anew at each call, because the Rng of an earlier call may be gone. The lambda below must
  // capture nothing to become a plain function pointer.
  source = &random;
  constexpr int kTries = 24;
  for (int i = 0; i < kTries; ++i) {
    dtPolyRef polygon = 0;
    Vec3 found;
    // It picks whole polygons that the circle touches, and some reach far out of it.
    dtStatus status = mesh.query.findRandomPointAroundCircle(
        first, &start.x, radius, &filter, [] { return std::min(source->Value(), 0.999999f); }, &polygon,
        &found.x);
    if (dtStatusFailed(status)) return false;
    if ((found - center).Flat().Length() > radius) continue;
    *point = found;
    return true;
  }
  // After 24 misses the snapped centre must do. It too can lie outside, as the search for it
  // reaches at least 3 m: with a radius of 1 it may be 2.5 m off.
  if ((start - center).Flat().Length() > radius) return false;
  *point = start;
  return true;
}

}  // namespace engine
