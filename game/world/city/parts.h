#pragma once
// The agreement between the city and the shapes that stand in it. The city decides what stands where; a recipe
// makes the shape. Recipes live in game/world/models/, register themselves by name and are called on worker threads,
// so they must not touch anything shared, and the same order must give the same shape.
//
//   static world::Part MakeTownHouse(const world::BuildingOrder& order) { ... }
//   WORLD_BUILDING("TownHouse", MakeTownHouse);      // in a .cpp file, at namespace scope
//   WORLD_PROP("Bench", MakeBench, 1);               // 1: how many variants it knows
//
// Local axes: the origin lies on the ground in the middle of the lot (or where a prop stands), z points to the street
// that the front faces, x to the right of somebody who looks out of the door. Pavements and lots are level.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/vec.h"
#include "engine/model/mesh.h"

namespace world {

using engine::Color;
using engine::Mesh;
using engine::Pose;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;

enum class PartLayer : uint8_t {
  SecondaryBuildings,  // houses, walls, fences
  ImportantBuildings,  // what stops views and bullets for good: big and landmark buildings
  Ground,              // what one walks on: floors, stairs, decks
  Props,               // lamp posts, trees, benches: stand still, and vehicles may knock into them
  Dynamics,            // loose: becomes a body of its own that can be pushed and carried
  Awnings,             // cloth and light roofs before houses, which only a driver's camera minds
  Roofs,               // above the walls: solid, but no way leads there
};

struct PartCollider {
  enum class Kind : uint8_t { Box, Capsule, Convex, Triangles };
  Kind kind = Kind::Box;
  PartLayer layer = PartLayer::SecondaryBuildings;
  Pose pose{};                      // of the centre
  Vec3 size{1, 1, 1};               // Box: edges. Capsule: x = diameter, y = whole height, upright
  std::vector<Vec3> points{};       // Convex, Triangles
  std::vector<uint32_t> indices{};  // Triangles: ordered as in engine::Mesh
};

// Light that falls on the ground and the walls at night.
struct PartLight {
  Vec3 position;
  Color color;  // as strong as a street lamp: #FFDEAC with strength 1
  float strength = 1;
  float radius = 5;  // metres on the ground
};

// A soft sprite round a lamp, in place of bloom.
struct PartGlow {
  Vec3 position;
  Color color;
  float strength = 0.5f;
  float size = 1;       // metres
  bool streak = false;  // strong enough to leave a long reflection on the asphalt
};

// What a recipe gives back.
struct Part {
  // Near (to 60 m), middle (to 200 m) and far (only the outline; windows by Surface::FarWindows). An empty level is
  // not drawn, so a small prop leaves the far one out. Aim at 3000, 600 and 50 triangles for a house, at 600, 100 and
  // 0 for a prop.
  static constexpr int kLevels = 3;
  Mesh levels[kLevels];
  std::vector<PartCollider> colliders;
  int touches[kLevels] = {};  // how many solids each level has named; they come from the last
  std::vector<PartLight> lights;
  std::vector<PartGlow> glows;
  Vec3 solidWalls;  // the size of a box on the origin that no level lets one see through; 0: there is none
  Vec2 avoided;     // of a prop: a pool or a bed of flowers on the origin; who can goes round it
  bool isOpen = false;   // a building that does not shade all the ground under it
  float mass = 0;        // of a loose prop, kg
  float density = 0;     // of a loose prop, as a share of the water's; 0: the usual one
  std::string breaksAs;  // of a prop that breaks: its material in content/effects/breakables.json
};

// Which sides of a house can be seen; the others touch a neighbour and need no windows.
enum Side : uint8_t { kFront = 1, kRight = 2, kBack = 4, kLeft = 8, kAllSides = 15 };

struct BuildingOrder {
  std::string kind;  // "TownHouse", "Shop", "Tower", "Villa", "Warehouse", "Hospital", ...
  Vec2 size;  // width (x) and depth (z) of the walls, metres; awnings and steps may reach 2 m out in front
  int floors = 1;  // ground floor 4.1 m high, others 3.2
  uint32_t seed = 0;
  uint8_t openSides = kAllSides;
  Color wall, roof, accent;
  std::string sign;  // above the door, may be empty
  Color neon{1, 0.37f, 0.64f};
  bool farOnly = false;  // only the far level and the colliders are wanted: leave out the rest to save time
};

struct PropOrder {
  std::string kind;  // "Tree", "Palm", "StreetLamp", "Bench", "Bin", ...
  int variant = 0;   // 0 to below the number it registered
  // For what the recipe paints with MeshBuilder::PaintWithTint. It need not look at it: all colours share one shape.
  Color color{1, 1, 1, 0};
};

using BuildingRecipe = Part (*)(const BuildingOrder&);
using PropRecipe = Part (*)(const PropOrder&);

class Recipes {
 public:
  static void Add(const char* kind, BuildingRecipe recipe);
  static void Add(const char* kind, PropRecipe recipe, int variants);
  // Null when nobody has made one.
  static BuildingRecipe FindBuilding(const std::string& kind);
  static PropRecipe FindProp(const std::string& kind);
  static int PropVariants(const std::string& kind);
};

#define WORLD_JOIN_(a, b) a##b
#define WORLD_JOIN(a, b) WORLD_JOIN_(a, b)
#define WORLD_BUILDING(kind, recipe)                                        \
  [[maybe_unused]] static const bool WORLD_JOIN(worldRecipe, __COUNTER__) = \
      (::world::Recipes::Add(kind, recipe), true)
#define WORLD_PROP(kind, recipe, variants)                                  \
  [[maybe_unused]] static const bool WORLD_JOIN(worldRecipe, __COUNTER__) = \
      (::world::Recipes::Add(kind, recipe, variants), true)

}  // namespace world
