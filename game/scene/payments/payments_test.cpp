/*
 * Runs the paycheck handler against working state machines, storage and adverts, and checks what
 * it pays, refuses, delays and saves. Listeners write each payment and each refusal into one
 * string in the order they happen, and the tests compare that string with the money, tokens and
 * goods he has left. Time moves on only through Pass, so a delayed payment is tested by stopping
 * just short of its moment and then going past it. The last test splits sums into coins and needs
 * none of this.
 */
#include <fmt/core.h>

#include "engine/content/content.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/payments/coins_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/scene/payments/paycheck_manager_data.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/events_settings.h"
#include "game/state/inventory/inventory_fixture.h"
#include "game/state/modes/game_machine.h"
#include "game/state/storage/storage_save_scheduler.h"
#include "game/testing/routine_host.h"
#include "game/vehicles/physics/stunt_data.h"

namespace scene {
namespace {

using core::PaymentService;
using core::PaymentType;

struct PaycheckTest : state::InventoryFixture {
  PaycheckTest() {
    // The three currencies share one listener that differs only in its sign, so the order between
    // them is kept too: "stunt" with 2 dollars becomes "stunt 2$ ".
    auto note = [this](const char* currency) {
      return [=, this](const std::string& title, int amount) {
        story += fmt::format("{} {}{} ", title, amount, currency);
      };
    };
    paycheck.OnSoftTransactionEvent.Add(note("$"));
    paycheck.OnHardTransactionEvent.Add(note("G"));
    paycheck.OnTokenTransactionEvent.Add(note("T"));
    events.OnFailNotify.Add([this](const std::string&) { story += "refused "; });
    paycheck.AddListeners();
    game.Start();
  }
  // Empties the story as it hands it over, so each check sees only what came after the last one.
  std::string Story() { return std::exchange(story, {}); }

