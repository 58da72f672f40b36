/*
 * Registers the concrete task settings as assets and ties their members to the keys under which an
 * archive holds them. Each kind passes the shared fields on through AdventureTaskSettings::Fields
 * and then adds its own; the nested structs describe themselves in the same way.
 */
#include "game/adventures/tasks/adventure_task_settings.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/player/movement/player_settings.h"

ENGINE_ASSET(adventures::KillCountTaskSettings);
ENGINE_ASSET(adventures::EscortTaskSettings);
ENGINE_ASSET(adventures::WavesTaskSettings);
ENGINE_ASSET(adventures::CollectPartsTaskSettings);
ENGINE_ASSET(adventures::InstallPartsTaskSettings);

namespace adventures {

using engine::Archive;

// The strings are the names in the stored data, so changing one cuts off data written under the
// old name, while the C++ member may be renamed freely.
void AdventureTaskSettings::Fields(Archive& a) {
  a("Id", Id)("Goal", Goal)("TargetPointId", TargetPointId)("RespawnPointId", RespawnPointId);
}

void KillCountTaskSettings::Fields(Archive& a) {
  // Nothing calls the base version by itself: an override without this line would leave out Id,
  // Goal and both point ids.
  AdventureTaskSettings::Fields(a);
  a("Enemies", Enemies)("ApproachPointId", ApproachPointId);
}

void EnemyWave::Fields(Archive& a) { a("enemies", enemies); }

void WavesTaskSettings::Fields(Archive& a) {
  AdventureTaskSettings::Fields(a);
  // DoneLine comes from IAdventureDoneLine, which has no Fields of its own, so a kind that
  // inherits it has to list it here.
  a("StartPointId", StartPointId)("StartAction", StartAction)("StartSound", StartSound)("Waves", Waves)(
      "GatePointId", GatePointId)("DoneLine", DoneLine);
}

void PartHighlight::Fields(Archive& a) { a("profile", profile)("distance", distance); }

void PartSpawn::Fields(Archive& a) {
  a("id", id)("name", name)("icon", icon, engine::MayBeMissing)("model", model)("pointId", pointId)("guards",
                                                                                                    guards);
}

void CollectPartsTaskSettings::Fields(Archive& a) {
  AdventureTaskSettings::Fields(a);
  a("Parts", Parts)("DoneLine", DoneLine)("Highlight", Highlight);
}

void EscortFollowSettings::Fields(Archive& a) {
  a("startDistance", startDistance)("runSpeed", runSpeed)("catchUpDistance", catchUpDistance);
}

void EscortRideSettings::Fields(Archive& a) {
  a("actor", actor)("rigAnimation", rigAnimation)("boardingDistance", boardingDistance);
}

void EscortArrowSettings::Fields(Archive& a) { a("prefab", prefab)("height", height); }

void EscortTaskSettings::Fields(Archive& a) {
  AdventureTaskSettings::Fields(a);
  a("Npc", Npc)("NpcPointId", NpcPointId)("Guards", Guards)("CampPointId", CampPointId)(
      "BringGoal", BringGoal)("DoneLine", DoneLine)("LagDistance", LagDistance)("Follow", Follow)(
      "Ride", Ride)("Arrow", Arrow);
}

void InstallSlot::Fields(Archive& a) {
  a("partId", partId)("pointId", pointId)("action", action)("model", model);
}

void InstallPartsTaskSettings::Fields(Archive& a) {
  AdventureTaskSettings::Fields(a);
  a("Slots", Slots)("DoneLine", DoneLine)("EmptySlotModel", EmptySlotModel)("Highlight", Highlight)(
      "InstallSound", InstallSound);
}

}  // namespace adventures
