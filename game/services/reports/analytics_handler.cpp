#include "game/services/reports/analytics_handler.h"

#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/services/analytics_provider.h"
#include "game/services/reports/city_reports.h"

namespace services {

AnalyticsHandler::AnalyticsHandler(AnalyticsProvider& provider) : _provider(provider) {}
AnalyticsHandler::~AnalyticsHandler() = default;

void AnalyticsHandler::Init(scene::GamePlayHandler& game) {
  for (CityFamily make : {&MakeJobReports, &MakePlayerReports, &MakeWorldReports, &MakeFightReports,
                          &MakeArcadeReports, &MakeProgressReports, &MakeDreamReports})
    _families.push_back(make(_provider, game));
}

void AnalyticsHandler::AddListeners() {
  for (auto& family : _families) family->AddListeners();
}
void AnalyticsHandler::RemoveListeners() {
  for (auto& family : _families) family->RemoveListeners();
}
void AnalyticsHandler::Starting() { _provider.LogStartPlaying(); }

static const scene::SceneObject<AnalyticsHandler> row(
    "AnalyticsHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<AnalyticsHandler>(*game.ProviderContainer->AnalyticsProvider);
    },
    [](scene::GamePlayHandler& game, AnalyticsHandler& self) { self.Init(game); });

}  // namespace services
