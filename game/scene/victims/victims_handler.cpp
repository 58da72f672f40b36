#include "game/scene/victims/victims_handler.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace scene {

// Not built yet: the victim roles of the units that the managers spawn.
void VictimsHandler::ReportDefeat(const npc::IUnit&) {}

static const SceneObject<VictimsHandler> row("VictimsHandler", [](GamePlayHandler&) {
  return std::make_unique<VictimsHandler>();
});

}  // namespace scene
