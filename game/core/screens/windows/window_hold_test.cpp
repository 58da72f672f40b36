#include "game/core/screens/windows/window_hold.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/windows/page.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/testing/street_ready.h"
#include "game/ui/toasts/got_this.h"

namespace core {
namespace {

using engine::Node;
using engine::Ref;
using state::PlayerPauseType;

class WindowHoldTest : public testing::Test {
 protected:
  WindowHoldTest() {
    game::test::WaitForStreet(run);
    ProviderContainer::Instance->EventMachine->OnProfileLevelingBlocked.Add([this](int by) { blocks += by; });
    run.Seconds(1);
  }
  static state::PlayerMachine& Player() { return *scene::GamePlayHandler::Instance->PlayerMachine; }

  // As a feature opens one: the cross and Escape close it.
  Ref<Node> Open(const char* name, WindowNeeds needs) {
    Ref<engine::Button> close;
    Node& page = pieces::Page(name, needs).With(pieces::Sky(), pieces::Head(name, close)).Build();
    close->OnClick.Add([&page] { page.Destroy(); });
    run.engine.Frames(2);
    return page;
  }
  void Press(engine::Key key) {
    using Kind = engine::InputEvent::Kind;
    for (Kind kind : {Kind::KeyDown, Kind::KeyUp}) {
      engine::TheInput().Feed({.kind = kind, .key = key});
      run.engine.Frames(1);
    }
  }
  // What a window has taken: the player, time, the mouse, the Escape key and the notices.
  std::string Held() {
    std::string held;
    if (Player().ExplorationState.IsPause()) held += "player ";
    if (engine::TheClock().TimeScale() == 0) held += "time ";
    if (FreesCursor::IsWanted()) held += "mouse ";
    if (TakesMenuKey::IsTaken()) held += "key ";
    if (blocks != 0) held += "notices" + std::to_string(blocks);
    return held;
  }
  engine::test::GameRun run;
  int blocks = 0;
};

TEST_F(WindowHoldTest, TheStreetGoesOnWhenTheLastWindowHasLetGo) {
  const WindowNeeds both{.player = PlayerPauseType::Shop, .time = true};
  const WindowNeeds other{.player = PlayerPauseType::Collections, .time = true};
  for (bool lowerFirst : {true, false}) {
    Ref<Node> lower = Open("Lower", both), upper = Open("Upper", other);
    EXPECT_EQ(Held(), "player time mouse key notices2");
    run.Seconds(5);  // longer than a forgotten pause would last
    (lowerFirst ? lower : upper)->Destroy();
    run.engine.Frames(2);
    EXPECT_EQ(Held(), "player time mouse key notices1");
    (lowerFirst ? upper : lower)->Destroy();
    run.engine.Frames(2);
    EXPECT_EQ(Held(), "");
  }

  Open("Lower", both), Open("Upper", other);
  Press(engine::Key::Escape);
  EXPECT_FALSE(engine::TheUi().FindElement("Upper"));
  EXPECT_TRUE(engine::TheUi().FindElement("Lower"));
  Press(engine::Key::Escape);
  EXPECT_EQ(Held(), "");
  EXPECT_FALSE(engine::TheUi().FindElement("Settings/Close")) << "the key did nothing else";
}

TEST_F(WindowHoldTest, AWindowThatFailsOrGoesWithItsSceneGivesAllBack) {
  const WindowNeeds needs{.player = PlayerPauseType::Shop, .time = true};
  auto fails = [](Node&) { throw engine::InvalidOperation("broken"); };
  EXPECT_THROW(pieces::Page("Broken", needs).Do(fails).Build(), engine::InvalidOperation);
  {
    WindowHold hold;
    hold.Take(needs);
    hold.Take(needs);
    EXPECT_EQ(Held(), "player time mouse notices1");
  }
  run.engine.Frames(2);
  EXPECT_EQ(Held(), "");

  Open("Lower", needs);
  EXPECT_THROW(pieces::Page("Broken", needs).Do(fails).Build(), engine::InvalidOperation);
  run.engine.Frames(2);
  EXPECT_EQ(Held(), "player time mouse key notices1") << "the one below it is still open";
  Open("Upper", needs);
  ProviderContainer::Instance->SceneProvider->LoadMainMenu();
  run.WaitForScene("MainMenu");
  EXPECT_EQ(engine::TheClock().TimeScale(), 1);
  EXPECT_EQ(blocks, 0);
  EXPECT_FALSE(WindowHold::HoldsTime() || TakesMenuKey::IsTaken());
}

TEST_F(WindowHoldTest, WhoGetsUpBehindAWindowIsPaused) {
  Player().StartRagdoll();
  Ref<Node> window = Open("Window", {.player = PlayerPauseType::Shop});
  EXPECT_FALSE(Player().ExplorationState.IsPause());
  Player().Walk();
  EXPECT_TRUE(Player().ExplorationState.IsPause());
  window->Destroy();
  run.engine.Frames(2);
  EXPECT_FALSE(Player().ExplorationState.IsPause());
}

TEST_F(WindowHoldTest, ReceivedThingsWaitInLine) {
  std::string taken;
  auto show = [&](const char* name) {
    ui::GotThis::Show({.gifts = {{.sprite = "money", .amount = "5", .name = name}},
                       .onTaken = [&taken, name] { taken += name; }});
  };
  show("a"), show("b");
  for (const char* expected : {"a", "ab"}) {
    run.Seconds(0.5);
    EXPECT_EQ(engine::TheClock().TimeScale(), 0);
    run.Tap("Got/Great");
    EXPECT_EQ(taken, expected);
  }
  run.engine.Frames(2);
  EXPECT_FALSE(ui::GotThis::IsOpen());
  EXPECT_EQ(Held(), "");
}

}  // namespace
}  // namespace core
