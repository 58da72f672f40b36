#include "game/player/observers/player_input_observer.h"

#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_provider.h"

namespace player {

void PlayerInputObserver::Init(PlayerHandler& player, InputManager& input, services::AdvertsProvider& adverts,
                               core::TimeScaleProvider& timeScaleProvider) {
  _player = player;
  _input = input;
  _adverts = adverts;
  _timeScaleProvider = timeScaleProvider;
}

void PlayerInputObserver::AddListeners() {
  _player->OnPlayerTeleportedEvent.Add(this, &PlayerInputObserver::OnTeleported);
  _adverts->OnInterstitialStartedEvent.Add(this, &PlayerInputObserver::OnAdvertStarted);
  _adverts->OnRewardedStartedEvent.Add(this, &PlayerInputObserver::OnAdvertStarted);
  _adverts->OnAdHiddenEvent.Add(this, &PlayerInputObserver::OnAdFinished);
  _timeScaleProvider->OnPauseEvent.Add(this, &PlayerInputObserver::ResetInput);
  _timeScaleProvider->OnPlayEvent.Add(this, &PlayerInputObserver::ResetInput);
}

void PlayerInputObserver::RemoveListeners() {
  if (_player) _player->OnPlayerTeleportedEvent.Remove(this, &PlayerInputObserver::OnTeleported);
  if (_adverts) {
    _adverts->OnInterstitialStartedEvent.Remove(this, &PlayerInputObserver::OnAdvertStarted);
    _adverts->OnRewardedStartedEvent.Remove(this, &PlayerInputObserver::OnAdvertStarted);
    _adverts->OnAdHiddenEvent.Remove(this, &PlayerInputObserver::OnAdFinished);
  }
  if (_timeScaleProvider) {
    _timeScaleProvider->OnPauseEvent.Remove(this, &PlayerInputObserver::ResetInput);
    _timeScaleProvider->OnPlayEvent.Remove(this, &PlayerInputObserver::ResetInput);
  }
}

void PlayerInputObserver::ResetInput() {
  if (_input) _input->ResetInput();
}

static const scene::SceneObject<PlayerInputObserver> row(
    "PlayerInputObserver", [](scene::GamePlayHandler&) { return std::make_unique<PlayerInputObserver>(); },
    [](scene::GamePlayHandler& game, PlayerInputObserver& self) {
      self.Init(*game.PlayerHandler, *game.PlayerHandler->GetPlayerInputManager(),
                *game.ProviderContainer->AdvertsProvider, *game.ProviderContainer->TimeScaleProvider);
    },
    &scene::GamePlayHandler::PlayerInputObserver);

}  // namespace player
