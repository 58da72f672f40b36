/*
 * Reads the settings for people from an archive and turns the name of a behaviour into its enum
 * value. The general settings take in the remote config's fields and add links to two further
 * assets.
 */
#include "game/npc/proactive/npc_service_data.h"

#include "engine/data/archive.h"
#include "game/npc/proactive/npc_proactive_service_data.h"

ENGINE_ASSET(npc::NpcInfoServiceData);
ENGINE_ASSET(npc::NpcServiceData);

namespace npc {

BehaviorType NpcRemoteSpawn::GetBehaviorType() const {
  BehaviorType parsed;
  // A name that can't be parsed counts as Passive, so a misspelt entry still adds its people to
  // the total. The variable is read only after a successful parse, as it has no value before.
  return engine::ParseEnum(type, parsed) ? parsed : BehaviorType::Passive;
}
void NpcRemoteSpawn::Fields(engine::Archive& a) { a("type", type)("count", count); }
void NpcInfoServiceData::Fields(engine::Archive& a) {
  a("names", names)("infoViewTemplate", infoViewTemplate);
  a("countriesReferences", countriesReferences)("defaultFlag", defaultFlag);
}
void NpcInfoServiceData::Check(const std::function<void(std::string)>& report) const {
  if (names.empty()) report("names must not be empty");
}
void NpcServiceData::Fields(engine::Archive& a) {
  // The base's fields go into the same archive, so they stand beside the ones below and not in an
  // object of their own.
  NpcRemoteConfig::Fields(a);
  a("npcInfoServiceData", npcInfoServiceData)("npcProactiveServiceData", npcProactiveServiceData);
  a("closeSpawnDistance", closeSpawnDistance);
}
// The handler uses some of these itself: health for each new person, the respawn cooldowns for its
// waits, disableCloseSpawnSessions for the choice of origin and spawnCounts for the size of the
// crowd.
void NpcRemoteConfig::Fields(engine::Archive& a) {
  a("health", health)("ignoreStartSeconds", ignoreStartSeconds)("safeZoneRadius", safeZoneRadius)(
      "wanderRadius", wanderRadius)("showHeadInfoStandard", showHeadInfoStandard)(
      "showHeadInfoAdvanced", showHeadInfoAdvanced)("minAttackSession", minAttackSession)(
      "disableCloseSpawnSessions", disableCloseSpawnSessions)("minRespawnCooldown", minRespawnCooldown)(
      "maxRespawnCooldown", maxRespawnCooldown)("minAttackPlaytimeMinutes", minAttackPlaytimeMinutes)(
      "minPlayerHealthToAttack", minPlayerHealthToAttack)("maxPlayerHealthToAttack", maxPlayerHealthToAttack)(
      "followCooldown", followCooldown)("attackCooldown", attackCooldown)("spawnCounts", spawnCounts);
}

}  // namespace npc
