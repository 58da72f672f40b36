// The whole way of a dream, by touches alone.

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/strings.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/machines/dreams/dream_machine_handler.h"
#include "game/machines/dreams/dream_machine_provider.h"
#include "game/machines/dreams/podium/dream_podium_view.h"
#include "game/npc/roles/simple_roles.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/testing/driver.h"
#include "game/testing/purchase.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"
#include "game/testing/story/story_player.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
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
  // Runs again after a restart. A test resets the player, restarts the game and calls this, and
  // the save stays as the game left it.
  void Begin() {
    game::test::KeepStoryAway();
    player.emplace(game);
  }
  static scene::GamePlayHandler& Scene() { return *scene::GamePlayHandler::Instance; }
  static int Money() { return Scene().InventoryMachine->GetMoneyAmount(); }
  // Looks the key up among all items of the inventory's settings. A key that is not there reads as
  // not owned, so a misspelt one would let an EXPECT_FALSE pass.
  static bool Owns(const std::string& key) {
    for (state::ItemObject* item : Scene().InventoryMachine->Settings().allItems) {
      if (item->Key() == key) return Scene().InventoryMachine->HasPersistentItem(item);
    }
    return false;
  }
  static std::vector<DreamMachinePodiumView*> Podiums() {
    return scene::GameObjects::GetSceneObjects<DreamMachinePodiumView>();
  }
  // Steps before the podium and presses what it offers.
  void Use() {
    // The same press leads to choosing, selling or buying, whichever the dream's state calls for,
    // so the tests come back here between the steps.
    const world::Place& podium = *player->City().FindAll(world::PlaceKind::DreamPodium).front();
    player->PutAt(podium.position + engine::Vec3(-2.6f, 0.2f, -1), 90);
    game.Seconds(2);
    player->AimAt(podium.position + engine::Vec3(0, 1.1f, 0));
    game.Tap("Use");
    game.Seconds(1);  // the cards find their places
  }
};

