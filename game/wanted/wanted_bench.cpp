// What a frame costs, without drawing, when the police or the army give all they have.

#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "game/scene/damage/i_damage.h"
#include "game/testing/driver.h"
#include "game/wanted/zones/jet/zone_jet_chase.h"
#include "game/wanted/zones/zones_fixture.h"

namespace wanted::test {
namespace {

// The ten seconds before FrameTimes is made let the police arrive unmeasured; then come 1800
// frames of 1/60 s, half a minute of play. The 99th percentile leaves about the 18 slowest of them
// above it.
ENGINE_BENCH(wanted) {
  Pursuit chase(nullptr, false);
  chase.NeverHarmOrArrestHim();
  chase.PutAt({400, -400});
  chase.SetStars(5);
  chase.run.Seconds(10);
  engine::test::FrameTimes frames;
  chase.run.engine.Frames(30 * 60, 1 / 60.0);
  // Checked after measuring, so a pursuit that faded on the way gives no figure.
  if (chase.Stars() < 5 || chase.PoliceLeft() < 12)
    throw engine::InvalidOperation("The police have not all come.");
  engine::test::Figure("wanted_frame_p99", frames.Percentile(99), "ms");
}

// Six seconds of play, judged by the median, so single slow frames hardly move it. The stolen tank
// is immortal and cannot be destroyed midway.
ENGINE_BENCH(zone) {
  Zones fort;
  fort.NeverHarmOrArrestHim();
  game::test::Driver driver(fort.run, fort.walker);
  fort.Steal(driver, "fort_tank_1").Require<scene::IDamage>().SetImmortal(true);
  fort.run.Seconds(2);
  engine::test::FrameTimes frames;
  fort.run.engine.Frames(6 * 60, 1 / 60.0);
  if (fort.Guards(&ZoneSoldier::Unit) < 16 || !fort.zones.JetChase().Jet()) {
    throw engine::InvalidOperation("The Fort is not in full alarm.");
  }
  engine::test::Figure("zone_frame", frames.Median(), "ms");
}

}  // namespace
}  // namespace wanted::test
