#pragma once
// What the shop sells: a product grants its lots. Read from content/shop, never changed.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace state {
enum class ItemRarity : int;
}

namespace shop {

class TimedProductData;

ENGINE_ENUM(PurchaseResponse, UnavailableByTimer, BalanceIsLow, Success, AlreadyPurchased);

// One thing that a product grants.
struct ProductLotData {
  state::PurchasableObject* mainItem = nullptr;
  state::PurchasableObject* extraItem = nullptr;  // on top, may be none
  bool hidden = false;                            // granted but not listed

  core::WordIDs TitleID() const;
  std::string Title() const;
  core::IconSource Icon() const;
  bool HasExtra() const { return extraItem; }
  void Fields(engine::Archive& a);
};

struct GradientDesign {
  engine::Vec2 direction{1, 0};
  engine::Color leftColor, rightColor;
  float offset = 0;  // of the middle, -1 to 1
  void Fields(engine::Archive& a);
};

// How a product is praised where it is offered.
class OfferItemData : public engine::Asset {
 public:
  core::WordIDs title = core::kEmptyWord, description = core::kEmptyWord;
  core::SpriteReference sprite;  // the big picture
  int valuePercent = 0;          // how much more one gets than for the plain price
  bool isPopular = false;
  float discount = 0;  // percent
  bool showDiscountRaw = false;
  state::ItemObject* mainProductItem = nullptr;  // what it is about
  core::SpriteReference cover;
  std::vector<core::TemplateReference> inWorldPreviews;  // on a podium
  core::WordIDs theme = core::kEmptyWord, tag = core::kEmptyWord;
  GradientDesign actionButtonDesign;

  std::string Title() const;
  std::string Description() const;
  std::string Theme() const;
  std::string Tag() const;
  core::WordIDs TagId() const { return tag; }
  void Fields(engine::Archive& a) override;
};

// When a product can be had again.
class ProductTimerData : public engine::Asset {
 public:
  std::string id;        // of its timer and counter, and of its badge: "Shop." and the category come first
  int64_t cooldown = 0;  // seconds
  int limitPerDay = 0;   // below 1: none
  bool HasLimitPerDay() const { return limitPerDay > 0; }
  void Fields(engine::Archive& a) override;
};

class ProductItemData : public engine::Asset {
 public:
  core::CurrencyType currency = core::CurrencyType::Soft;
  TimedProductData* timedProductData = nullptr;  // what a Timed one may bring
  int price = 0;                                 // before a sale; see ShopProvider::GetPrice
  float discount = 0;                            // percent; its own, that `price` holds already
  bool showDiscountRaw = false;
  bool isNew = false;
  bool isSecret = false;        // the wardrobe hides what it is until he owns it
  bool isOwnedVisible = false;  // the wardrobe lists it only then
  ProductTimerData* productTimer = nullptr;
  int rewardsUnlockCount = 0;  // adverts that bring it as well
  core::SpriteReference iconOverrideRef;
  core::WordIDs titleOverride = core::kEmptyWord;
  state::ItemRarity rarityOverride{};  // None: the first lot's own
  OfferItemData* offer = nullptr;
  std::vector<ProductLotData> lots;
  core::TemplateReference singleOfferScreenOverride;
  int expiresHours = 0;        // after the first start; 0: never
  int maxShowsPerSession = 0;  // of its window; 0: any number
  bool hideAfterPurchase = false;

  const std::string& ProductName() const { return Key(); }  // by which records and settings know it
  std::string Title() const;
  core::IconSource Icon() const;
  state::ItemRarity Rarity() const;
  bool IsLegendary() const;
  bool HasUnlock() const { return RewardsUnlockCount() > 0; }
  int RewardsUnlockCount() const { return currency == core::CurrencyType::Advert ? 0 : rewardsUnlockCount; }
  bool HasTimer() const { return productTimer; }
  bool HasOffer() const { return offer; }
  bool HasExpiration() const { return expiresHours > 0; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace shop
