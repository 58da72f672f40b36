#include "game/skins/items/item_skins_provider.h"

#include <algorithm>

#include "engine/base/errors.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/config/config_provider.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/item_skins_storage.h"
#include "game/state/inventory/items.h"

namespace skins {
namespace {

const ItemSkinsConfig& Checked(const ItemSkinsConfig* config) {
  if (!config) throw engine::NullReference("The skins of weapons and vehicles have no settings.");
  return *config;
}

}  // namespace

ItemSkinsProvider::ItemSkinsProvider(state::Storage<ItemSkinsStorage>& storage, ItemSkinsConfig* config)
    : _storage(storage), _config(Checked(config)) {
  for (const ItemSkinPoolEntry& entry : _config.pool) {
    if (!entry.item) continue;
    std::erase_if(_items, [&](const state::ItemObject* item) { return item->id == entry.item->id; });
    _items.push_back(entry.item);
  }
  _storage.OnLoadedEvent.Add(this, &ItemSkinsProvider::OnLoaded);
}

bool ItemSkinsProvider::Enabled() const {
  const core::Config* config = core::ConfigProvider::Config;
  return _config.enabledByDefault && (!config || config->SkinGachaEnabled);
}

void ItemSkinsProvider::PollEnabled() {
  const bool isEnabled = Enabled();
  if (_lastEnabled == isEnabled) return;
  const bool isFirst = !_lastEnabled;
  _lastEnabled = isEnabled;
  if (!isFirst) OnEnabledChangedEvent();
}

bool ItemSkinsProvider::HasSkins(const state::ItemObject* item) const {
  return Enabled() && _config.TryGetEntry(item);
}

state::ItemObject* ItemSkinsProvider::GetItem(int id) const {
  for (state::ItemObject* item : _items) {
    if (item->id == id) return item;
  }
  return nullptr;
}

const OwnedItemSkinData* ItemSkinsProvider::FindOwned(int itemId, const std::string& patternId) const {
  for (const OwnedItemSkinData& row : _storage.GetData().owned) {
    if (row.itemId == itemId && row.patternId == patternId) return &row;
  }
  return nullptr;
}
bool ItemSkinsProvider::IsOwned(const state::ItemObject* item, const ItemSkinPattern* pattern) const {
  return item && pattern && FindOwned(item->id, pattern->id);
}

const ItemSkinPattern* ItemSkinsProvider::GetEquipped(const state::ItemObject* item) const {
  if (!item || !Enabled()) return nullptr;
  for (const EquippedItemSkinData& row : _storage.GetData().equipped) {
    if (row.itemId != item->id) continue;
    const ItemSkinPattern* pattern = _config.GetPattern(row.patternId);
    return IsOwned(item, pattern) ? pattern : nullptr;
  }
  return nullptr;
}

const ItemSkinPattern* ItemSkinsProvider::GetRarestOwned(const state::ItemObject* item) const {
  if (!Enabled()) return nullptr;
  const ItemSkinPattern* rarest = nullptr;
  for (const ItemSkinPattern* pattern : GetOwnedPatterns(item)) {
    if (!rarest || pattern->rarity > rarest->rarity) rarest = pattern;
  }
  return rarest;
}

std::vector<const ItemSkinPattern*> ItemSkinsProvider::GetOwnedPatterns(const state::ItemObject* item) const {
  std::vector<const ItemSkinPattern*> patterns;
  if (!item) return patterns;
  for (const OwnedItemSkinData& row : _storage.GetData().owned) {
    const ItemSkinPattern* pattern = row.itemId == item->id ? _config.GetPattern(row.patternId) : nullptr;
    if (pattern) patterns.push_back(pattern);
  }
  return patterns;
}

int ItemSkinsProvider::TotalSkins() const { return int(_config.pool.size() * _config.patterns.size()); }

// Counted anew when there are other rows: it is asked for in every frame.
int ItemSkinsProvider::OwnedSkins() const {
  const std::vector<OwnedItemSkinData>& owned = _storage.GetData().owned;
  if (!_ownedCount || _countedEntries != owned.size()) {
    _ownedCount = int(std::ranges::count_if(owned, [&](const OwnedItemSkinData& row) {
      return GetItem(row.itemId) && _config.GetPattern(row.patternId);
    }));
    _countedEntries = owned.size();
  }
  return *_ownedCount;
}

int ItemSkinsProvider::GetOwnedCount(const state::ItemObject* item) const {
  return int(GetOwnedPatterns(item).size());
}
int ItemSkinsProvider::GetTotalCount(const state::ItemObject* item) const {
  return HasSkins(item) ? int(_config.patterns.size()) : 0;
}

bool ItemSkinsProvider::HasUnseen(const state::ItemObject* item) const {
  return item && std::ranges::any_of(_storage.GetData().owned, [&](const OwnedItemSkinData& row) {
           return row.itemId == item->id && !row.seen;
         });
}
bool ItemSkinsProvider::IsSeen(const state::ItemObject* item, const ItemSkinPattern* pattern) const {
  const OwnedItemSkinData* row = item && pattern ? FindOwned(item->id, pattern->id) : nullptr;
  return !row || row->seen;
}
void ItemSkinsProvider::MarkSeen(state::ItemObject* item) {
  if (!HasUnseen(item)) return;
  for (OwnedItemSkinData& row : _storage.GetData().owned) row.seen |= row.itemId == item->id;
  _storage.RequestFlush();
  OnSeenChangedEvent(item);
}

void ItemSkinsProvider::Equip(state::ItemObject* item, const ItemSkinPattern* pattern) {
  if (!item || (pattern && !IsOwned(item, pattern)) || pattern == GetEquipped(item)) return;
  std::vector<EquippedItemSkinData>& equipped = _storage.GetData().equipped;
  std::erase_if(equipped, [&](const EquippedItemSkinData& row) { return row.itemId == item->id; });
  if (pattern) equipped.push_back({item->id, pattern->id});
  _storage.RequestFlush();
  OnEquippedChangedEvent(item);
}

bool ItemSkinsProvider::AddOwnedWithoutSave(state::ItemObject* item, const ItemSkinPattern* pattern) {
  if (!item || !pattern || IsOwned(item, pattern)) return false;
  _storage.GetData().owned.push_back({item->id, pattern->id, false});
  return true;
}

int ItemSkinsProvider::DebugUnlock(state::ItemObject* only, int count) {
  std::vector<ItemSkin> candidates;
  for (const ItemSkinPoolEntry& entry : _config.pool) {
    if (!entry.item || (only && entry.item != only)) continue;
    for (const ItemSkinPattern& pattern : _config.patterns) {
      if (!IsOwned(entry.item, &pattern)) candidates.push_back({entry.item, &pattern});
    }
  }
  if (count < int(candidates.size())) {
    for (int i = 0; i < count; ++i)
      std::swap(candidates[size_t(i)],
                candidates[size_t(engine::TheRandom().Range(i, int(candidates.size())))]);
    candidates.resize(size_t(std::max(count, 0)));
  }
  if (candidates.empty()) return 0;
  std::vector<ItemSkin> lastOfEach;
  for (const ItemSkin& skin : candidates) {
    AddOwnedWithoutSave(skin.Item, skin.Pattern);
    auto same = std::ranges::find(lastOfEach, skin.Item, &ItemSkin::Item);
    if (same == lastOfEach.end()) {
      lastOfEach.push_back(skin);
    } else {
      *same = skin;
    }
  }
  _storage.Flush();
  for (const ItemSkin& skin : lastOfEach) OnSkinAddedEvent(skin);
  return int(candidates.size());
}

void ItemSkinsProvider::DebugLockAll() {
  _storage.GetData().owned.clear();
  _storage.GetData().equipped.clear();
  _storage.Flush();
  for (state::ItemObject* item : std::vector(_items)) {
    OnEquippedChangedEvent(item);
    OnSeenChangedEvent(item);
  }
}

}  // namespace skins
