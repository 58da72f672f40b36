#include "game/machines/dreams/choosing/dream_machine_selection.h"

#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/base/new_id.h"
#include "game/machines/dreams/busy.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/trade.h"

namespace machines {

using Result = DreamMachineOperationResult;

bool DreamMachineSelection::CanBrowse() const {
  return _provider.Status() == DreamMachineStatus::Available && _provider.HasAvailableVehicles(_inventory);
}

bool DreamMachineSelection::HasPendingConfirmation() const {
  return _provider.Status() == DreamMachineStatus::RecoveryRequired &&
         _provider.GetState().PendingOperation.Kind == DreamMachineOperationKind::Confirm;
}

bool DreamMachineSelection::CanConfirm(const DreamMachineVehicleEntry* entry, int shownPrice) const {
  return !_busy && CanBrowse() && entry && entry->vehicle &&
         _provider.TryGetDream(entry->vehicle->id) == entry && shownPrice > 0 &&
         shownPrice == entry->softPrice && _provider.TryGetPreview(*entry) &&
         !_inventory.HasPersistentItem(entry->vehicle);
}

Result DreamMachineSelection::Confirm(const DreamMachineVehicleEntry* entry, int shownPrice) {
  if (_busy) return Result::Busy;
  if (HasPendingConfirmation()) return Recover();
  if (!CanConfirm(entry, shownPrice)) return Result::Invalid;
  if (engine::ThePreferences().IsFailing()) return Result::SaveFailed;
  const Busy busy(_busy);
  DreamMachineOperation op;
  op.Id = core::NewId();
  op.CycleId = core::NewId();
  op.Kind = DreamMachineOperationKind::Confirm;
  op.VehicleItemId = entry->vehicle->id;
  op.SoftAmount = shownPrice;
  const state::Trade trade;
  const Result staged = _provider.TryStageOperation(op);
  return staged == Result::Success ? Commit(op) : staged;
}

Result DreamMachineSelection::Recover() {
  if (_busy) return Result::Busy;
  if (!HasPendingConfirmation()) return Result::Invalid;
  const Busy busy(_busy);
  return Commit(_provider.GetState().PendingOperation);
}

Result DreamMachineSelection::Commit(const DreamMachineOperation& op) {
  DreamMachineStorage next = _provider.GetState();
  ++next.UsedCycles;
  next.ActiveCycle = {op.CycleId, op.VehicleItemId, op.SoftAmount, 0};
  return _provider.TryCommitOperation(op.Id, next);
}

}  // namespace machines
