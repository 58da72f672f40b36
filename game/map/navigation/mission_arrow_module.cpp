#include "game/map/navigation/mission_arrow_module.h"

#include "game/map/mini_map_module.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace map {

void MissionArrowModule::Activate(engine::Node& target) {
  _map.ActivateNavigator(target, true);
  _lastTarget = target;
}

void MissionArrowModule::Deactivate() {
  if (_lastTarget) _map.DeactivateNavigator(*std::exchange(_lastTarget, nullptr));
}

void MissionArrowModule::Deactivate(const engine::Node& target) {
  if (_lastTarget == &target) Deactivate();
}

static const scene::SceneObject<MissionArrowModule> row("MissionArrowModule",
                                                        [](scene::GamePlayHandler& game) {
                                                          return std::make_unique<MissionArrowModule>(
                                                              *game.MiniMapModule);
                                                        });

}  // namespace map
