/*
 * Listens to the kills observer and the stunts observer, adds what they report to the player's
 * profile and sends it on through events of its own. Kills are passed on as they come; stunts
 * first have to be worth a payment. Init supplies the sources and must come before AddListeners,
 * which skips a source that is null.
 */
#include "game/player/observers/player_lifetime_observer.h"

#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/player_record/player_provider.h"
#include "game/vehicles/features/observers/player_vehicle_stunts_observer.h"

namespace player {

using Self = PlayerLifetimeObserver;

void Self::Init(scene::PaycheckHandler& paycheckHandler,
                vehicles::PlayerVehicleStuntsObserver& stuntsObserver, PlayerKillsObserver& killsObserver) {
  _paycheckHandler = &paycheckHandler;
  _stuntsObserver = &stuntsObserver;
  _killsObserver = &killsObserver;
}

void Self::AddListeners() {
  if (_stuntsObserver) _stuntsObserver->OnCompleteEvent.Add(this, &Self::OnStuntComplete);
  if (_killsObserver) _killsObserver->OnKillEvent.Add(this, &Self::OnKill);
}

void Self::RemoveListeners() {
  if (_stuntsObserver) _stuntsObserver->OnCompleteEvent.Remove(this, &Self::OnStuntComplete);
  if (_killsObserver) _killsObserver->OnKillEvent.Remove(this, &Self::OnKill);
}

// The profile gets the kill first, then the listeners hear of it.
void Self::OnKill(const PlayerKillEvent& kill) {
  _playerProvider.AddKills(1);
  OnKillEvent(kill);
}

void Self::OnStuntComplete(const vehicles::StuntData& stunt) {
  // A stunt with a payment of 0 is neither counted nor passed on; from 1 upwards it is both.
  if (_paycheckHandler->GetStuntPayment(stunt) < 1) return;
  _playerProvider.AddStunts(1);
  OnStuntEvent(stunt);
}

static const scene::SceneObject<Self> row(
    "PlayerLifetimeObserver",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<Self>(*game.ProviderContainer->PlayerProvider);
    },
    [](scene::GamePlayHandler& game, Self& self) {
      // Both observers must be found in the scene, as the results are dereferenced.
      self.Init(*game.PaycheckHandler, *game.Find<vehicles::PlayerVehicleStuntsObserver>(),
                *game.Find<PlayerKillsObserver>());
    });

}  // namespace player
