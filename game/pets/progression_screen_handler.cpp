#include "game/pets/progression_screen_handler.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace pets {

static const scene::SceneObject<ProgressionScreenHandler> row(
    "ProgressionScreenHandler",
    [](scene::GamePlayHandler&) { return std::make_unique<ProgressionScreenHandler>(); }, nullptr,
    &scene::GamePlayHandler::ProgressionScreenHandler);

}  // namespace pets
