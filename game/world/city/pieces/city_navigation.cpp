/*
 * Turns a stretch of the city into triangles and boxes for the navigation mesh, each marked as
 * walkable, blocked, water or avoided. The order matters in one place: building floors out over
 * the water are gathered as decks first, because the sea is then cut finer around them. Ground,
 * roads, sea and props go into the same source. The navigation surface gets a callback that builds
 * this for whatever area it asks for, and objects placed in the scene are added to that surface
 * separately as blocked boxes.
 */
#include "game/world/city/pieces/city_navigation.h"

#include "engine/engine.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/nav/nav_surface.h"
#include "engine/nav/navigation.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/world/city/pieces/city_cell.h"
#include "game/world/city/pieces/ground.h"
#include "game/world/city/pieces/road_deck.h"

namespace world {

namespace {

// Boats keep off the coast, else the police would send boats after people on the beach.
constexpr float kNoBoats = 40;  // metres
constexpr float kKerb = 0.35f;  // metres: people step on what is no higher, and go round all else
constexpr int kWalkable = engine::kWalkable, kBlocked = engine::kNotWalkable;

// Two triangles over the same diagonal, listed corner by corner since the source takes plain
// triples.
void AddQuad(engine::NavSource& source, const Area& a, float height, int area) {
  Vec3 corners[6] = {{a.x0, height, a.z0}, {a.x0, height, a.z1}, {a.x1, height, a.z1},
                     {a.x0, height, a.z0}, {a.x1, height, a.z1}, {a.x1, height, a.z0}};
  source.Add(corners, area);
}

// The mesh rounds heights: people would step on some of the benches.
float RaiseOf(float height) { return height > kKerb && height < 1 ? 2 * kKerb : 0; }

// The sea in squares that follow the coast. Near it an unseen ceiling hangs over the water: people swim below it,
// boats are too high. People who walk on decks need that room.
struct Sea {
  engine::NavSource& source;
  const Terrain& terrain;
  const std::vector<Area>& decks;
  int water;
  Area wanted;

