/*
 * Delays the write of the inventory while shots keep coming. A shot or a change of weapon sets
 * _timeCycle anew, and one coroutine, SaveTimer, counts it down and flushes the storage at the
 * end. _isSaved is false while that coroutine has a write pending, which keeps a second one from
 * being started. WriteWhatWaits cuts the wait short when the game is paused or the handler goes
 * away.
 */
#include "game/weapons/hud/weapon_saving_handler.h"

#include "game/player/camera/player_walking_camera.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/weapons/hud/player_weapon_observer.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/item_settings.h"

namespace weapons {

constexpr float kWaitTime = 0.1f;  // seconds

WeaponSavingHandler::WeaponSavingHandler(PlayerWeaponObserver& observer, ItemManager& itemManager,
                                         state::InventoryMachine& inventoryMachine,
                                         state::Storage<state::InventoryData>& storage,
                                         core::ICoroutineHandler& routines)
    : _playerWeaponObserver(observer),
      _itemManager(itemManager),
      _inventoryMachine(inventoryMachine),
      _storage(storage),
      _routines(routines) {
  observer.WeaponShooted.Add(this, &WeaponSavingHandler::OnWeaponShooted);
  itemManager.OnWeaponChangedEvent.Add(this, &WeaponSavingHandler::OnWeaponChanged);
  inventoryMachine.State.OnChangedEvent.Add(this, &WeaponSavingHandler::OnAmountChanged);
}

// Writes first, while everything is still connected. The inventory machine is held by plain
// reference and must outlive this handler; the observer and the item manager may be gone already,
// hence the checks.
void WeaponSavingHandler::Dispose() {
  WriteWhatWaits();
  _inventoryMachine.State.OnChangedEvent.Remove(this, &WeaponSavingHandler::OnAmountChanged);
  if (_playerWeaponObserver)
    _playerWeaponObserver->WeaponShooted.Remove(this, &WeaponSavingHandler::OnWeaponShooted);
  if (_itemManager) _itemManager->OnWeaponChangedEvent.Remove(this, &WeaponSavingHandler::OnWeaponChanged);
}

// Which one he holds is in the same record.
void WeaponSavingHandler::OnWeaponChanged(ItemSettings* settings) {
  // Null for an item that is not a weapon, so taking one of those in hand writes nothing. Nor does
  // a weapon that the record already names as the default.
  auto* weapon = dynamic_cast<state::WeaponObject*>(settings->item);
  if (weapon && weapon->id != _storage.GetData().defaultItemId) OnWeaponShooted(*weapon);
}

void WeaponSavingHandler::OnWeaponShooted(state::WeaponObject& weapon) {
  // A weapon that is not his to keep has nothing to save.
  if (!_inventoryMachine.HasPersistentItem(&weapon)) return;
  // Set again at every shot, which pushes a pending write back: with a cycle of 2 s and shots at 0
  // s and 1.5 s, the write comes after about 3.5 s.
  _timeCycle = weapon.AmmunitionSaveCylce;
  if (_isSaved) _saveTimerJob = _routines.StartCoroutine(SaveTimer());
}

// Only gains of ammunition count here. Rounds spent have a negative delta and are left to the
// timer.
void WeaponSavingHandler::OnAmountChanged(state::InventorySlot& slot, int delta) {
  if (delta > 0 && dynamic_cast<const state::AmmunitionObject*>(slot.Item)) _storage.RequestFlush();
}

engine::Routine WeaponSavingHandler::SaveTimer() {
  _isSaved = false;
  // Zero still waits one step: a cycle of 0.2 goes 0.2, 0.1, 0 and ends below zero after three
  // waits, about 0.3 s.
  while (_timeCycle >= 0) {
    _timeCycle -= kWaitTime;
    co_yield engine::Wait::Seconds(kWaitTime);
  }
  // Before the flush, so that a shot reported from then on starts a timer of its own.
  _isSaved = true;
  _storage.Flush();
}

void WeaponSavingHandler::WriteWhatWaits() {
  // Does nothing when no write is pending. Otherwise the flag is set in the same step and the
  // coroutine stopped, or it would flush a second time later.
  if (std::exchange(_isSaved, true)) return;
  _routines.StopCoroutine(_saveTimerJob);
  _storage.Flush();
}

static const scene::SceneObject<WeaponSavingHandler> row(
    "WeaponSavingHandler", [](scene::GamePlayHandler& game) {
      auto handler = std::make_unique<WeaponSavingHandler>(
          *game.Find<PlayerWeaponObserver>(), *game.PlayerWalkingCamera->ItemManager(),
          *game.InventoryMachine, *game.SaveMachine->InventoryStorage, game);
      // A phone may end a game that lies in the background without a word.
      game.OnApplicationPauseEvent.Add(handler.get(),
                                       [self = handler.get()](bool) { self->WriteWhatWaits(); });
      return handler;
    });

}  // namespace weapons
