#pragma once
// Writes the inventory once the player has stopped shooting for a while, and not at every shot. What he gains is
// written soon: a coin that he takes back is money.

#include "engine/async/routine.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace state {
struct InventoryData;
class InventorySlot;
}  // namespace state

namespace weapons {

class ItemManager;
class ItemSettings;
class PlayerWeaponObserver;

class WeaponSavingHandler : public engine::Tracked {
 public:
  WeaponSavingHandler(PlayerWeaponObserver& observer, ItemManager& itemManager,
                      state::InventoryMachine& inventoryMachine,
                      state::Storage<state::InventoryData>& storage, core::ICoroutineHandler& routines);
  void WriteWhatWaits();
  // Before the item manager stops listening, which adds the weapon in hand to the record.
  void RemoveListeners() { WriteWhatWaits(); }
  void Dispose();

 private:
  void OnWeaponShooted(state::WeaponObject& weapon);
  void OnWeaponChanged(ItemSettings* settings);
  void OnAmountChanged(state::InventorySlot& slot, int delta);
  engine::Routine SaveTimer();

  engine::Ref<PlayerWeaponObserver> _playerWeaponObserver;
  engine::Ref<ItemManager> _itemManager;
  state::InventoryMachine& _inventoryMachine;
  state::Storage<state::InventoryData>& _storage;
  core::ICoroutineHandler& _routines;
  float _timeCycle = 0;  // seconds until the write
  bool _isSaved = true;
  engine::RoutineHandle _saveTimerJob;
};

}  // namespace weapons
