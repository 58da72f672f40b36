// Until the player's facade is built: switches the walking player on. Goes away with its arrival.

#include "game/player/player_controller.h"
#include "game/player/player_input_manager.h"
#include "game/player/player_rig.h"
#include "game/player/player_walking_camera.h"
#include "game/scene/game_play_handler.h"

namespace player {
namespace {
struct WalkerStart {};
const scene::SceneObject<WalkerStart> row(
    "PlayerModelHandler", [](scene::GamePlayHandler&) { return std::make_unique<WalkerStart>(); },
    [](scene::GamePlayHandler& game, WalkerStart&) {
      if (game.PlayerHandler) return;
      const PlayerRig& rig = game.Bindings<PlayerRig>();
      rig.playerController->Init(*rig.inputManager);
      for (auto& node : rig.WalkerElements()) node->SetActive(true);
    });
}  // namespace
}  // namespace player
