#pragma once
// Turns the city's places, and some of the parking bays along its streets, into spawn groups.

#include <array>

#include "game/npc/spawning/groups/group_kind.h"
#include "game/npc/spawning/groups/static_spawner.h"

namespace world {
class City;
}

namespace npc {

// Bound to the gameplay scene's root. Other features may put groups of their own below a container.
class CityGroups {
 public:
  CityGroups(const world::City& city, engine::Node& parent);
  engine::Node& Container(SpawnerKind kind) const { return *_containers[size_t(kind)]; }
  StaticSpawnerBindings Of(SpawnerKind kind) const { return {{Container(kind)}}; }

 private:
  std::array<engine::Ref<engine::Node>, 5> _containers;
};

}  // namespace npc
