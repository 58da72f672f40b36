/*
 * Names the fields of the hiding settings for the archive and finds the rule of a feature. The
 * nested settings have their own Fields, which the two assets reach through their lists.
 */
#include "game/world/hiding/hiding_activities_config.h"

#include <algorithm>

#include "engine/data/archive.h"

ENGINE_ASSET(world::ForceFieldsConfig);
ENGINE_ASSET(world::HidingActivitiesConfig);

namespace world {

void ForceFieldsSettings::Fields(engine::Archive& a) {
  a("type", type)("positionOffset", positionOffset)("size", size)("rotation", rotation);
  a("textPositionOffset", textPositionOffset)("lookDistance", lookDistance);
}
void ForceFieldsConfig::Item::Fields(engine::Archive& a) { a("type", type)("view", view); }
void ForceFieldsConfig::Fields(engine::Archive& a) { a("Items", Items); }

void HidingActivitiesConfig::Rule::Fields(engine::Archive& a) {
  a("feature", feature)("hidingType", hidingType)("forceField", forceField)("vehicles", vehicles);
}
void HidingActivitiesConfig::Fields(engine::Archive& a) {
  a("rules", rules)("ForceFieldsConfig", ForceFieldsConfig)("LockedMaterial", LockedMaterial);
}

const HidingActivitiesConfig::Rule& HidingActivitiesConfig::RuleOf(Feature feature) const {
  // It outlives the call, so the reference stays good; its hiding type is None.
  static const Rule none;
  // With two rules for a feature the first one counts.
  auto found = std::ranges::find(rules, feature, &Rule::feature);
  return found == rules.end() ? none : *found;
}

}  // namespace world
