// What weapons add to a frame, without drawing, and the longest frame when each is first drawn and fired.

#include <algorithm>

#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "engine/ui/ui.h"
#include "game/scene/objects/pool_handler.h"
#include "game/weapons/range_fixture.h"
#include "game/weapons/view/held_item_data.h"

namespace weapons::test {
namespace {

// The median of 100 frames keeps a few unusually long ones from deciding the figure.
double MedianFrame(Range& range) {
  engine::test::FrameTimes times;
  range.game.engine.Frames(100);
  return times.Median();
}

ENGINE_BENCH(weapons_frame) {
  Range range("smg");
  auto& target = Range::Target({0, 2, 10});
  range.game.Seconds(20);  // the city has started
  // Measured before any projectile exists or the gun fires, so the difference at the end is what
  // these add.
  double without = MedianFrame(range);

  scene::PoolHandler<ThrowableBullet> pool;
  std::vector<scene::PooledObject*> fired;
  auto fire = [&](const std::string& key, int count) {
    for (int i = 0; i < count; ++i) {
      auto& entry = pool.Pool(key);
      ThrowableBullet& bullet = entry.GetItem();
      bullet.Init(range.Status().GetWeapon(), Range::Scene().DamageHandler, entry,
                  range.shooter->Player().GetAttackerProvider());
      // The number fired so far spaces them one metre apart, from 5 to 34 for the thirty of this
      // bench, so that none starts inside another.
      bullet.GetNode().SetPosition(Range::kSpot + Vec3(5 + float(fired.size()), 1, 0));
      bullet.Fire(Range::kSpot + Vec3(0, 100, 300));
      fired.push_back(&entry);
    }
  };
  fire("projectiles/proximity_mine", 10);
  range.game.Seconds(3);
  fire("projectiles/rocket", 10);
  fire("projectiles/shuriken", 10);
  // Stays pressed while the frames are measured, so the gun's shots are part of the figure.
  range.game.finger.Press("Fire");
  double with = MedianFrame(range);
  // The figure counts only if the work was really done: the target has lost health and all thirty
  // projectiles are still spawned.
  if (target.GetHealthPercent() == 1 || !std::ranges::all_of(fired, &scene::PooledObject::IsSpawned))
    throw engine::InvalidOperation("The gun did not hit, or a projectile was gone before the end.");
  engine::test::Figure("weapons_frame", with - without, "ms");
}

ENGINE_BENCH(weapon_first_use) {
  Range range;
  // Time for the city to start, which would otherwise be counted in the longest frame.
  range.game.Seconds(20);
  double longest = 0;
  auto pass = [&](int frames) {
    while (frames-- > 0)
      longest = std::max(longest, engine::test::MillisecondsOnce([&] { range.game.engine.Frames(1); }));
  };
  for (const HeldItemData& data : engine::TheContent().Find<HandsData>("weapons/hands")->items) {
    range.shooter->Items().SwitchToItemID(data.item->id);
    // The frames after the switch are timed too, as the weapon is drawn for the first time in
    // them.
    pass(25);
    int rounds = range.shooter->Rounds();
    // The finger rests for a single frame, a tap that should cost one round even with an automatic
    // gun.
    range.game.finger.Rest(engine::TheUi().TapPoint("Fire"));
    pass(1);
    range.game.finger.Lift();
    pass(25);
    // From 30 rounds exactly 29 must be left, so both a missed tap and a double shot stop the
    // bench. Melee is exempt.
    if (data.kind != HeldKind::Melee && range.shooter->Rounds() != rounds - 1)
      throw engine::InvalidOperation(data.item->Key() + " did not fire.");
  }
  engine::test::Figure("weapon_first_use", longest, "ms");
}

}  // namespace
}  // namespace weapons::test
