/*
 * Checks that a prize arrives once whichever write was the last before a stop, and that several
 * waiting prizes share three writes. KillAfterEachWrite keeps the stored texts after each save,
 * puts each pair back and starts a new Life from it. The engine's preferences carry the state from
 * one Life to the next.
 */
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "engine/testing/test_engine.h"
#include "game/minigames/races/rewards/race_series_rewards_delivery.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/storage_record.h"

namespace minigames {

namespace {

// As much of the game as a delivery needs, read from what is stored.
struct Life {
  // The members are built before this body runs, so the inventory and the delivery already refer
  // to the storages that are filled here.
  Life() {
    races.Load();
    stored.Load();
    stored.Update();
  }
  ~Life() { inventory.Dispose(); }

  // The storages are declared first because the inventory and the delivery take references to
  // them.
  state::Storage<RacesStorage> races{"races.storage"};
  state::Storage<state::InventoryData> stored{"inventory.storage"};
  state::InventoryMachine inventory{stored, engine::TheContent().FindAll<state::InventorySettings>().front()};
  RaceSeriesRewardsDelivery delivery{races, stored, inventory, [](auto&) {}};
};

void KillAfterEachWrite(const char* gift) {
  SCOPED_TRACE(gift);
  engine::test::TestEngine engine;
  const auto* prize = engine::TheContent().Find<shop::GiftDayItem>(gift);
  const shop::DayContent& content = prize->items.front();
  engine::Preferences& preferences = engine::ThePreferences();
  std::vector<std::pair<std::string, std::string>> afterEachWrite;
  int before = 0;
  {
    Life life;
    before = life.inventory.GetItemAmount(content.AsItem());
    // Copies both texts at every save, whichever storage it was, so each pair is what a stop at
    // that moment would leave behind.
    auto note = [&] {
      afterEachWrite.push_back(
          {preferences.GetText("races.storage"), preferences.GetText("inventory.storage")});
    };
    life.races.OnSavedEvent.Add(note);
    life.stored.OnSavedEvent.Add(note);
    ASSERT_TRUE(life.delivery.Queue(1, prize, RacingMeetingTransport::Cars, -1));
    ASSERT_TRUE(life.delivery.TryDeliver(1));
  }
  // The races with the note, the inventory with the prize, the races without the note.
  ASSERT_EQ(afterEachWrite.size(), 3u);
  for (auto& [races, inventory] : afterEachWrite) {
    preferences.Set("races.storage", races);
    preferences.Set("inventory.storage", inventory);
    // The second start recovers from what the first one left and must add nothing: with 100 before
    // and a prize of 50, both starts show 150.
    for (int start = 0; start < 2; ++start) {
      Life life;
      life.delivery.RecoverPending();
      EXPECT_EQ(life.inventory.GetItemAmount(content.AsItem()), before + content.count);
      EXPECT_TRUE(life.delivery.IsGranted(1));
      EXPECT_FALSE(life.delivery.HasPending(1));
    }
  }
}

TEST(RacePrizeTest, ComesExactlyOnceWhereverTheGameIsKilled) {
  KillAfterEachWrite("races/car_series_prize");
  KillAfterEachWrite("races/series_compensation");
}

TEST(RacePrizeTest, ThoseThatWaitComeTogetherInThreeWrites) {
  engine::test::TestEngine engine;
  const auto* prize = engine::TheContent().Find<shop::GiftDayItem>("races/series_compensation");
  const shop::DayContent& content = prize->items.front();
  Life life;
  const int before = life.inventory.GetItemAmount(content.AsItem());
  // Queue saves nothing, so all three notes wait in memory for one recovery.
  for (int series : {1, 2, 3}) {
    ASSERT_TRUE(life.delivery.Queue(series, prize, RacingMeetingTransport::Cars, -1));
  }
  int writes = 0;
  life.races.OnSavedEvent.Add([&] { ++writes; });
  life.stored.OnSavedEvent.Add([&] { ++writes; });
  life.delivery.RecoverPending();
  // Delivered one by one, the three would take nine writes. The count also shows that recovery
  // does not save again when the delivery has already listed every series.
  EXPECT_EQ(writes, 3);
  EXPECT_EQ(life.inventory.GetItemAmount(content.AsItem()), before + 3 * content.count);
  for (int series : {1, 2, 3})
    EXPECT_TRUE(life.delivery.IsGranted(series) && !life.delivery.HasPending(series));
}

}  // namespace

}  // namespace minigames
