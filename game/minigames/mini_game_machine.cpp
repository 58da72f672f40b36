#include "game/minigames/mini_game_machine.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace minigames {

static const scene::SceneObject<MiniGameMachine> row(
    "MiniGameMachine", [](scene::GamePlayHandler&) { return std::make_unique<MiniGameMachine>(); }, nullptr,
    &scene::GamePlayHandler::MiniGameMachine);

}  // namespace minigames
