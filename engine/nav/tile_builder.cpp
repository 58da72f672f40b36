/*
 * Turns triangles into the Detour data of one tile, once for each agent type. TileSource picks the
 * triangles around a tile and moves them to its corner; BuildNavTile then runs Recast's steps on
 * them for each agent, from a grid of solid cells over regions and outlines to polygons, and Pack
 * makes bytes of the result. A build keeps its state in local variables, so tiles can be built
 * side by side, which is what OnAllCores is for. An agent without ground gets empty bytes, while a
 * step that fails throws.
 */
#include "engine/nav/tile_builder.h"

#include <recastnavigation/DetourAlloc.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <mutex>
#include <thread>

#include "engine/base/errors.h"

namespace engine {
namespace {

constexpr float kDetailStep = 4;      // m between the places where the mesh takes the ground's exact height
constexpr float kDetailError = 0.1f;  // m that it may differ elsewhere
constexpr float kEdgeError = 1.0f;    // cells that an outline may cut off
constexpr float kLongestEdge = 16;    // m
constexpr int kSmallest = 8;          // cells on each side of an island that is worth keeping
// Detour accepts no more than 6.
constexpr int kCorners = 6;           // of a polygon

// The function that frees is part of the type, so the pointer carries nothing extra. unique_ptr
// does not call it for null, so a failed allocation can be held until Check sees it.
template <auto Free>
struct Deleter {
  template <class T>
  void operator()(T* object) const {
    Free(object);
  }
};
template <class T, auto Free>
using Own = std::unique_ptr<T, Deleter<Free>>;

void Check(bool worked) {
  if (!worked) throw InvalidOperation("A tile of the navigation mesh could not be built.");
}

// Recast counts in cells, so lengths are converted here. Height and radius round up and the climb
// rounds down, so the agent is never taken for smaller or nimbler than it is. The bounds stay zero
// until BuildFor knows the ground.
rcConfig ConfigOf(const NavAgentType& agent, float tileSize) {
  rcConfig config{};
  config.cs = agent.cell;
  config.ch = std::min(agent.cell * 0.5f, 0.2f);
  config.walkableSlopeAngle = agent.slope;
  config.walkableHeight = int(std::ceil(agent.height / config.ch));
  // The 1e-3 here and below absorbs rounding errors: a radius that comes to 3.0000002 cells stays
  // 3 and does not become 4.
  config.walkableClimb = int(std::floor(agent.climb / config.ch + 1e-3f));
  config.walkableRadius = int(std::ceil(agent.radius / config.cs - 1e-3f));
  config.maxEdgeLen = int(kLongestEdge / config.cs);
  config.maxSimplificationError = kEdgeError;
  config.minRegionArea = kSmallest * kSmallest;
  config.mergeRegionArea = 20 * 20;
  config.maxVertsPerPoly = kCorners;
  config.tileSize = int(std::lround(tileSize / config.cs));
  // Erosion also eats into the grid from its outer edge, and the border takes that loss instead of
  // the tile. With cells of 0.3 m, a radius of 0.5 m is 2 cells and the border 5, so a tile of 100
  // cells needs a grid of 110.
  config.borderSize = config.walkableRadius + 3;
  config.width = config.height = config.tileSize + config.borderSize * 2;
  config.detailSampleDist = kDetailStep;
  config.detailSampleMaxError = kDetailError;
  return config;
}

// Floors, roads and roofs are most of a city. Their triangles lie flat, so a row of cells needs two ends and not a
// clipped polygon for each cell.
bool FillFlat(rcContext& context, rcHeightfield& field, const Vec3* corners, unsigned char mark, int climb) {
  float height = (corners[0].y - field.bmin[1]) / field.ch;
  int low = Clamp(int(std::floor(height)), 0, RC_SPAN_MAX_HEIGHT - 1);
  // A span is at least one step thick: a height of 5.4 gives 5 to 6, and exactly 5 gives 5 to 6 as
  // well.
  int high = Clamp(int(std::ceil(height)), low + 1, RC_SPAN_MAX_HEIGHT);
  float front = std::min({corners[0].z, corners[1].z, corners[2].z}) - field.bmin[2];
  float back = std::max({corners[0].z, corners[1].z, corners[2].z}) - field.bmin[2];
  // Cut to the grid. For a triangle wholly outside it, first is greater than last and nothing is
  // filled.
  int first = std::max(int(std::floor(front / field.cs)), 0);
  int last = std::min(int(std::floor(back / field.cs)), field.height - 1);
  for (int row = first; row <= last; ++row) {
    float near = field.bmin[2] + float(row) * field.cs, far = near + field.cs;
    float left = 1e30f, right = -1e30f;
    auto reach = [&](float x) { left = std::min(left, x), right = std::max(right, x); };
    for (int i = 0; i < 3; ++i) {
      Vec3 a = corners[i], b = corners[(i + 1) % 3];
      if (a.z >= near && a.z <= far) reach(a.x);
      for (float edge : {near, far}) {
        // The two ends lie on different sides of the edge, so b.z - a.z is not zero. From x = 0, z
        // = 1 to x = 4, z = 3 the edge z = 2 is crossed at x = 2.
        if ((a.z < edge) != (b.z < edge)) reach(a.x + (b.x - a.x) * ((edge - a.z) / (b.z - a.z)));
      }
    }
    // Nothing reached into this row, and the starting values of 1e30 would not fit into an int.
    if (left > right) continue;
    int from = std::max(int(std::floor((left - field.bmin[0]) / field.cs)), 0);
    int to = std::min(int(std::floor((right - field.bmin[0]) / field.cs)), field.width - 1);
    for (int cell = from; cell <= to; ++cell) {
      if (!rcAddSpan(&context, field, cell, row, static_cast<unsigned short>(low),
                     static_cast<unsigned short>(high), mark, climb)) {
        return false;
      }
    }
  }
  return true;
}

NavTileBytes Pack(const NavAgentType& agent, const rcConfig& config, rcPolyMesh& mesh,
                  const rcPolyMeshDetail& detail) {
  for (int i = 0; i < mesh.npolys; ++i) {
    // Takes back the 1 that Mark added. Each area has its own bit in the flags for queries to
    // filter by; they have 16 bits, so an area needs a number below 16 to be found.
    int area = mesh.areas[i] - 1;
    mesh.areas[i] = static_cast<unsigned char>(area);
    mesh.flags[i] = static_cast<unsigned short>(1 << area);
  }
  dtNavMeshCreateParams parameters{};
  parameters.verts = mesh.verts, parameters.vertCount = mesh.nverts;
  parameters.polys = mesh.polys, parameters.polyAreas = mesh.areas, parameters.polyFlags = mesh.flags;
  parameters.polyCount = mesh.npolys, parameters.nvp = mesh.nvp;
  parameters.detailMeshes = detail.meshes, parameters.detailVerts = detail.verts;
  parameters.detailVertsCount = detail.nverts, parameters.detailTris = detail.tris;
  parameters.detailTriCount = detail.ntris;
  parameters.walkableHeight = agent.height, parameters.walkableRadius = agent.radius;
  parameters.walkableClimb = agent.climb;
  // Recast has already taken the border off these bounds, so the tile begins at its corner.
  std::copy_n(mesh.bmin, 3, parameters.bmin);
  std::copy_n(mesh.bmax, 3, parameters.bmax);
  parameters.cs = config.cs, parameters.ch = config.ch;
  parameters.buildBvTree = true;
  unsigned char* data = nullptr;
  int size = 0;
  Check(dtCreateNavMeshData(&parameters, &data, &size));
  // Detour allocated the block, so dtFree must release it, even if the copy below throws.
  Own<unsigned char, dtFree> owner(data);
  auto bytes = std::as_bytes(std::span(data, size_t(size)));
  return {bytes.begin(), bytes.end()};
}

// Which triangles this agent can walk on, and how low and high all of them lie.
struct Marked {
  std::vector<unsigned char> marks;  // by triangle: its area + 1
  float low = 1e30f, high = -1e30f;
  bool IsEmpty() const {
    return std::ranges::all_of(marks, [](unsigned char mark) { return mark == RC_NULL_AREA; });
  }
};

// Triangles that cannot be walked on are kept with a null mark, because walls and ceilings still
// block the way. They count for the lowest and highest point too, so that the grid holds them.
Marked Mark(const NavAgentType& agent, AreaMask areas, const NavSource& source) {
  const float steepest = std::cos(agent.slope * kDegToRad);
  Marked ground;
  ground.marks.reserve(source.Areas().size());
  for (size_t triangle = 0; triangle < source.Areas().size(); ++triangle) {
    const Vec3* at = &source.Corners()[triangle * 3];
    const int area = source.Areas()[triangle];
    // Points up on what can be walked on, here and in Recast: the corners stay in their order.
    const Vec3 normal = Vec3::Cross(at[1] - at[0], at[2] - at[0]).Normalized();
    // The cosine falls as the slope grows: at 45 degrees normal.y must be above 0.707. Undersides
    // have a negative y and fail as well.
    const bool isGround = area != kNotWalkable && (areas >> area & 1) && normal.y > steepest;
    // RC_NULL_AREA is 0, so area 0 must be stored as 1 to count as ground.
    ground.marks.push_back(isGround ? static_cast<unsigned char>(area + 1) : RC_NULL_AREA);
    for (int i = 0; i < 3; ++i) {
      ground.low = std::min(ground.low, at[i].y);
      ground.high = std::max(ground.high, at[i].y);
    }
  }
  return ground;
}

NavTileBytes BuildFor(const NavAgentType& agent, AreaMask areas, const NavSource& source, float tileSize) {
  rcContext context(false);
  rcConfig config = ConfigOf(agent, tileSize);
  float border = float(config.borderSize) * config.cs;

  const Marked ground = Mark(agent, areas, source);
  // Without triangles this is true too, so the starting values of low and high are not used below.
  if (ground.IsEmpty()) return {};

  config.bmin[0] = config.bmin[2] = -border, config.bmin[1] = ground.low - 1;
  config.bmax[0] = config.bmax[2] = tileSize + border, config.bmax[1] = ground.high + 1;

  Own<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
  Check(solid && rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin, config.bmax,
                                     config.cs, config.ch));
  for (size_t i = 0; i < ground.marks.size(); ++i) {
    const Vec3* at = &source.Corners()[i * 3];
    // The heights must be exactly equal, since FillFlat reads only one of them. The slightest
    // slope goes to Recast's own method.
    bool isFlat = at[0].y == at[1].y && at[1].y == at[2].y;
    Check(isFlat ? FillFlat(context, *solid, at, ground.marks[i], config.walkableClimb)
                 : rcRasterizeTriangle(&context, &at[0].x, &at[1].x, &at[2].x, ground.marks[i], *solid,
                                       config.walkableClimb));
  }
  // This makes low obstacles such as kerbs walkable when the ground beside them is within the
  // climb. The filter for headroom comes after it, so that it judges those spans too.
  rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
  // No filter for ledges: it would take stairs for cliffs, and the radius keeps agents off the edges anyway.
  rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);

