#pragma once
// Which rule holds at a wanted level, and what a kill is worth. The configuration answers; where it has no rules or
// no scores, the settings do.

#include <map>
#include <vector>

#include "game/wanted/wanted_remote_config.h"
#include "game/wanted/wanted_settings.h"

namespace wanted {

class WantedRulesProvider {
 public:
  WantedRulesProvider(const WantedSettings& settings, const WantedRemoteConfig& config);

  const WantedRule& GetRule(int level) const;  // valid until the next Refresh
  int GetScore(core::UnitType type) const;
  void Refresh();

 private:
  std::vector<WantedResource> CreateResourceList(const std::vector<WantedRemoteResource>& resources,
                                                 bool isVehicle) const;
  std::vector<core::UnitSettings*> GetUnitSettings(const std::vector<std::string>& names,
                                                   bool isVehicle) const;

  const WantedSettings& _settings;
  const WantedRemoteConfig& _config;
  std::map<int, int> _scores;  // by UnitType
  std::vector<WantedRule> _rules;
};

}  // namespace wanted
