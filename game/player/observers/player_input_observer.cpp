/*
 * Resets the player's input when he is teleported, when an advert starts or is hidden, and when
 * the game pauses or plays on. Init hands over the sources, AddListeners ties their events to
 * ResetInput and RemoveListeners drops them together. The row at the end makes the observer for
 * the scene and calls Init.
 */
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

// Needs Init first, as the sources are used untested here.
void PlayerInputObserver::AddListeners() {
  _listening.Add(_player->OnPlayerTeleportedEvent, this, &PlayerInputObserver::OnTeleported);
  _listening.Add(_adverts->OnInterstitialStartedEvent, this, &PlayerInputObserver::OnAdvertStarted);
  _listening.Add(_adverts->OnRewardedStartedEvent, this, &PlayerInputObserver::OnAdvertStarted);
  _listening.Add(_adverts->OnAdHiddenEvent, this, &PlayerInputObserver::OnAdFinished);
  // Both ends of a pause count: a key held when it begins may be let go before it is over.
  _listening.Add(_timeScaleProvider->OnPauseEvent, this, &PlayerInputObserver::ResetInput);
  _listening.Add(_timeScaleProvider->OnPlayEvent, this, &PlayerInputObserver::ResetInput);
}

void PlayerInputObserver::RemoveListeners() { _listening.Clear(); }

void PlayerInputObserver::ResetInput() {
  // Tested because the reference can be empty, as it is before Init.
  if (_input) _input->ResetInput();
}

static const scene::SceneObject<PlayerInputObserver> row(
    "PlayerInputObserver", [](scene::GamePlayHandler&) { return std::make_unique<PlayerInputObserver>(); },
    [](scene::GamePlayHandler& game, PlayerInputObserver& self) {
      // The input manager comes from the player handler, which must have it by now.
      self.Init(*game.PlayerHandler, *game.PlayerHandler->GetPlayerInputManager(),
                *game.ProviderContainer->AdvertsProvider, *game.ProviderContainer->TimeScaleProvider);
    },
    &scene::GamePlayHandler::PlayerInputObserver);

}  // namespace player
