#include "game/skins/items/item_skins_provider.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/testing/test_engine.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/item_skins_storage.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/storage_record.h"

namespace skins {
namespace {

struct ItemSkinsTest : testing::Test {
  static state::ItemObject* Item(const char* name) {
    return engine::TheContent().Find<state::ItemObject>(std::string("items/") + name);
  }
  const ItemSkinPattern* Pattern(const char* id) const { return skins.Config().GetPattern(id); }
  ItemSkinsStorage& Record() { return storage.GetData(); }

  engine::test::TestEngine running;
  state::Storage<ItemSkinsStorage> storage{"item_skins.storage"};
  ItemSkinsProvider skins{storage, engine::TheContent().Find<ItemSkinsConfig>("settings/item_skins")};
  bool ownsAll = false;
  SkinGachaProvider gacha{storage, skins,
                          [this](state::ItemObject* item) { return ownsAll || item == Item("bat"); }};
};

TEST_F(ItemSkinsTest, OnlyOwnedPatternsAreWorn) {
  std::string news;
  skins.OnEquippedChangedEvent.Add([&](state::ItemObject* item) { news += item->Key() + " "; });
  skins.Equip(Item("bat"), Pattern("lava"));
  EXPECT_EQ(skins.GetEquipped(Item("bat")), nullptr);

  EXPECT_TRUE(skins.AddOwnedWithoutSave(Item("bat"), Pattern("dots")));
  EXPECT_FALSE(skins.AddOwnedWithoutSave(Item("bat"), Pattern("dots")));
  EXPECT_TRUE(skins.AddOwnedWithoutSave(Item("bat"), Pattern("lava")));
  skins.Equip(Item("bat"), Pattern("dots"));
  skins.Equip(Item("bat"), Pattern("dots"));
  EXPECT_EQ(skins.GetEquipped(Item("bat")), Pattern("dots"));
  EXPECT_EQ(skins.GetRarestOwned(Item("bat")), Pattern("lava"));
  EXPECT_EQ(skins.GetEquipped(Item("pistol")), nullptr);
  skins.Equip(Item("bat"), nullptr);
  EXPECT_EQ(news, "items/bat items/bat ");

  Record().equipped = {{Item("bat")->id, "a pattern of an older game"}};
  EXPECT_EQ(skins.GetEquipped(Item("bat")), nullptr);
}

TEST_F(ItemSkinsTest, NobodyGetsMoreCoinsThanHeCanSpend) {
  const int all = skins.TotalSkins();
  EXPECT_EQ(all, 276);
  skins.DebugUnlock(nullptr, all - 3);
  EXPECT_EQ(gacha.CoinsWanted(), 3);
  std::vector<int> added;
  gacha.OnCoinsAddedEvent.Add([&](int amount, const std::string&) { added.push_back(amount); });
  gacha.AddCoins(2, "race");
  gacha.AddCoins(5, "chest");
  gacha.AddCoins(5, "chest");
  EXPECT_THAT(added, testing::ElementsAre(2, 1));
  Record().owned.pop_back();  // another record, as after a load
  storage.Save();
  storage.Load();
  EXPECT_EQ(gacha.CoinsWanted(), 1);
}

TEST_F(ItemSkinsTest, TheFirstSpinGivesAnEpicOneForTheBat) {
  EXPECT_FALSE(gacha.Spin(nullptr));
  gacha.AddCoins(2, "rabbit");
  const auto spin = gacha.Spin(Item("bat"));
  ASSERT_TRUE(spin);
  EXPECT_EQ(spin->Strip.size(), 15u);
  EXPECT_EQ(std::ranges::count(spin->Strip, spin->Result()), 1);
  EXPECT_EQ(spin->Result().Item, Item("bat"));
  EXPECT_EQ(spin->Result().Rarity(), ItemSkinRarity::Epic);
  EXPECT_THAT(Record().spinsSince, testing::ElementsAre(0, 0, 0, 1));
  EXPECT_EQ(gacha.Coins(), 1);
  EXPECT_FALSE(gacha.Spin(Item("bat"))->IsFirst);
}

// With everything owned the strip may have no Legendary cell when one is due.
TEST_F(ItemSkinsTest, EachSpinGivesANewSkinAndPromisesAreKept) {
  ownsAll = true;
  for (int player = 0; player < 3; ++player) {
    Record() = {};
    storage.OnLoadedEvent();
    gacha.DebugSetCoins(1000);
    int spins = 0, legendary = 0, since = 0, longest = 0;
    while (auto spin = gacha.Spin(Item("bat"))) {
      ++spins, ++since;
      if (spin->Result().Rarity() != ItemSkinRarity::Legendary) continue;
      longest = std::max(longest, std::exchange(since, 0));
      ++legendary;
    }
    EXPECT_EQ(spins, 276);
    EXPECT_EQ(legendary, 23);
    EXPECT_LE(longest, 40);
  }
}

}  // namespace
}  // namespace skins
