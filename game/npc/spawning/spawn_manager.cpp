/*
 * Builds all pools around one shared set of reserved areas and registers a factory by which the
 * scene gets its manager.
 */
#include "game/npc/spawning/spawn_manager.h"

#include "game/adventures/verity/creature/verity_bot_unit.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/pets/body/pet_bot_unit.h"
#include "game/scene/objects/scene_object.h"

namespace npc {

// The areas come first because each pool takes their address; being first, they are also destroyed
// last.
struct SpawnManager::Pools {
  SpawnAreaReservations areas;
  UnitManager<HumanBotUnit> npc{&areas};
  UnitManager<HumanActorUnit> actor{&areas};
  UnitManager<CarUnit> car{&areas};
  UnitManager<pets::PetBotUnit> pet{&areas};
  UnitManager<adventures::VerityBotUnit> verity{&areas};
};

SpawnManager::SpawnManager()
    : _pools(std::make_unique<Pools>()),
      Areas(_pools->areas),
      Npc(_pools->npc),
      Actor(_pools->actor),
      Car(_pools->car),
      Pet(_pools->pet),
      Verity(_pools->verity) {}

// Defined here, where Pools is complete, since the unique_ptr must be able to delete it.
SpawnManager::~SpawnManager() = default;

static const scene::SceneObject<SpawnManager> row("SpawnManager", [](scene::GamePlayHandler&) {
  return std::make_unique<SpawnManager>();
});

}  // namespace npc
