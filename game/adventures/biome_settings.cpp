#include "game/adventures/biome_settings.h"

#include <algorithm>
#include <set>

#include "engine/data/archive.h"
#include "game/adventures/tasks/adventure_task_settings.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/map/targets/radar_place_data.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(adventures::BiomeSettings);

namespace adventures {

using engine::Archive;

void EnemySpawn::Fields(Archive& a) { a("unit", unit)("pointId", pointId); }

void BiomeGuideSettings::Fields(Archive& a) {
  a("unit", unit)("pointId", pointId)("portrait", portrait)("name", name)("intro", intro)(
      "continueLine", continueLine)("winLine", winLine);
}

void BossExitSettings::Fields(Archive& a) { a("pointId", pointId)("action", action); }

void BiomeBossSettings::Fields(Archive& a) {
  a("unit", unit)("money", money)("pointId", pointId)("respawnPointId", respawnPointId)("goal", goal);
  a("gateOpenLine", gateOpenLine)("takeEggGoal", takeEggGoal)("defeatedLine", defeatedLine);
  a("summon", summon)("exit", exit)("music", music)("musicVolume", musicVolume)("musicFade", musicFade);
}

void BiomeRoamSettings::Fields(Archive& a) { a("spawns", spawns)("respawnDelay", respawnDelay); }

void BiomeMapSettings::Fields(Archive& a) {
  a("guide", guide)("target", target)("island", island)("islandPointId", islandPointId);
}

void BiomeCampSettings::Fields(Archive& a) { a("pointId", pointId)("openedByTaskId", openedByTaskId); }

AdventureTaskSettings* BiomeSettings::GetTask(const std::string& id) const {
  auto found = std::ranges::find(Tasks, id, &AdventureTaskSettings::Id);
  return found == Tasks.end() ? nullptr : *found;
}

void BiomeSettings::Fields(Archive& a) {
  a("Id", Id)("Title", Title)("Guide", Guide)("Tasks", Tasks)("Boss", Boss)("Egg", Egg)("NestScale",
                                                                                        NestScale);
  a("Camps", Camps)("Roam", Roam)("Map", Map);
}

void BiomeSettings::Check(const std::function<void(std::string)>& report) const {
  if (Id.empty()) report("It has no Id.");
  std::set<std::string> ids;
  for (size_t i = 0; i < Tasks.size(); ++i) {
    const AdventureTaskSettings* task = Tasks[i];
    if (!task) {
      report("Tasks[" + std::to_string(i) + "] is none.");
      continue;
    }
    if (task->Id.empty() || !ids.insert(task->Id).second)
      report("Tasks need ids of their own, and \"" + task->Id + "\" is none.");
    // Every saved task sets the gates anew, and they stay shut while tasks are left.
    if (dynamic_cast<const WavesTaskSettings*>(task) && i + 1 < Tasks.size())
      report("Task \"" + task->Id + "\" opens a gate at its end, so it must be the last.");
  }
  for (const BiomeCampSettings& camp : Camps) {
    if (!camp.openedByTaskId.empty() && !ids.contains(camp.openedByTaskId))
      report("Camp \"" + camp.pointId + "\" waits for the task \"" + camp.openedByTaskId +
             "\", which is not there.");
  }
}

}  // namespace adventures
