#pragma once
// Where one can go: a mesh of walkable ground for each kind of agent, built from triangles in square tiles, so that
// a part of the world can come, change and go. Queries are for the main thread. A NavSurface keeps the tiles of
// a large world coming; a NavAgent walks on them.
//
//   int humanoid = TheNavigation().FindAgentType("Humanoid");
//   std::vector<Vec3> corners;
//   if (TheNavigation().FindPath(from, to, humanoid, kAllAreas, corners) == PathState::Complete) ...

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

class NavCrowd;
class Rng;

// Areas that may be crossed, one bit each.
using AreaMask = uint32_t;
constexpr AreaMask kAllAreas = ~AreaMask(0);
constexpr int kWalkable = 0, kNotWalkable = 1;  // the first two areas

struct NavAgentType {
  std::string name;
  float radius = 0.4f;  // m
  float height = 1.8f;  // m of free room above the ground
  float climb = 0.35f;  // m that it steps up
  float slope = 45;     // degrees that it climbs
  float cell = 0.4f;  // m: how finely the ground is looked at; half of it costs four times the time. It must
                      // divide the size of a tile
  std::vector<std::string> areas;  // where it can go at all; empty: everywhere
};

// Agent types and areas are numbered in this order. There are at most 16 areas.
struct NavSettings {
  std::vector<NavAgentType> agents = {
      {"Humanoid", 0.4f, 1.8f, 0.4f, 45, 0.4f, {}},
      {"Vehicle", 1.2f, 2.0f, 0.2f, 35, 0.64f, {"Walkable"}},
      {"Boat", 2.5f, 3.0f, 0.5f, 10, 2.0f, {"Water"}},
  };
  std::vector<std::string> areas = {"Walkable", "Not Walkable", "Water", "Deck", "Avoided"};
  // By area: as how many metres one counts there, to whom all areas are open.
  std::vector<float> costs = {1, 1, 4, 1, 20};
  float tileSize = 64;  // m
};

// Triangles to walk on and to walk around. May be filled on any thread.
class NavSource {
 public:
  // Three corners each, ordered as in a Mesh: what faces up can be walked on. A triangle "Not Walkable" only stands
  // in the way.
  void Add(std::span<const Vec3> corners, int area = 0);
  void AddBox(const Pose& pose, Vec3 size, int area = 0);
  // Ground that lies deeper than this is under water: nobody goes there.
  float deepest = -1e30f;

  const std::vector<Vec3>& Corners() const { return _corners; }
  const std::vector<uint8_t>& Areas() const { return _areas; }  // one a triangle

 private:
  std::vector<Vec3> _corners;
  std::vector<uint8_t> _areas;
};

// A finished tile, as it can be kept in a file: for each agent type its bytes, none where it has no ground.
using NavTileBytes = std::vector<std::byte>;
using NavTile = std::vector<NavTileBytes>;

enum class PathState : uint8_t { None, Partial, Complete };

struct NavHit {
  Vec3 position;
  Vec3 normal;  // away from the edge; zero when the way was free
  float distance = 0;
  int area = 0;
};

class Navigation {
 public:
  explicit Navigation(const NavSettings& settings = {});
  ~Navigation();
  Navigation(const Navigation&) = delete;
  Navigation& operator=(const Navigation&) = delete;
  // Forgets all tiles.
  void SetUp(const NavSettings& settings);

  // -1 when there is none of this name.
  int FindAgentType(std::string_view name) const;
  int FindArea(std::string_view name) const;
  // Of the areas with these names; unknown ones are left out.
  AreaMask MaskOf(std::initializer_list<std::string_view> areas) const;
  float TileSize() const { return _settings.tileSize; }
  const NavSettings& Settings() const { return _settings; }

  // The physics layers on which agents look for the exact height of their feet; 0: the mesh's height must do.
  uint32_t groundLayers = 0;
  NavCrowd& Crowd() { return *_crowd; }

  // --- building ---
  // Replaces the tiles that this box touches, at once and on all cores. The source must hold everything in those
  // tiles and a little around them.
  void BuildNow(const NavSource& source, Bounds bounds);
  // Replaces one tile; an empty one removes it.
  void SetTile(int x, int z, const NavTile& tile);
  // Called before a query with the ground that it may look at: the last chance to build it.
  std::function<void(const Bounds&)> onNeed;

  // --- queries ---
  // The nearest point of the mesh within this distance.
  bool FindNearest(Vec3 point, float distance, int agent, AreaMask areas, NavHit* found = nullptr) const;
  // The corners from `from` to `to`, both included (moved onto the mesh). A partial path ends as near to the goal as
  // one can get.
  PathState FindPath(Vec3 from, Vec3 to, int agent, AreaMask areas, std::vector<Vec3>& corners) const;
  // Goes straight ahead on the mesh. True when an edge is in the way; `hit` tells where it ended.
  bool Raycast(Vec3 from, Vec3 to, int agent, AreaMask areas, NavHit* hit = nullptr) const;
  // A place that can be reached from near the centre, all as likely.
  bool FindRandomPoint(Vec3 center, float radius, int agent, AreaMask areas, Rng& random, Vec3* point) const;

 private:
  friend class NavAgent;
  struct Mesh;
  const Mesh* MeshOf(int agent) const;
  void Need(const Bounds& bounds) const;
  void NeedWay(Vec3 from, Vec3 to) const;

  NavSettings _settings;
  std::vector<std::unique_ptr<Mesh>> _meshes;  // by agent type, once there is a tile
  std::unique_ptr<NavCrowd> _crowd;
};

}  // namespace engine
