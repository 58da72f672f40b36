#include "engine/nav/tile_builder.h"

#include <recastnavigation/DetourAlloc.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <algorithm>
#include <cmath>

#include "engine/base/errors.h"

namespace engine {
namespace {

constexpr float kDetailStep = 4;      // m between the places where the mesh takes the ground's exact height
constexpr float kDetailError = 0.1f;  // m that it may differ elsewhere
constexpr float kEdgeError = 1.3f;    // cells that an outline may cut off
constexpr float kLongestEdge = 16;    // m
constexpr int kSmallest = 8;          // cells on each side of an island that is worth keeping
constexpr int kCorners = 6;           // of a polygon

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

rcConfig ConfigOf(const NavAgentType& agent, float tileSize) {
  rcConfig config{};
  config.cs = agent.cell;
  config.ch = std::min(agent.cell * 0.5f, 0.2f);
  config.walkableSlopeAngle = agent.slope;
  config.walkableHeight = int(std::ceil(agent.height / config.ch));
  config.walkableClimb = int(std::floor(agent.climb / config.ch + 1e-3f));
  // One cell more: a wall may begin anywhere within its cell.
  config.walkableRadius = int(std::ceil(agent.radius / config.cs - 1e-3f)) + 1;
  config.maxEdgeLen = int(kLongestEdge / config.cs);
  config.maxSimplificationError = kEdgeError;
  config.minRegionArea = kSmallest * kSmallest;
  config.maxVertsPerPoly = kCorners;
  config.tileSize = int(std::lround(tileSize / config.cs));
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
  int high = Clamp(int(std::ceil(height)), low + 1, RC_SPAN_MAX_HEIGHT);
  float front = std::min({corners[0].z, corners[1].z, corners[2].z}) - field.bmin[2];
  float back = std::max({corners[0].z, corners[1].z, corners[2].z}) - field.bmin[2];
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
        if ((a.z < edge) != (b.z < edge)) reach(a.x + (b.x - a.x) * ((edge - a.z) / (b.z - a.z)));
      }
    }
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

}  // namespace

float NavBorder(const NavAgentType& agent) {
  rcConfig config = ConfigOf(agent, 64);
  return float(config.borderSize) * config.cs;
}

NavBuckets::NavBuckets(const NavSource& source, const Bounds& bounds, float tileSize, float border) {
  auto tile = [&](float v) { return int(std::floor(v / tileSize)); };
  _left = tile(bounds.min.x), _front = tile(bounds.min.z);
  _columns = tile(bounds.max.x) - _left + 1, _rows = tile(bounds.max.z) - _front + 1;
  _buckets.resize(size_t(_columns) * size_t(_rows));
  const std::vector<Vec3>& corners = source.Corners();
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    Bounds box;
    box.Add(corners[i]), box.Add(corners[i + 1]), box.Add(corners[i + 2]);
    int left = std::max(tile(box.min.x - border) - _left, 0);
    int right = std::min(tile(box.max.x + border) - _left, _columns - 1);
    int front = std::max(tile(box.min.z - border) - _front, 0);
    int back = std::min(tile(box.max.z + border) - _front, _rows - 1);
    for (int z = front; z <= back; ++z) {
      for (int x = left; x <= right; ++x) _buckets[size_t(z * _columns + x)].push_back(int(i / 3));
    }
  }
}

const std::vector<int>& NavBuckets::TrianglesOf(int x, int z) const {
  return _buckets[size_t((z - _front) * _columns + x - _left)];
}

