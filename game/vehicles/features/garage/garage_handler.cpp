#include "game/vehicles/features/garage/garage_handler.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace vehicles {

static const scene::SceneObject<GarageHandler> row("GarageHandler", [](scene::GamePlayHandler&) {
  return std::make_unique<GarageHandler>();
});

}  // namespace vehicles
