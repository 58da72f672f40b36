#include "game/player/health/player_respawn.h"

#include "game/player/health/player_health.h"
#include "game/player/movement/crouching.h"
#include "game/player/movement/default_movement.h"
#include "game/player/movement/jumping.h"

namespace player {

void PlayerRespawn::RespawnPlayer() {
  auto& controller = GetNode().Require<PlayerController>();
  GetNode().SetPosition(respawnPosition->Position());
  controller.characterController->SetEnabled(true);
  controller.OnTeleported();
  controller.healthManager->Heal(controller.healthManager->maxHealth);
  controller.defaultMovement->mechanicEnabled = true;
  controller.jumping->mechanicEnabled = true;
  controller.crouching->mechanicEnabled = true;
}

}  // namespace player