  Own<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
  Check(open &&
        rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *open));
  // The compact field replaces it, and freeing it now saves memory while many tiles are built at
  // once.
  solid.reset();
  // Ground below the deepest level is struck out before the erosion, so agents keep their radius
  // from its edge as well.
  if (source.deepest > ground.low) {
    float top[3] = {config.bmax[0], source.deepest, config.bmax[2]};
    rcMarkBoxArea(&context, config.bmin, top, RC_NULL_AREA, *open);
  }
  // Takes the agent's radius off the ground's edges, so that queries can treat the agent as a
  // point.
  Check(rcErodeWalkableArea(&context, config.walkableRadius, *open));
  // Not by layers, which would be faster: those join a beach and the sea into one area.
  Check(rcBuildDistanceField(&context, *open));
  Check(rcBuildRegions(&context, *open, config.borderSize, config.minRegionArea, config.mergeRegionArea));

  Own<rcContourSet, rcFreeContourSet> outlines(rcAllocContourSet());
  Check(outlines &&
        rcBuildContours(&context, *open, config.maxSimplificationError, config.maxEdgeLen, *outlines));
  // Erosion and the smallest region size may leave nothing. That is an empty tile and not an
  // error, but Detour would refuse to pack it.
  if (outlines->nconts == 0) return {};
  Own<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
  Check(mesh && rcBuildPolyMesh(&context, *outlines, config.maxVertsPerPoly, *mesh));
  if (mesh->npolys == 0) return {};
  Own<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
  Check(detail && rcBuildPolyMeshDetail(&context, *mesh, *open, config.detailSampleDist,
                                        config.detailSampleMaxError, *detail));
  return Pack(agent, config, *mesh, *detail);
}

}  // namespace

