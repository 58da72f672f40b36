/*
 * Checks that a trade reaches the disk whole or not at all, also when trades are nested, fail or
 * outlive their frame. SplitBy replays a trade and compares the stored records at every commit
 * with those before and after it. The other tests read the store directly.
 */
#include "game/state/storage/trade.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/errors.h"
#include "engine/testing/expect_log.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/saved_game/garage_data.h"
#include "game/state/storage/fixture.h"
#include "game/state/storage/storage_record.h"
#include "game/state/storage/trade_trial.h"

namespace state {
namespace {

using testing::HasSubstr;

struct TradeTest : StateFixture {
  static constexpr int Money = 1;
  // The members are built before this body runs, so purse exists; Pay then leaves 40 of the 100.
  TradeTest() { purse.GetData().IncrementAmount(Money, 100); }

  void Pay() { purse.GetData().IncrementAmount(Money, -60); }
  void Park() { garage.GetData().SetGarageVehicle(3, 17); }
  int MoneyLeft() { return purse.GetData().inventory.Get(Money); }

  Storage<InventoryData> purse{"inventory.storage"};
  Storage<GarageData> garage{"garage.storage"};
};

TEST_F(TradeTest, AKillLeavesAllOrNothing) {
  auto buy = [this] {
    Trade trade{&purse};
    Pay();
    purse.Flush();
    {
      Trade inner{&garage};
      Park();
    }
    // During the hold this is only noted. The inner trade's end writes nothing either, as the
    // outer one still holds; its end flushes both records together.
    StorageSaveScheduler::FlushToDisk();  // the phone rings
  };
  EXPECT_EQ(SplitBy({&purse, &garage}, buy), "");
}

TEST_F(TradeTest, TheTrialSeesWhatAKillWouldSplit) {
  auto apart = [this] {
    Pay();
    purse.Flush();
    Park();
    garage.Flush();
  };
  // Each Flush commits by itself: after the first the purse is new and the garage still old.
  EXPECT_EQ(SplitBy({&purse, &garage}, apart),
            "Killed after write 1 of 2: inventory.storage is new. garage.storage is old.\n");
  // The trade names only the garage, so nobody asks for the purse to be written and the disk ends
  // with its old text.
  auto forgotten = [this] {
    Trade trade{&garage};
    Pay();
    garage.GetData().SetGarageVehicle(4, 17);
  };
  EXPECT_THAT(SplitBy({&purse, &garage}, forgotten), HasSubstr("inventory.storage is old."));
  EXPECT_THAT(SplitBy({&purse, &garage}, [] {}), HasSubstr("None"));
}

TEST_F(TradeTest, WhatFailsGivesBackBeforeAnythingIsWritten) {
  purse.Flush();
  const std::string before = Stored("inventory.storage");
  // The undo fetches the record anew through GetData. The Load in between replaces it, so a
  // reference taken earlier would give the 60 back to the old one.
  EXPECT_THROW(
      {
        Trade trade({&purse, &garage});
        Pay();
        trade.OnFailure([this] { purse.GetData().IncrementAmount(Money, 60); });
        purse.Flush();
        purse.Load();  // finds what the trade has changed
        EXPECT_EQ(MoneyLeft(), 40);
        throw engine::InvalidOperation("the garage is full");
      },
      engine::InvalidOperation);
  EXPECT_EQ(MoneyLeft(), 100);
  EXPECT_EQ(Stored("inventory.storage"), before);
}

TEST_F(TradeTest, WhoHoldsIntoTheNextFrameIsToldAndHoldsNothingUp) {
  engine::test::ExpectLog("has not ended in its frame");
  auto forgotten = std::make_unique<Trade>(std::initializer_list<AnyStorage*>{&purse});
  Pay();
  purse.RequestFlush();
  Pass(1.5);
  EXPECT_EQ(engine::Preferences(_folder).GetText("inventory.storage"),
            engine::ThePreferences().GetText("inventory.storage"));
  // Without this, two missing entries would pass as equal above.
  EXPECT_TRUE(engine::ThePreferences().Has("inventory.storage"));
  Trade next;
  // Its number is not above inVain, so LetGo returns without lowering the count that next has
  // raised.
  forgotten.reset();  // its end ends nobody else's
  EXPECT_TRUE(WriteHold::IsHeld());
  _errors.clear();
}

}  // namespace
}  // namespace state
