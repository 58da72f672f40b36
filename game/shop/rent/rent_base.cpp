#include "game/shop/rent/rent_base.h"

#include "engine/math/vec.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/text/word_ids.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/markers/view.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace shop {

using vehicles::IEnterableVehicle;

RentBase::RentBase(state::InventoryMachine& inventory, state::ItemObject& item, std::string name)
    : _inventory(inventory),
      _item(&item),
      _wasHis(inventory.HasPersistentItem(&item)),
      _title(item.itemNameID),
      _name(std::move(name)),
      _icon(item.Icon()) {}

bool RentBase::IsBought() const { return !_wasHis && _inventory.HasPersistentItem(_item); }

void RentBase::Start(float started, float duration, float kept) {
  _started = started, _duration = duration, _length = duration + kept;
  _isFinished = false;
  Start();
}
void RentBase::Prolongation(float started) {
  _length = std::max(_duration, GetRemainingTime(started));  // what was kept for him is not lost
  _started = started;
  _isFinished = false;
  Prolongation();
}
float RentBase::GetRemainingPercent(float now) const {
  return _length > 0 ? engine::Clamp01(GetRemainingTime(now) / _length) : 0;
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
                         state::InventoryMachine& inventory, npc::CarUnit& car, state::ItemObject& item,
                         std::string name)
    : RentBase(inventory, item, std::move(name)),
      _playerHandler(playerHandler),
      _playerMachine(playerMachine),
      _car(car) {}

IEnterableVehicle* RentVehicle::Vehicle() const { return _car ? _car->EnterableVehicle() : nullptr; }
bool RentVehicle::IsLost() const { return _car.State() != npc::LoanState::Well; }
bool RentVehicle::IsFlown() const {
  if (!_playerHandler || !Vehicle() || _playerHandler->GetCurrentVehicle() != Vehicle()) return false;
  const core::UnitCategory category = _car->Template()->UnitCategory();
  const bool isAircraft = category == core::UnitCategory::Helicopter || category == core::UnitCategory::Plane;
  return isAircraft && !_car->Vehicle()->IsGrounded();
}

void RentVehicle::Start() {
  Prolongation();
  if (!_disableEnter && Vehicle()) _playerMachine->TryEnterVehicle(Vehicle());
}
void RentVehicle::Prolongation() {
  LandBy.reset();
  if (!_car) return;
  if (_car->Damage()) _car->Damage()->ResetHealth();
  Vehicle()->Unlock();
}
void RentVehicle::Finish() {
  if (IsLost() || Inventory().HasPersistentItem(Item())) return _car.LetGo();
  if (_playerHandler && _playerHandler->GetCurrentVehicle() == Vehicle())
    _playerMachine->TryLeaveVehicle(state::VehicleExitReason::RentFinished);
  if (!Vehicle()) return;
  Vehicle()->ExitPassengers();
  Vehicle()->Lock();
}
void RentVehicle::GoBackUnseen() {
  // He could not get out when it ended, as in the middle of a jump.
  if (IsGoingBack() && _playerHandler && _playerHandler->GetCurrentVehicle() == Vehicle()) {
    _playerMachine->TryLeaveVehicle(state::VehicleExitReason::RentFinished);
    return;
  }
  const engine::Node* camera = _playerHandler ? _playerHandler->GetCameraTransform() : nullptr;
  if (IsGoingBack() && camera && !scene::View::IsNoticed(*camera, _car->Position())) _car.GiveBack();
}

// --- a weapon ---

RentInventoryItems::RentInventoryItems(state::InventoryMachine& inventory, std::vector<RentedInventory> items,
                                       const RentFinishActionData& finishAction, bool manualCancellation)
    : RentBase(inventory, *items.front().Item, engine::NameOf(items.front().Item->itemNameID)),
      FinishAction(finishAction),
      ManualCancellation(manualCancellation),
      _items(std::move(items)) {}

void RentInventoryItems::Start() {
  _timesGiven = 1;
  for (const RentedInventory& line : _items) {
    Inventory().AddItemTemporary(line.Item, line.Amount);
    if (line.Item->isFirstPersonItem) Inventory().ShowItem(line.Item);
  }
}
void RentInventoryItems::Finish() {
  const int times = std::exchange(_timesGiven, 0);
  for (const RentedInventory& line : _items) Inventory().RemoveItemTemporary(line.Item, line.Amount * times);
}
void RentInventoryItems::Keep() {
  const int times = std::exchange(_timesGiven, 0);
  for (const RentedInventory& line : _items) Inventory().KeepItemTemporary(line.Item, line.Amount * times);
}
void RentInventoryItems::Prolongation() {
  ++_timesGiven;
  for (const RentedInventory& line : _items) {
    if (line.Item->stackable || !Inventory().HasAnyItem(line.Item))
      Inventory().AddItemTemporary(line.Item, line.Amount);
    if (line.Item->isFirstPersonItem) Inventory().ShowItem(line.Item);
  }
}

}  // namespace shop