  // Works like a quadtree: a square is dropped, split into four or laid down as water. A square
  // with the coast or a deck in it is split from 64 down to 2 metres, one with only the boat
  // border in it down to 8.
  void Add(Area area) const {
    if (!area.Overlaps(wanted)) return;
    // Half the diagonal of a square is about 0.707 of its side, so reach is the distance from the
    // centre to a corner, rounded up: 45.4 metres for a side of 64.
    float inland = terrain.Inland(area.Center()), reach = area.Width() * 0.71f,
          surface = terrain.Land().seaSurface;
    // The centre lies further inland than any corner is away, so the whole square is land.
    if (inland > reach) return;
    bool hasCoast = inland > -reach, hasBorder = std::fabs(inland + kNoBoats) < reach;
    bool hasDeck =
        std::any_of(decks.begin(), decks.end(), [&](const Area& deck) { return deck.Overlaps(area); });
    if (((hasCoast || hasDeck) && area.Width() > 2.1f) || (hasBorder && area.Width() > 9)) {
      Vec2 c = area.Center();
      for (Area part : {Area{area.x0, area.z0, c.x, c.y}, Area{c.x, area.z0, area.x1, c.y},
                        Area{area.x0, c.y, c.x, area.z1}, Area{c.x, c.y, area.x1, area.z1}}) {
        Add(part);
      }
      return;
    }
    // Too small to split further: the centre alone decides whether it counts as land or water.
    if (inland > 0) return;
    AddQuad(source, area, surface, water);
    // The ceiling hangs between the coast and the boat border, but not where a deck overlaps the
    // square.
    if (inland > -kNoBoats && !hasDeck) AddQuad(source, area, surface + 2.4f, kBlocked);
  }
};

}  // namespace

// Reads the city without changing it. Buildings and props are also looked up some metres outside
// the area, so that what reaches over its edge is there too.
engine::NavSource MakeNavSource(const City& city, ShapeStore& shapes, Area area) {
  engine::NavSource source;
  const CityPlan& plan = city.Plan();
  const Terrain& terrain = plan.terrain;
  // Looked up once, by the first call; other threads that arrive meanwhile wait for it.
  static const int water = engine::Navigation().FindArea("Water"),
                   avoided = engine::Navigation().FindArea("Avoided");
  source.deepest = terrain.Land().seaSurface - 0.3f;  // one wades, then swims
  std::vector<Vec3> corners;
  // Places one collider of a part in the world. Without indices it is a plain box, else a triangle
  // mesh that is unrolled into triples.
  auto add = [&](const PartCollider& c, Vec3 position, float yaw, float scale, bool isGround,
                 float taller = 0) {
    Quat turn = Quat::Yaw(yaw);
    Pose pose{position + turn * (c.pose.position * scale), turn * c.pose.rotation};
    if (c.indices.empty()) {
      source.AddBox(pose, c.size * scale + Vec3::Up() * taller, isGround ? kWalkable : kBlocked);
      return;
    }
    corners.clear();
    for (uint32_t index : c.indices) corners.push_back(pose.position + pose.rotation * c.points[index]);
    source.Add(corners, isGround ? kWalkable : kBlocked);
  };

  std::vector<Area> decks;
  for (const PlacedBuilding* near : plan.BuildingsTouching(area.Grown(16))) {
    const PlacedBuilding& building = *near;
    for (const PartCollider& c : ShapeStore::FarPart(building).colliders) {
      // Awnings and roofs leave no trace in the mesh.
      if (c.layer == PartLayer::Awnings || c.layer == PartLayer::Roofs) continue;
      add(c, building.position, building.yaw, 1, c.layer == PartLayer::Ground);
      // Only floors of buildings whose centre lies off the coast count as decks.
      if (c.layer != PartLayer::Ground || terrain.Inland(building.area.Center()) > 0) continue;
      // Turning the size can make a side negative, hence the absolute values. With a quarter turn
      // a floor of 10 by 4 metres becomes 4 by 10.
      Vec3 middle = building.ToWorld(c.pose.position), size = Quat::Yaw(building.yaw) * c.size;
      decks.push_back(Area::Around({middle.x, middle.z}, {std::fabs(size.x), std::fabs(size.z)}));
    }
  }
  // Far out at sea there is no ground to add, unless a road passes. For an area of 100 by 100
  // metres that means a centre more than 200 metres off the coast.
  if (terrain.Inland(area.Center()) > -area.Width() - area.Depth() || plan.roads.Touches(area, 0)) {
    Mesh ground = MakeGroundCollider(plan, area);
    corners.clear();
    for (uint32_t index : ground.indices) corners.push_back(ground.vertices[index].position);
    source.Add(corners, kWalkable);
  }
  // Already in world places, so they are added without a shift or a turn, and as blocked.
  for (const PartCollider& c : RoadColliders(plan, area)) add(c, {}, 0, 1, false);
  // On a grid of its own, so that neighbouring areas agree about the coast.
  constexpr float square = 64;
  // Holds references to the source and the decks, so the decks must be complete by now.
  Sea sea{source, terrain, decks, water, area};
  for (float z = std::floor(area.z0 / square) * square; z < area.z1; z += square) {
    for (float x = std::floor(area.x0 / square) * square; x < area.x1; x += square)
      sea.Add({x, z, x + square, z + square});
  }
  for (const PlacedProp* near : plan.PropsIn(area.Grown(8))) {
    const PlacedProp& prop = *near;
    ShapeRef shape = shapes.Get(prop.order);
    if (shape->part.mass > 0) continue;
    // A low box, 0.7 metres high, marks the ground around the prop as avoided instead of blocked.
    // A size of zero means there is nothing to avoid.
    if (const Vec2 size = shape->part.avoided * prop.scale; size != Vec2())
      source.AddBox({prop.position, Quat::Yaw(prop.yaw)}, {size.x, 2 * kKerb, size.y}, avoided);
    const bool isInTheSea =
        prop.position.y < source.deepest;  // a swimmer would take a boat ramp for the shore
    for (const PartCollider& c : shape->part.colliders) {
      const bool isGround = c.layer == PartLayer::Ground && !isInTheSea;
      // What blocks may be made taller: a bench of 0.45 metres gets 0.7 on top and counts as 1.15.
      // Walkable parts keep their height.
      add(c, prop.position, prop.yaw, prop.scale, isGround, isGround ? 0 : RaiseOf(c.size.y * prop.scale));
    }
  }
  return source;
}

void AddThings(engine::NavSurface& ways, const engine::Node& things) {
  engine::NavSource solids;
  // While the scene is being built nothing in it is active yet.
  things.Visit([&](const engine::Node& node) {
    if (!node.IsActiveSelf() || node.GetComponent<engine::RigidBody>() ||
        node.GetComponent<engine::NavObstacle>())
      return false;
    for (const auto& component : node.Components()) {
      // Only boxes count here, and triggers are left out because they stop nobody.
      const auto* box = dynamic_cast<const engine::BoxCollider*>(component.get());
      if (!box || box->IsTrigger()) continue;
      const Vec3 size = box->Size() * node.Scale();
      solids.AddBox({node.ToWorld(box->Center()), node.Rotation()}, size + Vec3::Up() * RaiseOf(size.y),
                    kBlocked);
    }
    return true;
  });
  ways.AddSolids(solids);
}

// The callback keeps its own share of the city and the shapes, so both live as long as the surface
// may ask for geometry.
engine::NavSurface& AddNavigation(engine::Node& node, std::shared_ptr<const City> city,
                                  std::shared_ptr<ShapeStore> shapes) {
  engine::TheNavigation().groundLayers = engine::MaskOf(LayerOf(PartLayer::Ground));
  const Area& map = city->Bounds();
  // The rectangle is flat: its y is z in the world.
  auto geometry = [city, shapes](const engine::Rect& area) {
    return MakeNavSource(*city, *shapes, {area.x, area.y, area.Right(), area.Top()});
  };
  return node.AddComponent<engine::NavSurface>(engine::Rect{map.x0, map.z0, map.Width(), map.Depth()},
                                               geometry, engine::DiskCache::OfUser("navigation"));
}

}  // namespace world
