/*
 * Fills the record from the slots before a save, and the slots from the record after a load. While
 * the slots are being rebuilt a save must not touch the record, since half an inventory would
 * overwrite the whole one. Such a save is noted and asked for again once the rebuild is over.
 */
#include "game/state/inventory/inventory_loader.h"

#include <exception>
#include <unordered_map>
#include <utility>
#include <vector>

#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"

namespace state {

void InventoryLoader::AddListeners() {
  _storage.OnBeforeSaveEvent.Add(this, &InventoryLoader::Serialize);
  _storage.OnUpdateAfterLoadingEvent.Add(this, &InventoryLoader::Deserialize);
}
void InventoryLoader::RemoveListeners() {
  _storage.OnBeforeSaveEvent.Remove(this, &InventoryLoader::Serialize);
  _storage.OnUpdateAfterLoadingEvent.Remove(this, &InventoryLoader::Deserialize);
}

void InventoryLoader::Serialize() {
  // The record still holds everything, the inventory does not yet.
  if (_isRebuilding) {
    _savedMeanwhile = true;
    return;
  }
  // Only the amounts are emptied; the default item and the rewarded series stay in the record.
  _storage.GetData().Clear();
  for (const auto& slot : _settings.inventory->GetItems()) {
    // Of 5 pieces with 2 lent, 3 are written.
    if (!slot->IsTemporary()) _storage.GetData().IncrementAmount(slot->Item->id, slot->Owned());
  }
  OnSerialize(_storage.GetData());
}

void InventoryLoader::Deserialize() {
  std::exception_ptr error;
  _isRebuilding = true;
  _savedMeanwhile = false;
  try {
    Rebuild();
  } catch (...) {
    error = std::current_exception();
  }
  _isRebuilding = false;
  // This comes after the flag is lowered, or Serialize would turn the new save away too. It also
  // comes before the rethrow, so an error does not lose the request.
  if (_savedMeanwhile) _storage.RequestFlush();  // what listeners have changed
  if (error) std::rethrow_exception(error);

  ChooseDefaultItem();
  OnDeserialize(_storage.GetData());
  int defaultItemId = _storage.GetData().defaultItemId;
  if (ItemObject* item = defaultItemId >= 1 ? _settings.GetById(defaultItemId) : nullptr)
    _settings.inventory->Show(item);
}

// An error of a listener comes out at the end: the next save writes what is in the inventory, so everything
// must get there.
void InventoryLoader::Rebuild() {
  // Nobody hears of a removal here; listeners get only the loaded news that follows.
  _settings.inventory->Clear(false);
  InventoryDictionary& owned = _storage.GetData().inventory;
  for (const ItemAmount& start : _settings.defaultItems) {
    if (start.item) owned.Add(start.item->id, start.amount);
  }

  std::unordered_map<int, ItemObject*> items;
  for (ItemObject* item : _settings.allItems) {
    if (item) items.emplace(item->id, item);
  }
  std::exception_ptr error;
  // A copy, because listeners called by LoadItem may change the record during the walk.
  std::vector<std::pair<int, int>> entries(owned.begin(), owned.end());
  for (auto [id, amount] : entries) {
    const auto item = items.find(id);
    // An id without an item gets no slot, so the next Serialize drops it from the record.
    if (item == items.end()) continue;
    try {
      _settings.inventory->LoadItem(item->second, amount);
    } catch (...) {
      if (!error) error = std::current_exception();
    }
  }
  if (error) std::rethrow_exception(error);
}

// The item in hand must be one that is owned.
void InventoryLoader::ChooseDefaultItem() {
  InventoryData& data = _storage.GetData();
  if (data.inventory.Contains(data.defaultItemId)) return;
  for (const auto& slot : _settings.inventory->GetItems()) {
    // The first in slot order wins. When there is none, the stored id stays as it was.
    if (slot->Item->isFirstPersonItem) return data.SetDefaultItem(slot->Item->id);
  }
}

}  // namespace state
