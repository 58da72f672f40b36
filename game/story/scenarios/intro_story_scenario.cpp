#include "game/story/scenarios/intro_story_scenario.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace story {

static const scene::SceneObject<IntroStoryScenario> row(
    "IntroStoryScenario", [](scene::GamePlayHandler&) { return std::make_unique<IntroStoryScenario>(); },
    nullptr, &scene::GamePlayHandler::IntroStoryScenario);

}  // namespace story
