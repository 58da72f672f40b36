#pragma once
// The shapes of one piece of the city, made on a worker thread: what is drawn, what one bumps into, what shines.

#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>

#include "engine/render/light_map.h"
#include "engine/render/static_batch.h"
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
  Part FarPart(const PlacedBuilding& building);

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

struct CityCell {
  static constexpr float kSize = 100;  // metres; cells are counted from the south-western corner of the map

  Area area;
  struct Group {
    engine::ModelRef model;
    std::vector<engine::ModelCopy> copies;  // from the cell's middle
    bool castsShadow = true;
  };
  std::vector<Group> groups;
  std::vector<engine::LampGlow> glows;
  std::shared_ptr<engine::StaticSet> colliders;   // in world places
  std::shared_ptr<engine::StaticSet> waterWalls;  // the same, shown only while nobody can swim
  engine::LightTile light;
  struct Loose {  // becomes a body of its own
    PropOrder order;
    Vec3 position;
    float yaw = 0;
  };
  std::vector<Loose> loose;
  std::vector<ShapeRef> shapes;  // kept alive with the cell
};

// Where a cell's node stands.
inline Vec3 MiddleOf(const Area& cell) { return {cell.Center().x, 0, cell.Center().y}; }

CityCell MakeCell(const City& city, ShapeStore& shapes, Area area);
// The same place as it is seen from far away: one model and its brighter lamps, from the cell's middle.
struct FarCell {
  engine::ModelRef model;  // null for the open sea
  std::vector<engine::LampGlow> glows;
};
FarCell MakeFarCell(const City& city, ShapeStore& shapes, Area area);

}  // namespace world