// Pays for a dream of 12000 with 9600 in the wallet and a car worth 2400, which is exact to the
// coin. Money, ownership and the podium's bar are checked between the steps, and the last part
// restarts the game to see what was saved.
TEST(DreamStreetTest, OldCarAndMoneyBringTheDream) {
  DreamStreet street({{"items/money", 9600}, {"items/pico", 1}});
  // A save from before there were dreams and an arcade.
  ASSERT_EQ(DreamStreet::Podiums().size(), 3u);
  EXPECT_TRUE(DreamStreet::Podiums()[0]->questionMark->IsActive());
  const ArcadeProvider& arcade = *core::ProviderContainer::Instance->ArcadeProvider;
  EXPECT_EQ(arcade.GetRecordByType(ArcadeTypes::Snake), 0);
  EXPECT_EQ(arcade.GetRemainingTimeToFreeSpin(), 0);

  street.Use();
  // The bar further down shows 12000, the price of the second card, so the last one tapped is the
  // one that gets confirmed.
  street.game.Tap("Card:duchess");
  street.game.Tap("Card:sundae");
  // He turns it round, and no key walks him about meanwhile.
  const player::PlayerHandler& he = *DreamStreet::Scene().PlayerHandler;
  street.game.Seconds(1);
  const engine::Vec3 seenFrom = he.GetCurrentCamera()->GetNode().Position(), feet = street.player->Feet();
  street.game.Drag("Orbit", {200, 0});
  EXPECT_GT((he.GetCurrentCamera()->GetNode().Position() - seenFrom).Length(), 0.5f);
  // The key goes down and then up with half a second after each, so he would have time to walk,
  // and it is not held for the rest of the test.
  for (auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp}) {
    engine::TheInput().Feed({.kind = kind, .key = engine::Key::W});
    street.game.Seconds(0.5);
  }
  EXPECT_LT((street.player->Feet() - feet).Length(), 0.05f);
  street.game.Tap("Act");
  street.game.Tap("Yes");
  street.game.Seconds(1);
  // Nothing is sold yet, so the bar counts the wallet alone.
  const std::string bar = DreamStreet::Podiums()[0]->progress.text->Text();
  EXPECT_EQ(bar, core::Strings::FormatMoney(9600) + " / " + core::Strings::FormatMoney(12000));
  street.Use();  // sells
  street.game.Tap("Act");
  street.game.Tap("Yes");
  EXPECT_FALSE(DreamStreet::Owns("items/pico"));
  // The car's 2400 became credit and did not enter the wallet: 12000 - 9600 = 2400, just what was
  // missing.
  EXPECT_EQ(DreamStreet::Money(), 9600);
  street.Use();  // buys
  street.game.Tap("Question/Yes");
  street.game.Tap("Spawn");
  // The credit pays 2400 and the wallet the other 9600, which leaves nothing.
  EXPECT_EQ(DreamStreet::Money(), 0);
  EXPECT_TRUE(DreamStreet::Owns("items/sundae"));
  street.game.WaitFor("the end of the window",
                      [] { return !DreamStreet::Scene().PlayerHandler->IsPaused(); });
  game::test::Driver driver(street.game, *street.player);
  const auto& called = DreamStreet::Scene().ManualSpawnerController->SpawnedVehicles();
  ASSERT_EQ(called.size(), 1u);
  engine::Node& car = *called[0]->GetConcreteUnit()->GetGameObject();
  ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
  const engine::Vec3 from = car.Position();
  driver.Pedal("Gas");
  street.game.Seconds(2);
  EXPECT_GT((car.Position() - from).Length(), 5);

  // The player was built on the running game, so he goes before it restarts, and Begin makes a new
  // one.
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
  // The counter takes the full 45000, since the credit does not count there: 0 + 45000 - 45000 +
  // 2400 leaves the 2400 that are checked at the end.
  DreamStreet::Scene().InventoryMachine->ChangeMoneyAmount(45000);
  engine::Node* comet = nullptr;
  for (auto& root : DreamStreet::Scene().GetNode().GetScene().Roots())
    if (root->name == "Things") comet = root->FindBelow("cars:shop/comet")->Parent();
  ASSERT_TRUE(comet);
  // The point is in the car's own space, so he stands 1.6 from it on the same side however it is
  // turned. Adding 180 to its heading makes him face it.
  street.player->PutAt(comet->ToWorld({0, 0.02f, 1.6f}), comet->Rotation().Euler().y + 180);
  street.game.Seconds(0.5);
  ASSERT_TRUE(street.player->AimAt(comet->ToWorld({0, 1.3f, 0})));
  game::test::BuyAtCounter(street.game);
  EXPECT_TRUE(DreamStreet::Owns("items/comet"));
  // The credit comes back while frames run and not within the purchase, so two are let pass before
  // the wallet is checked.
  street.game.engine.Frames(2);
  EXPECT_EQ(DreamStreet::Money(), 2400);
  EXPECT_EQ(DreamStreet::Scene().DreamMachineHandler->GetState().Action, DreamMachineAction::Select);
  EXPECT_FALSE(DreamStreet::Scene().PlayerHandler->IsPaused());
}

// Writes two finished dreams into the record by hand and plays the third by touches, because three
// is the limit.
TEST(DreamStreetTest, AfterTheThirdDreamThePodiumsAreGone) {
  DreamStreet street({{"items/money", 24000}});
  DreamMachineProvider& dreams = *core::ProviderContainer::Instance->DreamMachineProvider;
  state::Storage<DreamMachineStorage>& record = *DreamStreet::Scene().SaveMachine->DreamMachineStorage;
  // Equal counters mean that no dream is under way. They have to agree with the history below, or
  // the record would not validate.
  record.GetData().UsedCycles = record.GetData().CompletedCycles = 2;
  record.GetData().AppliedOperationIds = {"first", "second"};
  using Kind = DreamMachineOperationKind;
  record.GetData().History = {{{"a", 1, 10, 0}, "first", Kind::Purchase, false},
                              {{"b", 2, 10, 0}, "second", Kind::Purchase, false}};
  // There is no restart here: the running provider works on this same record, so the next purchase
  // counts as the third.
  record.Flush();
  street.Use();
  street.game.Tap("Card:sandhopper");
  street.game.Tap("Act");
  street.game.Tap("Yes");
  street.Use();
  street.game.Tap("Question/Yes");
  street.game.Tap("Done");
  street.game.Seconds(1);
  EXPECT_EQ(dreams.Status(), DreamMachineStatus::Exhausted);
  EXPECT_TRUE(DreamStreet::Podiums().empty());

  street.player.reset();
  street.game.Restart();
  street.Begin();
  street.game.Seconds(2);
  EXPECT_TRUE(DreamStreet::Owns("items/sandhopper"));
  EXPECT_TRUE(DreamStreet::Podiums().empty());
}

}  // namespace
}  // namespace machines
