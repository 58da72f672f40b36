#include "game/shop/offers/game_start_offers_handler.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace shop {

static const scene::SceneObject<GameStartOffersHandler> row(
    "GameStartOffersHandler",
    [](scene::GamePlayHandler&) { return std::make_unique<GameStartOffersHandler>(); }, nullptr,
    &scene::GamePlayHandler::GameStartOffersHandler);

}  // namespace shop
