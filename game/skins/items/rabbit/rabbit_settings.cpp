/*
 * Ties the coin rabbit's tuning values to the archive, each under a key spelled like its member,
 * in one chained call.
 */
#include "game/skins/items/rabbit/rabbit_settings.h"

#include "engine/feedback/feedback.h"
#include "game/npc/beasts/beast_look.h"

namespace skins {

void RabbitSettings::RabbitFields(engine::Archive& a) {
  // A field added to the struct needs its own link in this chain; without one the archive never
  // meets it and it stays at its default from the header.
  a("rabbitPrefab", rabbitPrefab)("rabbitRollInterval", rabbitRollInterval)("rabbitChance", rabbitChance)(
      "rabbitRouteLength", rabbitRouteLength)("rabbitCatchRadius", rabbitCatchRadius)(
      "rabbitVehicleCatchRadius", rabbitVehicleCatchRadius)("rabbitStuckTime", rabbitStuckTime)(
      "rabbitWaitTime", rabbitWaitTime)("rabbitApproachSpeedMultiplier", rabbitApproachSpeedMultiplier)(
      "rabbitSeenArcMaxTime", rabbitSeenArcMaxTime)("rabbitViewArea", rabbitViewArea)(
      "rabbitCoins", rabbitCoins)("rabbitSpeedMultiplier", rabbitSpeedMultiplier)(
      "rabbitFallbackSpeed", rabbitFallbackSpeed)("rabbitSpawnBehind", rabbitSpawnBehind)(
      "rabbitSpawnSide", rabbitSpawnSide)("rabbitSpawnEffect", rabbitSpawnEffect)(
      "rabbitPoofEffect", rabbitPoofEffect)("rabbitCatchEffect", rabbitCatchEffect);
}

}  // namespace skins
