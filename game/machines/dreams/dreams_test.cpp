/*
 * Tries the money and the records of dreams on the running game's own provider and inventory, with
 * no world around them. A dream goes one way: choosing fixes the vehicle and its price, selling
 * turns cars into credit, and buying takes from the wallet what the credit does not cover. Around
 * that way the tests put failed writes, restarts in the middle of a change and damaged numbers,
 * and check that nothing is lost or doubled. The fixture's parts all work on the same shared
 * state, so the order of the steps in a test matters.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/enums.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/machines/dreams/choosing/dream_machine_selection.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/machines/dreams/purchase/dream_machine_purchase.h"
#include "game/machines/dreams/trade_in/dream_machine_garages.h"
#include "game/machines/dreams/trade_in/trade_in_sale.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/garage_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/damage_trial.h"
#include "game/state/storage/trade_trial.h"

namespace machines {
namespace {

using Result = DreamMachineOperationResult;
using Status = DreamMachineStatus;
using testing::ElementsAre;

// 15 is what a token counts for in soft money, and the percentage is what a traded item keeps of
// its price. An empty value means that the item is not taken.
TEST(DreamMachineEconomyTest, ValuesAndSplitsWhatIsTradedIn) {
  using core::CurrencyType;
  struct Case {
    int price;
    CurrencyType currency;
    int percent;
    std::optional<int> value;
  };
  // 50 tokens at 15 are 750, and 70 percent of that is 525. A price of 1 would bring 0.7, less
  // than a whole coin, so there is no value. At 99 percent two billion still give a result that
  // fits an int, though 2,000,000,000 times 99 would not; as tokens at 60 percent they would give
  // 18,000,000,000, which is refused.
  for (const Case& c : {Case{1000, CurrencyType::Soft, 70, 700},
                        {50, CurrencyType::Token, 70, 525},
                        {1, CurrencyType::Soft, 70, std::nullopt},
                        {1000, CurrencyType::Hard, 70, std::nullopt},
                        {2'000'000'000, CurrencyType::Soft, 99, 1'980'000'000},
                        {2'000'000'000, CurrencyType::Token, 60, std::nullopt}})
    EXPECT_EQ(DreamMachineEconomy::TryGetTradeInValue(c.price, c.currency, 15, c.percent), c.value)
        << c.price;
  // Of the price of 10000 there is credit for 9500, so 500 of the 1200 fill the gap and the other
  // 700 go to the wallet.
  const auto split = DreamMachineEconomy::TrySplitTradeIn(10000, 9500, 1200);
  EXPECT_EQ(split->Credit, 500);
  EXPECT_EQ(split->Wallet, 700);
  EXPECT_FALSE(DreamMachineEconomy::TryGetProgress(100, 0, 101));
}

TEST(DreamMachineStorageTest, SaysWhatIsWrongWithARecord) {
  EXPECT_EQ(DreamMachineStorage().Validate(), "");
  // Starts from a valid record with one finished cycle and makes one change to it, so the message
  // that comes back is due to that change alone. An empty text means that the record is valid.
  auto check = [](auto change) {
    DreamMachineStorage record;
    record.UsedCycles = record.CompletedCycles = 1;
    record.AppliedOperationIds = {"op"};
    record.History = {{{"cycle", 5, 100, 0}, "op", DreamMachineOperationKind::ExternalAcquisition, false}};
    EXPECT_EQ(record.Validate(), "");
    change(record);
    return record.Validate();
  };
  EXPECT_EQ(check([](auto& r) { r.Version = 2; }), "Unsupported or incomplete dream save.");
  // Two cycles used and one finished would need one under way, and this record has none.
  EXPECT_EQ(check([](auto& r) { r.UsedCycles = 2; }), "Dream cycle counters and history disagree.");
  EXPECT_EQ(check([](auto& r) { r.History[0].TradedIn = true; }), "Invalid completed dream history.");
  EXPECT_EQ(check([](auto& r) { r.AppliedOperationIds.push_back("op"); }),
            "Invalid or duplicate applied operation ID.");
  EXPECT_EQ(check([](auto& r) {
              r.PendingOperation = {"next", "other", DreamMachineOperationKind::TradeIn, 3, 10};
            }),
            "The pending operation does not belong to the current cycle.");
}

// The real catalogue and the real records, without a street.
struct DreamsTest : testing::Test {
  // Declared first, so it is up before the constructor calls Start and is destroyed after the
  // members below.
  engine::test::TestEngine running;
  std::unique_ptr<DreamMachineGarages> garages;
  std::unique_ptr<DreamMachineTradeInCatalog> catalog;
  std::unique_ptr<DreamMachineTradeInSale> sale;
  std::unique_ptr<DreamMachinePurchase> purchase;
  std::unique_ptr<DreamMachineSelection> selection;
  bool isParked = false;  // all that he has stands in the world

  DreamsTest() { Start(); }
  // The menu has to be there before the container is read, and garages and catalog are built
  // before sale, which is handed both. Restart calls this again, so that the parts work on the new
  // run's provider and inventory and not on the former ones.
  void Start() {
    core::StartInMenu();
    core::WaitForMenu(running);
    core::ProviderContainer& game = *core::ProviderContainer::Instance;
    state::SaveMachine& save = *game.SaveMachine;
    garages = std::make_unique<DreamMachineGarages>(*save.GarageStorage);
    // The last argument answers whether a vehicle is free to be sold. isParked turns that to no
    // for all of them, so no street is needed to park in.
    catalog = std::make_unique<DreamMachineTradeInCatalog>(
        Dreams(), Inventory(), *game.InventoryMapperProvider, [this](auto&) { return !isParked; });
    sale = std::make_unique<DreamMachineTradeInSale>(DreamMachineTradeInSale::Links{
        Dreams(), Inventory(), *catalog, *game.InventoryMapperProvider, *garages});
    purchase = std::make_unique<DreamMachinePurchase>(Dreams(), Inventory());
    selection = std::make_unique<DreamMachineSelection>(Dreams(), Inventory());
  }
  ~DreamsTest() override { garages.reset(); }
  void Restart() {
    running.Restart();
    // Goes before Start, as assignment alone would build the new one while the old one still
    // lived.
    garages.reset();
    Start();
  }

  static DreamMachineProvider& Dreams() { return *core::ProviderContainer::Instance->DreamMachineProvider; }
  static state::InventoryMachine& Inventory() { return *core::ProviderContainer::Instance->InventoryMachine; }
  static state::SaveMachine& Save() { return *core::ProviderContainer::Instance->SaveMachine; }
  static std::vector<state::AnyStorage*> Records() {
    return {Save().DreamMachineStorage, Save().InventoryStorage, Save().GarageStorage};
  }
  static state::ItemObject* Item(const std::string& key) {
    for (state::ItemObject* item : Inventory().Settings().allItems) {
      if (item->Key() == key) return item;
    }
    return nullptr;
  }
  void SetMoney(int amount) { Inventory().SetItemAmount(Inventory().GetMoneyItem(), amount); }
  // ASSERT_TRUE needs a function that returns nothing, and when it fails it leaves Choose and not
  // the test that called it.
  void Choose(const std::string& key) {
    const DreamMachineVehicleEntry* entry = Dreams().TryGetDream(Item(key)->id);
    ASSERT_TRUE(entry) << key;
    EXPECT_EQ(selection->Confirm(entry, entry->softPrice), Result::Success);
  }
  // Empty when the catalogue does not list the vehicle or will not quote it, as when the wallet
  // already covers the dream.
  std::optional<DreamMachineTradeInQuote> Quote(const std::string& key) {
    for (const DreamMachineTradeInEntry& entry : catalog->GetEntries()) {
      if (entry.Vehicle == Item(key)) return catalog->TryQuote(entry);
    }
    return std::nullopt;
  }
  // Takes a new quote for each sale, since credit and wallet may have changed what is offered. No
  // quote reads as Invalid, the same as a sale that was refused.
  Result Sell(const std::string& key) {
    const auto quote = Quote(key);
    return quote ? sale->Sell(*quote) : Result::Invalid;
  }
  // True stands for paying; a dream that came from elsewhere is completed with false.
  Result Buy() {
    state::ItemObject* received = nullptr;
    return purchase->Complete(true, received);
  }
};

TEST_F(DreamsTest, OldCarsPayForADreamAndTheRestIsHis) {
  // Credit alone is counted against the 12000 when a sale is split. These 100 are left out of it
  // and are still there in the 1900 below.
  SetMoney(100);
  for (const char* key : {"items/pico", "items/gull", "items/mule"}) Inventory().AddItem(Item(key), 1);
  Save().GarageStorage->GetData().SetGarageVehicle(3, 2003);  // the mule's unit
  std::vector<std::string> money;
  Dreams().Analytics.OnSoftTransactionEvent.Add(
      [&](const std::string& title, int amount) { money.push_back(title + std::to_string(amount)); });
  Choose("items/sundae");
  EXPECT_EQ(Sell("items/pico"), Result::Success);
  EXPECT_EQ(Sell("items/gull"), Result::Success);
  EXPECT_EQ(Dreams().GetState().ActiveCycle.TradeInCredit, 9600);
  EXPECT_EQ(state::SplitBy(Records(), [&] { EXPECT_EQ(Sell("items/mule"), Result::Success); }), "");
  // The mule brings 4200: the credit of 9600 lacks 2400 to 12000, and the other 1800 join the 100
  // in the wallet. The purchase then takes nothing from the wallet, since the credit pays it all.
  EXPECT_EQ(Inventory().GetMoneyAmount(), 1900);
  EXPECT_EQ(Save().GarageStorage->GetData().garage.Get(3), DreamMachineGarages::EmptyVehicle);
  EXPECT_FALSE(Inventory().HasPersistentItem(Item("items/mule")));
  EXPECT_EQ(state::SplitBy(Records(), [&] { EXPECT_EQ(Buy(), Result::Success); }), "");
  EXPECT_EQ(Inventory().GetMoneyAmount(), 1900);
  EXPECT_TRUE(Inventory().HasPersistentItem(Item("items/sundae")));
  EXPECT_THAT(money, ElementsAre("dream_vehicle_trade1800"));
  EXPECT_EQ(Dreams().Status(), Status::Available);

  Restart();
  EXPECT_TRUE(Inventory().HasPersistentItem(Item("items/sundae")));
  EXPECT_FALSE(Inventory().HasPersistentItem(Item("items/pico")));
  EXPECT_EQ(Dreams().GetState().CompletedCycles, 1);
}

TEST_F(DreamsTest, WhatCannotBeDoneChangesNothing) {
  SetMoney(11999);
  Inventory().AddItem(Item("items/pico"), 1);
  Choose("items/sundae");
  EXPECT_EQ(Buy(), Result::Invalid);
  const auto quote = Quote("items/pico");
  ASSERT_TRUE(quote);
  // The quote was given while the car was free. The sale checks again, so an old quote does not
  // sell a car that has been parked since.
  isParked = true;
  EXPECT_EQ(sale->Check(*quote), DreamMachineSaleIssue::VehicleInWorld);
  EXPECT_EQ(sale->Sell(*quote), Result::Invalid);
  isParked = false;
  SetMoney(12000);  // he can afford it: no more cars are taken
  EXPECT_FALSE(Quote("items/pico"));
  EXPECT_EQ(Inventory().GetMoneyAmount(), 12000);
  EXPECT_EQ(Dreams().Status(), Status::Active);
  EXPECT_EQ(selection->Confirm(Dreams().TryGetDream(Item("items/duchess")->id), 18000), Result::Invalid);
}

TEST_F(DreamsTest, WhoGetsItElsewhereHasHisCreditBack) {
  SetMoney(0);
  Inventory().AddItem(Item("items/pico"), 1);
  Choose("items/comet");
  EXPECT_EQ(Sell("items/pico"), Result::Success);
  // He has the car before anything is completed, as after a purchase at a counter. Completing then
  // takes no price and returns the 2400 of credit.
  Inventory().AddItem(Item("items/comet"), 1);
  state::ItemObject* received = nullptr;
  EXPECT_EQ(
      state::SplitBy(Records(), [&] { EXPECT_EQ(purchase->Complete(false, received), Result::Success); }),
      "");
  EXPECT_EQ(Inventory().GetMoneyAmount(), 2400);
  EXPECT_EQ(Dreams().GetState().History.back().Completion, DreamMachineOperationKind::ExternalAcquisition);
}

TEST_F(DreamsTest, WhatCannotBeSavedDoesNotChangeHands) {
  engine::test::ExpectLogs("It will be tried again");
  engine::test::ExpectLogs("no record");
  Inventory().AddItem(Item("items/pico"), 1);
  Choose("items/sundae");
  // A folder under the name preferences.new stands where the save has to write, so saving fails on
  // the disk itself.
  const std::filesystem::path inTheWay = running.Options().dataFolder + "/preferences.new";
  std::filesystem::create_directory(inTheWay);
  // The wallet has to suit each attempt: 12000 lets the purchase get as far as saving, and the 0
  // further down lets a quote be given. Otherwise the result would be Invalid and not SaveFailed.
  SetMoney(12000);
  EXPECT_EQ(Buy(), Result::SaveFailed);
  SetMoney(0);
  EXPECT_EQ(Sell("items/pico"), Result::SaveFailed);
  EXPECT_TRUE(Inventory().HasPersistentItem(Item("items/pico")));
  EXPECT_EQ(Dreams().GetState().ActiveCycle.TradeInCredit, 0);
  std::filesystem::remove(inTheWay);
  {
    // Here the error comes from a listener before the write and not from the disk. The block ends
    // the subscription, so the last sale meets no error and goes through.
    core::Subscriptions broken;
    broken.Add(Save().InventoryStorage->OnBeforeSaveEvent, [] { throw engine::Error("no record"); });
    EXPECT_EQ(Sell("items/pico"), Result::SaveFailed);
    EXPECT_TRUE(Inventory().HasPersistentItem(Item("items/pico")));
  }
  EXPECT_EQ(Sell("items/pico"), Result::Success);
}

// Earlier builds wrote a change in steps: what they were about to do, the inventory, the rest.
TEST_F(DreamsTest, OldSaveThatStoppedBetweenTheStepsHasLostAndDoubledNothing) {
  using Kind = DreamMachineOperationKind;
  // Together 14400, which he must still have in some form after a start.
  constexpr int kDream = 12000, kCar = 2400;
  // hasChangedHands tells whether the inventory was already written when the game stopped. Confirm
  // has no such case, since choosing moves neither money nor car.
  struct Case {
    Kind kind;
    bool hasChangedHands;
    Status then;
  };
  for (const Case& c : {Case{Kind::Confirm, false, Status::Active},
                        {Kind::TradeIn, false, Status::Active},
                        {Kind::TradeIn, true, Status::Active},
                        {Kind::Purchase, false, Status::Active},
                        {Kind::Purchase, true, Status::Available}}) {
    SCOPED_TRACE(std::string(engine::NameOf(c.kind)) + (c.hasChangedHands ? ", he has it" : ""));
    // The cases share one fixture, so each begins by undoing the one before, and Initialize lets
    // the provider take up the emptied record.
    Save().DreamMachineStorage->GetData() = {};
    Inventory().RemoveItemAny(Item("items/sundae"));
    Inventory().AddItem(Item("items/pico"), 1);
    SetMoney(kDream);
    Dreams().Initialize();
    if (c.kind != Kind::Confirm) Choose("items/sundae");

    DreamMachineStorage& record = Save().DreamMachineStorage->GetData();
    const bool isSale = c.kind == Kind::TradeIn;
    record.PendingOperation = {"op", c.kind == Kind::Confirm ? "cycle" : record.ActiveCycle.Id, c.kind,
                               Item(isSale ? "items/pico" : "items/sundae")->id, isSale ? kCar : kDream};
    ASSERT_EQ(record.Validate(), "");
    // The inventory keeps the ID of its last exchange. If that is the pending operation's, the
    // goods have moved and the start has to finish the rest; if not, they have not moved yet.
    Save().InventoryStorage->GetData().LastExchangeId = c.hasChangedHands ? "op" : "";
    if (c.hasChangedHands && isSale) Inventory().RemoveItemAny(Item("items/pico"));
    if (c.hasChangedHands && !isSale) SetMoney(0), Inventory().AddItem(Item("items/sundae"), 1);
    for (state::AnyStorage* storage : Records()) storage->Flush();

    // The second start shows that the first one settled the operation: were it still pending, the
    // credit could be given twice.
    for (int start = 0; start < 2; ++start) {
      Restart();
      EXPECT_EQ(Dreams().Status(), c.then);
      // A bool counts as 0 or 1 here. After a sale that had moved the car this is 12000 + 2400 + 0
      // + 0, and after such a purchase 0 + 0 + 2400 + 12000.
      EXPECT_EQ(Inventory().GetMoneyAmount() + Dreams().GetState().ActiveCycle.TradeInCredit +
                    kCar * Inventory().HasPersistentItem(Item("items/pico")) +
                    kDream * Inventory().HasPersistentItem(Item("items/sundae")),
                kDream + kCar);
    }
  }
}

TEST_F(DreamsTest, AfterThreeDreamsItIsOver) {
  int allComplete = 0;
  Dreams().Analytics.OnStageEvent.Add([&](const DreamMachineEventData& data) {
    allComplete += data.Stage == DreamMachineStage::AllComplete;
  });
  for (const char* key : {"items/sundae", "items/duchess", "items/sandhopper"}) {
    SetMoney(50000);
    Choose(key);
    EXPECT_EQ(Buy(), Result::Success);
  }
  EXPECT_EQ(Dreams().Status(), Status::Exhausted);
  // However often the station is reported hidden, the end of all dreams is told once.
  Dreams().ReportHiddenStation();
  Dreams().ReportHiddenStation();
  EXPECT_EQ(allComplete, 1);
}

// He keeps his dream, and at most the credit that he had.
TEST_F(DreamsTest, StayOpenAfterOneNumberOfTheRecordIsDamaged) {
  Choose("items/duchess");
  DreamMachineStorage& before = Save().DreamMachineStorage->GetData();
  before.ActiveCycle.TradeInCredit = 6600;
  before.History = {
      {{"cycle", Item("items/sundae")->id, 12000, 0}, "op", DreamMachineOperationKind::Purchase}};
  // Two used and one finished leave one cycle under way, which is the one chosen above.
  before.CompletedCycles = 1, before.UsedCycles = 2;
  before.AppliedOperationIds.push_back("op");
  ASSERT_EQ(before.Validate(), "");
  // A copy, because the record itself is damaged below.
  const DreamMachineCycle dream = before.ActiveCycle;
  state::DamageEachNumber(*Save().DreamMachineStorage, "", [&] {
    const DreamMachineStorage& now = Dreams().GetState();
    EXPECT_EQ(Dreams().Status(), Status::Active) << now.Validate();
    EXPECT_EQ(now.ActiveCycle.VehicleItemId, dream.VehicleItemId);
    EXPECT_EQ(now.ActiveCycle.FixedSoftPrice, dream.FixedSoftPrice);
    EXPECT_LE(now.ActiveCycle.TradeInCredit, dream.TradeInCredit);
    EXPECT_EQ(now.CompletedCycles, 1);
  });
}

}  // namespace
}  // namespace machines
