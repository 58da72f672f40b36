/*
 * Lends cars from a real pool and checks how a loan ends and what it reports meanwhile. The first
 * test runs a table of endings, alone and in pairs, and then reuses the same car to see that
 * nothing is left over. The second leads one car through its states, each step building on the one
 * before.
 */
#include "game/npc/spawning/loan.h"

#include "engine/content/content.h"
#include "game/npc/spawning/spawning_fixture.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/scene/water/water_level.h"

namespace npc {
namespace {

using LoanTest = test::SpawningTest;

TEST_F(LoanTest, EndsAsItsOwnerWishes) {
  enum End { GivenBack, LetGo, OwnerGone };
  struct Case {
    const char* name;
    std::vector<End> ends;        // one for each loan of the unit, in their order
    bool isReleasedMeanwhile;     // by somebody else, while it is lent
    std::vector<bool> isSpawned;  // right after each of these ends
    bool staysInStreet;           // some frames later
  };
  // Take "first of two gives back": GiveBack lowers the count from 2 to 1, so the release has to
  // wait; LetGo brings it to 0 and asks for a release soon, which leaves the car spawned right
  // then but gone some frames later. In the reverse order GiveBack is the last, and the car goes
  // at once.
  const Case cases[] = {{"given back", {GivenBack}, false, {false}, false},
                        {"let go", {LetGo}, false, {true}, true},
                        {"owner gone", {OwnerGone}, false, {true}, true},
                        {"released meanwhile", {LetGo}, true, {true}, false},
                        {"released meanwhile, owner gone", {OwnerGone}, true, {true}, false},
                        {"first of two gives back", {GivenBack, LetGo}, false, {true, true}, false},
                        {"last of two gives back", {LetGo, GivenBack}, false, {true, false}, false},
                        {"both let go", {LetGo, OwnerGone}, false, {true, true}, true}};
  int released = 0;
  cars.OnReleasedEvent.Add([&](CarUnit&) { ++released; });
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    released = 0;
    CarUnit& unit = cars.PoolPrefab(&red, {}, {});
    std::vector<Loan<CarUnit>> loans;
    // The vector may move its loans as it grows; a move passes the reference on and leaves the
    // unit's count alone.
    for (size_t i = 0; i < each.ends.size(); ++i) loans.emplace_back(unit);
    if (each.isReleasedMeanwhile) cars.Release(&unit);
    engine.Frames(3);
    ASSERT_TRUE(unit.IsSpawned());
    // A release during a loan leaves the car in the street but marks it as leaving.
    EXPECT_EQ(cars.IsAnyLeaving(&red), each.isReleasedMeanwhile);

    for (size_t i = 0; i < loans.size(); ++i) {
      if (each.ends[i] == GivenBack) loans[i].GiveBack();
      if (each.ends[i] == LetGo) loans[i].LetGo();
      // The temporary owner dies at the end of this statement, so its destructor has let go before
      // the checks below.
      if (each.ends[i] == OwnerGone) Loan<CarUnit> dying(std::move(loans[i]));
      EXPECT_EQ(unit.IsSpawned(), each.isSpawned[i]) << i;
      EXPECT_EQ(loans[i].State(), LoanState::None);
    }
    engine.Frames(3);
    EXPECT_EQ(unit.IsSpawned(), each.staysInStreet);
    EXPECT_EQ(released, each.staysInStreet ? 0 : 1);

    // Its next life begins without any of this.
    cars.Release(&unit);
    // It must be the same car again, or the LetGo below could not show a wish for its return left
    // over from the last life.
    ASSERT_EQ(&cars.PoolPrefab(&red, {}, {}), &unit);
    Loan(unit).LetGo();
    engine.Frames(3);
    EXPECT_TRUE(unit.IsSpawned());
    cars.Release(&unit);
  }
}

ENGINE_TEMPLATE("test/frail_unit",
                [](engine::Node& node) { node.AddComponent<scene::UnitDamageReceiver>(); });

TEST_F(LoanTest, TellsWhatBecameOfTheUnit) {
  red.SetTemplate({"test/frail_unit", {}});
  Loan<CarUnit> loan(cars.PoolPrefab(&red, {}, {}));
  EXPECT_EQ(loan.State(), LoanState::Well);

  red.unitCategory = core::UnitCategory::Car;
  scene::WaterLevel::Set(1);
  EXPECT_EQ(loan.State(), LoanState::Sunk);
  // The state is worked out anew at each call, so a change of category is enough: the water that
  // sinks a car carries a boat.
  red.unitCategory = core::UnitCategory::Boat;
  EXPECT_EQ(loan.State(), LoanState::Well);
  scene::WaterLevel::Clear();

  loan->Damage()->DoDamage(1000, nullptr, false);
  EXPECT_EQ(loan.State(), LoanState::Dead);

  loan->Transform()->Destroy();
  engine.Frames(1);
  EXPECT_EQ(loan.State(), LoanState::Gone);
  // Even with its node destroyed the unit stays in the pool while it is lent; trimming removes it
  // only after GiveBack.
  EXPECT_EQ(cars.TrimUnused(1e9f), 0) << "its owner may still look at it";
  loan.GiveBack();
  EXPECT_EQ(cars.TrimUnused(1e9f), 1);
}

}  // namespace
}  // namespace npc
