/*
 * Hides the held items when swimming begins and shows them again when it ends. It takes effect
 * only after AddListeners has connected it to the swim events; RemoveListeners undoes that.
 */
#pragma once
// A swimmer needs both hands: what he holds is put away until he is out of the water.

#include "game/player/swimming/player_swimming.h"
#include "game/weapons/kit/item_manager.h"

namespace player {

class PlayerSwimEquipmentLock : public engine::Tracked {
 public:
  PlayerSwimEquipmentLock(PlayerSwimming& swimming, weapons::ItemManager& itemManager)
      : _playerSwimming(swimming), _itemManager(itemManager) {}
  void AddListeners() {
    _playerSwimming->OnEnterSwimEvent.Add(this, &PlayerSwimEquipmentLock::HideEquipment);
    _playerSwimming->OnExitSwimEvent.Add(this, &PlayerSwimEquipmentLock::RestoreEquipment);
  }
  // The swimming part may be gone by now, and its events with it, so there is nothing left to
  // disconnect.
  void RemoveListeners() {
    if (!_playerSwimming) return;
    _playerSwimming->OnEnterSwimEvent.Remove(this, &PlayerSwimEquipmentLock::HideEquipment);
    _playerSwimming->OnExitSwimEvent.Remove(this, &PlayerSwimEquipmentLock::RestoreEquipment);
  }

 private:
  void HideEquipment() {
    if (_itemManager) _itemManager->SetHidden(true);
  }
  void RestoreEquipment() {
    if (_itemManager) _itemManager->SetHidden(false);
  }

  engine::Ref<PlayerSwimming> _playerSwimming;
  // Not owned, and tested at each event because it may be gone by then.
  engine::Ref<weapons::ItemManager> _itemManager;
};

}  // namespace player
