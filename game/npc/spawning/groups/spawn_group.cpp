#include "game/npc/spawning/groups/spawn_group.h"

#include "engine/scene/node.h"
#include "game/npc/spawning/groups/unit_behaviours.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/npc/units/unit_data.h"

namespace npc {

DynamicGroupSettings::DynamicGroupSettings(const SpawnGroupSettings& asset)
    : SpawnChance(asset.spawnChance),
      MaxCount(asset.maxCount),
      Randomize(asset.randomize),
      SpawnNextUnused(asset.spawnNextUnused),
      SkipExists(asset.skipExists),
      Variants(asset.variants),
      UseDayPeriod(asset.useDayPeriod),
      DayPeriod(asset.dayPeriod) {}

const std::string& UniversalSpawnGroup::GetName() const { return GetNode().name; }

std::optional<DynamicGroupSettings> UniversalSpawnGroup::GetSettings() const {
  if (!settings) return std::nullopt;
  return DynamicGroupSettings(*settings);
}

std::vector<UnitData*> UniversalSpawnGroup::GetUnits() const { return GetNode().GetBelow<UnitData>(); }
engine::Vec3 UniversalSpawnGroup::GetPosition() const { return GetNode().Position(); }
engine::Quat UniversalSpawnGroup::GetRotation() const { return GetNode().Rotation(); }

std::vector<UnitBehaviour*> UniversalSpawnGroup::GetBehaviours() const {
  return GetNode().GetBelow<UnitBehaviour>();
}

}  // namespace npc
