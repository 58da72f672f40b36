#include "game/shop/gifts/gifts_controller.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace shop {

static const scene::SceneObject<GiftsController> row(
    "GiftsController", [](scene::GamePlayHandler&) { return std::make_unique<GiftsController>(); }, nullptr,
    &scene::GamePlayHandler::GiftsController);

}  // namespace shop
