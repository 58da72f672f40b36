#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/content/prefs.h"
#include "game/debug/debug_tools.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/story/story_player.h"

namespace debug {
namespace {

void Use(const Page& page, const std::string& name, std::vector<std::string> texts = {}) {
  const auto tool = std::ranges::find(page.tools, name, &Tool::name);
  ASSERT_TRUE(tool != page.tools.end() && tool->isThere) << name;
  tool->run(Typed(std::move(texts)));
}

TEST(TestersTest, AnOrderIsPaidTablesArePrintedAndClearingAsksFirst) {
  engine::test::GameRun run;
  game::test::WithoutStory quiet;
  game::test::Walker walker(run);
  const Page testers = TestersPage();

  state::InventoryMachine& inventory = *Game().InventoryMachine;
  const int money = inventory.GetMoneyAmount();
  Use(testers, "CompleteOrder", {"Taxi", "60", "18", "4"});
  run.Tap("Continue");
  run.WaitFor("the pay", [&] { return inventory.GetMoneyAmount() != money; });
  EXPECT_EQ(inventory.GetMoneyAmount(), money + 78);

  std::vector<std::string> lines;
  {
    engine::log::Listener log([&](engine::log::Level, std::string_view text) { lines.emplace_back(text); });
    Use(testers, "PrintCsv", {"products/pistol products/pico"});
  }
  EXPECT_EQ(lines, std::vector<std::string>{"203,weapon_pistol,Pistol,Simple,500,12,0.25,18\n"
                                            "301,vehicle_pico,Pico,Simple,4000,130,100\n"});

  Game().SaveMachine->SaveAll();
  const std::string stored = engine::ThePreferences().GetText("inventory.storage");
  ASSERT_FALSE(stored.empty());
  Use(ProgressPage(), "Clear");
  run.Tap("No");
  EXPECT_EQ(engine::ThePreferences().GetText("inventory.storage"), stored);
  Use(ProgressPage(), "Clear");
  run.Tap("Yes");
  EXPECT_NE(engine::ThePreferences().GetText("inventory.storage"), stored);
}

TEST(TestersTest, OneTapFailsTheRunningMissionOnce) {
  engine::test::GameRun run;
  game::test::StoryPlayer player(run);
  player.WaitForStep();
  int failed = 0;
  player.Missions().OnFailedEvent.Add([&](story::IMission*) { ++failed; });
  Use(ProgressPage(), "Fail the mission");
  run.Seconds(1);
  EXPECT_EQ(failed, 1);
}

}  // namespace
}  // namespace debug
