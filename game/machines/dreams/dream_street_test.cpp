// The whole way of a dream, by touches alone.

#include <gtest/gtest.h>

#include "game/core/start/provider_container.h"
#include "game/machines/dreams/dream_machine_handler.h"
#include "game/machines/dreams/dream_machine_provider.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"
#include "game/testing/story/story_player.h"
#include "game/world/city/city.h"

namespace machines {
namespace {

struct DreamStreet {
  engine::test::GameRun game;
  std::optional<game::test::Shooter> player;

  explicit DreamStreet(std::map<std::string, int> items) {
    game::test::SavedGame save;
    save.items = std::move(items);
    save.Store();
    Begin();
  }
  void Begin() {
    game::test::KeepStoryAway();
    player.emplace(game);
  }
  static scene::GamePlayHandler& Scene() { return *scene::GamePlayHandler::Instance; }
  static int Money() { return Scene().InventoryMachine->GetMoneyAmount(); }
  static bool Owns(const std::string& key) {
    for (state::ItemObject* item : Scene().InventoryMachine->Settings().allItems) {
      if (item->Key() == key) return Scene().InventoryMachine->HasPersistentItem(item);
    }
    return false;
  }
  // Steps before the podium and presses what it offers.
  void Use() {
    const world::Place& podium = *player->City().FindAll(world::PlaceKind::DreamPodium).front();
    player->PutAt(podium.position + engine::Vec3(-2.6f, 0.2f, -1), 90);
    game.Seconds(2);
    player->AimAt(podium.position + engine::Vec3(0, 1.1f, 0));
    game.Tap("Use");
    game.Seconds(1);  // the cards find their places
  }
};

TEST(DreamStreetTest, OldCarAndMoneyBringTheDream) {
  DreamStreet street({{"items/money", 9600}, {"items/pico", 1}});
  street.Use();
  street.game.Tap("Card:duchess");
  street.game.Tap("Card:sundae");
  street.game.Tap("Act");
  street.game.Tap("Yes");
  street.Use();  // sells
  street.game.Tap("Act");
  street.game.Tap("Yes");
  EXPECT_FALSE(DreamStreet::Owns("items/pico"));
  EXPECT_EQ(DreamStreet::Money(), 9600);
  street.Use();  // buys
  street.game.Tap("Spawn");
  EXPECT_EQ(DreamStreet::Money(), 0);
  EXPECT_TRUE(DreamStreet::Owns("items/sundae"));
  street.game.WaitFor("the end of the window",
                      [] { return !DreamStreet::Scene().PlayerHandler->IsPaused(); });

  street.player.reset();
  street.game.Restart();
  street.Begin();
  EXPECT_TRUE(DreamStreet::Owns("items/sundae"));
  EXPECT_FALSE(DreamStreet::Owns("items/pico"));
  EXPECT_EQ(DreamStreet::Money(), 0);
  EXPECT_EQ(DreamStreet::Scene().DreamMachineHandler->GetState().Action, DreamMachineAction::Select);
}

// The Comet is also sold at a counter: whoever buys it there has his credit back, without a word.
TEST(DreamStreetTest, DreamThatComesFromElsewhereIsOverAFrameLater) {
  DreamStreet street({{"items/money", 0}, {"items/pico", 1}});
  street.Use();
  street.game.Tap("Card:comet");
  street.game.Tap("Act");
  street.game.Tap("Yes");
  street.Use();
  street.game.Tap("Act");
  street.game.Tap("Yes");
  EXPECT_EQ(
      DreamStreet::Scene().ProviderContainer->DreamMachineProvider->GetState().ActiveCycle.TradeInCredit,
      2400);
  street.game.Tap("Close");
  street.game.Seconds(1);
  for (state::ItemObject* item : DreamStreet::Scene().InventoryMachine->Settings().allItems) {
    if (item->Key() == "items/comet") DreamStreet::Scene().InventoryMachine->AddItem(item, 1);
  }
  street.game.engine.Frames(2);
  EXPECT_EQ(DreamStreet::Money(), 2400);
  EXPECT_EQ(DreamStreet::Scene().DreamMachineHandler->GetState().Action, DreamMachineAction::Select);
  EXPECT_FALSE(DreamStreet::Scene().PlayerHandler->IsPaused());
}

}  // namespace
}  // namespace machines
