/*
 * Turns the police settings into plain data and names that data for an archive. Create copies
 * WantedSettings, putting each unit's key in place of its pointer and an int in place of its type;
 * WantedRulesProvider later goes the opposite way and looks the names up again. The Fields methods
 * bind each member to a name.
 */
#include "game/wanted/wanted_remote_config.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/wanted/wanted_settings.h"

namespace wanted {

// The quoted names identify the values in stored data. Renaming one cuts it off from data written
// under the old name, whereas the C++ member can be renamed freely.
void WantedRemoteResource::Fields(engine::Archive& a) {
  a("units", units)("secondaryUnits", secondaryUnits)("count", count);
}
void WantedRemoteRule::Fields(engine::Archive& a) {
  a("expireTime", expireTime)("score", score)("totalScore", totalScore)("vanishDistance", vanishDistance)(
      "vanishTime", vanishTime)("pursuitRadius", pursuitRadius)("arrestDistance", arrestDistance)(
      "arrestTime", arrestTime)("dynamicRespawnTime", dynamicRespawnTime)("vanishMinReward", vanishMinReward)(
      "vanishMaxReward", vanishMaxReward)("npcList", npcList)("vehiclesList", vehiclesList);
}
void WantedRemoteScore::Fields(engine::Archive& a) { a("unitType", unitType)("score", score); }
// The rules and scores are lists of structs that bring their own Fields, so a new member of a rule
// belongs there and not here.
void WantedRemoteConfig::Fields(engine::Archive& a) {
  a("wantedForceKillsCount", wantedForceKillsCount)("wantedChance", wantedChance)(
      "vanishStartDelayTime", vanishStartDelayTime)("arrestStartDelayTime", arrestStartDelayTime)(
      "minStartingRunSpeed", minStartingRunSpeed)("maxStartingRunSpeed", maxStartingRunSpeed)(
      "minStandardRunSpeed", minStandardRunSpeed)("maxStandardRunSpeed", maxStandardRunSpeed)(
      "minDecreasingRunSpeedDistance", minDecreasingRunSpeedDistance)(
      "maxDecreasingRunSpeedDistance", maxDecreasingRunSpeedDistance)("rules", rules)("scores", scores);
}

namespace {

// A null unit gives an empty name instead of being dereferenced, so the list keeps its length.
std::vector<std::string> NamesOf(const std::vector<core::UnitSettings*>& units) {
  std::vector<std::string> names;
  for (const core::UnitSettings* unit : units) names.push_back(unit ? unit->Key() : std::string());
  return names;
}
std::vector<WantedRemoteResource> Copy(const std::vector<WantedResource>& resources) {
  std::vector<WantedRemoteResource> copies;
  for (const WantedResource& resource : resources) {
    copies.push_back({NamesOf(resource.units), NamesOf(resource.secondaryUnits), resource.count});
  }
  return copies;
}

}  // namespace

WantedRemoteConfig WantedRemoteConfig::Create(const WantedSettings& s) {
  // Filled by position, in the order in which the header declares the members. Many neighbours are
  // floats, so two swapped lines would still compile and quietly exchange their values. The two
  // empty lists at the end are rules and scores, filled below.
  WantedRemoteConfig config{s.wantedForceKillsCount,
                            s.wantedChance,
                            s.vanishStartDelayTime,
                            s.arrestStartDelayTime,
                            s.minStartingRunSpeed,
                            s.maxStartingRunSpeed,
                            s.minStandardRunSpeed,
                            s.maxStandardRunSpeed,
                            s.minDecreasingRunSpeedDistance,
                            s.maxDecreasingRunSpeedDistance,
                            {},
                            {}};
  // Order matters: the provider uses a rule's place in this list as its level, the first being
  // level 0. The values again go by position.
  for (const WantedRule& rule : s.rules) {
    config.rules.push_back({rule.expireTime, rule.score, rule.totalScore, rule.vanishDistance,
                            rule.vanishTime, rule.pursuitRadius, rule.arrestDistance, rule.arrestTime,
                            rule.dynamicRespawnTime, rule.vanishMinReward, rule.vanishMaxReward,
                            Copy(rule.npcList), Copy(rule.vehiclesList)});
  }
  // The type is stored as its number, and GetScore casts the type it is asked for in the same way.
  for (const UnitScore& entry : s.scores) config.scores.push_back({int(entry.type), entry.score});
  return config;
}

}  // namespace wanted
