#include "game/state/inventory/items.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/testing/test_engine.h"
#include "game/core/text/word_ids.h"
#include "game/state/inventory/inventory_object.h"

namespace state {
namespace {

struct ItemsTest : testing::Test {
  engine::test::TestEngine engine;
  template <class T>
  T& Item(const char* key) {
    return *engine::TheContent().Find<T>(key);
  }
};

TEST_F(ItemsTest, AKindDecidesWhatTheFileMayNotSay) {
  WeaponObject weapon;
  engine::Archive::Read(
      engine::Json::Parse(R"({"stackable": true, "type": "Basic", "equipmentType": "Armor"})"), weapon);
  EXPECT_FALSE(weapon.stackable);
  EXPECT_EQ(weapon.type, ItemType::Equipment);
  EXPECT_EQ(weapon.equipmentType, EquipmentType::Weapon);
}

TEST_F(ItemsTest, AShopEntryTakesFromItsItemWhatItDoesNotSay) {
  PurchasableObject entry;
  entry.item = &Item<ItemObject>("items/pistol");
  entry.showOnBuy = true;
  EXPECT_EQ(entry.Title(), core::WordIDs::weapon_pistol);
  EXPECT_TRUE(entry.ShowOnBuy());
  entry.titleOverride = core::WordIDs::shop_pistols;
  EXPECT_EQ(entry.Title(), core::WordIDs::shop_pistols);
  entry.item = &Item<ItemObject>("items/pico");
  EXPECT_FALSE(entry.ShowOnBuy());  // nobody takes a car into his hands
}

TEST_F(ItemsTest, SlotsComeAndGoWithTheirAmounts) {
  auto& inventory = Item<InventoryObject>("inventory/player");
  auto &money = Item<ItemObject>("items/money"), &token = Item<ItemObject>("items/token");
  auto& pistol = Item<ItemObject>("items/pistol");
  std::string told;
  inventory.OnCreated.Add([&](InventorySlot& slot) { told += "+" + slot.Item->Key().substr(6) + " "; });
  inventory.OnChanged.Add([&](InventorySlot&, int delta) { told += std::to_string(delta) + " "; });
  inventory.OnRemoved.Add([&](InventorySlot& slot) { told += "-" + slot.Item->Key().substr(6) + " "; });

  inventory.AddItem(&money, 5);
  inventory.AddItem(&money, 2147483647);  // more than an amount can hold
  EXPECT_EQ(inventory.GetSlot(&money)->Amount, 2147483647);
  inventory.SetItemAmount(&money, 0);
  inventory.AddItem(&money, -1);  // a debt
  EXPECT_EQ(inventory.GetSlot(&money)->Amount, -1);
  EXPECT_EQ(told, "+money 2147483647 -2147483647 -1 ");

  told.clear();
  inventory.AddItem(&token, 1);
  inventory.SetItemAmount(&token, 0);  // tokens may be none, but not below
  EXPECT_TRUE(inventory.HasAnyItem(&token));
  inventory.AddItem(&token, -1);
  EXPECT_FALSE(inventory.HasAnyItem(&token));
  EXPECT_EQ(told, "+token -1 -1 -token ");

  told.clear();
  inventory.AddItemTemporary(&pistol, 1);
  EXPECT_FALSE(inventory.HasPersistentItem(&pistol));
  inventory.AddItem(&pistol, 1);  // bought while it was rented
  inventory.RemoveItemTemporary(&pistol);
  EXPECT_TRUE(inventory.HasPersistentItem(&pistol));
  EXPECT_EQ(inventory.GetSlot(&pistol)->Amount, 1);
  EXPECT_EQ(told, "+pistol +pistol ");
}

}  // namespace
}  // namespace state
