#include <gtest/gtest.h>

#include "engine/content/prefs.h"
#include "game/minigames/rewards/mastering_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/testing/jobs/job_shift.h"
#include "game/testing/street_watch.h"

namespace minigames {
namespace {

constexpr auto kTaxi = core::MiniGameType::Taxi;

TEST(OwedRewardTest, AFareWhoseRewardsScreenTheGameDidNotOutliveIsPaidAtTheNextStartAndOnce) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  int money = 0, tokens = 0, xp = 0;
  std::map<std::string, std::string> save{{"player.storage", ""}, {"inventory.storage", ""}};
  {
    game::test::JobShift shift(run);
    money = shift.Money() + 120;
    tokens = shift.game.InventoryMachine->GetTokenAmount() + 2;
    xp = shift.game.MasteringHandler->GetXpByStars(kTaxi, 3);
    shift.game.EventMachine->FireOrderComplete(
        {.MiniGameType = kTaxi, .Price = 100, .Bonus = 20, .Token = 2, .Stars = 3});
    run.WaitForElement("Continue");
    EXPECT_EQ(shift.Money(), money - 120);
    for (auto& [key, text] : save) text = engine::ThePreferences().GetText(key);
  }
  for (const char* start : {"the next", "the one after"}) {
    SCOPED_TRACE(start);
    run.Restart();
    for (const auto& [key, text] : std::exchange(save, {}))
      engine::ThePreferences().Set(key, text);  // a kill
    game::test::JobShift nextDay(run);
    EXPECT_EQ(nextDay.Money(), money);
    EXPECT_EQ(nextDay.game.InventoryMachine->GetTokenAmount(), tokens);
    EXPECT_EQ(nextDay.game.MasteringHandler->GetCurrentLevelSumXp(kTaxi), xp);
  }
}

}  // namespace
}  // namespace minigames
