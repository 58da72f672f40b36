/*
 * Looks at what enters a trigger and raises onTriggerEnter if it belongs to the player, or only
 * for his vehicle if so set.
 */
#include "game/player/player_trigger.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace player {

void PlayerTrigger::OnCreated() {
  if (auto* game = scene::GamePlayHandler::Instance) _playerHandler = game->PlayerHandler;
}

void PlayerTrigger::OnTriggerEnter(engine::Collider& other) {
  if (!_playerHandler) return;
  // A collider may sit on a part of a larger thing; the node of its body stands for the whole.
  const engine::Node* node = other.AttachedBody() ? &other.AttachedBody()->GetNode() : &other.GetNode();
  if (triggerOnlyVehicle ? _playerHandler->IsPlayerVehicle(node)
                         : _playerHandler->IsRelatesToMovingPlayer(node))
    onTriggerEnter();
}

}  // namespace player
