#include "game/profile/collections_storage.h"

#include <utility>

namespace profile {

using Entry = CollectionsContentItemData;

template <class Is>
static Entry* FindValid(std::vector<Entry>& items, const Is& is) {
  auto found = std::ranges::find_if(items, [&](const Entry& entry) { return entry.Valid() && is(entry); });
  return found == items.end() ? nullptr : &*found;
}

Entry* CollectionsStorage::FindItem(int itemId) {
  return FindValid(Items, [&](const Entry& entry) { return itemId >= 0 && entry.itemId == itemId; });
}
Entry* CollectionsStorage::FindSkin(const std::string& skinId) {
  return FindValid(Items, [&](const Entry& entry) {
    return entry.type == CollectionsContentType::Skin && entry.skinId == skinId;
  });
}
Entry* CollectionsStorage::FindUnit(const std::string& unitName) {
  return FindValid(Items,
                   [&](const Entry& entry) { return !unitName.empty() && entry.unitName == unitName; });
}

std::string CollectionsUnitRenames::Rename(std::string unitName) {
  static const std::pair<std::string, std::string> kRenames[] = {
      {"Girl_AfroStripper", "Girl_AfroParty"}, {"Girl_FoxStripper", "Girl_FoxCostume"},
      {"Girl_Hotty", "Girl_Trendy"},           {"Man_Rasta", "Man_Dreadlocks"},
      {"Man_Russian", "Man_Tracksuit"},        {"Man_Mexican", "Man_Poncho"},
      {"DrunkStatic", "DizzyStatic"}};
  for (auto& [before, after] : kRenames) {
    for (size_t at = unitName.find(before); at != std::string::npos;
         at = unitName.find(before, at + after.size()))
      unitName.replace(at, before.size(), after);
  }
  return unitName;
}

// Where both names are there already, the one that is further on stays.
bool CollectionsUnitRenames::Apply(CollectionsStorage& book) {
  bool hasChanged = false;
  for (size_t i = book.Items.size(); i-- > 0;) {
    Entry& entry = book.Items[i];
    const std::string name = Rename(entry.unitName);
    if (name == entry.unitName) continue;
    hasChanged = true;
    auto other = std::ranges::find_if(book.Items, [&](const Entry& each) {
      return &each != &entry && each.type == entry.type && each.unitName == name;
    });
    if (other != book.Items.end() && other->progress >= entry.progress) {
      book.Items.erase(book.Items.begin() + ptrdiff_t(i));
      continue;
    }
    entry.unitName = name;
    if (other == book.Items.end()) continue;
    if (other < book.Items.begin() + ptrdiff_t(i)) --i;
    book.Items.erase(other);
  }
  return hasChanged;
}

}  // namespace profile
