#include "game/services/adverts/adverts_placements.h"

#include "game/core/text/composite_format.h"
#include "game/core/text/word_ids.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/items.h"

namespace services {
namespace {

// Empty for a number without a name.
template <class E>
std::string Name(E value) {
  const std::string* name = NamesOf(value).Find(int(value));
  return name ? *name : std::string();
}

}  // namespace

std::string AdvertsPlacements::QuestSkipPlacement(const std::string& item, int targetCount) {
  return core::Format(PlacementQuestSkip, {item, targetCount});
}
std::string AdvertsPlacements::RentPlacement(const std::string& item) {
  return core::Format(PlacementRent, {item});
}
std::string AdvertsPlacements::RentAdOfferPlacement(const std::string& source, const std::string& item) {
  return core::Format(PlacementRentAdOffer, {source, item});
}
std::string AdvertsPlacements::RentInventoryPlacement(const std::string& item) {
  return core::Format(PlacementRentInventory, {item});
}
std::string AdvertsPlacements::SpawnWidgetPlacement(const std::string& item) {
  return core::Format(PlacementSpawnWidget, {item});
}
std::string AdvertsPlacements::SpawnListPlacement(const std::string& item) {
  return core::Format(PlacementSpawnList, {item});
}
std::string AdvertsPlacements::RentProlongationPlacement(const std::string& item, bool isSplash) {
  return core::Format(isSplash ? PlacementProlongationOffer : PlacementProlongationMini, {item});
}
std::string AdvertsPlacements::CancelMiniOrder(const std::string& miniGame) {
  return core::Format(PlacementCancelMiniOrder, {miniGame});
}
std::string AdvertsPlacements::AmmoReloadPlacement(const state::PurchasableObject& entry) {
  return core::Format(PlacementAmmo, {entry.item ? engine::NameOf(entry.item->itemNameID) : "", entry.count});
}
std::string AdvertsPlacements::PurchaseProductPlacement(const shop::ProductItemData& product) {
  return core::Format(PlacementPurchase, {product.Key()});
}
std::string AdvertsPlacements::UnlockProductPlacement(const shop::ProductItemData& product) {
  return core::Format(PlacementUnlock, {product.Key()});
}
std::string AdvertsPlacements::MenuPlacement(core::MenuType menu) {
  return core::Format(PlacementMenuHide, {Name(menu)});
}
std::string AdvertsPlacements::Vote(const std::string& id, int clicks) {
  return core::Format(PlacementVote, {id, clicks});
}
std::string AdvertsPlacements::MiniGameRewardMultiply(core::MiniGameType type) {
  return core::Format(PlacementMiniGameMultiply, {Name(type)});
}
std::string AdvertsPlacements::MiniGameRewardsScreenClosed(core::MiniGameType type) {
  return core::Format(PlacementMiniGameScreenClosed, {Name(type)});
}
std::string AdvertsPlacements::MiniGameRewardUnlocker(core::MiniGameType type) {
  return core::Format(PlacementMiniGameUnlocker, {Name(type)});
}

}  // namespace services
