#include "game/npc/npc_service_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(npc::NpcServiceData);

namespace npc {

void NpcRemoteSpawn::Fields(engine::Archive& a) { a("type", type)("count", count); }
void NpcServiceData::Fields(engine::Archive& a) {
  a("health", health)("ignoreStartSeconds", ignoreStartSeconds)("safeZoneRadius", safeZoneRadius)(
      "wanderRadius", wanderRadius)("showHeadInfoStandard", showHeadInfoStandard)(
      "showHeadInfoAdvanced", showHeadInfoAdvanced)("minAttackSession", minAttackSession)(
      "disableCloseSpawnSessions", disableCloseSpawnSessions)("minRespawnCooldown", minRespawnCooldown)(
      "maxRespawnCooldown", maxRespawnCooldown)("minAttackPlaytimeMinutes", minAttackPlaytimeMinutes)(
      "minPlayerHealthToAttack", minPlayerHealthToAttack)("maxPlayerHealthToAttack", maxPlayerHealthToAttack)(
      "followCooldown", followCooldown)("attackCooldown", attackCooldown)("spawnCounts", spawnCounts)(
      "closeSpawnDistance", closeSpawnDistance);
}

}  // namespace npc
