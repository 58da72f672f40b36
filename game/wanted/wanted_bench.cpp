// What a frame costs, without drawing, when the police or the army give all they have.

#include <chrono>

#include "engine/testing/bench.h"
#include "game/scene/damage/i_damage.h"
#include "game/testing/driver.h"
#include "game/wanted/zones/jet/zone_jet_chase.h"
#include "game/wanted/zones/zones_fixture.h"

namespace wanted::test {
namespace {

// Of each frame of so many seconds, in ms, the quickest first.
std::vector<double> TimeFrames(engine::test::GameRun& run, int seconds) {
  std::vector<double> times;
  for (int i = 0; i < seconds * 60; ++i) {
    const auto start = std::chrono::steady_clock::now();
    run.engine.Frames(1, 1 / 60.0);
    times.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  std::ranges::sort(times);
  return times;
}

ENGINE_BENCH(wanted) {
  Pursuit chase(nullptr, false);
  chase.NeverHarmOrArrestHim();
  chase.PutAt({400, -400});
  chase.SetStars(5);
  chase.run.Seconds(10);
  const std::vector<double> times = TimeFrames(chase.run, 30);
  if (chase.Stars() < 5 || chase.PoliceLeft() < 12)
    throw engine::InvalidOperation("The police have not all come.");
  engine::test::Figure("wanted_frame_p99", times[times.size() * 99 / 100], "ms");
}

ENGINE_BENCH(zone) {
  Zones fort;
  fort.NeverHarmOrArrestHim();
  game::test::Driver driver(fort.run, fort.walker);
  fort.Steal(driver, "fort_tank_1").Require<scene::IDamage>().SetImmortal(true);
  fort.run.Seconds(2);
  const std::vector<double> times = TimeFrames(fort.run, 6);
  if (fort.Guards(&ZoneSoldier::Unit) < 16 || !fort.zones.JetChase().Jet()) {
    throw engine::InvalidOperation("The Fort is not in full alarm.");
  }
  engine::test::Figure("zone_frame", times[times.size() / 2], "ms");
}

}  // namespace
}  // namespace wanted::test
