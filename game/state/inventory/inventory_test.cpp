#include <gmock/gmock.h>

#include <limits>
#include <stdexcept>

#include "game/state/inventory/inventory_fixture.h"

namespace state {
namespace {

struct InventoryTest : InventoryFixture {};

TEST_F(InventoryTest, TellsWhatAGrantDoes) {
  machine.AddItem(&money, 5);
  machine.AddItem(&money, 5);
  EXPECT_EQ(TakeNews(), "created:1x5 by5:1x10 ");
  machine.ChangeMoneyAmount(-10);  // its place stays
  EXPECT_EQ(TakeNews(), "by-10:1x0 ");
  machine.AddItem(&grenades, 3);
  machine.SetItemAmount(&grenades, 0);  // this one does not
  EXPECT_EQ(TakeNews(), "created:5x3 by-3:5x0 removed:5x0 ");
  machine.AddItem(&pistol, 4);
  machine.AddItem(&pistol, 4);
  EXPECT_EQ(TakeNews(), "created:7x1 ");
  machine.AddItem(&grenades, -2);  // debts are possible at first only
  EXPECT_EQ(TakeNews(), "created:5x-2 ");
  machine.AddItem(&grenades, 1);
  EXPECT_EQ(TakeNews(), "by1:5x-1 removed:5x-1 ");
}

TEST_F(InventoryTest, LentItemsGoBackUnlessTheyAreBought) {
  machine.AddItemTemporary(&pistol, 1);
  machine.AddItemTemporary(&noAds, 1);
  EXPECT_TRUE(machine.HasTemporaryItem(&pistol));
  EXPECT_TRUE(settings.HasNoAds());
  machine.AddItem(&pistol, 1);
  EXPECT_EQ(TakeNews(), "created:7x1 created:8x1 created:7x1 ");
  storage.Save();
  EXPECT_EQ(TakeNews(), "saved:7x1 ");
  machine.RemoveItemTemporary(&pistol);
  machine.RemoveItemTemporary(&noAds);
  EXPECT_EQ(TakeNews(), "removed:8x1 ");
  EXPECT_TRUE(machine.HasPersistentItem(&pistol));
}

TEST_F(InventoryTest, AmountsStopAtTheirLimit) {
  constexpr int kMost = std::numeric_limits<int>::max();
  machine.AddItem(&money, kMost);
  machine.AddItem(&money, kMost);
  EXPECT_EQ(Amount(money), kMost);
  money.allowBelowZero = true;
  machine.SetItemAmount(&money, -kMost);
  machine.AddItem(&money, -kMost);
  EXPECT_EQ(Amount(money), std::numeric_limits<int>::min());
}

TEST_F(InventoryTest, TokensAreSpentWhenThereAreEnough) {
  machine.AddItem(&token, 3);
  EXPECT_FALSE(machine.TrySpendTokens(4));
  EXPECT_FALSE(machine.TrySpendTokens(-1));
  EXPECT_TRUE(machine.TrySpendTokens(0));
  EXPECT_EQ(TakeNews(), "created:3x3 ");
  EXPECT_TRUE(machine.TrySpendTokens(3));
  EXPECT_EQ(Amount(token), 0);
}

TEST_F(InventoryTest, ListenersReadWhereAnItemComesFrom) {
  std::vector<InventoryGrantSource> sources;
  machine.State.OnCreatedEvent.Add([&](InventorySlot& slot) {
    if (slot.Item == &money) machine.AddItem(&gold, 1, InventoryGrantSource::ShopSoft);
    sources.push_back(machine.CurrentGrantSource);
    if (slot.Item == &money) throw std::runtime_error("full");
  });
  EXPECT_THROW(machine.AddItem(&money, 1, InventoryGrantSource::Reward), std::runtime_error);
  EXPECT_THAT(sources, testing::ElementsAre(InventoryGrantSource::ShopSoft, InventoryGrantSource::Reward));
  EXPECT_EQ(machine.CurrentGrantSource, InventoryGrantSource::Other);
}

TEST_F(InventoryTest, NewPlayerGetsWhatEverybodyStartsWith) {
  settings.defaultItems = {{&money, 250}, {&pistol, 1}};
  ItemObject* shown = nullptr;
  inventory.OnShow.Add([&](ItemObject* item) { shown = item; });
  storage.Load();
  storage.Update();
  EXPECT_EQ(TakeNews(), "loaded:1x250 loaded:7x1 ");
  EXPECT_EQ(shown, &pistol);
  machine.ChangeMoneyAmount(-250);
  storage.Save();
  storage.Load();
  storage.Update();
  EXPECT_EQ(Amount(money), 0);
}

TEST_F(InventoryTest, RecordBecomesWhatIsOwned) {
  Store("inventory.storage", R"({"defaultItemId":6,"inventory":{"m_Keys":[5,99999,7],"m_Values":[2,1,1]}})");
  machine.AddItemTemporary(&coinshooter, 1);
  storage.Load();
  storage.Update();
  EXPECT_FALSE(machine.HasAnyItem(&coinshooter));
  machine.AddItemTemporary(&coinshooter, 1);
  storage.Save();
  EXPECT_EQ(Stored("inventory.storage"),
            R"({"defaultItemId":7,"LastExchangeId":"","inventory":{"m_Keys":[5,7],"m_Values":[2,1]},)"
            R"("rewardedRaceSeries":[]})");
}

// Half of the inventory must never take the place of the whole on the disk.
TEST_F(InventoryTest, NothingIsLostWhileItIsFilled) {
  const char* kWhole = R"({"m_Keys":[1,5,7],"m_Values":[40,2,1]})";
  Store("inventory.storage", std::string(R"({"inventory":)") + kWhole + "}");
  int number = machine.State.OnLoadedEvent.Add([&](InventorySlot& slot) {
    if (slot.Item != &money) return;
    machine.ChangeMoneyAmount(2);
    storage.Save();
    EXPECT_THAT(Stored("inventory.storage"), testing::HasSubstr(kWhole));
    throw std::runtime_error("a listener fails");
  });
  storage.Load();
  EXPECT_THROW(storage.Update(), std::runtime_error);
  machine.State.OnLoadedEvent.Remove(number);
  Pass(1.5);
  EXPECT_THAT(Stored("inventory.storage"), testing::HasSubstr(R"({"m_Keys":[1,5,7],"m_Values":[42,2,1]})"));
}

}  // namespace
}  // namespace state
