/*
 * Plays the pumpkin event in a running game, from a single hit to the emptied stand. Some tests
 * call the handler directly through Hit, which makes counts exact; others throw real pumpkins with
 * ThrowAt, which also covers aim, flight and impact. The pursuit fixture supplies the people, the
 * walker and the pools, and the handler's events are counted by listeners that each test adds.
 */
#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/state/saved_game/save_machine.h"
#include "game/testing/purchase.h"
#include "game/testing/shooter.h"
#include "game/wanted/pumpkin/pumpkin_handler.h"
#include "game/wanted/pumpkin/pumpkin_storage.h"
#include "game/wanted/pursuit_fixture.h"

namespace wanted::test {
namespace {

using npc::HumanBotUnit;

struct PumpkinTest : testing::Test, Pursuit {
  static PumpkinStand& Stand() {
    return *scene::GamePlayHandler::Instance->Bindings<PumpkinBindings>().Stand;
  }
  // Finds the node that AddPumpkin names, so this is null for a person without a pumpkin.
  static engine::Node* PumpkinOn(const HumanBotUnit& person) { return person.Head()->FindBelow("Pumpkin"); }
  void Hit(HumanBotUnit& person) {
    pumpkins.TryPumpkin(person.GetGameObject()->Require<npc::UnitData>(), player.GetAttacker());
  }
  void ThrowAt(const HumanBotUnit& person) {
    // Worked out anew at each use, because the target moves while the walker comes closer.
    auto chest = [&] { return person.Head()->Position() - Vec3::Up() * 0.4f; };
    // He runs away from them.
    for (int i = 0; i < 10 && Vec3::Distance(chest(), walker.Feet()) > 8; ++i)
      walker.WalkTo({chest().x, chest().z}, 2, 4);
    walker.AimAt(chest());
    walker.Fire();
    run.Seconds(1.5);
  }

