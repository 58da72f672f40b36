#pragma once
// What the families of the running city share, and their makers. Each listens to the scene's own objects; one that a
// game does not have is passed over.

#include <memory>
#include <vector>

#include "game/services/reports/event_family.h"

namespace scene {
class GamePlayHandler;
}

namespace services {

class CityReports : public EventFamily {
 public:
  static constexpr const char* None = "none";

  CityReports(AnalyticsProvider& provider, scene::GamePlayHandler& game)
      : EventFamily(provider), _game(game) {}

 protected:
  std::string GetCurrentMiniGame() const;
  std::string GetCurrentMissionId() const;
  void LogMiniGameEnter(const std::string& title);  // both services hear of it
  void LogMiniGameExit(const std::string& title, float seconds);

  scene::GamePlayHandler& _game;
};

using CityFamily = std::unique_ptr<EventFamily> (*)(AnalyticsProvider&, scene::GamePlayHandler&);
std::unique_ptr<EventFamily> MakeJobReports(AnalyticsProvider& provider, scene::GamePlayHandler& game);
std::unique_ptr<EventFamily> MakePlayerReports(AnalyticsProvider& provider, scene::GamePlayHandler& game);
std::unique_ptr<EventFamily> MakeWorldReports(AnalyticsProvider& provider, scene::GamePlayHandler& game);
std::unique_ptr<EventFamily> MakeFightReports(AnalyticsProvider& provider, scene::GamePlayHandler& game);
std::unique_ptr<EventFamily> MakeProgressReports(AnalyticsProvider& provider, scene::GamePlayHandler& game);
std::unique_ptr<EventFamily> MakeArcadeReports(AnalyticsProvider& provider, scene::GamePlayHandler& game);
std::unique_ptr<EventFamily> MakeDreamReports(AnalyticsProvider& provider, scene::GamePlayHandler& game);

}  // namespace services
