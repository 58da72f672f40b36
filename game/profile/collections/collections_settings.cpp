/*
 * Names the fields of the collection settings for the archive, checks them and answers lookups in
 * them. The lookups take the first match in the order of the lists and fall back to null, to the
 * unit itself or to one step where nothing matches.
 */
#include "game/profile/collections/collections_settings.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/text/word_ids.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(profile::CollectionsSettings);

namespace profile {

void CollectionsContentTypeCompletionOverrideData::Fields(engine::Archive& a) {
  a("Type", Type)("MaxProgress", MaxProgress);
}
void CollectionsItemCompletionOverrideData::Fields(engine::Archive& a) {
  // Item may be absent because an override is for either an item or a unit.
  a("Item", Item, engine::MayBeMissing)("Unit", Unit)("MaxProgress", MaxProgress);
}
void CollectionsContentTypeDesignData::Fields(engine::Archive& a) {
  a("Type", Type)("Title", Title)("TipText", TipText)("Icon", Icon);
}
void CollectionsItemObjectsChainData::Fields(engine::Archive& a) { a("Items", Items)("Units", Units); }
void CollectionsUnitNameData::Fields(engine::Archive& a) { a("Unit", Unit)("Name", Name)("Others", Others); }
void CollectionsTitleData::Fields(engine::Archive& a) { a("Progress", Progress)("Name", Name)("Icon", Icon); }

void CollectionsSettings::Fields(engine::Archive& a) {
  a("ItemTokenReward", ItemTokenReward, engine::AtLeast(0))("MultiProgressItemTokenReward",
                                                            MultiProgressItemTokenReward, engine::AtLeast(0));
  a("TypeOverrides", TypeOverrides)("Overrides", Overrides)("Designs", Designs)("IgnoreItems", IgnoreItems);
  a("IgnoreUnits", IgnoreUnits)("IgnoreSkins", IgnoreSkins)("ItemObjectsChain", ItemObjectsChain);
  a("Titles", Titles)("CharactersCatalogs", CharactersCatalogs)("UnitNames", UnitNames);
}

// Reports what is wrong and changes nothing. CollectionsProvider::GetTitle counts on both rules
// for Titles: it starts from the first one and lets later open ones replace it.
void CollectionsSettings::Check(const std::function<void(std::string)>& report) const {
  if (Titles.empty()) report("Titles is empty");
  if (!std::ranges::is_sorted(Titles, {}, &CollectionsTitleData::Progress)) report("Titles are not in order");
  // Skin is taken as the last type. One added after it in the enum would go unchecked until this
  // bound moves.
  for (int type = 0; type <= int(CollectionsContentType::Skin); ++type) {
    if (!TryGetDesign(CollectionsContentType(type)))
      report("Designs lack " + engine::NameOf(CollectionsContentType(type)));
  }
}

int CollectionsSettings::GetItemTokenReward(int maxProgress) const {
  // With the defaults, an entry of one step pays 25, and one of 10 steps pays 5 for each, 50 in
  // all.
  return maxProgress < 2 ? ItemTokenReward : MultiProgressItemTokenReward;
}

// The pointer leads into Designs and holds as long as that list is not changed.
const CollectionsContentTypeDesignData* CollectionsSettings::TryGetDesign(CollectionsContentType type) const {
  auto found = std::ranges::find(Designs, type, &CollectionsContentTypeDesignData::Type);
  return found == Designs.end() ? nullptr : &*found;
}
const CollectionsItemObjectsChainData* CollectionsSettings::TryGetItemObjectChain(
    const state::ItemObject* item) const {
  // If an item stands in several chains, the first one counts.
  auto found = std::ranges::find_if(
      ItemObjectsChain, [item](auto& chain) { return std::ranges::count(chain.Items, item) > 0; });
  return found == ItemObjectsChain.end() ? nullptr : &*found;
}

const core::UnitSettings& CollectionsSettings::PicturedAs(const core::UnitSettings& unit) const {
  // Searches the look-alikes alone, so a unit that others are pictured as comes back as itself.
  // Unit must be set in each record that has Others.
  auto found = std::ranges::find_if(
      UnitNames, [&unit](const auto& each) { return std::ranges::count(each.Others, &unit) > 0; });
  return found == UnitNames.end() ? unit : *found->Unit;
}

int CollectionsSettings::GetMaxProgress(CollectionsContentType type) const {
  auto whole = std::ranges::find(TypeOverrides, type, &CollectionsContentTypeCompletionOverrideData::Type);
  // A type without an override is complete after one step.
  return whole == TypeOverrides.end() ? 1 : whole->MaxProgress;
}
// An own override goes before that of the type: with 3 for the item and 10 for its type the answer
// is 3, without the first it is 10, and without both it is 1.
int CollectionsSettings::GetMaxProgress(const state::ItemObject& item, CollectionsContentType type) const {
  auto own = std::ranges::find(Overrides, &item, &CollectionsItemCompletionOverrideData::Item);
  // Overrides for units have a null Item, which can't equal the address of a real one.
  return own == Overrides.end() ? GetMaxProgress(type) : own->MaxProgress;
}
int CollectionsSettings::GetMaxProgress(const core::UnitSettings& unit, CollectionsContentType type) const {
  auto own = std::ranges::find(Overrides, &unit, &CollectionsItemCompletionOverrideData::Unit);
  return own == Overrides.end() ? GetMaxProgress(type) : own->MaxProgress;
}

}  // namespace profile
