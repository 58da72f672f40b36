/*
 * Checks the coin ammo rule through the real machine and its events, with changes of money, shots,
 * and loads in different orders.
 */
#include <gtest/gtest.h>

#include "game/state/inventory/coin_ammo_processor.h"
#include "game/state/inventory/inventory_fixture.h"

namespace state {
namespace {

struct CoinAmmoTest : InventoryFixture {
  CoinAmmoTest() {
    processors.Initialize();
    processors.AddListeners();
  }
  // Built after the fixture's machine and destroyed before it.
  InventoryProcessors processors{machine};
};

TEST_F(CoinAmmoTest, FollowsMoneyOnceTheWeaponIsThere) {
  machine.AddItem(&money, 100);
  EXPECT_FALSE(machine.HasAnyItem(&coinAmmo));
  machine.AddItem(&coinshooter, 1);
  EXPECT_EQ(Amount(coinAmmo), 100);
  machine.ChangeMoneyAmount(-30);
  EXPECT_EQ(Amount(coinAmmo), 70);
  // Without this the money slot would be removed at -10, and its amount could not be read.
  money.allowBelowZero = true;
  machine.ChangeMoneyAmount(-80);
  // 70 less 80 is -10, which counts as no ammo.
  EXPECT_EQ(Amount(coinAmmo), 0);
  EXPECT_EQ(Amount(money), -10);
}

TEST_F(CoinAmmoTest, ShotsCostMoney) {
  // With no money yet, this already creates an ammo slot with 0.
  machine.AddItem(&coinshooter, 1);
  machine.AddItem(&money, 100);
  bool wasSyncing = false;
  machine.State.OnChangedEvent.Add([&](InventorySlot& slot, int) {
    if (slot.Item == &money) wasSyncing = CoinAmmoProcessor::IsSyncingMoney();
  });
  // The ammo falls to 97, and the difference of -3 to the money is then spent.
  machine.AddItem(&coinAmmo, -3);
  EXPECT_EQ(Amount(money), 97);
  EXPECT_EQ(Amount(coinAmmo), 97);
  EXPECT_TRUE(wasSyncing);
  EXPECT_FALSE(CoinAmmoProcessor::IsSyncingMoney());
}

// Whatever comes first in the record.
TEST_F(CoinAmmoTest, LoadingCostsNothing) {
  // Ids 1, 4 and 6 are money, ammo and weapon. Ammo loaded first is set to 0, as there is no money
  // yet, and returns to 100 when the money loads.
  for (const char* record :
       {R"("m_Keys":[4,6,1],"m_Values":[100,1,100])", R"("m_Keys":[1,4,6],"m_Values":[100,100,1])",
        R"("m_Keys":[6,1,4],"m_Values":[1,100,100])"}) {
    Store("inventory.storage", std::string(R"({"inventory":{)") + record + "}}");
    storage.Load();
    storage.Update();
    EXPECT_EQ(Amount(money), 100) << record;
    EXPECT_EQ(Amount(coinAmmo), 100) << record;
  }
}

}  // namespace
}  // namespace state
