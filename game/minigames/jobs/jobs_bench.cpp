// What the jobs add to a frame, without drawing.

#include <algorithm>

#include "engine/content/content.h"
#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "engine/ui/ui.h"
#include "game/minigames/jobs/taxi/taxi_passengers_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/testing/jobs/job_shift.h"
#include "game/testing/street_watch.h"

namespace minigames {
namespace {

using engine::test::Figure;
using engine::test::GameRun;
using game::test::JobShift;

double UsualFrame(GameRun& run) {
  engine::test::FrameTimes times;
  run.engine.Frames(900, 1 / 60.0);
  return times.Median();
}

// He sits in a taxi at its rank. Nobody else is about, so that both runs see the same street.
double FrameAtTheRank(bool isAtWork) {
  constexpr long kPassengers = 6;
  GameRun run;
  game::test::KeepStreetsEmpty();
  JobShift shift(run);
  TaxiPassengersManagerData& data = *shift.game.Data->taxiPassengersManagerData;
  data.settings->boardingDistance = 0;
  data.spawnSettings->minDistanceBetweenSpawns = 0;
  data.spawnSettings->releaseSettings->minLifeTime = 1000;
  if (!isAtWork) shift.jobs.OnTryEnterMiniGame.Add([&](auto&) { shift.jobs.TaxiState.IsLocked = true; });
  if (!shift.Take("units/taxi")) throw engine::InvalidOperation(shift.driver.Where());

  auto isAsWanted = [&] {
    auto waiting = std::ranges::count(shift.game.Find<TaxiPassengersHandler>()->Passengers(),
                                      npc::PassengerState::Waiting, &npc::TaxiPassenger::GetState);
    return shift.jobs.TaxiState.IsActive() == isAtWork && waiting == (isAtWork ? kPassengers : 0);
  };
  run.WaitFor("the passengers", isAsWanted, 300);
  run.Seconds(10);
  double frame = UsualFrame(run);
  if (!isAsWanted()) throw engine::InvalidOperation("The passengers have not stayed.");
  return frame;
}

ENGINE_BENCH(taxi_frame) {
  double without = FrameAtTheRank(false), with = FrameAtTheRank(true);
  Figure("taxi_frame", with, "ms");
  Figure("taxi_frame_above_street", with - without, "ms");
}

// The slowest frame from a ride's end until its rewards stand, the first time in a session.
ENGINE_BENCH(job_rewards_open) {
  GameRun run;
  game::test::KeepStreetsEmpty();
  JobShift shift(run);
  run.Seconds(30);  // until all of the city has started
  double slowest = 0;
  for (int frame = 0; frame < 240; ++frame) {
    slowest = std::max(
        slowest, engine::test::MillisecondsOnce([&] {
          if (frame == 0) {
            shift.game.EventMachine->FireOrderComplete(
                {.MiniGameType = core::MiniGameType::Taxi, .Price = 60, .Bonus = 30, .Token = 2, .Stars = 4});
          }
          run.engine.Frames(1, 1 / 60.0);
        }));
  }
  if (!engine::TheUi().FindElement("Continue")) throw engine::InvalidOperation("The rewards are not shown.");
  Figure("job_rewards_open", slowest, "ms");
}

}  // namespace
}  // namespace minigames
