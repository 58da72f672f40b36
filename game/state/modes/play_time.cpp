#include "game/state/modes/play_time.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"

namespace state {

float PlayTime() {
  const auto* game = scene::GamePlayHandler::Instance;
  const float now = engine::TheClock().Time();
  return game && game->PlayerMachine ? now - game->PlayerMachine->ExplorationState.PausedTime() : now;
}

}  // namespace state
