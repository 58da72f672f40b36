#include "game/story/dialogues/dialogue_controller.h"

#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"

namespace story {

static const scene::SceneObject<DialogueController> row(
    "DialogueController", [](scene::GamePlayHandler&) { return std::make_unique<DialogueController>(); },
    nullptr, &scene::GamePlayHandler::DialogueController);

}  // namespace story
