// The cabinet in the street, by touches and by keys.

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/machines/arcade/arcade_machine_storage.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/machines/arcade/arcade_screen_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"
#include "game/testing/story/story_player.h"
#include "game/world/city/city.h"

namespace machines {
namespace {

using engine::Key;

struct ArcadeStreetTest : testing::Test {
  engine::test::GameRun game;
  std::optional<game::test::Shooter> player;
  std::vector<std::string> told;

  void Begin(int tokens) {
    game::test::SavedGame save;
    save.items = {{"items/money", 100}, {"items/token", tokens}};
    save.Store();
    game::test::KeepStoryAway();
    player.emplace(game);
    auto& news = Cabinet();
    news.OnArcadeTypeGameOverEvent.Add(
        [this](ArcadeTypes type, int, int) { told.push_back("over " + std::to_string(int(type))); });
    news.OnArcadeTypeCloseClickedEvent.Add(
        [this](ArcadeTypes, const std::string& from) { told.push_back(from); });
  }
  static scene::GamePlayHandler& Scene() { return *scene::GamePlayHandler::Instance; }
  static ArcadeScreenHandler& Cabinet() { return *Scene().Find<ArcadeScreenHandler>(); }
  static int Tokens() { return Scene().InventoryMachine->GetTokenAmount(); }
  // Steps before a machine.
  void Use() {
    const world::Place& machine = *player->City().FindAll(world::PlaceKind::Arcade).front();
    const engine::Vec3 ahead = engine::Quat::Yaw(machine.yaw).Forward();
    player->PutAt(machine.position - ahead * 0.6f + engine::Vec3(0, 0.2f, 0), machine.yaw);
    game.Seconds(2);
    player->AimAt(machine.position + ahead * 0.7f + engine::Vec3(0, 1.1f, 0));
    game.Tap("Interact");
    game.Seconds(1);
  }
  void Press(Key key) {
    for (bool isDown : {true, false}) {
      using Kind = engine::InputEvent::Kind;
      engine::TheInput().Feed({.kind = isDown ? Kind::KeyDown : Kind::KeyUp, .key = key});
      game.engine.Frames(2);
    }
  }
};

TEST_F(ArcadeStreetTest, EachGameIsPlayedToItsEndByTouches) {
  Begin(18);
  Use();
  EXPECT_TRUE(Scene().PlayerHandler->IsPaused());
  for (const char* name : {"noodle", "yard", "gull", "dodo"}) {
    SCOPED_TRACE(name);
    game.Tap(name);
    game.Tap("Play");
    const size_t before = told.size();
    if (name == std::string("noodle")) game.Tap("Field");  // which says "Tap to start"
    for (int i = 0; i < 100 && told.size() == before; ++i) {
      constexpr int kLong = 5;  // seconds; a tap turns the ball upwards
      if (name != std::string("noodle") && i % kLong == 0) game.Tap("Act");
      game.Seconds(1);
    }
    game.Seconds(1);  // it waits until his thumbs are calm
    game.Tap("Leave");
  }
  EXPECT_EQ(Tokens(), 6);
  game.Tap("wheel");
  game.Tap("Play");
  const int money = Scene().InventoryMachine->GetMoneyAmount();
  game.Tap("Spin");
  game.Tap("Close");  // while it turns
  EXPECT_EQ(Scene().InventoryMachine->GetMoneyAmount(), money + 200);
  game.Tap("Close");
  game.Seconds(0.5);
  EXPECT_FALSE(Cabinet().IsArcadeGameOpened());
  EXPECT_FALSE(Scene().PlayerHandler->IsPaused());
}

TEST_F(ArcadeStreetTest, KeysPlayEachGameAndTooFewTokensLeadToTheShop) {
  Begin(14);
  Cabinet().ShowScreen(ArcadeScreenData("test"));
  game.Seconds(0.5);
  const engine::Vec3 feet = player->Feet();
  for (int number = 1; number <= 4; ++number) {
    SCOPED_TRACE(number);
    Press(Key::Enter);
    game.Seconds(0.5);
    if (number == 1) Press(Key::Up);
    for (int i = 0; i < 100 && !engine::TheUi().FindElement("End"); ++i) {
      if (number > 1 && i % 5 == 0) Press(Key::Space);
      game.Seconds(1);
    }
    EXPECT_EQ(told.back(), "over " + std::to_string(number));
    game.Seconds(1);
    if (number == 4) break;
    Press(Key::Escape);
    game.Seconds(0.5);
    Press(number == 2 ? Key::Right : Key::Down);  // two stand in a column
    if (number == 2) Press(Key::Up);
  }
  EXPECT_LT(engine::Vec3::Distance(player->Feet(), feet), 0.1f) << "the keys are the games'";
  Press(Key::Enter);  // again, but two tokens are too few
  game.Seconds(1);
  EXPECT_EQ(Tokens(), 2);
  shop::UniteShopProvider& shop = *Scene().ProviderContainer->UniteShopProvider;
  EXPECT_TRUE(shop.HasScreen());
  Press(Key::Escape);
  game.Seconds(1);
  EXPECT_FALSE(shop.HasScreen());
  game.WaitForElement("End");
  Press(Key::Escape);
  game.Seconds(0.5);
  EXPECT_TRUE(Cabinet().IsArcadeGameOpened());
  Press(Key::Escape);
  EXPECT_FALSE(Cabinet().IsArcadeGameOpened());
}

TEST_F(ArcadeStreetTest, NoodleTurnsToWhereHeHoldsItThroughRetry) {
  Begin(6);
  Cabinet().ShowScreen(ArcadeScreenData("test"));
  game.Seconds(0.5);
  Press(Key::Enter);
  engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = Key::Down});
  game.WaitForElement("End", 5);
  game.Seconds(1);
  Press(Key::Enter);
  EXPECT_FALSE(engine::TheUi().FindElement("End"));
  game.WaitForElement("End", 5);  // it waits for a direction
}

}  // namespace
}  // namespace machines
