#include "game/story/missions/missions_handler.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace story {

static const scene::SceneObject<MissionsHandler> row(
    "MissionsHandler", [](scene::GamePlayHandler&) { return std::make_unique<MissionsHandler>(); }, nullptr,
    &scene::GamePlayHandler::MissionsHandler);

}  // namespace story
