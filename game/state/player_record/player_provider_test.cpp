#include "game/state/player_record/player_provider.h"

#include <gmock/gmock.h>

#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "engine/testing/temp_folder.h"
#include "engine/testing/test_engine.h"
#include "game/skins/characters/skin_configuration.h"
#include "game/skins/characters/skin_provider.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/skins/characters/skin_storage.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_data.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/state/player_record/player_data.h"
#include "game/state/storage/storage_record.h"

namespace state {
namespace {

using testing::ElementsAre;

constexpr const char* kWardrobe = R"({
  "SkinElement": {
    "shirt": { "elementType": "Body" }, "trousers": { "elementType": "Legs" }, "cap": { "elementType": "Hat" },
    "crown": { "elementType": "Hat" }, "bear": { "elementType": "Body", "overrideType": ["Hat", "Legs"] }
  },
  "SkinServiceData": { "skins": {
    "defaultSkins": ["shirt", "trousers"], "unlockedSkins": ["shirt", "trousers", "cap"],
    "allSkins": ["shirt", "trousers", "cap", "crown", "bear"], "requiredTypes": ["Body", "Legs"]
  } },
  "SkinObject": {
    "item_shirt": { "id": 1, "content": "shirt" }, "item_cap": { "id": 2, "content": "cap" },
    "item_bear": { "id": 3, "content": "bear" }
  },
  "InventoryObject": { "bag": {} },
  "InventorySettings": { "inventory": { "inventory": "bag", "allItems": ["item_shirt", "item_cap", "item_bear"],
    "moneyItem": "item_shirt", "goldItem": "item_shirt", "noAdsItem": "item_shirt", "xpItem": "item_shirt",
    "tokenItem": "item_shirt", "CoinAmmoItem": "item_shirt", "CoinshooterItem": "item_shirt" } },
  "InventoryMapperData": {
    "mapper": { "skins": ["item_shirt", "item_cap", "item_bear"], "UnitNameIgnoreWords": ["NPC", "Car"] },
    "twice": { "skins": ["item_shirt", "item_shirt"] }
  }
})";

struct PlayerProviderTest : testing::Test {
  template <class T>
  static T* Find(const char* key) {
    return engine::TheContent().Find<T>(key);
  }
  bool Has(const char* item) { return inventory.HasPersistentItem(Find<ItemObject>(item)); }

  engine::test::TempFolder content;
  engine::test::TestEngine running{[this](engine::EngineOptions& options) {
    engine::test::WriteFile(content / "wardrobe.json", kWardrobe);
    options.contentFolder = content.Path();
  }};
  Storage<PlayerData> playerStorage{"player.storage"};
  Storage<skins::SkinStorage> skinStorage{"skin.storage"};
  Storage<InventoryData> inventoryStorage{"inventory.storage"};
  InventoryMachine inventory{inventoryStorage, Find<InventorySettings>("inventory")};
  InventoryMapperProvider mapper{Find<InventoryMapperData>("mapper")};
  skins::SkinProvider skins{skinStorage, Find<skins::SkinServiceData>("skins")};
  PlayerProvider player{inventory, mapper, skins, playerStorage, skinStorage, inventoryStorage};
};

TEST_F(PlayerProviderTest, DressesANewPlayerOnce) {
  player.Initialize();
  EXPECT_THAT(player.GetSkin(), ElementsAre("shirt", "trousers"));
  EXPECT_THAT(skins.GetSkins(), ElementsAre("shirt", "trousers", "cap"));
  EXPECT_TRUE(Has("item_shirt") && Has("item_cap"));
  int writes = 0;
  for (AnyStorage* storage :
       {(AnyStorage*)&playerStorage, (AnyStorage*)&skinStorage, (AnyStorage*)&inventoryStorage})
    storage->OnSavedEvent.Add([&] { ++writes; });
  player.Initialize();
  EXPECT_EQ(writes, 0);
}

TEST_F(PlayerProviderTest, ClothesTakeTheirPlaces) {
  player.Initialize();
  int updates = 0;
  player.OnSkinUpdatedEvent.Add([&] { ++updates; });
  player.AttachSkinItem("crown");  // not owned
  EXPECT_EQ(updates, 0);
  player.AttachSkinItem("cap");
  player.AddSkinItem("crown");
  EXPECT_THAT(player.GetSkin(), ElementsAre("shirt", "trousers", "crown"));
  player.AddSkinItem("bear");
  EXPECT_THAT(player.GetSkin(), ElementsAre("bear"));
  EXPECT_EQ(updates, 3);

  auto& character = engine::Node::Create("character").AddComponent<skins::SkinConfiguration>();
  EXPECT_TRUE(player.SyncToConfiguration(character).IsSucceeded());
  player.RemoveSkinItem("bear");
  EXPECT_FALSE(Has("item_bear"));
  EXPECT_THAT(player.GetSkin(), ElementsAre("shirt", "trousers"));
  EXPECT_TRUE(skins.Attach(character, {"cap"}).IsSucceeded());  // no room under a bear's head
  player.SyncFromConfiguration(character);
  EXPECT_THAT(player.GetSkin(), ElementsAre("cap", "shirt", "trousers"));
}

TEST_F(PlayerProviderTest, CountsKillsAndTheBestSession) {
  playerStorage.GetData().killsSessionRecord = 2;
  std::string news;
  player.OnKillsCountChangedEvent.Add(
      [&](PlayerCounterEvent e) { news += "total" + std::to_string(e.Current) + " "; });
  player.OnKillsSessionRecordChangedEvent.Add([&](PlayerCounterEvent e) {
    news += "record" + std::to_string(e.Previous) + std::to_string(e.Current) + " ";
  });
  for (int i = 0; i < 3; ++i) player.AddKills(1);
  EXPECT_EQ(news, "total1 total2 total3 record23 ");
  playerStorage.Load();
  EXPECT_EQ(player.GetKillsCount(), 3);
}

TEST_F(PlayerProviderTest, MapperKnowsUnitsByTheirPlainNames) {
  for (auto [name, plain] :
       {std::pair("NPC_Police_Car_Fast", "Police_Fast"), {"__Old___Bus_", "Old__Bus"}, {"_", ""}})
    EXPECT_EQ(mapper.AdjustUnitName(name), plain);
  EXPECT_THROW(InventoryMapperProvider(Find<InventoryMapperData>("twice")), engine::ArgumentError);
}

}  // namespace
}  // namespace state
