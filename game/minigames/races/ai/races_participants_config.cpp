/*
 * Chooses the opponents' vehicles to suit the player's. IsUsable sifts out models that cannot
 * race, TrySelect keeps those of the player's category whose nominal speed is near his, then draws
 * from them at random. The limits and the list of models come from the config, which has to
 * outlive the selector.
 */
#include "game/minigames/races/ai/races_participants_config.h"

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"
#include "game/map/targets/radar_place_data.h"
#include "game/minigames/races/race_vehicles.h"
#include "game/minigames/races/races_settings.h"

ENGINE_ASSET(minigames::RacesParticipantsConfig);

namespace minigames {

using core::UnitSettings;

namespace {

bool IsUsable(const UnitSettings* model) {
  using Rule = RacingMeetingTransportExtensions;
  // Supports takes the pointer itself, so it stands before the tests that dereference it.
  return (Rule::Supports(RacingMeetingTransport::Cars, model) ||
          Rule::Supports(RacingMeetingTransport::Air, model)) &&
         model->nominalSpeedMps > 0 && std::isfinite(model->nominalSpeedMps) &&
         RaceVehicles::HasVehicleTemplate(*model);
}

}  // namespace

void RacesParticipantsConfig::Fields(engine::Archive& a) {
  a("AllVehicles", AllVehicles)("DefaultCars", DefaultCars)("Drivers", Drivers)("BotRadarIcon", BotRadarIcon);
  a("BotNameplate", BotNameplate)("BotNames", BotNames);
  a("MaxSlowerSpeedKmh", MaxSlowerSpeedKmh)("MaxFasterSpeedKmh", MaxFasterSpeedKmh);
}

// BotRadarIcon and DefaultCars may be left out without a report.
void RacesParticipantsConfig::Check(const std::function<void(std::string)>& report) const {
  if (!AllVehicles || !Drivers || !BotNameplate || BotNames.empty())
    report("AllVehicles, Drivers, BotNameplate and BotNames are needed");
}

std::vector<UnitSettings*> RaceBotVehicleSelector::TrySelect(const UnitSettings* playerModel,
                                                             int count) const {
  if (!IsUsable(playerModel)) return {};
  constexpr float kRounding = 1e-3f;  // km/h
  std::vector<UnitSettings*> candidates, models;
  for (UnitSettings* model : _config.AllVehicles->list) {
    // A model listed twice counts once, or it would be drawn twice as often.
    if (!IsUsable(model) || model->unitCategory != playerModel->unitCategory ||
        std::ranges::count(candidates, model) > 0)
      continue;
    // From m/s to km/h: 30 against 25 is 18 faster and fits a limit of 20, while 31 is 21.6 faster
    // and does not.
    const float faster = (model->nominalSpeedMps - playerModel->nominalSpeedMps) * 3.6f;
    const float allowed = faster > 0 ? _config.MaxFasterSpeedKmh : _config.MaxSlowerSpeedKmh;
    // A negative limit counts as 0, which leaves models of the same speed; kRounding keeps one
    // that lies exactly on the limit.
    if (std::fabs(faster) <= std::max(allowed, 0.0f) + kRounding) candidates.push_back(model);
  }
  // Drawn with repeats, so two candidates can still fill five places; the result has count models
  // or none.
  for (int i = 0; i < count && !candidates.empty(); ++i) {
    models.push_back(candidates[size_t(engine::TheRandom().Range(0, int(candidates.size())))]);
  }
  return models;
}

}  // namespace minigames
