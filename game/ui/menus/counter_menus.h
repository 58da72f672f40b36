#pragma once
// The menus that sell: one thing at a counter, a home, or food.

#include "game/core/assets/icon_scope.h"
#include "game/ui/menus/panel_menu.h"
#include "game/world/interactables/menu_entries.h"

namespace ui {

// Shows one of: the price, the way to the shop where it is sold, or that the player has it already.
class BuyingMenu : public PanelMenu {
 protected:
  std::vector<engine::make::Element> Choices(bool withInteractKey);  // else Enter buys
  bool TakeEntry(world::IMenuInteractable& interactable);
  void Buy();
  void Do(void (world::IShopInteraction::*action)());
  virtual void RefreshButtons();

  engine::Ref<world::IShopInteraction> _interaction;
  engine::Ref<engine::Label> _title;

 private:
  engine::Ref<engine::Button> _simpleBuyButton;
  engine::Ref<engine::Node> _showProductItem, _purchasedItem;
};

class ShopInteractionMenu : public BuyingMenu {
 public:
  static ShopInteractionMenu& Build(engine::Node& node);
  void Init(engine::Event<bool>& onDiscountAvailabilityChanged);
  world::MenuType GetMenuType() const override { return world::MenuType::ShopInteraction; }
  bool TrySetInteraction(world::IMenuInteractable& interactable) override;
  void OnEnabled() override { RefreshButtons(); }

 private:
  void RefreshButtons() override;

  engine::Ref<engine::Image> _icon;
  engine::Ref<engine::Label> _count;
  engine::Ref<engine::Button> _discountBuyButton;
  core::IconScope _icons{"ShopInteraction"};
};

class PropertyInteractionMenu : public BuyingMenu {
 public:
  static PropertyInteractionMenu& Build(engine::Node& node);
  world::MenuType GetMenuType() const override { return world::MenuType::PropertyInteraction; }
  bool TrySetInteraction(world::IMenuInteractable& interactable) override;

 private:
  void FitInto(float room) override;

  engine::Ref<world::IPropertyInteraction> _property;
  engine::Ref<engine::Label> _description;
};

// One thing to eat. Stands beside an item card.
class ProductView : public engine::Component {
 public:
  engine::Event<shop::ProductItemData&> OnBuyEvent;
  void Init(shop::ProductItemData& product);
  void OnCreated() override;

 private:
  core::IconScope _icons;
  core::IconSource _icon;
  shop::ProductItemData* _item = nullptr;
};

class FoodShopInteractionMenu : public PanelMenu {
 public:
  static constexpr int kMostProducts = 5;
  static constexpr engine::Vec2 kCard{280, 248};
  static FoodShopInteractionMenu& Build(engine::Node& node);
  world::MenuType GetMenuType() const override { return world::MenuType::FoodShopInteraction; }
  bool TrySetInteraction(world::IMenuInteractable& interactable) override;

 private:
  void FitInto(float room) override { FitCards(room, kCard, 190); }

  std::vector<ProductView*> _products;
  engine::Ref<world::IFoodShopInteraction> _interaction;
};

}  // namespace ui