NavTileData BuildNavTile(const NavSource& source, const std::vector<int>& triangles,
                         const NavAgentType& agent, uint32_t areas, float tileSize, int x, int z) {
  if (triangles.empty()) return {};
  rcContext context(false);
  rcConfig config = ConfigOf(agent, tileSize);
  float border = float(config.borderSize) * config.cs;

  // Cross(b - a, c - a) points up on what can be walked on, here and in Recast: the corners stay in their order.
  std::vector<unsigned char> marks;
  marks.reserve(triangles.size());
  float low = 1e30f, high = -1e30f;
  float steepest = std::cos(agent.slope * kDegToRad);
  for (int triangle : triangles) {
    const Vec3* at = &source.Corners()[size_t(triangle) * 3];
    int area = source.Areas()[size_t(triangle)];
    Vec3 normal = Vec3::Cross(at[1] - at[0], at[2] - at[0]).Normalized();
    bool isGround = area != 1 && (areas >> area & 1) && normal.y > steepest;
    marks.push_back(isGround ? static_cast<unsigned char>(area + 1) : RC_NULL_AREA);
    for (int i = 0; i < 3; ++i) low = std::min(low, at[i].y), high = std::max(high, at[i].y);
  }
  if (std::all_of(marks.begin(), marks.end(), [](unsigned char mark) { return mark == RC_NULL_AREA; }))
    return {};

  config.bmin[0] = float(x) * tileSize - border, config.bmin[1] = low - 1,
  config.bmin[2] = float(z) * tileSize - border;
  config.bmax[0] = float(x + 1) * tileSize + border, config.bmax[1] = high + 1;
  config.bmax[2] = float(z + 1) * tileSize + border;

  Own<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
  Check(solid && rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin, config.bmax,
                                     config.cs, config.ch));
  for (size_t i = 0; i < triangles.size(); ++i) {
    const Vec3* at = &source.Corners()[size_t(triangles[i]) * 3];
    bool isFlat = at[0].y == at[1].y && at[1].y == at[2].y;
    Check(isFlat ? FillFlat(context, *solid, at, marks[i], config.walkableClimb)
                 : rcRasterizeTriangle(&context, &at[0].x, &at[1].x, &at[2].x, marks[i], *solid,
                                       config.walkableClimb));
  }
  rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
  rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
  rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);

  Own<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
  Check(open &&
        rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *open));
  solid.reset();
  if (source.deepest > low) {
    float top[3] = {config.bmax[0], source.deepest, config.bmax[2]};
    rcMarkBoxArea(&context, config.bmin, top, RC_NULL_AREA, *open);
  }
  Check(rcErodeWalkableArea(&context, config.walkableRadius, *open));
  Check(rcBuildLayerRegions(&context, *open, config.borderSize, config.minRegionArea));

  Own<rcContourSet, rcFreeContourSet> outlines(rcAllocContourSet());
  Check(outlines &&
        rcBuildContours(&context, *open, config.maxSimplificationError, config.maxEdgeLen, *outlines));
  if (outlines->nconts == 0) return {};
  Own<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
  Check(mesh && rcBuildPolyMesh(&context, *outlines, config.maxVertsPerPoly, *mesh));
  if (mesh->npolys == 0) return {};
  Own<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
  Check(detail && rcBuildPolyMeshDetail(&context, *mesh, *open, config.detailSampleDist,
                                        config.detailSampleMaxError, *detail));

  for (int i = 0; i < mesh->npolys; ++i) {
    int area = mesh->areas[i] - 1;
    mesh->areas[i] = static_cast<unsigned char>(area);
    mesh->flags[i] = static_cast<unsigned short>(1 << area);
  }
  dtNavMeshCreateParams parameters{};
  parameters.verts = mesh->verts, parameters.vertCount = mesh->nverts;
  parameters.polys = mesh->polys, parameters.polyAreas = mesh->areas, parameters.polyFlags = mesh->flags;
  parameters.polyCount = mesh->npolys, parameters.nvp = mesh->nvp;
  parameters.detailMeshes = detail->meshes, parameters.detailVerts = detail->verts;
  parameters.detailVertsCount = detail->nverts, parameters.detailTris = detail->tris;
  parameters.detailTriCount = detail->ntris;
  parameters.walkableHeight = agent.height, parameters.walkableRadius = agent.radius;
  parameters.walkableClimb = agent.climb;
  parameters.tileX = x, parameters.tileY = z;
  std::copy_n(mesh->bmin, 3, parameters.bmin);
  std::copy_n(mesh->bmax, 3, parameters.bmax);
  parameters.cs = config.cs, parameters.ch = config.ch;
  parameters.buildBvTree = true;
  NavTileData data;
  Check(dtCreateNavMeshData(&parameters, &data.bytes, &data.size));
  return data;
}

NavTileData::~NavTileData() { dtFree(bytes); }

}  // namespace engine
