#pragma once
// What a thing with a menu offers. An entry is a component beside the thing's IMenuInteractable; the menu of its
// MenuType asks for it. Texts are ready to be shown.

#include <string>
#include <vector>

#include "game/core/assets/icon_source.h"
#include "game/core/time/date_time.h"
#include "game/minigames/mastery_levels.h"

namespace minigames {
class MiniGameServiceData;
struct MiniGameRemoteData;
}  // namespace minigames
namespace shop {
class ProductItemData;
}

namespace world {

// --- one button ---

class ISimpleInteraction {
 public:
  virtual ~ISimpleInteraction() = default;
  virtual std::string GetButtonText() const = 0;
  virtual void Interact() = 0;
};

// Beside a simple entry: its button is held, not tapped.
class IHoldInteraction {
 public:
  virtual ~IHoldInteraction() = default;
  virtual bool IsHoldRequired() const = 0;
  virtual float GetHoldProgress() const = 0;  // 0 to 1
  virtual void SetHolding(bool holding) = 0;
};

// Beside a simple entry: it is paid by an advert.
class IAdInteraction {
 public:
  virtual ~IAdInteraction() = default;
  virtual bool IsForAd() const = 0;
};

// Of the simple entry itself: its text is an amount of money.
class ISoftPriceInteraction {
 public:
  virtual ~ISoftPriceInteraction() = default;
  virtual bool ShowsSoftPrice() const = 0;
};

// Needs no looking at: a StaticInteractionWidget on the same node shows it.
class IStaticInteraction {
 public:
  virtual ~IStaticInteraction() = default;
  virtual std::string GetTitle() const = 0;
  virtual std::string GetText() const = 0;
  virtual void Interact() = 0;
};

// --- counters ---

class IShopInteraction {
 public:
  virtual ~IShopInteraction() = default;
  virtual core::IconSource GetIcon() const = 0;
  virtual std::string GetTitle() const = 0;
  virtual int GetCount() const = 0;
  virtual int GetPrice() const = 0;
  virtual bool HasDiscount() const = 0;
  virtual bool ShowCount() const = 0;
  virtual bool CanBuy() const = 0;
  virtual int GetDiscountPrice() const = 0;
  virtual void Buy() = 0;
  virtual void BuyWithDiscount() = 0;
  virtual shop::ProductItemData* GetProduct() const = 0;  // set: it is sold in the shop, not here
  virtual void ShowProduct() = 0;
};

// Its entry is an IShopInteraction too.
class IPropertyInteraction {
 public:
  virtual ~IPropertyInteraction() = default;
  virtual void ShowOverview() = 0;
  virtual std::string GetDescription() const = 0;
};

class IFoodShopInteraction {
 public:
  virtual ~IFoodShopInteraction() = default;
  virtual std::vector<shop::ProductItemData*> GetItems() const = 0;
  virtual void Buy(shop::ProductItemData& product) = 0;
};

class IOfferInteraction {
 public:
  virtual ~IOfferInteraction() = default;
  virtual bool TryShow() = 0;
};

// --- jobs and events ---

class IMiniGameInteraction {
 public:
  virtual ~IMiniGameInteraction() = default;
  virtual std::string GetTitle() const = 0;
  virtual bool IsOffered() const = 0;  // else its menu stays closed
  virtual void Interact() = 0;
  virtual const minigames::MiniGameServiceData& GetData() const = 0;
  virtual const minigames::MiniGameRemoteData& GetMiniGameConfig() const = 0;
  virtual minigames::LevelModel GetCurrentLevel() const = 0;
  virtual core::IconSource GetReward(int level) const = 0;  // its picture; empty: that level gives none
  virtual int GetCurrentLevelSumXp() const = 0;
  virtual float GetCurrentLevelProgress() const = 0;  // along the whole ladder, 0 to 1
  virtual core::IconSource GetIcon() const = 0;
  virtual core::IconSource GetMascotImage() const = 0;
};

class IEventActionInteraction {
 public:
  virtual ~IEventActionInteraction() = default;
  virtual std::string GetTitle() const = 0;
  virtual std::string GetText() const = 0;
  virtual std::string GetRecord() const = 0;
  virtual bool IsEventActive() const = 0;
  virtual core::TimeSpan GetRefreshTime() const = 0;
  virtual void Interact() = 0;
};

class IVacanciesInteraction {
 public:
  virtual ~IVacanciesInteraction() = default;
  virtual void ShowPoliceNavigation() = 0;
  virtual void ShowAmbulanceNavigation() = 0;
  virtual void ShowTaxiNavigation() = 0;
  virtual void ShowKitchenNavigation() = 0;
  virtual void ShowWardrobe() = 0;
};

}  // namespace world
