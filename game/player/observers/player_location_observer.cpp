/*
 * Passes the session timer's half-minute tick on as OnLocateEvent, which carries no place. The
 * place is worked out apart from it, by static functions that turn a node's position into a grid
 * cell and whole metres.
 */
#include "game/player/observers/player_location_observer.h"

#include "game/core/start/provider_container.h"
#include "game/core/time/session_timer_provider.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace player {

void PlayerLocationObserver::AddListeners() {
  _timerProvider.OnSessionTimerHalfMinuteTick.Add(this, &PlayerLocationObserver::Locate);
}

void PlayerLocationObserver::RemoveListeners() {
  _timerProvider.OnSessionTimerHalfMinuteTick.Remove(this, &PlayerLocationObserver::Locate);
}

std::pair<int, int> PlayerLocationObserver::GetCellPosition(float x, float z) {
  auto cell = [](float metres) {
    // There is no cell 0. An x of 0 lies 1200 m east of the start, 1200 / 150 = 8, so column 9; an
    // x of -1300 lies 100 m west of it, so column -1.
    return (int(std::fabs(metres) / GridCellSize) + 1) * (metres < 0 ? -1 : 1);
  };
  return {cell(x - GridStartX), cell(GridStartZ - z)};
}

PlayerLocationData PlayerLocationObserver::GetLocation(const engine::Node& node) {
  engine::Vec3 place = node.Position();
  auto [column, row] = GetCellPosition(place.x, place.z);
  return {column, row, int(std::nearbyint(place.x)), int(std::nearbyint(place.z))};
}

static const scene::SceneObject<PlayerLocationObserver> row(
    "PlayerLocationObserver", [](scene::GamePlayHandler& game) {
      return std::make_unique<PlayerLocationObserver>(*game.ProviderContainer->SessionTimerProvider);
    });

}  // namespace player
