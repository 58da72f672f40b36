#pragma once
// The five static spawners of the city, each found by its own type: `game.Find<npc::GangstersStaticSpawner>()`.

#include "game/npc/roles/static_roles.h"
#include "game/npc/spawning/groups/static_spawner.h"

namespace npc {

class VehiclesStaticSpawner : public StaticSpawner<CarUnit, StaticVehicle> {
  using StaticSpawner::StaticSpawner;
};
class GarageVehiclesStaticSpawner : public StaticSpawner<CarUnit, StaticVehicle> {
  using StaticSpawner::StaticSpawner;
};
class SellersStaticSpawner : public StaticSpawner<HumanBotUnit, StaticPedestrian> {
  using StaticSpawner::StaticSpawner;
};
class PedestriansStaticSpawner : public StaticSpawner<HumanBotUnit, StaticPedestrian> {
  using StaticSpawner::StaticSpawner;
};
class GangstersStaticSpawner : public StaticSpawner<HumanBotUnit, StaticGangster> {
  using StaticSpawner::StaticSpawner;
};

}  // namespace npc
