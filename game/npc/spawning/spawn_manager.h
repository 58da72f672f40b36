#pragma once
// The scene's pools of units, and the reserved areas that they all keep clear. Include the header of the unit class
// that you use.

#include <memory>

#include "game/npc/spawning/frame_spawn_queue.h"
#include "game/npc/spawning/unit_manager.h"

namespace adventures {
class VerityBotUnit;
}
namespace pets {
class PetBotUnit;
}

namespace npc {

class CarUnit;
class HumanActorUnit;
class HumanBotUnit;

class SpawnManager {
  struct Pools;
  std::unique_ptr<Pools> _pools;

 public:
  SpawnManager();
  ~SpawnManager();

  SpawnAreaReservations& Areas;
  UnitManager<HumanBotUnit>& Npc;
  UnitManager<HumanActorUnit>& Actor;
  UnitManager<CarUnit>& Car;  // every vehicle, also boats and aircraft
  UnitManager<pets::PetBotUnit>& Pet;
  UnitManager<adventures::VerityBotUnit>& Verity;
  FrameSpawnBudget Budget;  // shared by the queues of pedestrians and traffic
};

}  // namespace npc