  // Members are built in the order they stand here. The paycheck handler is made from those above
  // it, so it has to stay below them.
  state::EventMachine events{*engine::TheContent().FindAll<state::EventsSettings>().front()};
  state::GameMachine game{events};
  state::Storage<services::AdvertsStorage> advertsStorage{"adverts.storage"};
  services::AdvertsProvider adverts{advertsStorage, nullptr};
  PaycheckManagerData data;
  game::test::RoutineHost host;
  PaycheckHandler paycheck{host, game, machine, storage, events, adverts, data};
  std::string story;
};

TEST_F(PaycheckTest, RewardsHaveTheirTitles) {
  // 119 lies just under the default stuntScorePerDollar of 120: this call adds neither a word nor
  // a dollar, and the next one pays 2$.
  paycheck.Pay({"Drift", 119, 1});
  paycheck.Pay({"Drift", 120, 2});
  paycheck.AddMissionReward(3, 50, 1);
  EXPECT_EQ(Story(), "stunt 2$ mission_3 50$ mission_3 1T ");
  paycheck.AddMiniGameReward(core::MiniGameType::Taxi,
                             {.SoftAmount = 40, .SoftBonus = 8, .HardAmount = 2, .TokenAmount = 3});
  paycheck.AddMiniGameReward(core::MiniGameType::Races, {.SoftBonus = 5});
  paycheck.AddMiniGameReward(core::MiniGameType::Races,
                             {.SoftAmount = -9, .SoftBonus = 5, .TokenAmount = -1});
  EXPECT_EQ(Story(), "Taxi_pay 2G Taxi_pay 3T Taxi_pay 40$ Taxi_bonus 8$ Races_bonus 5$ ");
  // 2 + 50 + 40 + 8 + 5 dollars, and 1 + 3 tokens below. The -9 and the -1 are not taken from him.
  EXPECT_EQ(Amount(money), 105);
  EXPECT_EQ(Amount(token), 4);
}

TEST_F(PaycheckTest, WhatIsPaidAsksToBeSaved) {
  paycheck.AddMissionReward(3, 50, 2);
  // The test asks for no save itself, so the amounts reach the storage only if the reward has
  // scheduled one.
  state::StorageSaveScheduler::Flush();
  EXPECT_EQ(storage.GetData().inventory.Get(money.id), Amount(money));
  EXPECT_EQ(storage.GetData().inventory.Get(token.id), 2);
}

TEST_F(PaycheckTest, ReleaseCostsWhatHeHasWithinLimits) {
  // With the default limits the price follows his money from 50 to 500: with 30$ he still owes 50,
  // 300$ costs him all of it, and of 1000$ he keeps half.
  for (auto [has, price] : {std::pair{30, 50}, {300, 300}, {1000, 500}}) {
    machine.SetItemAmount(&money, has);
    EXPECT_EQ(paycheck.GetPrisonPrices().SimplePrice, price);
  }
}

TEST_F(PaycheckTest, NothingIsHadWithoutMoneyOrAdvert) {
  state::PurchasableObject lot;
  lot.item = &grenades, lot.price = 100, lot.tokenPrice = 1, lot.count = 3;
  int successes = 0;
  auto count = [&] { ++successes; };
  // One dollar short of the price, and no token at all.
  machine.SetItemAmount(&money, 99);
  EXPECT_FALSE(paycheck.TryPurchaseSimple(lot, count));
  EXPECT_FALSE(paycheck.TryPurchaseWithTokens(lot, count));
  paycheck.TryPayMoney(100, PaymentService::FillNitro, PaymentType::Simple, count);
  paycheck.TryPayMoney(0, PaymentService::RepairTaxi, PaymentType::Discount, count);
  paycheck.TryPurchaseFreeForAd(lot, count);
  // Longer than the default payDelay of 0.2, so a success that comes late would be counted too.
  Pass(1);
  EXPECT_EQ(Story(), "refused refused refused ");
  EXPECT_EQ(successes, 0);
  EXPECT_EQ(Amount(grenades), 0);

  std::string told;
  events.OnQuickMessageWithIcon.Add([&](const std::string& text, auto&) { told += text; });
  machine.SetItemAmount(&money, 100);
  // The 60 is charged in place of the lot's price of 100. That leaves exactly the 40 which the
  // nitro costs, and so nothing at the end.
  EXPECT_TRUE(paycheck.TryPurchaseSimple(lot, count, 60));
  EXPECT_TRUE(told.ends_with(" x3")) << told;
  paycheck.TryPayMoney(40, PaymentService::FillNitro, PaymentType::Simple, count);
  EXPECT_TRUE(Story().ends_with(" -60$ FillNitro -40$ "));
  EXPECT_EQ(successes, 2);
  EXPECT_EQ(Amount(grenades), 3);
  EXPECT_EQ(Amount(money), 0);
}

TEST_F(PaycheckTest, WaitingPaychecksArePaidOnceAndInOrder) {
  machine.SetItemAmount(&money, 500);
  events.OnQuickMessage.Add([this](const std::string& text) { story += "(" + text + ") "; });
  paycheck.DelayMoneyPaycheck("wanted", 70, "for the escape");
  game.Kill();
  paycheck.DelayServicePaycheck(-200, PaymentService::Hospital, PaymentType::Simple);
  // Longer than any delay in the data, yet nothing may be paid while he is down.
  Pass(10);
  game.Heal();
  game.Kill();
  game.Heal();
  // Stays under the default healPayDelay of 2. The 3 seconds that follow go past it, and both
  // payments must then come once, though he was healed twice.
  Pass(1.75);
  EXPECT_EQ(Story(), "");
  Pass(3);
  EXPECT_EQ(Story(), "wanted 70$ (for the escape) Hospital -200$ ");
  // 500 + 70 - 200.
  EXPECT_EQ(Amount(money), 370);
}

TEST_F(PaycheckTest, WhoLeavesTheGameBeforeHisFeeIsTakenHasPaidIt) {
  machine.SetItemAmount(&money, 500);
  game.Kill();
  paycheck.DelayServicePaycheck(-200, PaymentService::Hospital, PaymentType::Simple);
  state::StorageSaveScheduler::Flush();
  EXPECT_EQ(storage.GetData().inventory.Get(money.id), 300);
  EXPECT_EQ(Amount(money), 500) << "he sees it go when he is out";
  // The fee still waits when the listeners go. The storage must keep 300: not the 500 he has in
  // hand, and not 100, as if the fee were taken twice.
  paycheck.RemoveListeners();
  storage.Flush();
  EXPECT_EQ(storage.GetData().inventory.Get(money.id), 300);
}

TEST(CoinsTest, SplitsASum) {
  using Values = std::vector<int>;
  // Whole coins come first and the rest last. An exact sum gets no empty coin after it, a negative
  // one gives no coins, and a coin of 0 leaves the sum in one piece.
  EXPECT_EQ(CoinsHandler::SplitCostIntoDenominations(250, 100), (Values{100, 100, 50}));
  EXPECT_EQ(CoinsHandler::SplitCostIntoDenominations(25, 25), Values{25});
  EXPECT_EQ(CoinsHandler::SplitCostIntoDenominations(-7, 25), Values{});
  EXPECT_EQ(CoinsHandler::SplitCostIntoDenominations(7, 0), Values{7});
}

}  // namespace
}  // namespace scene
