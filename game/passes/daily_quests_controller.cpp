#include "game/passes/daily_quests_controller.h"

#include "game/passes/sbp_dq_controller.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace passes {

static const scene::SceneObject<DailyQuestsController> row(
    "DailyQuestsController",
    [](scene::GamePlayHandler&) { return std::make_unique<DailyQuestsController>(); }, nullptr,
    &scene::GamePlayHandler::DailyQuestsController);
static const scene::SceneObject<SbpDqController> starterPassRow(
    "SbpDqController", [](scene::GamePlayHandler&) { return std::make_unique<SbpDqController>(); }, nullptr,
    &scene::GamePlayHandler::SbpDqController);

}  // namespace passes
