#pragma once
// Who the opponents are, and what they drive.

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace core {
class CharactersCatalog;
class VehiclesCatalog;
}  // namespace core
namespace engine {
class Template;
}  // namespace engine
namespace map {
class RadarPlaceIconData;
}  // namespace map

namespace minigames {

class RacesParticipantsConfig : public engine::Asset {
 public:
  core::VehiclesCatalog* AllVehicles = nullptr;  // all that may race
  std::vector<core::UnitSettings*> DefaultCars;  // lent to everybody
  core::CharactersCatalog* Drivers = nullptr;
  map::RadarPlaceIconData* BotRadarIcon = nullptr;
  engine::Template* BotNameplate = nullptr;
  std::vector<std::string> BotNames;
  float MaxSlowerSpeedKmh = 20, MaxFasterSpeedKmh = 20;  // of their models, against the player's

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class RaceBotVehicleSelector {
 public:
  explicit RaceBotVehicleSelector(const RacesParticipantsConfig& config) : _config(config) {}

  // So many of the player's kind and about his speed; none when there is no such model.
  std::vector<core::UnitSettings*> TrySelect(const core::UnitSettings* playerModel, int count) const;

 private:
  const RacesParticipantsConfig& _config;
};

}  // namespace minigames
