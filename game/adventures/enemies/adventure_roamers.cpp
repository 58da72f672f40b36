/*
 * Keeps a separate enemy group for each spawn, so that every roamer returns on his own clock.
 * UpdateFrame sets a respawn time once a group is all dead, and releases and refills the group
 * when that time has passed.
 */
#include "game/adventures/enemies/adventure_roamers.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/adventures/world/biome_root.h"

namespace adventures {

void AdventureRoamers::Start(const AdventureTaskContext& context) {
  Stop();
  const BiomeRoamSettings& settings = context.Biome->Settings->Roam;
  _delay = std::max(0.0f, settings.respawnDelay);
  for (const EnemySpawn& spawn : settings.spawns) {
    // Without a unit or a point the group's total would fall to 0, which counts as all dead, and
    // it would be refilled over and over.
    if (!spawn.unit || !context.Biome->GetPoint(spawn.pointId)) continue;
    Slot& slot = _slots.emplace_back(
        Slot{std::make_unique<AdventureEnemyGroup>(context, false, false), std::vector{spawn}});
    slot.group->Spawn(slot.spawn);
  }
}

void AdventureRoamers::Stop() {
  for (Slot& slot : std::exchange(_slots, {})) slot.group->Release();
}

void AdventureRoamers::UpdateFrame() {
  float now = engine::TheClock().Time();
  for (Slot& slot : _slots) {
    if (!slot.group->AllDead()) {
      slot.respawnAt.reset();
    } else if (!slot.respawnAt) {
      slot.respawnAt = now + _delay;
    } else if (now >= *slot.respawnAt) {
      slot.respawnAt.reset();
      // Clears the tally of the dead before the same group is filled again.
      slot.group->Release();
      slot.group->Spawn(slot.spawn);
    }
  }
}

}  // namespace adventures
