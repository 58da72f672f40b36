#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/shop/catalogue/product_item_data.h"

namespace shop {

ENGINE_ENUM(UniteShopScreenType, Offers, Products, Special, Skins);
// A page of the shop.
class UniteShopCategoryData : public engine::Asset {
 public:
  UniteShopScreenType screenType = UniteShopScreenType::Offers;
  core::WordIDs title = core::kEmptyWord;
  core::SpriteReference icon;
  std::vector<UniteShopCategoryData*> subcategories;
  std::vector<ProductItemData*> products;
  void Fields(engine::Archive& a) override;
};

// What pays, and what is said when there is too little of it.
struct CurrencyData {
  core::CurrencyType type = core::CurrencyType::Soft;
  state::ItemObject* currency = nullptr;
  core::WordIDs lowBalanceMessage = core::kEmptyWord;
  void Fields(engine::Archive& a);
};
struct RarityColor {
  state::ItemRarity rarity{};
  engine::Color color;
  void Fields(engine::Archive& a);
};
struct TagEmoji {
  core::WordIDs tag = core::kEmptyWord;
  int emoji = 0;  // of the font's own pictures
  void Fields(engine::Archive& a);
};

class ShopData : public engine::Asset {
 public:
  core::TemplateReference singleOfferScreen;
  std::vector<ProductItemData*> offersMainMenu;
  std::vector<UniteShopCategoryData*> uniteShopCategories;
  UniteShopCategoryData* uniteWeaponsCategory = nullptr;
  UniteShopCategoryData* uniteVehiclesCategory = nullptr;
  UniteShopCategoryData* uniteCurrencyCategory = nullptr;
  UniteShopCategoryData* softCurrenciesCategory = nullptr;
  UniteShopCategoryData* hardCurrenciesCategory = nullptr;
  UniteShopCategoryData* tokenCurrenciesCategory = nullptr;
  UniteShopCategoryData* dailyDropCategory = nullptr;
  UniteShopCategoryData* uniteClothesCategory = nullptr;
  engine::Color rarityDefaultColor;
  std::vector<RarityColor> rarityColors;
  std::vector<CurrencyData> currencies;
  float podiumSpawnDistance = 100;      // metres
  float podiumDespawnDelaySeconds = 5;  // out of that distance
  core::TemplateReference podiumTemplate;
  std::vector<TagEmoji> offerTagToEmojiMap;
  core::WorkerSettings* podiumOffersWorker = nullptr;
  std::vector<ProductItemData*> podiumOffersProducts;

  engine::Color GetRarityColor(state::ItemRarity rarity) const;
  // Null, and an empty icon, when nothing is said about the currency.
  const CurrencyData* GetCurrencyData(core::CurrencyType type) const;
  state::ItemObject* GetCurrencyItem(core::CurrencyType type) const;
  core::IconSource GetCurrencySprite(core::CurrencyType type) const;
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
