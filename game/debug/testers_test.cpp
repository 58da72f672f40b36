#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/content/prefs.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "game/core/loading/loader_screen.h"
#include "game/core/start/provider_container.h"
#include "game/debug/debug_panel.h"
#include "game/passes/sbp_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/segments/segmentation_provider.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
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

std::string StoredGame() {
  const engine::Preferences& stored = engine::ThePreferences();
  std::string all;
  for (const std::string& key : stored.Keys())
    all += key + '=' + stored.GetText(key) + std::to_string(stored.GetInt(key)) + '\n';
  return all;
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

  Use(ProgressPage(), "Save");
  const std::string stored = StoredGame();
  ASSERT_NE(stored.find("inventory.storage"), stored.npos);
  Use(ProgressPage(), "Clear");
  run.Tap("No");
  EXPECT_EQ(StoredGame(), stored);
  Use(ProgressPage(), "Clear");
  run.Tap("Yes");
  EXPECT_NE(StoredGame(), stored);
}

TEST(TestersTest, TheyActInTheRunningStreet) {
  engine::test::GameRun run;
  game::test::WithoutStory quiet;
  game::test::Walker walker(run);
  const Page testers = TestersPage(), progress = ProgressPage(), player = PlayerPage();

  Use(testers, "SetSegment", {"High"});
  EXPECT_EQ(Services().SegmentationProvider->GetCurrentSegment(), shop::SegmentNames::High);
  EXPECT_THROW(Use(testers, "SetSegment", {"Highest"}), engine::InvalidOperation);

  const passes::PassDataProvider& pass = Services().SbpProvider->GetDataProvider();
  const passes::SbpSeasonData& season = *pass.GetActiveSeason();
  const int level = pass.GetCurrentLevelNum(season);
  Use(progress, "Next level of the pass");
  EXPECT_EQ(pass.GetCurrentLevelNum(season), level + 1);
  Use(progress, "Last level of the pass");
  EXPECT_TRUE(pass.IsFinished(season));
  EXPECT_TRUE(Game().InventoryMachine->Settings().HasNoAds());

  int listeners = 0;
  {
    engine::log::Listener log([&](engine::log::Level, std::string_view text) {
      listeners += text.find("AdvertsProvider") != text.npos;
    });
    Use(testers, "CheckDelegates");
  }
  EXPECT_GT(listeners, 0);

  const engine::Node& display = *run.WaitForElement("Dock").Parent();
  auto alpha = [&](const char* name) {
    auto* group = display.FindBelow(name)->GetComponent<engine::CanvasGroup>();
    return group ? group->alpha : 1;
  };
  Use(testers, "UiHide");
  EXPECT_EQ(alpha("Dock"), 0);
  EXPECT_EQ(alpha("Mission"), 1);
  Use(testers, "UiShow");
  EXPECT_EQ(alpha("Dock"), 1);

  Use(testers, "PlayScreen", {"1"});
  EXPECT_TRUE(scene::GameObjects::GetSceneObject<core::LoaderScreen>());
  run.Seconds(1.5);
  EXPECT_FALSE(scene::GameObjects::GetSceneObject<core::LoaderScreen>());
  for (const char* seconds : {"1e9", "nan", "-1"})
    EXPECT_THROW(Use(testers, "PlayScreen", {seconds}), engine::InvalidOperation) << seconds;
}

TEST(TestersTest, OneTapFailsTheRunningMissionOnce) {
  engine::test::GameRun run;
  game::test::StoryPlayer player(run);
  player.WaitForStep();
  int failed = 0;
  player.Missions().OnFailedEvent.Add([&](story::IMission*) { ++failed; });
  scene::GameObjects::GetSceneObject<DebugPanel>()->Show();
  run.Tap("PageProgress");
  run.Tap("Fail the mission");
  run.Seconds(1);
  EXPECT_EQ(failed, 1);
}

}  // namespace
}  // namespace debug
