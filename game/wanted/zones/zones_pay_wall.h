#pragma once
// The striped plate with a padlock under each vehicle of a zone that the player does not own. It holds nothing back.

#include <map>

#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/npc/spawning/groups/static_spawner.h"

namespace wanted {

struct ZonesPayWallsSettings;

// Marks the root of one.
class ZonesPayWall : public engine::Component {
 public:
  static constexpr float Drop = 1;  // m that it lies below the vehicle's origin
};

class ZonesPayWallSpawner {
 public:
  explicit ZonesPayWallSpawner(const ZonesPayWallsSettings& settings);
  void SpawnVehiclesPayWalls(const npc::StaticSpawnerBindings& vehicles, engine::Node& parent) const;

 private:
  std::map<core::UnitCategory, std::string> _templates;  // boats and planes have none
};

}  // namespace wanted
