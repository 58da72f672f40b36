/*
 * Puts the unit pool, the area reservations, the budgeted spawn queue and the releaser to work on
 * crates, letting frames pass by hand. Each test has its own engine and pool from the fixture. Red
 * and blue name the same template, so nothing but the settings tells the two kinds apart. Crates
 * from a template are there at once, while a template reference makes the pool load them, and the
 * tests follow both ways from spawn to release or destruction.
 */
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/physics/collider.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "game/npc/spawning/frame_spawn_queue.h"
#include "game/npc/spawning/loan.h"
#include "game/npc/spawning/releaser.h"
#include "game/npc/spawning/spawning_fixture.h"
#include "game/npc/units/unit_data.h"

namespace npc {
namespace {

using engine::Node;
using engine::Quat;
using engine::Task;
using engine::Vec3;

// Two metres each way, and a trigger and a switched-off part that don't count.
ENGINE_TEMPLATE("test/crate_unit", [](Node& node) {
  // With gravity the crates would fall while frames pass, and the positions compared below would
  // no longer hold.
  node.AddComponent<engine::RigidBody>().SetUsesGravity(false);
  node.AddComponent<engine::BoxCollider>(Vec3(2, 2, 2));
  node.AddComponent<engine::SphereCollider>(9.0f).SetTrigger(true);
  Node& trailer = Node::Create("Trailer", &node);
  trailer.AddComponent<engine::BoxCollider>(Vec3(9, 9, 9));
  trailer.SetActive(false);
});

using UnitManagerTest = test::SpawningTest;

TEST_F(UnitManagerTest, ReusesAReleasedUnitOfTheSameKindOnly) {
  CarUnit& first = cars.PoolPrefab(&red, {1, 0, 0}, {});
  const int id = first.ID();
  cars.Release(id);
  EXPECT_FALSE(first.GetGameObject()->IsActive());
  EXPECT_EQ(cars.GetInstanceById(id), nullptr);
  // An idle red crate is waiting and looks the same, but the pool compares settings, so blue gets
  // a new one.
  EXPECT_NE(cars.PoolPrefab(&blue, {9, 0, 0}, {}).ID(), id);

  CarUnit& again = cars.PoolPrefab(&red, {0, 0, 30}, Quat::Yaw(90));
  engine.Frames(2);
  EXPECT_EQ(again.ID(), id);
  EXPECT_LT(Vec3::Distance(again.Position(), {0, 0, 30}), 0.01f);
  EXPECT_TRUE(again.Transform()->Require<engine::RigidBody>().DetectsCollisions());
  EXPECT_EQ(again.Transform()->Require<UnitData>().Settings(), &red);
}

TEST_F(UnitManagerTest, LockedAndLentUnitsAreNeitherReleasedNorTrimmed) {
  int released = 0;
  cars.OnReleasedEvent.Add([&](CarUnit&) { ++released; });
  CarUnit &locked = cars.PoolPrefab(&red, {}, {}), &lent = cars.PoolPrefab(&red, {5, 0, 0}, {});
  engine::Ref<CarUnit> plain = cars.PoolPrefab(&red, {10, 0, 0}, {});
  locked.LockRelease();
  const Loan loan(lent);
  // The locked and the lent crate return from Release before the event, so both counted events
  // come from the crate that is listed twice.
  for (CarUnit* unit : {&locked, &lent, plain.Get(), plain.Get()}) cars.Release(unit);
  EXPECT_EQ(released, 2) << "a second release is told again";
  EXPECT_EQ(cars.Spawned().size(), 2u);

  // The argument is a point in real time, not a length: the idle crate began to wait after -1, so
  // it stays, and before 100, so it goes.
  EXPECT_EQ(cars.TrimUnused(-1), 0) << "not idle for long enough";
  EXPECT_EQ(cars.TrimUnused(100), 1);
  EXPECT_FALSE(plain);
  EXPECT_EQ(cars.All().size(), 2u);
}

TEST_F(UnitManagerTest, WhatIsLeftOverFromACrowdGoesAfterSomeMinutes) {
  for (int i = 0; i < 3; ++i) cars.PoolPrefab(&red, {}, {});
  // Spawned returns a list of its own, so a release doesn't disturb the loop.
  for (CarUnit* unit : cars.Spawned()) cars.Release(unit);
  const engine::Ref<CarUnit> inDemand = cars.All().front();
  // The pool hands out the first idle crate, so the front one is used every minute and its waiting
  // time is wiped. The other two wait from the start: in minute 4 the limit is 240 - 300 = -60 and
  // they stay, in minute 6 it is 60 and they are gone.
  for (int minute = 1; minute <= 6; ++minute) {
    cars.PoolPrefab(&red, {}, {});
    cars.ObserveIdle(float(minute) * 60);
    if (minute == 4) EXPECT_EQ(cars.All().size(), 3u);
    cars.Release(inDemand.Get());
  }
  EXPECT_EQ(cars.All(), std::vector{inDemand.Get()});
}

TEST_F(UnitManagerTest, ALoadedUnitIsDestroyedByItsReleaseOrItsCancellation) {
  red.SetTemplateRef({"test/crate_unit", {}});
  engine::CancellationSource cancel;
  // Both loads are under way when the token is cancelled; Take looks at it again after the load.
  Task<CarUnit*> kept = cars.PoolAsync(&red, {}, {}), dropped = cars.PoolAsync(&red, {}, {}, cancel.Token());
  cancel.Cancel();
  ASSERT_TRUE(engine.RunUntil([&] { return kept.IsDone() && dropped.IsDone(); }));
  EXPECT_TRUE(dropped.IsCancelled());
  EXPECT_EQ(cars.Spawned(), std::vector{kept.Result()});
  EXPECT_TRUE(cars.All().empty());

  cars.Release(kept.Result());
  engine.Frames(1);
  // Nothing left near the origin shows that the object of the dropped load is gone too, not just
  // the released one.
  EXPECT_TRUE(engine::ThePhysics().OverlapSphere({}, 5, engine::kAllLayers).empty());
}

TEST_F(UnitManagerTest, AReservedAreaKeepsAmbientUnitsOut) {
  CarUnit *ambient = cars.PoolAmbientAsync(&red, {}, {}).Result(),
          *needed = &cars.PoolPrefab(&red, {0, 3, 0}, {});
  // The area reaches 1 m to each side and 9 m up, so the crate at height 3 is inside as well and
  // stays because it isn't ambient.
  const std::vector<SpawnVolume> grid{{{}, {1, 9, 1}, {}}};
  auto reservation = cars.Areas().Reserve(grid);
  cars.ReleaseAmbientIn(grid);
  EXPECT_FALSE(ambient->IsSpawned());
  EXPECT_TRUE(needed->IsSpawned());

  // Crate and area both reach 1 m from their centres, so they touch below a distance of 2. Turned
  // by 45 degrees, the crate reaches 1.41 m, and 2.3 - 1.41 = 0.89 is inside.
  auto fits = [&](float x, float yaw) {
    return cars.PoolAmbientAsync(&red, {x, 0, 0}, Quat::Yaw(yaw)).Result();
  };
  EXPECT_FALSE(fits(1.9f, 0));
  EXPECT_FALSE(fits(2.3f, 45)) << "its corner reaches in";
  EXPECT_TRUE(fits(2.1f, 0));
  reservation.Dispose();
  EXPECT_TRUE(fits(0, 0));
}

using SpawnQueueTest = test::SpawningTest;

TEST_F(SpawnQueueTest, QueuesOnOneBudgetTakeTurnsAndSurviveFailuresAndClearing) {
  FrameSpawnBudget budget;
  std::vector<int> started;
  engine::TaskSource<> slow;
  auto work = [&](int request) {
    started.push_back(request);
    // Thrown by the call itself, before there is a task to wait for.
    if (request == 2) throw engine::InvalidOperation("no such unit");
    return request == 1 ? slow.Task() : Task<>();
  };
  FrameSpawnQueue<int> people(host, work, budget), traffic(host, work, budget);
  people.Enqueue(1);
  traffic.Enqueue(9);
  engine.Frames(5);
  // Request 1 is still waiting for its task and holds the shared budget, so 9 cannot start
  // although it is in another queue.
  EXPECT_EQ(started, std::vector{1});
  EXPECT_EQ(people.Count(), 1);

  traffic.ClearPending();  // while it waits for the budget
  slow.TryFinish();
  engine.Frames(3);
  engine::test::ExpectLog("no such unit");
  for (int request : {2, 3}) traffic.Enqueue(request);
  people.Enqueue(4);
  // Counts from the one finished request up to four. No frame may start more than one, whichever
  // queue it comes from, and the failure of 2 must not hold up the rest.
  for (size_t count = 1; count < 4; count = started.size()) {
    engine.Frames(1);
    ASSERT_LE(started.size(), count + 1);
    ASSERT_LT(engine::TheClock().Time(), 1);
  }
  EXPECT_EQ(std::ranges::count(started, 9), 0);
}

// A role whose CanRelease agrees at once, so that age, view and loans decide.
struct Parked : IRoleDirty {
  explicit Parked(CarUnit& car) : unit(car) {}
  CarUnit& unit;
  TimeMark mark;
  IUnit* GetUnit() const { return &unit; }
  int GetUnitID() const { return unit.ID(); }
  bool CanRelease() const { return true; }
  float GetLifeTime() const { return unit.Lifetime(); }
  Vec3 GetPosition() const { return unit.Position(); }
  ITimeMark& GetDirtyMark() override { return mark; }
};

using ReleaserTest = test::SpawningTest;

TEST_F(ReleaserTest, LetsGoOnlyOfWhatIsOldAndLongUnseen) {
  UnitReleaseSettings settings;
  settings.minLifeTime = 3, settings.minOutOfViewTime = 2;
  settings.frontOutOfViewDistance = 200, settings.backOutOfViewDistance = 20;
  RoleList<Parked> roles;
  ReleaseObserver<CarUnit, Parked> observer(cars, roles);
  auto add = [&](float z) {
    // The list owns the role, but the address returned is the pool's car, which can still be asked
    // after its role is gone.
    return &roles.emplace_back(new Parked(cars.PoolPrefab(&red, {0, 0, z}, {})))->unit;
  };
  // With the viewer at the origin, -30 and -40 are beyond the 20 m allowed behind, while 30 is
  // well within the 200 m in front.
  CarUnit *ahead = add(30), *behind = add(-30), *held = add(-40), *taken = add(10);
  const Loan loan(*held);
  // Released past the releaser, so it is the observer that must take the role off the list.
  cars.Release(taken);
  EXPECT_EQ(roles.size(), 3u);

  Node& viewer = Node::Create("Viewer");
  auto watch = [&](int seconds) {
    for (int i = 0; i < seconds * 2; ++i) {
      engine.Seconds(0.5);
      Releaser<Parked>(&settings).TryRelease(roles, &viewer, [&](Parked& role) { cars.Release(&role.unit); });
    }
  };
  watch(4);
  viewer.SetRotation(Quat::Yaw(180));  // a look back begins the wait anew
  watch(1);
  viewer.SetRotation({});
  watch(2);
  EXPECT_TRUE(behind->IsSpawned());
  watch(1);
  EXPECT_FALSE(behind->IsSpawned());
  EXPECT_TRUE(ahead->IsSpawned() && held->IsSpawned());
}

}  // namespace
}  // namespace npc
