#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/state/inventory/items.h"

namespace shop {

// One thing that a product grants.
struct ProductLotData {
  state::PurchasableObject* mainItem = nullptr;
  state::PurchasableObject* extraItem = nullptr;  // on top, may be none
  bool hidden = false;                            // granted but not listed
  void Fields(engine::Archive& a);
};
// Not built yet: offers, timers and unlocking by adverts.
class ProductItemData : public engine::Asset {
 public:
  core::CurrencyType currency = core::CurrencyType::Soft;
  int price = 0;
  float discount = 0;  // percent
  bool isNew = false;
  core::SpriteReference iconOverrideRef;
  core::WordIDs titleOverride = core::kEmptyWord;
  state::ItemRarity rarityOverride = state::ItemRarity::None;  // None: the item's own
  std::vector<ProductLotData> lots;
  void Fields(engine::Archive& a) override;
};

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
  state::ItemRarity rarity = state::ItemRarity::None;
  engine::Color color;
  void Fields(engine::Archive& a);
};

// Not built yet: the shop's window and its offers.
class ShopData : public engine::Asset {
 public:
  int itemsPerColumn = 2;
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
  float podiumSpawnDistance = 100;  // metres
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