  PumpkinHandler& pumpkins = *game.PumpkinHandler;
};

TEST_F(PumpkinTest, TheyGrowOnAHeadAndTheFifthBursts) {
  std::vector<int> counts;
  int bursts = 0;
  pumpkins.OnPumpkinUpdatedEvent.Add([&](npc::UnitData&, int count) { counts.push_back(count); });
  pumpkins.OnPumpkinHeadExplodedEvent.Add([&] { ++bursts; });
  HumanBotUnit& person = Meet("seller", {12, 0, 0});
  // The pumpkin's place in the head's own space, so that the person's movement does not matter.
  auto seat = [&] { return person.Head()->ToLocal(PumpkinOn(person)->Position()); };

  Hit(person);
  const float size = PumpkinOn(person)->Scale().y;
  const Vec3 onTheNeck = seat();
  // With the first hit this makes four, one short of a burst.
  for (int i = 0; i < 3; ++i) Hit(person);
  // Longer than the 0.4 s of the growth, so the size has settled when it is measured.
  run.Seconds(0.5);
  // Three pumpkins on top of the first add 0.3 each: 1 + 0.9 = 1.9.
  EXPECT_NEAR(PumpkinOn(person)->Scale().y / size, 1.9f, 0.01f);
  // The head grows in place, which holds only while the lowering matches the pivot.
  EXPECT_LT(Vec3::Distance(seat(), onTheNeck), 0.01f);

  Hit(person);
  run.engine.Frames(2);
  EXPECT_EQ(counts, (std::vector{1, 2, 3, 4, 5}));
  EXPECT_EQ(bursts, 1);
  EXPECT_FALSE(PumpkinOn(person));
  EXPECT_LT(person.Damage()->GetHealthPercent(), 0.5f);
  // Five hits on one person are one head for the event.
  EXPECT_EQ(pumpkins.GetPumpkinEventProgress(), 1);
}

TEST_F(PumpkinTest, HeBuysTenAtTheStallAndFiveOfThemBurstOnOneHead) {
  const engine::Node& counter =
      *game.GetNode().GetScene().Find("Things")->FindBelow("pumpkin_stall:shop/fair_pumpkins");
  walker.PutAt(counter.ToWorld({0, 0.02f, 1.6f}), 90);
  run.Seconds(1);
  ASSERT_TRUE(walker.AimAt(counter.ToWorld({0, 1.3f, 0})));
  game::test::BuyAtCounter(run);
  run.Seconds(2);
  EXPECT_GE(walker.Rounds(), 10);

  const HumanBotUnit& person = Meet("seller", {-6, 0, 0});
  int heads = 0, bursts = 0;
  pumpkins.OnPumpkinUpdatedEvent.Add([&](npc::UnitData&, int count) { heads = count; });
  pumpkins.OnPumpkinHeadExplodedEvent.Add([&] { ++bursts; });
  // Stops at the first burst; a further hit would start a new stack and set heads back to 1.
  for (int thrown = 0; thrown < 10 && bursts == 0; ++thrown) ThrowAt(person);  // he staggers, so some miss
  EXPECT_EQ(heads, 5);
  EXPECT_EQ(bursts, 1);
}

// It flies 0.8 m in a step, and a body is half as thick.
TEST_F(PumpkinTest, NoneFliesThroughSomebodyBetweenTwoSteps) {
  Arm("pumpkin", "ammo_pumpkins", 10);
  // The distances are a quarter of a step apart, so the throws meet the body at different points
  // of the 0.8 m stride.
  for (float distance : {6.6f, 6.8f, 7.0f, 7.2f}) {
    HumanBotUnit& person = Meet("seller", {0, 0, -distance});
    ThrowAt(person);
    EXPECT_TRUE(PumpkinOn(person)) << distance;
    // Takes the person out of the way, together with the pumpkin, before the next one is placed.
    pools.Npc.Release(&person);
  }
}

TEST_F(PumpkinTest, WhoGoesBackToThePoolLosesHisAndWhoIsNeededGetsNone) {
  HumanBotUnit& person = Meet("seller");
  Hit(person);
  Hit(person);
  pools.Npc.Release(&person);
  // The pool has to hand out the same unit again, or the missing pumpkin would prove nothing.
  ASSERT_EQ(&Meet("seller"), &person);
  EXPECT_FALSE(PumpkinOn(person));

  person.LockRelease();
  Hit(person);
  // Still 1: the second hit was on the same stack, and the one under the lock was ignored.
  EXPECT_EQ(pumpkins.GetPumpkinEventProgress(), 1);
  person.UnlockRelease();
  Hit(person);
  // The old stack went with the release, so this is a first pumpkin again and counts as a new
  // head.
  EXPECT_EQ(pumpkins.GetPumpkinEventProgress(), 2);
}

TEST_F(PumpkinTest, TheHundredthHeadOpensTheStandUntilItsChestsAreTaken) {
  int finishes = 0;
  pumpkins.OnPumpkinFinishedEvent.Add([&] { ++finishes; });
  // Written straight into the storage, so Starting has to be called to bring the stand up to date.
  game.SaveMachine->PumpkinStorage->GetData().Progress = 98;
  pumpkins.Starting();
  EXPECT_EQ(Stand().ProgressText->Text(), "98/100");
  EXPECT_TRUE(Stand().RewardCover->IsActive());

  Arm("pumpkin", "ammo_pumpkins", 1);
  // Two neighbours stand 0.8 m to either side, because the single pumpkin must reach at least two
  // people to get from 98 to 100. A third would not count any more, so the text stays at 100 and
  // the finish comes once.
  for (float x : {-0.8f, 0.8f}) Meet("seller", {x, 0, -7});
  ThrowAt(Meet("seller", {0, 0, -7}));
  EXPECT_EQ(finishes, 1);
  EXPECT_EQ(Stand().ProgressText->Text(), "100/100");
  EXPECT_FALSE(Stand().RewardCover->IsActive());

  // The state must now come from the save. The restart makes a new handler, so what follows uses
  // `next` and `again` rather than the fixture's members.
  run.Restart();
  game::test::Shooter again(run);
  scene::GamePlayHandler& next = *scene::GamePlayHandler::Instance;
  run.WaitFor("the open stand", [] { return Stand().RewardContainer->IsActive(); });
  EXPECT_EQ(Stand().ProgressText->Text(), "100/100");
  EXPECT_EQ(next.PumpkinHandler->GetPumpkinEventProgress(), 100);
  EXPECT_FALSE(Stand().RewardCover->IsActive());

  const int money = next.InventoryMachine->GetMoneyAmount();
  for (const char* name : {"pumpkin_chest_weapon", "pumpkin_chest_money"}) {
    // Refreshes before each chest: with one reward still to be had, the stand must remain.
    next.PumpkinHandler->Starting();
    ASSERT_TRUE(Stand().IsActive());
    const engine::Node& site = *Stand().RewardContainer->FindBelow(name)->Parent();
    again.PutAt(site.ToWorld({0, 0.02f, 1.6f}), 90);
    run.Seconds(1);
    ASSERT_TRUE(again.AimAt(site.ToWorld({0, 0.4f, 0})));
    run.Tap("Interact");
    run.Seconds(4);
  }
  EXPECT_EQ(next.InventoryMachine->GetMoneyAmount(), money + 5000);
  // With both rewards owned, the same refresh now hides the stand.
  next.PumpkinHandler->Starting();
  EXPECT_FALSE(Stand().IsActive());
}

}  // namespace
}  // namespace wanted::test
