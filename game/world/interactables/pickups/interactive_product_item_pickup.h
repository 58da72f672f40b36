#pragma once

#include <vector>

#include "game/core/assets/icon_scope.h"
#include "game/world/interactables/pickups/gift_pickups.h"

namespace shop {
class GiftDayItem;
}

namespace world {

class FunGunsContentItem;
class FunGunsPurchasesScreen;
class InteractivePickupReceiveScreen;

// The chest of the fun guns. A gift that asks for it is shown as cards on the chest's own screen; it is the player's
// when the lid is open, and the screen's button only ends the show.
class InteractiveProductItemPickup : public GiftChest {
 public:
  struct Card {
    state::ItemObject* item;
    int amount;  // of a weapon: with its ammunition
    bool operator==(const Card&) const = default;
  };
  static std::vector<Card> CardsOf(const shop::GiftPickupItem& pickup);

  InteractiveProductItemPickup(state::InventoryObject& playerInventory, shop::GiftPickupItem& giftPickupItem,
                               FunGunsPurchasesScreen& purchasesScreen,
                               InteractivePickupReceiveScreen& screen);

  void OnCreated() override;
  void OnDestroyed() override { _icons.Dispose(); }

 private:
  void OnOpened() override;
  void AddCard(const Card& card);
  void ClearCards();
  void OnCardTapped(FunGunsContentItem& tapped);
  void OnItemsTaken();

  engine::Ref<FunGunsPurchasesScreen> _purchasesScreen;
  engine::Ref<InteractivePickupReceiveScreen> _screen;
  std::vector<engine::Ref<FunGunsContentItem>> _items;
  core::IconScope _icons{"FunGunsPurchases"};
};

}  // namespace world
