#pragma once
// The skins of weapons and vehicles: which the player owns, and which each item wears.
//
//   if (const ItemSkinPattern* pattern = skins.GetEquipped(car)) ...
//   skins.RequestPicker(car, "hud");  // opens the row of its patterns

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/skins/items/item_skin.h"
#include "game/state/storage/storage.h"

namespace skins {

struct ItemSkinsStorage;
struct OwnedItemSkinData;

class ItemSkinsProvider : public engine::Tracked {
 public:
  ItemSkinsProvider(state::Storage<ItemSkinsStorage>& storage, ItemSkinsConfig* config);

  engine::Event<ItemSkin> OnSkinAddedEvent;
  engine::Event<state::ItemObject*> OnEquippedChangedEvent;
  engine::Event<state::ItemObject*> OnSeenChangedEvent;
  // The text says where it was asked for.
  engine::Event<state::ItemObject*, const std::string&> OnPickerRequestedEvent;
  engine::Event<ItemSkin, const std::string&> OnPickerEquippedEvent;
  engine::Event<> OnEnabledChangedEvent;

  // While they are switched off nobody wears any; what is owned and worn stays saved.
  bool Enabled() const;
  void PollEnabled();  // once a frame: raises OnEnabledChangedEvent
  bool HasSkins(const state::ItemObject* item) const;
  std::function<bool()> UiHiddenCheck;  // keeps all that is about skins off the display
  bool UiHidden() const { return UiHiddenCheck && UiHiddenCheck(); }
  bool ShowsSkinButton(const state::ItemObject* item) const { return HasSkins(item) && !UiHidden(); }

  const ItemSkinsConfig& Config() const { return _config; }
  state::ItemObject* GetItem(int id) const;
  const OwnedItemSkinData* FindOwned(int itemId, const std::string& patternId) const;
  bool IsOwned(const state::ItemObject* item, const ItemSkinPattern* pattern) const;
  const ItemSkinPattern* GetEquipped(const state::ItemObject* item) const;  // null: it looks as it was made
  const ItemSkinPattern* GetRarestOwned(const state::ItemObject* item) const;  // null when there is none
  // In the order in which they came.
  std::vector<const ItemSkinPattern*> GetOwnedPatterns(const state::ItemObject* item) const;

  int TotalSkins() const;
  int OwnedSkins() const;
  bool HasUnownedSkins() const { return OwnedSkins() < TotalSkins(); }
  int GetOwnedCount(const state::ItemObject* item) const;
  int GetTotalCount(const state::ItemObject* item) const;

  bool HasUnseen(const state::ItemObject* item) const;
  bool IsSeen(const state::ItemObject* item, const ItemSkinPattern* pattern) const;
  void MarkSeen(state::ItemObject* item);

  // Null takes its skin off. Nothing happens when he does not own the pattern.
  void Equip(state::ItemObject* item, const ItemSkinPattern* pattern);
  // False when it cannot be had or is owned. Whoever calls it writes the record and then calls NotifySkinAdded.
  bool AddOwnedWithoutSave(state::ItemObject* item, const ItemSkinPattern* pattern);
  void NotifySkinAdded(state::ItemObject* item, const ItemSkinPattern* pattern) {
    OnSkinAddedEvent({item, pattern});
  }
  void RequestPicker(state::ItemObject* item, const std::string& source) {
    OnPickerRequestedEvent(item, source);
  }
  void NotifyPickerEquipped(state::ItemObject* item, const ItemSkinPattern* pattern,
                            const std::string& source) {
    OnPickerEquippedEvent({item, pattern}, source);
  }

  // For developers. Adds up to so many skins, of this item or of all (null), and says how many.
  int DebugUnlock(state::ItemObject* item, int count);
  void DebugLockAll();

 private:
  void OnLoaded() { _ownedCount.reset(); }

  state::Storage<ItemSkinsStorage>& _storage;
  const ItemSkinsConfig& _config;
  std::vector<state::ItemObject*> _items;  // of the pool, each once
  std::optional<bool> _lastEnabled;
  mutable std::optional<int> _ownedCount;  // of so many rows
  mutable size_t _countedEntries = 0;
};

}  // namespace skins
