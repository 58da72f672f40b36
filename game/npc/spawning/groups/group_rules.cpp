/*
 * Works out the rules in force for one group: its own settings or defaults, then the configured
 * override for its name and the player's segment.
 */
#include "game/npc/spawning/groups/group_rules.h"

#include "game/core/config/config.h"

namespace npc {
namespace {

constexpr const char* kAnySegment = "none";

// An entry for the exact segment wins wherever it stands in the list; the general one is a
// fallback, and the last of several counts.
const core::OverridenGroup* FindOverride(const std::string& name, const SpawnConditions& conditions) {
  const std::string segment = conditions.segment();
  const core::OverridenGroup* general = nullptr;
  for (const core::OverridenGroup& entry : conditions.overrides()) {
    if (entry.name != name) continue;
    if (entry.segment == segment) return &entry;
    if (entry.segment == kAnySegment) general = &entry;
  }
  return general;
}

}  // namespace

DynamicGroupSettings EffectiveSettings(const IGroup& group, const SpawnConditions& conditions) {
  DynamicGroupSettings settings;
  if (auto own = group.GetSettings()) {
    settings = std::move(*own);
  } else {
    // Without settings of its own, a group may fill all its spots.
    settings.MaxCount = int(group.GetUnits().size());
  }

  const core::OverridenGroup* entry = FindOverride(group.GetName(), conditions);
  if (!entry) return settings;
  if (entry->overrideSettings) {
    settings.Randomize = entry->randomize;
    settings.SpawnNextUnused = entry->spawnNextUnused;
    settings.SkipExists = entry->skipExists;
  }
  // The variants are replaced even if the entry leaves the other settings alone. Unknown units are
  // dropped, so the list may end up empty.
  settings.Variants.clear();
  for (const std::string& name : entry->variants) {
    core::UnitSettings* variant = conditions.findUnit(name);
    if (variant && !(settings.SkipExists && conditions.playerOwns(variant)))
      settings.Variants.push_back(variant);
  }
  return settings;
}

}  // namespace npc
