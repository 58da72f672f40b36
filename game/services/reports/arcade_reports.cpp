// The arcade cabinet and its wheel.

#include "game/machines/arcade/arcade_screen_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/reports/city_reports.h"

namespace services {
namespace {

using namespace machines;

class ArcadeReports final : public CityReports {
 public:
  using CityReports::CityReports;

  void AddListeners() override {
    auto* arcade = _game.Find<ArcadeScreenHandler>();
    if (!arcade) return;
    Listen(arcade->OnScreenOpenedEvent, [this](const ArcadeScreenData& screen) {
      _provider.LogEvent("arcade_open", "placement", screen.PlacementId);
    });
    Listen(arcade->OnScreenClosedEvent, [this](const ArcadeScreenData& screen, bool byPlayer, bool silent) {
      if (byPlayer && !silent) _provider.LogEvent("arcade_close", "placement", screen.PlacementId);
    });
    FollowGames(*arcade);
    FollowWheel(*arcade);
  }

 private:
  void LogGame(const char* name, ArcadeTypes game, std::vector<Param> more = {}) {
    more.insert(more.begin(), {"arcade_type", engine::NameOf(game)});
    _provider.LogEvent(name, std::move(more));
  }

  void FollowGames(ArcadeScreenHandler& arcade) {
    Listen(arcade.OnArcadeTypeClickedEvent,
           [this](ArcadeTypes game) { LogGame("arcade_game_clicked", game); });
    Listen(arcade.OnArcadeTypePlayClickedEvent,
           [this](ArcadeTypes game) { LogGame("arcade_game_play_clicked", game); });
    Listen(arcade.OnArcadeTypeCloseClickedEvent, [this](ArcadeTypes game, const std::string& placement) {
      LogGame("arcade_close_game_clicked", game, {{"placement", placement}});
    });
    Listen(arcade.OnArcadeTypeRetryClickedEvent, [this](ArcadeTypes game, int score) {
      LogGame("arcade_retry_game_clicked", game, {{"arcade_score", score}});
    });
    Listen(arcade.OnArcadeTypeGameOverEvent, [this](ArcadeTypes game, int score, int reward) {
      LogGame("arcade_game_over", game, {{"arcade_score", score}, {"arcade_reward", reward}});
    });
  }

  void FollowWheel(ArcadeScreenHandler& arcade) {
    Listen(arcade.OnBuySpinEvent, [this](int bought, int balance, int lifetime) {
      _provider.LogEvent("arcade_buy_spin",
                         {{"count", bought}, {"balance", balance}, {"spin_count", lifetime}});
    });
    Listen(arcade.OnSpinPlayedEvent, [this](int balance, int lifetime) {
      _provider.LogEvent("arcade_spin_play", {{"balance", balance}, {"spin_count", lifetime}});
    });
    Listen(arcade.OnSpinWinEvent, [this](WheelSectionType type, const std::string& prize, int amount,
                                         int lifetime) {
      _provider.LogEvent(
          "arcade_spin_win",
          {{"type", engine::NameOf(type)}, {"title", prize}, {"count", amount}, {"spin_count", lifetime}});
    });
  }
};

}  // namespace

std::unique_ptr<EventFamily> MakeArcadeReports(AnalyticsProvider& provider, scene::GamePlayHandler& game) {
  return std::make_unique<ArcadeReports>(provider, game);
}

}  // namespace services
