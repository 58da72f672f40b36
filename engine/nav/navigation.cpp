#include "engine/nav/navigation.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <map>
#include <thread>

#include "engine/base/errors.h"
#include "engine/base/rng.h"
#include "engine/nav/tile_builder.h"

namespace engine {
namespace {

constexpr int kMostTiles = 4096, kMostPolygons = 1024;  // together 22 bits of a polygon's number
constexpr int kSearchNodes = 32768;
constexpr int kLongestPath = 4096;  // polygons
constexpr float kSnap = 3;          // m: how far the ends of a path may lie off the mesh

const float* Floats(const Vec3& v) { return &v.x; }

dtQueryFilter FilterFor(AreaMask areas) {
  dtQueryFilter filter;
  filter.setIncludeFlags(static_cast<unsigned short>(areas & 0xFFFF));
  filter.setExcludeFlags(0);
  return filter;
}

}  // namespace

struct Navigation::Mesh {
  explicit Mesh(float tileSize) : path(kLongestPath) {
    dtNavMeshParams parameters{};
    parameters.tileWidth = parameters.tileHeight = tileSize;
    parameters.maxTiles = kMostTiles, parameters.maxPolys = kMostPolygons;
    if (dtStatusFailed(tiles.init(&parameters)) || dtStatusFailed(query.init(&tiles, kSearchNodes))) {
      throw InvalidOperation("The navigation mesh could not be set up.");
    }
  }
  dtNavMesh tiles;
  dtNavMeshQuery query;
  mutable std::vector<dtPolyRef> path;
};

struct Navigation::Job {
  int agent, x, z, build;
  NavTileData data;
};

// --- sources -----------------------------------------------------------------------------------------------------

void NavSource::Add(std::span<const Vec3> corners, int area) {
  if (corners.size() % 3 != 0) throw ArgumentError("Triangles have three corners each.");
  _corners.insert(_corners.end(), corners.begin(), corners.end());
  _areas.insert(_areas.end(), corners.size() / 3, static_cast<uint8_t>(area));
}

void NavSource::AddBox(const Pose& pose, Vec3 size, int area) {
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
}

// --- tiles -------------------------------------------------------------------------------------------------------

Navigation::Navigation(const NavSettings& settings) { SetUp(settings); }
Navigation::~Navigation() = default;

void Navigation::SetUp(const NavSettings& settings) {
  if (settings.areas.size() > 16) throw ArgumentError("There can be 16 navigation areas at most.");
  _settings = settings;
  _builds.clear();
  _meshes.clear();
  _meshes.resize(settings.agents.size());
}

const Navigation::Mesh* Navigation::MeshOf(int agent) const {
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

std::vector<Navigation::Job> Navigation::Plan(const Bounds& bounds) {
  std::vector<Job> jobs;
  if (bounds.IsEmpty()) return jobs;
  auto tile = [&](float v) { return int(std::floor(v / _settings.tileSize)); };
  int build = ++_lastBuild;
  for (int z = tile(bounds.min.z); z <= tile(bounds.max.z); ++z) {
    for (int x = tile(bounds.min.x); x <= tile(bounds.max.x); ++x) {
      _builds[{x, z}] = build;
      for (int agent = 0; agent < int(_meshes.size()); ++agent) jobs.push_back({agent, x, z, build, {}});
    }
  }
  return jobs;
}

void Navigation::Finish(Job& job) {
  auto newest = _builds.find({job.x, job.z});
  if (newest == _builds.end() || newest->second != job.build) return;
  auto& mesh = _meshes[size_t(job.agent)];
  if (!mesh && job.data.bytes) mesh = std::make_unique<Mesh>(_settings.tileSize);
  if (!mesh) return;
  if (dtTileRef old = mesh->tiles.getTileRefAt(job.x, job.z, 0))
    mesh->tiles.removeTile(old, nullptr, nullptr);
  if (!job.data.bytes) return;
  if (dtStatusFailed(mesh->tiles.addTile(job.data.bytes, job.data.size, DT_TILE_FREE_DATA, 0, nullptr))) {
    throw InvalidOperation("The navigation mesh has no room for another tile.");
  }
  job.data.bytes = nullptr;  // the mesh frees them now
}

namespace {

// Everything that the workers need, so that nothing of the engine is touched from there.
struct Work {
  Work(const NavSettings& settings, const NavSource& source, const Bounds& bounds)
      : settings(settings), source(source) {
    float border = 0;
    for (const NavAgentType& agent : settings.agents) {
      border = std::max(border, NavBorder(agent));
      uint32_t mask = agent.areas.empty() ? ~0u : 0u;
      for (const std::string& name : agent.areas) {
        for (size_t i = 0; i < settings.areas.size(); ++i) mask |= settings.areas[i] == name ? 1u << i : 0u;
      }
      areas.push_back(mask);
    }
    buckets = std::make_unique<NavBuckets>(source, bounds, settings.tileSize, border);
  }
  NavTileData Build(int agent, int x, int z) const {
    return BuildNavTile(source, buckets->TrianglesOf(x, z), settings.agents[size_t(agent)],
                        areas[size_t(agent)], settings.tileSize, x, z);
  }
  NavSettings settings;
  const NavSource& source;
  std::vector<uint32_t> areas;
  std::unique_ptr<NavBuckets> buckets;
};

}  // namespace

void Navigation::BuildNow(const NavSource& source, Bounds bounds) {
  std::vector<Job> jobs = Plan(bounds);
  if (jobs.empty()) return;
  Work work(_settings, source, bounds);
  std::atomic<size_t> next = 0;
  std::atomic<bool> hasFailed = false;
  auto run = [&] {
    for (size_t i = next++; i < jobs.size(); i = next++) {
      try {
        jobs[i].data = work.Build(jobs[i].agent, jobs[i].x, jobs[i].z);
      } catch (...) {
        hasFailed = true;
      }
    }
  };
  std::vector<std::thread> threads;
  for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i) threads.emplace_back(run);
  run();
  for (std::thread& thread : threads) thread.join();
  for (Job& job : jobs) Finish(job);
  if (hasFailed) throw InvalidOperation("A part of the navigation mesh could not be built.");
}

Task<> Navigation::Build(std::shared_ptr<const NavSource> source, Bounds bounds) {
  std::vector<Job> jobs = Plan(bounds);
  if (jobs.empty()) co_return;
  NavSettings settings = _settings;
  Task<std::shared_ptr<Work>> sorting =
      OnWorker([settings, source, bounds] { return std::make_shared<Work>(settings, *source, bounds); });
  std::shared_ptr<Work> work = co_await sorting;
  // All at once: the workers take them one after the other.
  std::vector<Task<std::shared_ptr<NavTileData>>> tiles;
  tiles.reserve(jobs.size());
  for (const Job& job : jobs) {
    tiles.push_back(OnWorker([work, source, agent = job.agent, x = job.x, z = job.z] {
      return std::make_shared<NavTileData>(work->Build(agent, x, z));
    }));
  }
  std::exception_ptr failure;  // one bad tile doesn't keep out the others
  for (size_t i = 0; i < jobs.size(); ++i) {
    try {
      std::shared_ptr<NavTileData> made = co_await tiles[i];
      jobs[i].data = std::move(*made);
      Finish(jobs[i]);
    } catch (...) {
      if (!failure) failure = std::current_exception();
    }
  }
  if (failure) std::rethrow_exception(failure);
}

void Navigation::Remove(Bounds bounds) {
  for (Job& job : Plan(bounds)) Finish(job);
}

int Navigation::TileCount(int agent) const {
  const Mesh* mesh = MeshOf(agent);
  int count = 0;
  for (int i = 0; mesh && i < mesh->tiles.getMaxTiles(); ++i)
    count += static_cast<const dtNavMesh&>(mesh->tiles).getTile(i)->header != nullptr;
  return count;
}

// --- queries -----------------------------------------------------------------------------------------------------

namespace {

// The polygon under or beside a point; 0 when none is near.
dtPolyRef PolygonAt(const dtNavMeshQuery& query, Vec3 point, float distance, const dtQueryFilter& filter,
                    Vec3* on) {
  dtPolyRef polygon = 0;
  Vec3 reach(distance, distance, distance);
  if (!point.IsFinite() ||
      dtStatusFailed(query.findNearestPoly(Floats(point), Floats(reach), &filter, &polygon, &on->x))) {
    return 0;
  }
  return polygon;
}

}  // namespace

bool Navigation::FindNearest(Vec3 point, float distance, int agent, AreaMask areas, NavHit* found) const {
  const Mesh* there = MeshOf(agent);
  if (!there) return false;
  const Mesh& mesh = *there;
  dtQueryFilter filter = FilterFor(areas);
  Vec3 on;
  dtPolyRef polygon = PolygonAt(mesh.query, point, distance, filter, &on);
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
  const Mesh* there = MeshOf(agent);
  if (!there) return PathState::None;
  const Mesh& mesh = *there;
  dtQueryFilter filter = FilterFor(areas);
  Vec3 start, end;
  dtPolyRef first = PolygonAt(mesh.query, from, kSnap, filter, &start);
  dtPolyRef last = PolygonAt(mesh.query, to, kSnap, filter, &end);
  if (!first || !last) return PathState::None;
  int length = 0;
  dtStatus status =
      mesh.query.findPath(first, last, &start.x, &end.x, &filter, mesh.path.data(), &length, kLongestPath);
  if (dtStatusFailed(status) || length == 0) return PathState::None;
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
  if (hit) *hit = {from, {}, 0, 0};
  const Mesh* there = MeshOf(agent);
  if (!there) return true;
  const Mesh& mesh = *there;
  dtQueryFilter filter = FilterFor(areas);
  Vec3 start;
  dtPolyRef first = PolygonAt(mesh.query, from, kSnap, filter, &start);
  if (!first) return true;
  dtRaycastHit ray{};
  ray.path = mesh.path.data(), ray.maxPath = kLongestPath;
  if (dtStatusFailed(mesh.query.raycast(first, &start.x, &to.x, &filter, 0, &ray))) return true;
  bool isBlocked = ray.t < 1;
  if (hit) {
    Vec3 end = isBlocked ? start + (to - start) * ray.t : to;
    if (ray.pathCount > 0) {
      dtPolyRef last = ray.path[ray.pathCount - 1];
      float height = end.y;
      Vec3 on;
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
  const Mesh* there = MeshOf(agent);
  if (!there) return false;
  const Mesh& mesh = *there;
  dtQueryFilter filter = FilterFor(areas);
  Vec3 start;
  dtPolyRef first = PolygonAt(mesh.query, center, std::max(radius, kSnap), filter, &start);
  if (!first) return false;
  static Rng* source = nullptr;  // Detour's callback takes no argument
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
  if ((start - center).Flat().Length() > radius) return false;
  *point = start;
  return true;
}

void Navigation::CollectLines(int agent, const Bounds& inside, std::vector<Vec3>& ends) const {
  const Mesh* mesh = MeshOf(agent);
  for (int i = 0; mesh && i < mesh->tiles.getMaxTiles(); ++i) {
    const dtMeshTile* tile = static_cast<const dtNavMesh&>(mesh->tiles).getTile(i);
    if (!tile->header) continue;
    for (int p = 0; p < tile->header->polyCount; ++p) {
      const dtPoly& polygon = tile->polys[p];
      for (int c = 0; c < polygon.vertCount; ++c) {
        const float* a = &tile->verts[polygon.verts[c] * 3];
        const float* b = &tile->verts[polygon.verts[(c + 1) % polygon.vertCount] * 3];
        Vec3 from(a[0], a[1], a[2]), to(b[0], b[1], b[2]);
        if (inside.Contains(from) || inside.Contains(to)) ends.push_back(from), ends.push_back(to);
      }
    }
  }
}

}  // namespace engine
