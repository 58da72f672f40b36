/*
 * Checks, while the player explores, whether he is below the sea's surface, and reports entering,
 * staying and leaving through events. Init publishes the water level and gives the worker its
 * check; once the listeners are added, the exploration state starts and stops that worker. The
 * water line itself is placed by a scene part at the height in the city's plan.
 */
#include "game/player/swimming/player_map_limiter.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/player/movement/player_settings.h"
#include "game/player/player_handler.h"
#include "game/player/player_manager_data.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/water/water_level.h"
#include "game/state/modes/player_machine.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"

namespace player {

PlayerMapLimiter::PlayerMapLimiter(core::ICoroutineHandler& coroutines, state::PlayerMachine& playerMachine,
                                   PlayerMapLimiterBindings bindings,
                                   const PlayerMapLimiterSettings& settings)
    : _bindings(bindings),
      _settings(settings),
      _playerMachine(playerMachine),
      _worker(&coroutines, settings.worker) {}

// Must run before the worker's first check, which dereferences the handler stored here.
void PlayerMapLimiter::Init(PlayerHandler& playerHandler) {
  _playerHandler = &playerHandler;
  // The height is read once, so moving the node afterwards does not change the level.
  scene::WaterLevel::Set(_bindings.WaterLine->Position().y);
  _worker.SetProcessCallback([this] {
    CheckWater();
    return engine::Routine();
  });
}

void PlayerMapLimiter::AddListeners() {
  _playerMachine.ExplorationState.OnEnterStateEvent.Add(this, &PlayerMapLimiter::OnExplorationEnter);
  _playerMachine.ExplorationState.OnExitStateEvent.Add(this, &PlayerMapLimiter::OnExplorationExit);
}

void PlayerMapLimiter::RemoveListeners() {
  _playerMachine.ExplorationState.OnEnterStateEvent.Remove(this, &PlayerMapLimiter::OnExplorationEnter);
  _playerMachine.ExplorationState.OnExitStateEvent.Remove(this, &PlayerMapLimiter::OnExplorationExit);
}

// The worker stops first, so that no further check marks him as under water again; then those who
// heard of his entry also hear of his exit.
void PlayerMapLimiter::OnExplorationExit() {
  _worker.Stop();
  TryResetState();
}

void PlayerMapLimiter::TryResetState() {
  // The flag is cleared before the event goes out. Each entry is thus followed by a single exit,
  // and calling this again, even from a listener, does nothing.
  if (std::exchange(_isUnderWater, false)) OnExitUnderWaterEvent();
}

bool PlayerMapLimiter::IsAboveWaterLine() const {
  PlayerHandler& player = *_playerHandler;
  engine::Vec3 probe = player.GetPosition();
  if (player.GetCurrentVehicle()) {
    // His figure stays behind when the vehicle has no seat to show it on.
    const engine::Node* figure = player.GetBodyTransform();
    probe = (figure && figure->IsActive() ? figure : player.GetMovingTransform())->Position();
  }
  // Swimming at the surface counts as above, even if his position lies below the line. Otherwise
  // he must be strictly higher than the surface.
  return player.IsSurfaceSwimming() || probe.y > scene::WaterLevel::SurfaceHeight();
}

void PlayerMapLimiter::CheckWater() {
  if (IsAboveWaterLine()) return TryResetState();
  float now = engine::TheClock().Time();
  // Only the first check below the line sets the start time, so the time runs on until he surfaces
  // or exploration ends, and starts anew at the next entry.
  if (!_isUnderWater) {
    _isUnderWater = true;
    _underWaterStartTime = now;
    OnEnterUnderWaterEvent();
  }
  // Sent on the entering check too, with a share of 0. With a maxDuration of 20, it is 0.25 after
  // 5 seconds. Nothing happens here when it reaches 1; acting on that is up to the listeners.
  OnUpdateUnderWaterEvent(engine::InverseLerp(0, _settings.maxDuration, now - _underWaterStartTime));
}

namespace {

const scene::ScenePart part("WaterLine", [](scene::SceneBuild& build) {
  engine::Node& line = build.Add("WaterLine");
  // Only the height matters, since Init reads nothing but y.
  line.SetPosition({0, build.city.Plan().terrain.Land().waterLevel, 0});
  build.game.Bind(PlayerMapLimiterBindings{line});
});

const scene::SceneObject<PlayerMapLimiter> row(
    "PlayerMapLimiter",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<PlayerMapLimiter>(game, *game.PlayerMachine,
                                                game.Bindings<PlayerMapLimiterBindings>(),
                                                *game.Data->playerManagerData->playerMapLimiterSettings);
    },
    [](scene::GamePlayHandler& game, PlayerMapLimiter& self) { self.Init(*game.PlayerHandler); });

}  // namespace
}  // namespace player
