/*
 * Swaps a person or vehicle for a wandering zombie. TryMakeZombie picks the manager by the
 * category of the unit's settings, and Replace looks the unit up there, checks that it may go,
 * starts the zombie's spawning and releases the unit.
 */
#include "game/scene/victims/zombie_handler.h"

#include "game/core/catalogues/unit_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/victims/zombie_handler_data.h"

namespace scene {

void ZombieHandler::TryMakeZombie(npc::UnitData& unitData) {
  using enum core::UnitCategory;
  const core::UnitSettings* settings = unitData.Settings();
  // Whoever is a zombie already stays as he is, so a second capsule does not replace him again.
  if (!settings || settings == _data.Template()) return;
  core::UnitCategory category = settings->unitCategory;
  if (category == Human) {
    if (settings->unitType != core::UnitType::Rampage) Replace(_humansManager, unitData);
  } else if (core::UnitCategoryExtensions::IsCarGroup(category) || category == Tank ||
             category == Helicopter || category == Plane) {
    Replace(_carsManager, unitData);
  }
}

namespace {
// A person without a brain counts as one who cannot be hurt, and so is not replaced.
bool CanBeHurt(const npc::HumanBotUnit& unit) {
  return unit.Brain() && !unit.Brain()->ignoresDamage && !unit.Brain()->isInvulnerable;
}
bool CanBeHurt(const npc::CarUnit&) { return true; }
}  // namespace

template <class T>
void ZombieHandler::Replace(npc::UnitManager<T>& manager, const npc::UnitData& unitData) {
  T* unit = manager.GetInstanceById(unitData.GetNode().ObjectId());
  // One who is held would stay, and get a new zombie beside him for each of his limbs.
  if (!unit || !CanBeHurt(*unit) || unit->IsReleaseLocked() || unit->IsLent()) return;
  // Position and rotation are read before the release gives the unit back. The spawning is only
  // started here, so the release does not wait for the zombie.
  npc::SpawnTasks::Observe(
      _pedestriansHandler.SpawnWandererAsync(_data.Template(), unit->Position(), unit->Rotation()));
  manager.Release(unit);
}

static const SceneObject<ZombieHandler> row("ZombieHandler", [](GamePlayHandler& game) {
  npc::SpawnManager& pools = *game.Find<npc::SpawnManager>();
  return std::make_unique<ZombieHandler>(pools.Npc, pools.Car, *game.PedestriansHandler,
                                         *game.Data->zombieHandlerData);
});

}  // namespace scene
