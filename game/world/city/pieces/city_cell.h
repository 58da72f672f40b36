#pragma once
// The shapes of one piece of the city, made on a worker thread: what is drawn, what one bumps into, what shines.

#include <memory>
#include <mutex>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/render/scenery/light_map.h"
#include "engine/render/scenery/static_batch.h"
#include "game/world/city/city.h"

namespace engine {
class CollisionMesh;
class StaticSet;
}  // namespace engine

namespace world {

// A finished part, shared by all who show it. Its middle and far levels follow the finest one.
struct Shape {
  engine::ModelRef model;
  Part part;  // without its meshes
  std::vector<std::shared_ptr<const engine::CollisionMesh>>
      meshes;    // for each collider that is not a plain solid
  Mesh outline;  // the far level, in the part's own place
};
using ShapeRef = std::shared_ptr<const Shape>;

// Makes each shape once. Any thread.
class ShapeStore {
 public:
  ShapeRef Get(const PropOrder& order);
  ShapeRef Get(const PlacedBuilding& building);
  // Only what is seen of it from far away, and its colliders.
  static Part FarPart(const PlacedBuilding& building);

 private:
  struct Slot {
    std::mutex mutex;
    std::weak_ptr<const Shape> building;
    ShapeRef prop;
  };
  Slot& SlotOf(const std::string& key);
  std::mutex _mutex;
  std::unordered_map<std::string, std::unique_ptr<Slot>> _slots;
};

// The physics layer that a collider of a part belongs to.
int LayerOf(PartLayer layer);

// The squares in which the city is made, counted from the south-western corner of the map.
class CellGrid {
 public:
  static constexpr float kSize = 100;  // metres
  explicit CellGrid(const Area& map);
  size_t Count() const { return size_t(_columns * _rows); }
  Area AreaOf(size_t index) const;
  std::vector<size_t> CellsIn(const Area& area) const;  // those that it overlaps

 private:
  Vec2 _origin;
  int _columns, _rows;
};

// Where a cell's node stands.
inline Vec3 MiddleOf(const Area& cell) { return {cell.Center().x, 0, cell.Center().y}; }

// What one stands on and bumps into, in world places.
struct CellSolids {
  std::shared_ptr<engine::StaticSet> colliders;
  std::vector<const PlacedProp*> loose;  // left out: each becomes a body of its own
};
CellSolids MakeSolids(const City& city, ShapeStore& shapes, Area area);

// The props that break: each becomes a node of its own, with its colliders.
using Breakable = std::pair<const PlacedProp*, ShapeRef>;
std::vector<Breakable> FindBreakables(const City& city, ShapeStore& shapes, Area area);

// How the rest looks from near by, from the cell's middle.
struct CellDetail {
  struct Group {
    engine::ModelRef model;
    std::vector<engine::ModelCopy> copies;
    bool castsShadow = true;
  };
  std::vector<Group> groups;
  std::vector<engine::LampGlow> glows;
  std::vector<engine::SolidBlock> walls;
  std::vector<ShapeRef> shapes;  // kept alive with the cell
};
CellDetail MakeDetail(const City& city, ShapeStore& shapes, Area area);

using BrokenProps = std::unordered_set<const PlacedProp*>;
// The light of its lamps and the shade of what stands in it, or within kLightReach of it.
inline constexpr float kLightReach = 20;  // metres
engine::LightTile MakeLight(const City& city, ShapeStore& shapes, Area area, const BrokenProps& broken);

// The same place as it is seen from far away: one model and its brighter lamps, from the cell's middle.
struct FarCell {
  engine::ModelRef model;  // null for the open sea
  std::vector<engine::LampGlow> glows;
};
FarCell MakeFarCell(const City& city, ShapeStore& shapes, Area area);

}  // namespace world
