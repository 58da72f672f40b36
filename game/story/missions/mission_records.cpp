#include "game/story/missions/mission_records.h"

#include "engine/audio/clip.h"
#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/story/missions/abstract_mission_data.h"

ENGINE_ASSET(story::MissionsLifetimeActionsData);

namespace story {

using engine::Archive;

void MissionCharacterData::Fields(Archive& a) {
  a("id", id)("npc", npc)("actor", actor, engine::MayBeMissing)("voice", voice);
}

void BotSpawnSettings::Fields(Archive& a) {
  a("npc", npc)("actor", actor, engine::MayBeMissing)("placeId", placeId)("health", health);
  a("behavior", behavior)("confidence", confidence)("wanderType", wanderType)("waypointType", waypointType);
}

void VehicleSpawnSettings::Fields(Archive& a) { a("vehicle", vehicle)("placeId", placeId); }
void VehicleStealSettings::Fields(Archive& a) { a("vehicle", vehicle)("parkingPlace", parkingPlace); }
void MapMarkerItemObject::Fields(Archive& a) { a("marker", marker)("item", item); }

void MissionLifeTimeAction::Fields(Archive& a) {
  a("mission", mission)("items", items)("type", type)("order", order);
}

void MissionsLifetimeActionsData::Fields(Archive& a) { a("actions", actions); }

}  // namespace story
