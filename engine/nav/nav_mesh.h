#pragma once
// The mesh of one agent type as Detour holds it. For the .cpp files of this folder only.

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <vector>

#include "engine/nav/navigation.h"

namespace engine {

struct Navigation::Mesh {
  explicit Mesh(float tileSize);
  dtNavMesh tiles;
  dtNavMeshQuery query;
  // For agents: it gives up early, so that a goal which cannot be reached does not cost a look at the whole world.
  mutable dtNavMeshQuery shortQuery;
  mutable std::vector<dtPolyRef> path;
};

constexpr float kNavSnap = 3;  // m: how far the ends of a path may lie off the mesh

dtQueryFilter NavFilter(const NavSettings& settings, int agent, AreaMask areas);
// The polygon under or beside a point; 0 when none is near.
dtPolyRef PolygonAt(const dtNavMeshQuery& query, Vec3 point, float distance, const dtQueryFilter& filter,
                    Vec3* on);

}  // namespace engine
