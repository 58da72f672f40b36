/*
 * Puts the player back at a set position with full health, and switches his capsule and his ways
 * of moving on again.
 */
#include "game/player/player_respawn.h"

#include "game/player/crouching.h"
#include "game/player/default_movement.h"
#include "game/player/jumping.h"
#include "game/player/player_health.h"

namespace player {

void PlayerRespawn::RespawnPlayer() {
  auto& controller = GetNode().Require<PlayerController>();
  // He is moved before the capsule is enabled, so it wakes at the new place.
  GetNode().SetPosition(respawnPosition->Position());
  controller.characterController->SetEnabled(true);
  controller.OnTeleported();
  controller.healthManager->Heal(controller.healthManager->maxHealth);
  controller.defaultMovement->mechanicEnabled = true;
  controller.jumping->mechanicEnabled = true;
  controller.crouching->mechanicEnabled = true;
}

}  // namespace player
