#include "game/skins/characters/skin_provider.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/testing/temp_folder.h"
#include "engine/testing/test_engine.h"
#include "game/skins/characters/skin_acquisition_source_text_provider.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/state/storage/storage_record.h"

namespace skins {
namespace {

using testing::ElementsAre;

constexpr const char* kWardrobe = R"({
  "SkinElement": {
    "shirt": { "elementType": "Body" }, "cap": { "elementType": "Hat" }, "crown": { "elementType": "Hat" },
    "beak": { "elementType": "Mask" }, "secret": { "elementType": "Mask" }
  },
  "SkinKit": { "king": { "elements": ["shirt", "crown"] }, "duck": { "elements": ["shirt", "beak"] } },
  "CategoryData": {
    "Hats": { "icon": "icons#hat", "items": [
      { "content": "cap", "iconRef": "icons#hat", "currency": "Token", "price": 5 }] },
    "Faces": { "icon": "icons#face", "items": [
      { "content": "secret", "iconRef": "icons#face", "price": 9, "secret": true },
      { "content": "beak", "iconRef": "icons#face", "price": 1, "currency": "Advert" }] },
    "Tops": { "icon": "icons#top" }
  },
  "SkinCatalogData": { "catalog": { "kitsCategoryIcon": "icons#kit", "kits": ["king", "duck"], "entries": [
    { "content": "crown", "acquisitionSources": [{ "type": "Shop" }, { "type": "CityChest" }, { "type": "None" }],
      "visibilityPolicy": "OnlyWhenOwned" } ] } },
  "SkinServiceData": { "skins": { "unlockedSkins": ["shirt"], "allSkins": ["shirt", "cap", "crown", "beak", "secret"],
    "catalog": "catalog", "shopCategories": ["Hats", "Faces", "Tops"] } }
})";

struct SkinProviderTest : testing::Test {
  static SkinKit* Kit(const char* key) { return engine::TheContent().Find<SkinKit>(key); }
  static std::vector<std::string> Things(const CategoryDataProvider& category) {
    std::vector<std::string> keys;
    for (const ShopItemData& item : category.GetItems()) keys.push_back(item.Content->Key());
    return keys;
  }

  engine::test::TempFolder content;
  engine::test::TestEngine running{[this](engine::EngineOptions& options) {
    engine::test::WriteFile(content / "wardrobe.json", kWardrobe);
    engine::test::WriteFile(content / "icons", "");  // never drawn here
    options.contentFolder = content.Path();
  }};
  state::Storage<SkinStorage> storage{"skin.storage"};
  SkinProvider skins{storage, engine::TheContent().Find<SkinServiceData>("skins")};
};

TEST_F(SkinProviderTest, OutfitsHangBehindTheFaces) {
  skins.AddSkin("shirt");
  std::vector<CategoryDataProvider> tabs = skins.GetCategories();
  ASSERT_EQ(tabs.size(), 4u);
  EXPECT_THAT(Things(tabs[1]), ElementsAre("beak", "secret"));
  EXPECT_THAT(Things(tabs[2]), ElementsAre("duck")) << "the crown hides its outfit";
  skins.AddSkin("crown");
  EXPECT_THAT(Things(tabs[2]), ElementsAre("king", "duck"));
  skins.AddSkin("secret");
  EXPECT_THAT(Things(tabs[1]), ElementsAre("secret", "beak"));
}

TEST_F(SkinProviderTest, AnOutfitIsOwnedWithItsLastPiece) {
  SkinKitState state = skins.GetKitState(Kit("duck"));
  EXPECT_FALSE(state.IsOwned);
  EXPECT_EQ(state.FirstMissingElement->ID(), "shirt");
  EXPECT_FALSE(state.IsVisible) << "nobody sells the shirt";
  skins.AddSkin("shirt");
  state = skins.GetKitState(Kit("duck"));
  EXPECT_TRUE(state.IsVisible);
  EXPECT_EQ(state.AcquisitionSourceType, SkinAcquisitionSourceType::RewardedAdvert);
  skins.AddSkin("beak");
  EXPECT_TRUE(skins.IsOwned(Kit("duck")));
}

}  // namespace
}  // namespace skins
