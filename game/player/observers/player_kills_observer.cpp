/*
 * Picks the player's kills out of the victims that the scene detects and passes them on as
 * OnKillEvent. Init must come before AddListeners, which otherwise does nothing.
 */
#include "game/player/observers/player_kills_observer.h"

#include "game/npc/roles/victim_roles.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/victims/victims_handler.h"

namespace player {

void PlayerKillsObserver::Init(PlayerHandler& playerHandler, scene::VictimsHandler& victimsHandler) {
  _playerHandler = &playerHandler;
  _victimsHandler = &victimsHandler;
}

void PlayerKillsObserver::AddListeners() {
  if (_victimsHandler)
    _victimsHandler->OnVictimDetectedEvent.Add(this, &PlayerKillsObserver::OnVictimDetected);
}

void PlayerKillsObserver::RemoveListeners() {
  if (_victimsHandler)
    _victimsHandler->OnVictimDetectedEvent.Remove(this, &PlayerKillsObserver::OnVictimDetected);
}

// `_playerHandler` needs no test: this is bound only once Init has set both pointers. The event
// object holds just a reference to the victim, so a listener must not keep it.
void PlayerKillsObserver::OnVictimDetected(npc::IRoleVictim& victim) {
  if (_playerHandler->IsRelatesToPlayer(victim.GetLastAttacker())) OnKillEvent({victim});
}

static const scene::SceneObject<PlayerKillsObserver> row(
    "PlayerKillsObserver", [](scene::GamePlayHandler&) { return std::make_unique<PlayerKillsObserver>(); },
    [](scene::GamePlayHandler& game, PlayerKillsObserver& self) {
      // The scene must have a VictimsHandler, since the result of Find is dereferenced.
      self.Init(*game.PlayerHandler, *game.Find<scene::VictimsHandler>());
    });

}  // namespace player