// The widest border of all agents, because one source serves them all. Without agents it is 0.
float NavBorder(const NavSettings& settings) {
  float border = 0;
  for (const NavAgentType& agent : settings.agents) {
    rcConfig config = ConfigOf(agent, settings.tileSize);
    border = std::max(border, float(config.borderSize) * config.cs);
  }
  return border;
}

// An agent that lists no areas may go everywhere. A listed name that the settings lack adds no
// bit.
AreaMask AreasOf(const NavAgentType& agent, const NavSettings& settings) {
  AreaMask mask = agent.areas.empty() ? kAllAreas : 0;
  for (size_t i = 0; i < settings.areas.size(); ++i) {
    if (std::ranges::count(agent.areas, settings.areas[i])) mask |= 1u << i;
  }
  return mask;
}

NavSource TileSource(const NavSource& world, const NavSettings& settings, int x, int z) {
  const float size = settings.tileSize, border = NavBorder(settings);
  const Vec3 corner(float(x) * size, 0, float(z) * size);
  // There is no limit upwards. What lies wholly below the deepest level is left out here; BuildFor
  // deals with triangles that reach across it.
  const Bounds matters{{-border, world.deepest, -border}, {size + border, 1e30f, size + border}};
  NavSource source;
  source.deepest = world.deepest;
  for (size_t i = 0; i < world.Areas().size(); ++i) {
    Vec3 triangle[3];
    Bounds box;
    // Relative to the tile's corner: with tiles of 32 m, x = -2 moves the world by 64 m.
    for (size_t k = 0; k < 3; ++k) box.Add(triangle[k] = world.Corners()[i * 3 + k] - corner);
    if (box.Intersects(matters)) source.Add(triangle, world.Areas()[i]);
  }
  return source;
}

NavTile BuildNavTile(const NavSource& source, const NavSettings& settings) {
  NavTile tile;
  for (const NavAgentType& agent : settings.agents) {
    // Agents without ground get an entry too, so entries keep the order of settings.agents.
    tile.push_back(BuildFor(agent, AreasOf(agent, settings), source, settings.tileSize));
  }
  return tile;
}

// The threads and the caller draw numbers from one counter, so each is worked on once and a slow
// one holds up nobody else. The work must bear being called from several threads at a time.
void OnAllCores(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::mutex mutex;
  std::exception_ptr failure;
  auto run = [&] {
    for (size_t i = next++; i < count; i = next++) {
      try {
        work(i);
      } catch (...) {
        // An exception that left a thread would end the program. The other numbers are still
        // worked on, and of several errors the last one stored is passed on.
        std::lock_guard lock(mutex);
        failure = std::current_exception();
      }
    }
  };
  std::vector<std::thread> threads;
  // Starts at 1 because the caller works too: 3 tiles on 8 cores need 2 threads. If the number of
  // cores is reported as 0, the caller does everything.
  for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i)
    threads.emplace_back(run);
  run();
  for (std::thread& thread : threads) thread.join();
  if (failure) std::rethrow_exception(failure);
}

}  // namespace engine
