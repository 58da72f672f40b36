#include "game/player/health/player_immortal_feature.h"

#include "game/core/time/times.h"
#include "game/player/movement/player_settings.h"
#include "game/player/player_handler.h"
#include "game/player/player_manager_data.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"

namespace player {

PlayerImmortalFeature::PlayerImmortalFeature(core::ICoroutineHandler& coroutines,
                                             const PlayerImmortalSettings& data)
    : _data(data), _worker(&coroutines, data.worker) {}

void PlayerImmortalFeature::Init(PlayerHandler& playerHandler, state::EventMachine& eventMachine) {
  _playerHandler = &playerHandler;
  _eventMachine = &eventMachine;
  _worker.SetProcessCallback([this] {
    Update();
    return engine::Routine();
  });
}

void PlayerImmortalFeature::AddListeners() {
  _eventMachine->OnImmortalityStarted.Add(this, &PlayerImmortalFeature::Start);
}

void PlayerImmortalFeature::RemoveListeners() {
  if (_eventMachine) _eventMachine->OnImmortalityStarted.Remove(this, &PlayerImmortalFeature::Start);
}

void PlayerImmortalFeature::Start() {
  _active = true;
  _startTime = core::Times::UtcNowDateTimeSeconds();
  _percent = 1;
  OnUpdatedEvent(_percent);
  OnStartedEvent();
  _worker.Start();
  _playerHandler->SetImmortal(true);
}

void PlayerImmortalFeature::Update() {
  float spent = _data.duration > 0 ? float(core::Times::GetElapsed(_startTime)) / float(_data.duration) : 1;
  _percent = 1 - engine::Clamp01(spent);
  if (_percent <= 0) return Finish();
  OnUpdatedEvent(_percent);
}

void PlayerImmortalFeature::Finish() {
  _percent = 0;
  _active = false;
  OnUpdatedEvent(_percent);
  OnFinishedEvent();
  _worker.Stop();
  _playerHandler->SetImmortal(false);
}

static const scene::SceneObject<PlayerImmortalFeature> row(
    "PlayerImmortalFeature",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<PlayerImmortalFeature>(game,
                                                     *game.Data->playerManagerData->playerImmortalSettings);
    },
    [](scene::GamePlayHandler& game, PlayerImmortalFeature& self) {
      self.Init(*game.PlayerHandler, *game.EventMachine);
    });

}  // namespace player
