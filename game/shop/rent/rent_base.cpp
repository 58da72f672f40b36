#include "game/shop/rent/rent_base.h"

#include "engine/math/vec.h"
#include "game/core/text/word_ids.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace shop {

RentBase::RentBase(state::ItemObject& item, std::string name)
    : _item(&item), _title(item.itemNameID), _name(std::move(name)), _icon(item.Icon()) {}

void RentBase::Start(float started, float duration) {
  _started = started, _duration = duration;
  _isFinished = false;
  Start();
}
void RentBase::Prolongation(float started) {
  _started = started;
  _isFinished = false;
  Prolongation();
}
float RentBase::GetRemainingPercent(float now) const {
  return _duration > 0 ? engine::Clamp01(GetRemainingTime(now) / _duration) : 0;
}
void RentBase::TryFinish(float now) {
  if (IsFinishedByTime(now) && !_isFinished) ForceFinish();
}
void RentBase::ForceFinish() {
  _isFinished = true;
  Finish();
}

// --- a vehicle ---

RentVehicle::RentVehicle(player::PlayerHandler& playerHandler, state::PlayerMachine& playerMachine,
                         state::InventoryMachine& inventory, vehicles::IEnterableVehicle& vehicle,
                         state::ItemObject& item, std::string name)
    : RentBase(item, std::move(name)),
      _playerHandler(playerHandler),
      _playerMachine(playerMachine),
      _inventory(inventory),
      _vehicle(vehicle) {}

void RentVehicle::Start() {
  Prolongation();
  if (!_disableEnter && _vehicle) _playerMachine->TryEnterVehicle(_vehicle.Get());
}
void RentVehicle::Prolongation() {
  if (scene::IDamage* damage = _vehicle ? _vehicle->GetDamageSystem() : nullptr) damage->ResetHealth();
}
void RentVehicle::Finish() {
  if (!_vehicle || !_vehicle->GetVehicleGo() || _inventory.HasPersistentItem(Item())) return;
  if (_playerHandler && _playerHandler->GetCurrentVehicle() == _vehicle.Get())
    _playerMachine->TryLeaveVehicle(state::VehicleExitReason::RentFinished);
  if (_vehicle) _vehicle->ExitPassengers();
}

// --- a weapon ---

RentInventoryItems::RentInventoryItems(state::InventoryMachine& inventory, std::vector<RentedInventory> items,
                                       const RentFinishActionData& finishAction, bool manualCancellation)
    : RentBase(*items.front().Item, engine::NameOf(items.front().Item->itemNameID)),
      FinishAction(finishAction),
      ManualCancellation(manualCancellation),
      _inventory(inventory),
      _items(std::move(items)) {}

void RentInventoryItems::Start() {
  _timesGiven = 1;
  for (const RentedInventory& line : _items) {
    _inventory.AddItemTemporary(line.Item, line.Amount);
    if (line.Item->isFirstPersonItem) _inventory.ShowItem(line.Item);
  }
}
void RentInventoryItems::Finish() {
  const int times = std::exchange(_timesGiven, 0);
  for (const RentedInventory& line : _items) _inventory.RemoveItemTemporary(line.Item, line.Amount * times);
}
void RentInventoryItems::Prolongation() {
  ++_timesGiven;
  for (const RentedInventory& line : _items) {
    if (line.Item->stackable || !_inventory.HasAnyItem(line.Item))
      _inventory.AddItemTemporary(line.Item, line.Amount);
    if (line.Item->isFirstPersonItem) _inventory.ShowItem(line.Item);
  }
}

}  // namespace shop
