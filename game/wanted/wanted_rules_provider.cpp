/*
 * Answers which rule holds at a level and what a unit type scores, from tables built out of the
 * remote config. Refresh rebuilds both tables, turning unit names into pointers, and has to be
 * called again after the config changes. The config is held by reference, so Refresh reads its
 * present values.
 */
#include "game/wanted/wanted_rules_provider.h"

#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"

namespace wanted {

WantedRulesProvider::WantedRulesProvider(const WantedSettings& settings, const WantedRemoteConfig& config)
    : _settings(settings), _config(config) {
  Refresh();
}

const WantedRule& WantedRulesProvider::GetRule(int level) const {
  // The settings answer only if there are no rules at all. With three rules, level 2 gets the last
  // one, while -1 and 3 get DefaultRule. The result may point into _rules, so do not keep it
  // across a Refresh.
  if (_rules.empty()) return _settings.GetRule(level);
  return level >= 0 && size_t(level) < _rules.size() ? _rules[size_t(level)] : WantedSettings::DefaultRule;
}

int WantedRulesProvider::GetScore(core::UnitType type) const {
  if (_scores.empty()) return _settings.GetScore(type);
  // A type missing from a filled table scores the default, not what the settings say.
  auto found = _scores.find(int(type));
  return found == _scores.end() ? WantedSettings::DefaultScore : found->second;
}

void WantedRulesProvider::Refresh() {
  _scores.clear();
  // If a type is listed twice, the first entry holds, since emplace does not overwrite.
  for (const WantedRemoteScore& entry : _config.scores) _scores.emplace(entry.unitType, entry.score);

  _rules.clear();
  for (const WantedRemoteRule& rule : _config.rules) {
    _rules.push_back({rule.expireTime, rule.score, rule.totalScore, rule.vanishDistance, rule.vanishTime,
                      rule.pursuitRadius, rule.arrestDistance, rule.arrestTime, rule.dynamicRespawnTime,
                      rule.vanishMinReward, rule.vanishMaxReward, CreateResourceList(rule.npcList, false),
                      CreateResourceList(rule.vehiclesList, true)});
  }
}

std::vector<WantedResource> WantedRulesProvider::CreateResourceList(
    const std::vector<WantedRemoteResource>& resources, bool isVehicle) const {
  std::vector<WantedResource> list;
  for (const WantedRemoteResource& remote : resources) {
    // The secondary units are looked up as non-vehicles even when the entry is a vehicle.
    WantedResource resource{GetUnitSettings(remote.units, isVehicle),
                            GetUnitSettings(remote.secondaryUnits, false), remote.count};
    // Nobody could be drawn from it. The settings' check names the unit that no catalogue has.
    if (resource.units.empty() || (isVehicle && resource.secondaryUnits.empty())) continue;
    list.push_back(std::move(resource));
  }
  return list;
}

std::vector<core::UnitSettings*> WantedRulesProvider::GetUnitSettings(const std::vector<std::string>& names,
                                                                      bool isVehicle) const {
  std::vector<core::UnitSettings*> units;
  for (const std::string& name : names) {
    // Unknown names are left out: of three names with one unknown, two units remain, and the
    // entry's count stays as it was.
    if (core::UnitSettings* unit = _settings.FindUnit(name, isVehicle)) units.push_back(unit);
  }
  return units;
}

}  // namespace wanted
