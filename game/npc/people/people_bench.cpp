#include <algorithm>

#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "game/npc/people/people_fixture.h"

namespace npc::test {
namespace {

using engine::test::Figure;

void Expect(bool holds, const char* what) {
  if (!holds) throw engine::InvalidOperation(what);
}

// Fallen people come to rest, so frames are timed one by one instead of for a second.
double MedianFrame(Yard& yard, int frames) {
  engine::test::FrameTimes times;
  yard.engine.Frames(frames);
  return times.Median();
}

}  // namespace

ENGINE_BENCH(people) {
  Yard yard;
  std::vector<HumanBotUnit*> units;
  for (int i = 0; i < 8; ++i) units.push_back(&yard.Spawn("worker", {float(i) * 2, 0, 0}));
  for (HumanBotUnit* unit : units) unit->Puppet()->Throw({0, 3, 9});
  Figure("ragdolls_step", MedianFrame(yard, 70), "ms");
  Expect(std::ranges::all_of(units, &HumanBotUnit::IsKnockedDown), "Somebody has not fallen.");

  Figure("npc_respawn", engine::test::Milliseconds([&] {
           yard.people.Release(units[0]);
           yard.people.PoolPrefab(units[0]->Template(), {}, {});
         }),
         "ms");
  Expect(yard.people.All().size() == units.size(), "He did not come from the pool.");

  for (HumanBotUnit* unit : units) yard.people.Release(unit);
  units.clear();
  for (int i = 0; i < 31; ++i) {
    float x = float(i) * 3 - 45;
    units.push_back(&yard.Spawn("worker", {x, 0, -40}));
    units.back()->SetWaypoints({{-x, 0, 40}, {x, 0, -40}});
    units.back()->SetWanderWaypoints();
  }
  Figure("walkers_frame", MedianFrame(yard, 500), "ms");  // 31, none of them optimised
  Expect(std::ranges::all_of(units, [](auto* unit) { return unit->Position().z > -35; }),
         "Somebody has not walked.");
}

}  // namespace npc::test
