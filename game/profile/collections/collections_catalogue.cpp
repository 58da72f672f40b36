/*
 * Gathers items, units and skins into one flat list of entries, and later finds what stands behind
 * an entry. Entries hold ids and names, not pointers, so each lookup searches the game's lists
 * again and gives null or an empty value when nothing matches. Chains keep the list free of
 * repeated items, IsSame does so for units and skins. Nothing is cached: the catalogue holds only
 * the references and pointers of Links, which must outlive it.
 */
#include "game/profile/collections/collections_catalogue.h"

#include <algorithm>

#include "game/core/catalogues/catalogues.h"
#include "game/core/text/ln.h"
#include "game/minigames/rampage/invasions_settings.h"
#include "game/minigames/rampage/rampage_settings.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"

namespace profile {

using Type = CollectionsContentType;

bool CollectionsCatalogue::IsItemObjectType(Type type) {
  return type == Type::Vehicle || type == Type::Weapon || type == Type::MemeCard;
}

// Whatever is neither vehicle nor weapon is tested as a meme card, so a type that isn't an item
// type must not be passed.
static bool IsOfType(const state::ItemObject* item, Type type) {
  return type == Type::Vehicle  ? dynamic_cast<const state::VehicleObject*>(item) != nullptr
         : type == Type::Weapon ? dynamic_cast<const state::WeaponObject*>(item) != nullptr
                                : dynamic_cast<const state::MemeCardObject*>(item) != nullptr;
}

std::vector<CollectionsContentItemData> CollectionsCatalogue::AllContent() const {
  std::vector<Entry> all;
  for (Type type : {Type::Vehicle, Type::Weapon, Type::MemeCard}) AddItems(type, all);
  for (Type type : {Type::RampageBoss, Type::Npc, Type::InvasionBoss}) AddUnits(type, all);
  AddSkins(all);
  return all;
}

// Of a chain only the first.
void CollectionsCatalogue::AddItems(Type type, std::vector<Entry>& all) const {
  // Holds the chains that already have their entry. With the items A, B and C, of which A and C
  // share a chain, the list gets A and B. The first is the one that comes first in allItems,
  // whatever its position in the chain. Ignored items are passed over before that, so they don't
  // use up their chain.
  std::vector<const CollectionsItemObjectsChainData*> chains;
  for (const state::ItemObject* item : _links.items.allItems) {
    if (!IsOfType(item, type) || std::ranges::count(_links.settings.IgnoreItems, item)) continue;
    const CollectionsItemObjectsChainData* chain = _links.settings.TryGetItemObjectChain(item);
    if (chain && std::ranges::count(chains, chain)) continue;
    if (chain) chains.push_back(chain);
    all.push_back(
        {.maxProgress = _links.settings.GetMaxProgress(*item, type), .type = type, .itemId = item->id});
  }
}

std::string CollectionsCatalogue::NameOf(const core::UnitSettings& unit) const {
  return _links.mapper.AdjustUnitName(unit.Key());
}
// The one source of units for both the list and the lookup. It knows nothing of IgnoreUnits, so
// GetUnitSettings still finds a unit that AddUnits leaves out. Item types and skins get an empty
// list, as does a mode whose settings are null.
std::vector<core::UnitSettings*> CollectionsCatalogue::UnitsOf(Type type) const {
  std::vector<core::UnitSettings*> units;
  if (type == Type::RampageBoss && _links.rampage && _links.rampage->Data) {
    for (const minigames::RampageLevel& level : _links.rampage->Data->Levels)
      units.push_back(level.boss.unit);
  }
  if (type == Type::Npc) {
    for (const core::CharactersCatalog* catalogue : _links.settings.CharactersCatalogs) {
      for (const core::CharacterInfo& person : catalogue->All()) units.push_back(person.npc);
    }
  }
  if (type == Type::InvasionBoss && _links.invasions) units = _links.invasions->AllBosses;
  // A level or a person may come without a unit, and the callers dereference each pointer they
  // get.
  std::erase(units, nullptr);
  return units;
}
void CollectionsCatalogue::AddUnits(Type type, std::vector<Entry>& all) const {
  for (const core::UnitSettings* unit : UnitsOf(type)) {
    if (std::ranges::count(_links.settings.IgnoreUnits, unit)) continue;
    const Entry entry{
        .maxProgress = _links.settings.GetMaxProgress(*unit, type), .type = type, .unitName = NameOf(*unit)};
    // Entries know a unit by its adjusted name, so two units whose names come out equal share one
    // entry. GetUnitSettings then gives the first of them.
    if (std::ranges::none_of(all, [&](const Entry& each) { return each.IsSame(entry); }))
      all.push_back(entry);
  }
}

// Kits first; then what belongs to none, or to several.
void CollectionsCatalogue::AddSkins(std::vector<Entry>& all) const {
  auto add = [&](const engine::Asset* skin, const std::string& id) {
    const Entry entry{.type = Type::Skin, .skinId = id};
    // A skin without an id can't be found again from its entry, so it gets none.
    if (!id.empty() && !std::ranges::count(_links.settings.IgnoreSkins, skin) &&
        std::ranges::none_of(all, [&](const Entry& each) { return each.IsSame(entry); }))
      all.push_back(entry);
  };
  for (const skins::SkinKit* kit : _links.skins.allKits) add(kit, kit->ID());
  for (const skins::SkinElement* skin : _links.skins.allSkins) {
    ptrdiff_t uses = 0;
    for (const skins::SkinKit* kit : _links.skins.allKits) uses += std::ranges::count(kit->elements, skin);
    // An element used exactly once is covered by its kit's entry. Boots in kit A alone count 1 and
    // are left out; a hat in A and B counts 2 and a scarf in no kit counts 0, so both get entries
    // of their own.
    if (uses != 1) add(skin, skin->ID());
  }
}

state::ItemObject* CollectionsCatalogue::GetItemObject(const Entry& entry) const {
  // For units and skins itemId means nothing, so the type is checked before the search.
  return IsItemObjectType(entry.type) ? _links.items.GetById(entry.itemId) : nullptr;
}
core::UnitSettings* CollectionsCatalogue::GetUnitSettings(const Entry& entry) const {
  const std::vector<core::UnitSettings*> units = UnitsOf(entry.type);
  auto found = std::ranges::find_if(
      units, [&](const core::UnitSettings* unit) { return NameOf(*unit) == entry.unitName; });
  return found == units.end() ? nullptr : *found;
}

template <class T>
static T* FindById(const std::vector<T*>& all, const std::string& id) {
  // Takes the first match; an id that is no longer in the list gives null.
  auto found = std::ranges::find_if(all, [&](const T* each) { return each->ID() == id; });
  return found == all.end() ? nullptr : *found;
}
std::vector<const engine::Asset*> CollectionsCatalogue::GetSkinElements(const Entry& entry) const {
  // Kits are searched first, so if a kit and a single element had the same id, the kit would win.
  // A kit gives all its elements, a single skin just itself.
  if (const skins::SkinKit* kit = FindById(_links.skins.allKits, entry.skinId))
    return {kit->elements.begin(), kit->elements.end()};
  if (const skins::SkinElement* skin = FindById(_links.skins.allSkins, entry.skinId)) return {skin};
  return {};
}

// Outfits bear the names of the items that bring them.
static const state::ItemObject* ItemOfSkin(const CollectionsContentItemData& entry,
                                           const skins::SkinServiceData& skins,
                                           const state::InventoryMapperProvider& mapper) {
  if (const skins::SkinKit* kit = FindById(skins.allKits, entry.skinId)) return kit->item;
  const skins::SkinElement* skin = FindById(skins.allSkins, entry.skinId);
  return skin ? mapper.GetSkinObjectBySkinContent(skin) : nullptr;
}

std::string CollectionsCatalogue::GetTitle(const Entry& entry) const {
  // A filled unitName marks the entry of a unit. Its title comes from the settings' own table, and
  // a unit without a row there has an empty one.
  if (!entry.unitName.empty()) {
    auto named =
        std::ranges::find(_links.settings.UnitNames, GetUnitSettings(entry), &CollectionsUnitNameData::Unit);
    return named == _links.settings.UnitNames.end() ? std::string() : core::Ln::Get(named->Name);
  }
  const state::ItemObject* item =
      entry.type == Type::Skin ? ItemOfSkin(entry, _links.skins, _links.mapper) : GetItemObject(entry);
  return item ? item->GetNameTranslation() : std::string();
}
core::IconSource CollectionsCatalogue::GetIcon(const Entry& entry) const {
  // Null for units and skins, which therefore fall through to the cases below.
  if (const state::ItemObject* item = GetItemObject(entry)) return item->Icon();
  if (entry.type != Type::Skin) {
    const core::UnitSettings* unit = GetUnitSettings(entry);
    return unit ? core::IconSource(unit->IconReference) : core::IconSource();
  }
  // A kit shows its own icon, while its title comes from its item. A single skin takes both from
  // the item that brings it.
  if (const skins::SkinKit* kit = FindById(_links.skins.allKits, entry.skinId)) return kit->Icon();
  const state::ItemObject* item = ItemOfSkin(entry, _links.skins, _links.mapper);
  return item ? item->Icon() : core::IconSource();
}

state::ItemObject* CollectionsCatalogue::TryBridgeUnitToItem(const core::UnitSettings& unit) const {
  for (const CollectionsItemObjectsChainData& chain : _links.settings.ItemObjectsChain) {
    // Units and Items belong together by position. With the units u0, u1, u2 and the items i0, i1,
    // the unit u1 gives i1, but u2 has no partner and the search goes on in the next chain. For a
    // unit that isn't in the chain, i equals Units.size() and fails the first test.
    const size_t i = size_t(std::ranges::find(chain.Units, &unit) - chain.Units.begin());
    if (i < chain.Units.size() && i < chain.Items.size()) return chain.Items[i];
  }
  return nullptr;
}

}  // namespace profile
