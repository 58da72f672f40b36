// Routes keep to the middle of the pier.

#include "game/map/routes/navigation_corridor.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"

namespace map {
namespace {

using engine::Vec3;

constexpr float kHeadroom = 6;  // metres, half of it below the deck

void AddCorridor(engine::Node& parent, const std::string& name, Vec3 from, Vec3 to, float width) {
  engine::Node& node = engine::Node::Create(name, &parent);
  node.SetPose((from + to) / 2, engine::Quat::LookRotation((to - from).Flat()));
  node.AddComponent<NavigationCorridor>().size = {width, kHeadroom, (to - from).Flat().Length()};
}

const scene::ScenePart part("Corridors", [](scene::SceneBuild& build) {
  engine::Node& parent = build.Add("Corridors");
  const world::CityPlan& plan = build.city.Plan();
  for (const world::PlacedBuilding& building : plan.buildings) {
    if (building.order.kind != "Pier") continue;
    Vec3 half = engine::Quat::Yaw(building.yaw).Forward() * (building.order.size.y / 2);
    AddCorridor(parent, building.name, building.position - half, building.position + half,
                building.order.size.x);
  }
});

}  // namespace

}  // namespace map
