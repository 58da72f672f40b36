#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/debug/debug_panel.h"
#include "game/debug/fps_measure.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/story/story_player.h"

namespace debug {
namespace {

struct DebugTest : ::testing::Test {
  engine::test::GameRun run;
  game::test::WithoutStory quiet;
  game::test::Walker walker{run};
};

TEST_F(DebugTest, FromThePhoneOneIsThereAfterOneTap) {
  run.Tap("Phone");
  run.Seconds(1);
  for (int i = 0; i < 8 && !game::test::CanTap("AppDebug"); ++i)
    run.Drag(game::test::CanTap("AppAmmo") ? "AppAmmo" : "AppCollections", {0, 160});
  run.Tap("AppDebug");
  run.Seconds(1);
  state::InventoryMachine& inventory = *Game().InventoryMachine;
  const int money = inventory.GetMoneyAmount();
  auto type = [&](const char* text) {
    using Event = engine::InputEvent;
    run.Tap("Add money field 0");
    for (int i = 0; i < 4; ++i) {
      engine::TheInput().Feed({.kind = Event::Kind::KeyDown, .key = engine::Key::Backspace});
      engine::TheInput().Feed({.kind = Event::Kind::KeyUp, .key = engine::Key::Backspace});
      run.engine.Frames(1);
    }
    engine::TheInput().Feed({.kind = Event::Kind::Text, .text = text});
    run.engine.Frames(1);
  };
  type("500");
  run.Tap("Add money");
  EXPECT_EQ(inventory.GetMoneyAmount(), money + 500);
  type("much");
  run.Tap("Add money");
  EXPECT_EQ(inventory.GetMoneyAmount(), money + 500);
  for (int i = 0; i < 2; ++i) run.Tap("One more star");
  EXPECT_EQ(Game().Machine->WantedState.Level(), 2);
  run.Tap("CloseDebug");
  EXPECT_FALSE(game::test::CanTap("CloseDebug"));
}

TEST_F(DebugTest, ItsTablesHoldAllTesters) { EXPECT_EQ(TestersPage().tools.size(), 58u); }

TEST(FpsMeasureTest, APauseDoesNotSpoilTheAverage) {
  EXPECT_EQ(FpsMeasure::GetCounterValue(7), "07");
  EXPECT_EQ(FpsMeasure::GetCounterValue(301), "00");
  engine::test::TestEngine running;
  FpsMeasure::ShowCounter(true);
  auto text = [] {
    return scene::GameObjects::GetSceneObject<FpsMeasure>()->GetNode().Require<engine::Label>().Text();
  };
  running.Frames(60, 0.02);
  EXPECT_EQ(text(), "50 / 50");
  engine::TheClock().SetTimeScale(0);
  running.Frames(150, 0.02);
  engine::TheClock().SetTimeScale(1);
  running.Frames(60, 0.02);
  EXPECT_EQ(text(), "50 / 50");
}

}  // namespace
}  // namespace debug
