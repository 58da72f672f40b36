#include "game/services/reports/city_reports.h"

#include <cmath>

#include "game/machines/arcade/arcade_screen_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"

namespace services {

std::string CityReports::GetCurrentMiniGame() const {
  const minigames::MiniGameMachine& jobs = *_game.MiniGameMachine;
  if (jobs.AmbulanceState.IsActive()) return "ambulance";
  if (jobs.HunterState.IsActive()) return "hunter";
  if (jobs.KitchenState.IsActive()) return "kitchen";
  if (jobs.TaxiState.IsActive()) return "taxi";
  if (jobs.RampageState.IsActive()) return "rampage";
  if (auto* arcade = _game.Find<machines::ArcadeScreenHandler>(); arcade && arcade->IsArcadeGameOpened())
    return "arcade_game";
  return None;
}

std::string CityReports::GetCurrentMissionId() const {
  const story::IMission* mission =
      _game.MissionsHandler ? _game.MissionsHandler->GetCurrentMission() : nullptr;
  return mission ? mission->GetID() : None;
}

void CityReports::LogMiniGameEnter(const std::string& title) {
  _provider.LogEvent(Event::One("mini_enter", Param("title", title)), true);
}

void CityReports::LogMiniGameExit(const std::string& title, float seconds) {
  constexpr float kStep = 10;
  _provider.LogEvent("mini_exit", {{"title", title},
                                   {"duration", int(std::nearbyint(double(seconds / kStep))) * int(kStep)}});
}

}  // namespace services
