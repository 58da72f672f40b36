/*
 * Shows what is in an opened chest as cards on a full screen, or gives it like a plain gift if no
 * screen is wanted. OnOpened hands over the gift, rebuilds the cards from CardsOf and shows the
 * screen; the take button then leads to OnItemsTaken, which removes the chest. The screens are
 * passed in from outside, while the chest keeps references to its cards and their icons until
 * ClearCards.
 */
#include "game/world/interactables/pickups/interactive_product_item_pickup.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/ui/make.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/strings.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/inventory/items.h"
#include "game/weapons/special/fun_guns_manager_data.h"
#include "game/world/interactables/pickups/receive_screen.h"

namespace world {

using Self = InteractiveProductItemPickup;
using scene::GamePlayHandler;

std::vector<Self::Card> Self::CardsOf(const shop::GiftPickupItem& pickup) {
  const std::vector<shop::DayContent>& contents = pickup.gift->items;
  std::vector<Card> cards;
  for (const shop::DayContent& content : contents) {
    state::ItemObject* item = content.AsItem();
    // Ammunition gets no card of its own, and the marker is only bookkeeping that the player need
    // not see.
    if (!item || item->type == state::ItemType::Ammunition || item == pickup.item) continue;
    Card& card = cards.emplace_back(Card{item, content.count});
    auto* weapon = dynamic_cast<const state::WeaponObject*>(item);
    if (!weapon) continue;
    const state::ItemObject* ammunition = weapon->ammunitionType;
    // Rounds for this weapon in the same gift are added to its card. Only the first matching entry
    // counts, and ammunition whose weapon is not in the gift is not shown at all.
    auto rounds = std::ranges::find(contents, ammunition, &shop::DayContent::item);
    if (rounds != contents.end()) card.amount += rounds->count;
  }
  return cards;
}

Self::InteractiveProductItemPickup(state::InventoryObject& playerInventory,
                                   shop::GiftPickupItem& giftPickupItem,
                                   FunGunsPurchasesScreen& purchasesScreen,
                                   InteractivePickupReceiveScreen& screen)
    : GiftChest(playerInventory, giftPickupItem), _purchasesScreen(purchasesScreen), _screen(screen) {}

void Self::OnCreated() {
  // The base hooks up the inventory and the end of the animation; without it OnOpened would not be
  // called after an animated opening.
  GiftChest::OnCreated();
  _purchasesScreen->takeButton->OnClick.Add(this, &Self::OnItemsTaken);
}

void Self::OnOpened() {
  // Claim also plays the effect and removes the chest, so nothing is left for the take button to
  // do.
  if (!_pickupItem.gift->presentFullScreen) return Claim();
  if (!GamePlayHandler::Instance) return;
  // The gift is handed over before the screen appears and does not depend on the take button.
  GamePlayHandler::Instance->GiftsController->PickupSilent(_pickupItem);
  ClearCards();
  // Has to follow ClearCards, which disposes of `_icons`.
  _icons.MarkOpened();
  for (const Card& card : CardsOf(_pickupItem)) AddCard(card);
  // Comes last, so that the screen appears with its cards in place.
  _screen->GetNode().SetActive(true);
}

void Self::AddCard(const Card& card) {
  GamePlayHandler& game = *GamePlayHandler::Instance;
  const std::string& key = game.Data->FunGunsManagerData->ItemFunGunsContentTemplate.key;
  auto& source = engine::TheContent().Require<engine::Template>(key);
  auto& view = game.InstantiateTemplate(source, _purchasesScreen->list.Get()).Require<FunGunsContentItem>();
  view.Initialize(*card.item);
  view.rays->SetActive(card.item->IsLegendary());
  // A single thing shows no counter.
  view.counterContainer->SetActive(card.amount > 1);
  // Bound through `_icons` so that ClearCards can let go of all the pictures together.
  _icons.Bind(view.icon, card.item->Icon());
  view.title->SetText(card.item->GetNameTranslation());
  view.background->color = game.ProviderContainer->ShopProvider->GetRarityColor(card.item->rarity);
  view.counter->SetText(core::Strings::GetPositiveSignedCount(card.amount));
  view.OnClickEvent.Add(this, &Self::OnCardTapped);
  _items.emplace_back(view);
}

void Self::ClearCards() {
  // Icons and references go first, while the views they belong to still exist; then the nodes are
  // deleted.
  _icons.Dispose();
  _items.clear();
  scene::GameObjects::DeleteChildren(*_purchasesScreen->list);
}

void Self::OnCardTapped(FunGunsContentItem& tapped) {
  // Selects the tapped card and deselects the others in one pass; tapping it again leaves it
  // selected.
  for (auto& card : _items) card->SetSelected(card == &tapped);
  _screen->PlayClickFeedback();
}

void Self::OnItemsTaken() {
  shop::GiftsController& gifts = *GamePlayHandler::Instance->GiftsController;
  gifts.ShowFunGunsChestCloseInterstitial();
  gifts.ReportFunGunsChestTaken();
  // Comes last because it destroys the chest's node.
  SetReceived();
}

}  // namespace world
