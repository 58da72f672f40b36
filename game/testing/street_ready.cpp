/*
 * Tells whether play can begin, answering false while there is no GamePlayHandler yet.
 */
#include "game/testing/street_ready.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace game::test {

bool IsStreetReady() {
  const scene::GamePlayHandler* game = scene::GamePlayHandler::Instance;
  return game && game->IsGamePlayReady();
}

}  // namespace game::test
