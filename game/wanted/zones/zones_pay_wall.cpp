#include "game/wanted/zones/zones_pay_wall.h"

#include "engine/content/content.h"
#include "game/core/assets/instantiate.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/objects/pool_handler.h"
#include "game/wanted/zones/zones_settings.h"

namespace wanted {

using core::UnitCategory;

ZonesPayWallSpawner::ZonesPayWallSpawner(const ZonesPayWallsSettings& settings)
    : _templates{{UnitCategory::Car, settings.Car.key},
                 {UnitCategory::Motorcycle, settings.Car.key},
                 {UnitCategory::OtherGroundVehicle, settings.Car.key},
                 {UnitCategory::Tank, settings.Tank.key},
                 {UnitCategory::Helicopter, settings.Helicopter.key}} {}

void ZonesPayWallSpawner::SpawnVehiclesPayWalls(const npc::StaticSpawnerBindings& vehicles,
                                                engine::Node& parent) const {
  for (const auto& container : vehicles.containers) {
    for (const npc::UnitData* unit : container->GetBelow<npc::UnitData>()) {
      auto found = _templates.find(unit->Settings()->unitCategory);
      if (found == _templates.end() || found->second.empty()) continue;
      const engine::Node& spot = unit->GetNode();
      const engine::Pose pose{spot.Position() - engine::Vec3::Up() * ZonesPayWall::Drop, spot.Rotation()};
      core::Instantiate(scene::ObjectPool::TemplateOf(found->second),
                        {.parent = &parent, .pose = pose, .inWorldSpace = true});
    }
  }
}

}  // namespace wanted
