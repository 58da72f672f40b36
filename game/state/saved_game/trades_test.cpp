// What a player earns and buys in the street, killed after every write. The trades of single features stand beside them.

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "game/core/start/provider_container.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/minigames/orders/order_complete_data.h"
#include "game/minigames/rampage/loot/dropped_loot_box_handler.h"
#include "game/passes/quests/tracking/sbp_dq_controller.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/gifts/gifts_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"

namespace state {
namespace {

// One game run serves the whole table, so a trade finds the inventory, windows and quests as the
// entries before it left them. Moving or removing an entry can take away what a later one needs.
TEST(StreetTradesTest, AKillLeavesAllOfATradeOrNothing) {
  engine::test::GameRun run;
  game::test::SavedGame::Rich().Store();
  game::test::KeepStreetsEmpty();
  game::test::StoryPlayer player(run);
  player.WaitForStep();
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  SaveMachine& save = *game.SaveMachine;
  passes::SbpDqController& quests = *game.SbpDqController;
  game::test::FakeAdverts adverts;
  auto& boxes = *game.Find<minigames::DroppedLootBoxHandler>();
  // Serves twice: repeated, it prepares the full street, and once more, it is the trade itself.
  auto drop = [&] { boxes.Drop(minigames::DroppedLootBoxSource::Invasion, 0, player.Feet()); };
  auto nothing = [] {};

  struct {
    const char* name;
    // The storages handed to SplitBy together with the trade. A trade that comes to write another
    // record needs that one listed here as well.
    std::vector<AnyStorage*> records;
    // Prepare runs once, outside SplitBy, so its own writes are not judged. What belongs to the
    // trade must therefore stand in the second function.
    std::function<void()> prepare, trade;
  } trades[] = {
      {"the gift of the day",
       {save.GiftsStorage, save.InventoryStorage},
       [&] {
         // Zero stands for no gift received so far; otherwise an earlier one could keep today's
         // from being ready.
         save.GiftsStorage->GetData().lastReceivedTime = 0;
         game.EventMachine->FireGiftsShow();
         run.Seconds(1);
       },
       [&] { run.Tap("TakeGift"); }},
      {"a fare",
       {save.PlayerStorage, save.InventoryStorage},
       [&] {
         run.Tap("Close");
         run.Seconds(1);
         game.EventMachine->FireOrderComplete(
             {.MiniGameType = core::MiniGameType::Taxi, .Price = 100, .Bonus = 20, .Token = 2, .Stars = 3});
         run.WaitForElement("Continue");
       },
       [&] { run.Tap("Continue"); }},
      {"a weapon at a counter",
       {save.InventoryStorage},
       nothing,
       [&] {
         game.PaycheckHandler->TryPurchaseSimple(
             *engine::TheContent().Find<PurchasableObject>("shop/shotgun"));
       }},
      {"a thing for an advert",
       {save.InventoryStorage, save.TimerStorage},
       [&] {
         // This just asks for the product. It is paid for by the advert, so watching that is the
         // trade.
         game.ProviderContainer->ShopProvider->PurchaseProductByCurrency(
             *engine::TheContent().Find<shop::ProductItemData>("products/money_advert"));
       },
       [&] { adverts.Watch(); }},
      {"the gift after an advert",
       {save.InventoryStorage},
       [&] { game.GiftsController->GetAdvertsGift(1); },
       [&] { game.GiftsController->GiveAdvertsGift({}, 1); }},
      {"a box that has no room left",
       {save.DroppedLootBoxStorage, save.InventoryStorage, save.SkinStorage},
       [&] {
         // Fills the street up to the limit, so that the trade's own drop is the one too many:
         // with a limit of 3 it would be the fourth.
         for (size_t i = 0; i < minigames::DroppedLootBoxHandler::MaxPendingBoxes; ++i) drop();
       },
       drop},
      {"spins of the wheel",
       {save.GameMachineStorage, save.InventoryStorage},
       nothing,
       [&] { game.ProviderContainer->ArcadeProvider->BuySpins(5, 3); }},
      {"a quest",
       {save.SbpDqStorage, save.SbpStorage, save.InventoryStorage},
       [&] {
         // Skips every quest although the trade rewards just the first: the chest's entry below
         // applies the rewards of them all and skips none itself.
         for (auto& quest : quests.Quests().GetTrackers()) quest->Skip();
         run.Seconds(0.5);
       },
       [&] {
         quests.ApplyItemReward(*quests.Quests().GetTrackers().front());
         run.Seconds(0.2);
       }},
      {"the chest behind all quests",
       {save.SbpDqStorage, save.InventoryStorage},
       [&] {
         // The comma keeps the wait inside the loop, so 0.2 seconds pass after each quest and not
         // once at the end. The first quest was rewarded by the entry before and is asked again
         // here.
         for (auto& quest : quests.Quests().GetTrackers()) quests.ApplyItemReward(*quest), run.Seconds(0.2);
       },
       [&] {
         quests.ApplyBundleReward();
         run.Seconds(0.2);
       }},
      {"a mission",
       {save.MissionsStorage, save.InventoryStorage},
       nothing,
       [&] { player.Missions().FireMissionComplete(); }},
  };
  for (auto& [name, records, prepare, trade] : trades) {
    SCOPED_TRACE(name);
    prepare();
    // An empty text is the one result that passes; any other is printed with the trade's name from
    // the trace.
    EXPECT_EQ(SplitBy(records, trade), "");
  }
}

}  // namespace
}  // namespace state
