/*
 * Builds the names under which adverts are requested, one method for each occasion. Each passes
 * its values to Format with a Placement pattern; the values go in by position, so their order in
 * the braces has to fit the pattern. Menus and mini games are put in by name, through the helper
 * Name, and products by their key.
 */
#include "game/core/adverts_placements.h"

#include "game/core/composite_format.h"
#include "game/core/word_ids.h"
#include "game/shop/shop_data.h"
#include "game/state/items.h"

namespace core {
namespace {

// Empty for a number without a name.
template <class E>
std::string Name(E value) {
  // A value outside the enum is no error: MenuType(99) gives an empty name and so the placement
  // "menu_hide_".
  const std::string* name = NamesOf(value).Find(int(value));
  return name ? *name : std::string();
}

}  // namespace

std::string AdvertsPlacements::QuestSkipPlacement(const std::string& item, int targetCount) {
  return Format(PlacementQuestSkip, {item, targetCount});
}
std::string AdvertsPlacements::RentPlacement(const std::string& item) {
  return Format(PlacementRent, {item});
}
std::string AdvertsPlacements::RentAdOfferPlacement(const std::string& source, const std::string& item) {
  // The source comes before the item; both are strings, so the compiler would not notice a swap.
  return Format(PlacementRentAdOffer, {source, item});
}
std::string AdvertsPlacements::RentInventoryPlacement(const std::string& item) {
  return Format(PlacementRentInventory, {item});
}
std::string AdvertsPlacements::SpawnWidgetPlacement(const std::string& item) {
  return Format(PlacementSpawnWidget, {item});
}
std::string AdvertsPlacements::SpawnListPlacement(const std::string& item) {
  return Format(PlacementSpawnList, {item});
}
std::string AdvertsPlacements::RentProlongationPlacement(const std::string& item, bool isSplash) {
  // The splash takes the offer pattern, so "car" becomes "prol_offer_car"; otherwise the mini
  // pattern is used.
  return Format(isSplash ? PlacementProlongationOffer : PlacementProlongationMini, {item});
}
std::string AdvertsPlacements::CancelMiniOrder(const std::string& miniGame) {
  return Format(PlacementCancelMiniOrder, {miniGame});
}
std::string AdvertsPlacements::AmmoReloadPlacement(const state::PurchasableObject& entry) {
  // An entry without an item leaves the name empty but still gives its count. For light ammo with
  // a count of 60 the result is "reload_ammo_light_60".
  return Format(PlacementAmmo, {entry.item ? engine::NameOf(entry.item->itemNameID) : "", entry.count});
}
std::string AdvertsPlacements::PurchaseProductPlacement(const shop::ProductItemData& product) {
  return Format(PlacementPurchase, {product.Key()});
}
std::string AdvertsPlacements::UnlockProductPlacement(const shop::ProductItemData& product) {
  return Format(PlacementUnlock, {product.Key()});
}
std::string AdvertsPlacements::MenuPlacement(MenuType menu) {
  return Format(PlacementMenuHide, {Name(menu)});
}
std::string AdvertsPlacements::Vote(const std::string& id, int clicks) {
  return Format(PlacementVote, {id, clicks});
}
std::string AdvertsPlacements::MiniGameRewardMultiply(MiniGameType type) {
  // The name is part of the finished string: Taxi gives "mini_rewards_multiply_Taxi", so renaming
  // the value in the name table changes the placement as well.
  return Format(PlacementMiniGameMultiply, {Name(type)});
}
std::string AdvertsPlacements::MiniGameRewardsScreenClosed(MiniGameType type) {
  return Format(PlacementMiniGameScreenClosed, {Name(type)});
}
std::string AdvertsPlacements::MiniGameRewardUnlocker(MiniGameType type) {
  return Format(PlacementMiniGameUnlocker, {Name(type)});
}

}  // namespace core
