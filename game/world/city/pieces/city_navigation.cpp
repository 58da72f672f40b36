#include "game/world/city/pieces/city_navigation.h"

#include "engine/engine.h"
#include "engine/nav/navigation.h"
#include "game/world/city/pieces/city_cell.h"
#include "game/world/city/pieces/ground.h"

namespace world {

namespace {

// Boats keep off the coast, else the police would send boats after people on the beach.
constexpr float kNoBoats = 40;  // metres
constexpr int kWalkable = 0, kBlocked = 1;

void AddQuad(engine::NavSource& source, const Area& a, float height, int area) {
  Vec3 corners[6] = {{a.x0, height, a.z0}, {a.x0, height, a.z1}, {a.x1, height, a.z1},
                     {a.x0, height, a.z0}, {a.x1, height, a.z1}, {a.x1, height, a.z0}};
  source.Add(corners, area);
}

// The sea in squares that follow the coast. Near it an unseen ceiling hangs over the water: people swim below it,
// boats are too high. People who walk on decks need that room.
struct Sea {
  engine::NavSource& source;
  const Terrain& terrain;
  const std::vector<Area>& decks;
  int water;

  void Add(Area area) const {
    float inland = terrain.Inland(area.Center()), reach = area.Width() * 0.71f,
          surface = terrain.Land().seaSurface;
    if (inland > reach) return;
    bool hasCoast = inland > -reach, hasBorder = std::fabs(inland + kNoBoats) < reach;
    bool hasDeck =
        std::any_of(decks.begin(), decks.end(), [&](const Area& deck) { return deck.Overlaps(area); });
    if (((hasCoast || hasDeck) && area.Width() > 3.2f) || (hasBorder && area.Width() > 13)) {
      Vec2 c = area.Center();
      for (Area part : {Area{area.x0, area.z0, c.x, c.y}, Area{c.x, area.z0, area.x1, c.y},
                        Area{area.x0, c.y, c.x, area.z1}, Area{c.x, c.y, area.x1, area.z1}}) {
        Add(part);
      }
      return;
    }
    if (inland > 0) return;
    AddQuad(source, area, surface, water);
    if (inland > -kNoBoats && !hasDeck) AddQuad(source, area, surface + 2.4f, kBlocked);
  }
};

}  // namespace

std::shared_ptr<const engine::NavSource> MakeNavSource(const City& city, Area area) {
  auto source = std::make_shared<engine::NavSource>();
  const CityPlan& plan = city.Plan();
  const Terrain& terrain = plan.terrain;
  int water = engine::Navigation().FindArea("Water");
  source->deepest = terrain.Land().seaSurface - 0.3f;  // one wades, then swims
  area = area.Grown(8);
  std::vector<Vec3> corners;
  auto add = [&](const PartCollider& c, Vec3 position, float yaw, float scale, bool isGround) {
    Quat turn = Quat::Yaw(yaw);
    Pose pose{position + turn * (c.pose.position * scale), turn * c.pose.rotation};
    if (c.indices.empty()) {
      source->AddBox(pose, c.size * scale, isGround ? kWalkable : kBlocked);
      return;
    }
    corners.clear();
    for (uint32_t index : c.indices) corners.push_back(pose.position + pose.rotation * c.points[index]);
    source->Add(corners, isGround ? kWalkable : kBlocked);
  };

  ShapeStore shapes;
  std::vector<Area> decks;
  for (const PlacedBuilding& building : plan.buildings) {
    if (!building.area.Grown(16).Overlaps(area)) continue;
    for (const PartCollider& c : shapes.FarPart(building).colliders) {
      if (c.layer == PartLayer::WaterWalls) continue;
      add(c, building.position, building.yaw, 1, c.layer == PartLayer::Ground);
      if (c.layer != PartLayer::Ground || terrain.Inland(building.area.Center()) > 0) continue;
      Vec3 middle = building.ToWorld(c.pose.position), size = Quat::Yaw(building.yaw) * c.size;
      decks.push_back(Area::Around({middle.x, middle.z}, {std::fabs(size.x), std::fabs(size.z)}));
    }
  }
  Sea sea{*source, terrain, decks, water};

  // In squares, as the city is made.
  for (float z = std::floor(area.z0 / 100) * 100; z < area.z1; z += 100) {
    for (float x = std::floor(area.x0 / 100) * 100; x < area.x1; x += 100) {
      Area square{x, z, x + 100, z + 100};
      Mesh ground = MakeGroundCollider(plan, square.Clipped(area));
      corners.clear();
      for (uint32_t index : ground.indices) corners.push_back(ground.vertices[index].position);
      source->Add(corners, kWalkable);
      sea.Add(square);
    }
  }
  for (const PlacedProp& prop : plan.props) {
    if (!area.Contains({prop.position.x, prop.position.z})) continue;
    ShapeRef shape = shapes.Get(prop.order);
    if (shape->part.mass > 0) continue;
    for (const PartCollider& c : shape->part.colliders) {
      add(c, prop.position, prop.yaw, prop.scale, c.layer == PartLayer::Ground);
    }
  }
  return source;
}

engine::Task<> BuildNavigation(std::shared_ptr<const City> city, Area area) {
  auto work = engine::OnWorker([city, area] { return MakeNavSource(*city, area); });
  std::shared_ptr<const engine::NavSource> source = co_await work;
  co_await engine::TheNavigation().Build(source, {{area.x0, -20, area.z0}, {area.x1, 150, area.z1}});
}

}  // namespace world
