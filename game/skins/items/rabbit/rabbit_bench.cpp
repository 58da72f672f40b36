// What twenty rabbits think in their lives: their dearest frame.

#include <algorithm>
#include <ctime>

#include "engine/base/errors.h"
#include "engine/testing/bench.h"
#include "engine/testing/game_run.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/skins/items/rabbit/rabbit_handler.h"
#include "game/testing/background_work.h"
#include "game/testing/street_ready.h"

namespace skins {
namespace {

// Of this thread, so that other programs don't count.
double ProcessorMilliseconds() {
  // The time of the whole process would also count the engine's other threads, and wall time would
  // count waiting.
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// Makes up to sixty tries of 240 frames each and stops once twenty have come. The engine's own
// frame runs outside the two clock readings, so the figure holds the rabbits' work alone.
ENGINE_BENCH(rabbit_frame) {
  engine::test::GameRun run;
  game::test::WaitForStreet(run);
  RabbitHandler& rabbits = *scene::GamePlayHandler::Instance->RabbitHandler;
  rabbits.RemoveListeners();  // they are moved here
  game::test::FinishBackgroundWork(scene::GamePlayHandler::Instance->PlayerHandler->GetGroundPosition());
  double dearest = 0;
  int came = 0;
  for (int i = 0; i < 60 && came < 20; ++i) {
    for (int frame = 0; frame < 240; ++frame) {
      const double before = ProcessorMilliseconds();
      // An answer in words means that none came and adds nothing. The spawn falls inside the
      // measured span, so its path searches count towards the dearest frame.
      if (frame == 0) came += rabbits.TrySpawnNow().empty();
      rabbits.UpdateFrame();
      dearest = std::max(dearest, ProcessorMilliseconds() - before);
      run.engine.Frames(1);
    }
  }
  if (came < 20) throw engine::InvalidOperation("Too few rabbits have come.");
  engine::test::Figure("rabbit_frame", dearest, "ms");
}

}  // namespace
}  // namespace skins
