/*
 * Joins a counter's menu to one purchasable item, the inventory and the payment. Both ways of
 * buying end in the private SuccessStep, which calls the virtual OnBought; there a derived counter
 * puts what follows a purchase. ShopExtraInteraction replaces that step, while PropertyInteraction
 * keeps it and adds a description and an overview.
 */
#pragma once
// Counters that sell one thing for money. The scene's PaycheckHandler takes the money and gives the thing.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/world/interactables/menu_entries.h"

namespace world {

class ShopInteraction : public engine::Component, public IShopInteraction {
 public:
  // Both are kept by reference, so they must outlive the counter.
  ShopInteraction(state::InventoryObject& inventory, const state::PurchasableObject& item)
      : _inventory(inventory), _item(item) {}

  shop::ProductItemData* product = nullptr;  // set: the shop sells it instead
  engine::Event<> onBuy;

  core::IconSource GetIcon() const override;
  std::string GetTitle() const override;
  int GetCount() const override;
  int GetPrice() const override;
  bool HasDiscount() const override;
  bool ShowCount() const override;
  bool CanBuy() const override;
  int GetDiscountPrice() const override;
  void Buy() override;
  void BuyWithDiscount() override;
  shop::ProductItemData* GetProduct() const override { return product; }
  void ShowProduct() override;
  virtual bool Sells(int itemId) const;

 protected:
  virtual void OnBought();
  virtual const char* ShopSource() const { return "shop_interaction"; }

  state::InventoryObject& _inventory;
  const state::PurchasableObject& _item;

 private:
  std::function<void()> SuccessStep();
};

// The first purchase brings something to keep on top: the weapon with its ammunition.
class ShopExtraInteraction : public ShopInteraction {
 public:
  // The consumable goes to the base, so the icon, price and count on the menu are the
  // consumable's. The extra matters only to Sells and OnBought.
  ShopExtraInteraction(state::InventoryObject& inventory, const state::PurchasableObject& consumableItem,
                       const state::PurchasableObject& nonConsumableItem)
      : ShopInteraction(inventory, consumableItem), _nonConsumableItem(nonConsumableItem) {}
  bool Sells(int itemId) const override;

 private:
  void OnBought() override;
  const char* ShopSource() const override { return "shop_extra_interaction"; }

  const state::PurchasableObject& _nonConsumableItem;
};

class PropertyInteraction : public ShopInteraction, public IPropertyInteraction {
 public:
  using ShopInteraction::ShopInteraction;
  // ShowOverview does nothing but raise this, so without a listener it has no effect.
  engine::Event<> onOverview;

  void ShowOverview() override { onOverview(); }
  std::string GetDescription() const override;
};

}  // namespace world
