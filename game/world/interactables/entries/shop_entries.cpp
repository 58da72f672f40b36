/*
 * Answers what a counter's menu asks about its item and carries out the buying. Price, discount
 * and payment go through the PaycheckHandler of the current GamePlayHandler; without one the
 * item's own price stands, and no discount or purchase is to be had. Each purchase hands over a
 * callback, and OnBought runs only through it.
 */
#include "game/world/interactables/entries/shop_entries.h"

#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"

namespace world {

static scene::PaycheckHandler* Paycheck() {
  return scene::GamePlayHandler::Instance ? scene::GamePlayHandler::Instance->PaycheckHandler : nullptr;
}

core::IconSource ShopInteraction::GetIcon() const { return _item.item->Icon(); }
std::string ShopInteraction::GetTitle() const { return _item.item->GetNameTranslation(); }
int ShopInteraction::GetCount() const { return _item.count; }
int ShopInteraction::GetPrice() const { return Paycheck() ? Paycheck()->GetPrice(_item) : _item.price; }
int ShopInteraction::GetDiscountPrice() const { return _item.discountPrice; }
bool ShopInteraction::ShowCount() const { return _item.showCount; }
// The offer must beat the price asked now: a discount price of 80 shows against 100, but not once
// the handler's price is 80 or less.
bool ShopInteraction::HasDiscount() const {
  return _item.hasDiscount && _item.discountPrice < GetPrice() && Paycheck() &&
         Paycheck()->IsDiscountAvailable();
}
// What does not stack is sold only to those who do not own it yet.
bool ShopInteraction::CanBuy() const {
  return _item.item->stackable || !_inventory.HasPersistentItem(_item.item);
}

bool ShopInteraction::Sells(int itemId) const { return _item.item->id == itemId; }
bool ShopExtraInteraction::Sells(int itemId) const {
  return _nonConsumableItem.item->id == itemId || ShopInteraction::Sells(itemId);
}

void ShopInteraction::Buy() {
  if (Paycheck()) Paycheck()->TryPurchaseSimple(_item, SuccessStep());
}

void ShopInteraction::BuyWithDiscount() {
  if (Paycheck()) Paycheck()->TryPurchaseWithDiscount(_item, SuccessStep());
}

// After an advert the counter may be gone.
std::function<void()> ShopInteraction::SuccessStep() {
  return [self = engine::Ref(*this)] {
    if (self) self->OnBought();
  };
}

void ShopInteraction::ShowProduct() {
  if (product && core::ProviderContainer::Instance)
    core::ProviderContainer::Instance->UniteShopProvider->Show(product, ShopSource());
}

void ShopInteraction::OnBought() {
  onBuy();
  if (_item.ShowOnBuy()) _inventory.Show(_item.item);
}

// This replaces the base step, so the consumable is not shown here, only the extra, and that only
// when it is new. The extra is added before onBuy, so listeners already find it in the inventory.
void ShopExtraInteraction::OnBought() {
  state::ItemObject* extra = _nonConsumableItem.item;
  if (!_inventory.HasPersistentItem(extra)) {
    _inventory.AddItem(extra, 1);
    if (_nonConsumableItem.ShowOnBuy()) _inventory.Show(extra);
  }
  onBuy();
}

std::string PropertyInteraction::GetDescription() const { return _item.item->GetDescriptionTranslation(); }

}  // namespace world
