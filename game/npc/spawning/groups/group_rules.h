#pragma once
// What a static spawner needs to know of the rest of the game, and the rules that follow from it for one group.

#include <functional>
#include <string>
#include <vector>

#include "game/npc/spawning/groups/spawn_group.h"

namespace core {
struct OverridenGroup;
}

namespace npc {

struct SpawnConditions {
  std::function<core::DayPeriod()> dayPeriod;
  std::function<bool(core::ProfileLevelingUnlockableFeature)> isUnlocked;
  // For the overrides of the configuration.
  std::function<const std::vector<core::OverridenGroup>&()> overrides;
  std::function<std::string()> segment;
  std::function<core::UnitSettings*(const std::string& name)> findUnit;
  std::function<bool(const core::UnitSettings*)> playerOwns;
  // The saved name of the variant that a group shows next; storing writes it at once.
  std::function<std::string(const std::string& group)> loadUsage;
  std::function<void(const std::string& group, const std::string& variant)> storeUsage;
};

// The group's own settings, changed by the override for its name and the player's segment.
DynamicGroupSettings EffectiveSettings(const IGroup& group, const SpawnConditions& conditions);

}  // namespace npc
