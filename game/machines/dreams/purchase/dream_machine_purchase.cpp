#include "game/machines/dreams/purchase/dream_machine_purchase.h"

#include <limits>

#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/base/new_id.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/machines/dreams/busy.h"
#include "game/machines/dreams/dream_machine_economy.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/trade.h"

namespace machines {

using Result = DreamMachineOperationResult;
using Kind = DreamMachineOperationKind;

constexpr char kAlreadyOwned[] = "already_owned", kInsufficientSoft[] = "insufficient_soft";

Result DreamMachinePurchase::Complete(bool buy, state::ItemObject*& received) {
  const DreamMachineOperation before = _provider.GetState().PendingOperation;
  const Result result = Execute(buy, received);
  if (!buy || (result != Result::Invalid && result != Result::SaveFailed)) return result;
  const DreamMachineStorage record = _provider.GetState();
  const DreamMachineCycle& dream = record.ActiveCycle;
  const int price = dream.FixedSoftPrice - dream.TradeInCredit;
  const char* reason = result == Result::SaveFailed                  ? "save_failed"
                       : !_provider.TryGetDream(dream.VehicleItemId) ? "invalid_catalog"
                       : _inventory.GetMoneyAmount() < price         ? kInsufficientSoft
                                                                     : "internal_error";
  const DreamMachineOperation* op = record.PendingOperation.Kind == Kind::Purchase ? &record.PendingOperation
                                    : before.Kind == Kind::Purchase                ? &before
                                                                                   : nullptr;
  _provider.Analytics.Failure(true, reason, dream.VehicleItemId, op, price);
  return result;
}

Result DreamMachinePurchase::Execute(bool buy, state::ItemObject*& received) {
  received = nullptr;
  if (_busy) return Result::Busy;
  const Busy busy(_busy);
  try {
    const DreamMachineStorage record = _provider.GetState();
    const DreamMachineStatus status = _provider.Status();
    const DreamMachineVehicleEntry* entry = _provider.TryGetDream(record.ActiveCycle.VehicleItemId);
    if ((status != DreamMachineStatus::Active && status != DreamMachineStatus::RecoveryRequired) || !entry)
      return Result::Invalid;
    state::ItemObject& vehicle = *entry->vehicle;
    DreamMachineOperation op = record.PendingOperation;
    if (op.IsPending() && !op.IsCompletion()) return Result::Busy;
    if (!op.IsPending()) {
      if (!buy && !_inventory.HasPersistentItem(&vehicle)) return Result::Invalid;
      _storage.Flush();
      if (engine::ThePreferences().IsFailing())
        return Result::SaveFailed;  // before anything has changed hands
    }
    state::Trade trade;  // from here on all is written at once
    if (!op.IsPending()) {
      if (Result staged = Stage(record.ActiveCycle, vehicle, buy, op); staged != Result::Success)
        return staged;
    }
    if (_storage.GetData().LastExchangeId != op.Id) {
      if (Result checked = CheckStaged(record.ActiveCycle, vehicle, op); checked != Result::Success)
        return checked;
      if (!ApplyToInventory(op, vehicle)) return Result::Invalid;
    }
    _storage.Flush();
    DreamMachineStorage next = _provider.GetState();
    next.History.push_back({next.ActiveCycle, op.Id, op.Kind, false});
    next.ActiveCycle = {};
    ++next.CompletedCycles;
    const Result result = _provider.TryCommitOperation(op.Id, next);
    if (result == Result::Success) received = &vehicle;
    return result;
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
    return Result::SaveFailed;
  }
}

Result DreamMachinePurchase::CheckStaged(const DreamMachineCycle& cycle, const state::ItemObject& vehicle,
                                         DreamMachineOperation& op) {
  const bool isOwned = _inventory.HasPersistentItem(&vehicle);
  const bool isPurchase = op.Kind == Kind::Purchase;
  if (isPurchase ? !isOwned && _inventory.GetMoneyAmount() >= op.SoftAmount : isOwned) return Result::Success;
  const DreamMachineOperation cancelled = op;
  if (Result result = _provider.TryCancelCompletion(op.Id); result != Result::Success) return result;
  if (isPurchase) {
    _provider.Analytics.Failure(true, isOwned ? kAlreadyOwned : kInsufficientSoft, vehicle.id, &cancelled,
                                cancelled.SoftAmount);
  }
  return isOwned ? Stage(cycle, vehicle, false, op) : Result::Invalid;
}

Result DreamMachinePurchase::Stage(const DreamMachineCycle& cycle, const state::ItemObject& vehicle, bool buy,
                                   DreamMachineOperation& op) {
  op = {};
  if (_inventory.HasPersistentItem(&vehicle)) {
    if (buy)
      _provider.Analytics.Failure(true, kAlreadyOwned, vehicle.id, nullptr,
                                  cycle.FixedSoftPrice - cycle.TradeInCredit);
    op.Kind = Kind::ExternalAcquisition;
    op.SoftAmount = cycle.TradeInCredit;
  } else {
    const auto progress = DreamMachineEconomy::TryGetProgress(
        cycle.FixedSoftPrice, _inventory.GetMoneyAmount(), cycle.TradeInCredit);
    if (!buy || !progress || !progress->CanPurchase()) return Result::Invalid;
    op.Kind = Kind::Purchase;
    op.SoftAmount = progress->PurchasePrice;
  }
  op.Id = core::NewId();
  op.CycleId = cycle.Id;
  op.VehicleItemId = vehicle.id;
  return _provider.TryStageOperation(op);
}

bool DreamMachinePurchase::ApplyToInventory(const DreamMachineOperation& op, state::ItemObject& vehicle) {
  if (op.Kind == Kind::ExternalAcquisition) {
    if (int64_t(_inventory.GetMoneyAmount()) + op.SoftAmount > std::numeric_limits<int>::max()) return false;
    _storage.GetData().LastExchangeId = op.Id;
    if (op.SoftAmount > 0) _inventory.ChangeMoneyAmount(op.SoftAmount);
    return true;
  }
  state::InventoryObject& items = *_inventory.Settings().inventory;
  state::InventoryObject::Slot slot = items.GetSlot(&vehicle);  // he may have rented one
  if (slot) {
    slot->SetTemporary(false);
  } else {
    slot = items.Append(&vehicle, 1);
  }
  _storage.GetData().LastExchangeId = op.Id;
  if (op.SoftAmount > 0) _inventory.ChangeMoneyAmount(-op.SoftAmount);
  items.OnCreated(*slot);
  return true;
}

}  // namespace machines
