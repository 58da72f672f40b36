#include "game/machines/dreams/dream_machine_provider.h"

#include <algorithm>
#include <utility>

#include "engine/base/errors.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/machines/dreams/dream_machine_economy.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_data.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/state/storage/trade.h"

namespace machines {

using Result = DreamMachineOperationResult;
using Kind = DreamMachineOperationKind;
using Is = DreamMachineStatus;

DreamMachineProvider::DreamMachineProvider(DreamMachineSettings* settings,
                                           state::Storage<DreamMachineStorage>& storage,
                                           state::InventoryMapperProvider& mapper,
                                           state::InventoryMachine& inventory)
    : Analytics(*this, inventory), _settings(settings), _storage(storage), _mapper(mapper) {}

void DreamMachineProvider::AddListeners() {
  if (std::exchange(_listening, true)) return;
  Analytics.AddListeners();
  _storage.OnLoadedEvent.Add(this, &DreamMachineProvider::Refresh);
  _storage.OnUpdateAfterLoadingEvent.Add(this, &DreamMachineProvider::Refresh);
}
void DreamMachineProvider::RemoveListeners() {
  if (!std::exchange(_listening, false)) return;
  Analytics.RemoveListeners();
  _storage.OnLoadedEvent.Remove(this, &DreamMachineProvider::Refresh);
  _storage.OnUpdateAfterLoadingEvent.Remove(this, &DreamMachineProvider::Refresh);
}

void DreamMachineProvider::Refresh() {
  _settings->Validate(_mapper, _tradeInErrors, _invalidIds);
  _status = Is::Available;  // so that the catalogue answers
  _status = FindStatus();
  OnChangedEvent();
}

Is DreamMachineProvider::FindStatus() const {
  const DreamMachineStorage& record = _storage.GetData();
  if (!record.Validate().empty()) return Is::InvalidState;
  if (record.IsExhausted()) return Is::Exhausted;
  if (record.PendingOperation.IsPending()) return Is::RecoveryRequired;
  if (record.HasActiveDream())
    return TryGetDream(record.ActiveCycle.VehicleItemId) ? Is::Active : Is::Unavailable;
  return _tradeInErrors.empty() ? Is::Available : Is::InvalidConfig;
}

// --- the catalogue ---------------------------------------------------------------------------------------------------

const DreamMachineVehicleEntry* DreamMachineProvider::TryGetDream(int itemId) const {
  if (_status == Is::Uninitialized || !_tradeInErrors.empty() || _invalidIds.contains(itemId)) return nullptr;
  for (const DreamMachineVehicleEntry& entry : _settings->vehicles) {
    if (entry.vehicle && entry.vehicle->id == itemId) return &entry;
  }
  return nullptr;
}

bool DreamMachineProvider::HasAvailableVehicles(const state::InventoryMachine& inventory) const {
  return std::ranges::any_of(_settings->vehicles, [&](const DreamMachineVehicleEntry& entry) {
    return entry.vehicle && TryGetDream(entry.vehicle->id) && !inventory.HasPersistentItem(entry.vehicle);
  });
}

const state::PreviewData* DreamMachineProvider::TryGetPreview(const DreamMachineVehicleEntry& entry) const {
  const state::PreviewData* preview = _mapper.GetPreviewDataByItemObject(entry.vehicle);
  return preview && preview->HasModel() ? preview : nullptr;
}

std::optional<int> DreamMachineProvider::TryGetTradeInValue(const shop::ProductItemData* product) const {
  if (!product || _status == Is::Uninitialized || !_tradeInErrors.empty()) return std::nullopt;
  const DreamMachineTradeInSettings& rules = _settings->tradeIn;
  if (std::ranges::count(rules.vehicles->products, product) == 0) return std::nullopt;
  return DreamMachineEconomy::TryGetTradeInValue(product->price, product->currency, rules.softPerToken,
                                                 rules.pricePercent);
}

// --- the record ------------------------------------------------------------------------------------------------------

bool DreamMachineProvider::TryWrite(const DreamMachineStorage& next) {
  const DreamMachineStorage before = _storage.GetData();
  _writing = true;
  bool written = false;
  try {
    _storage.GetData() = next;
    _storage.Flush();
    // Within a trade all records are written at its end.
    written = state::WriteHold::IsHeld() || !engine::ThePreferences().IsFailing();
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
  if (!written) {
    _storage.GetData() = before;
    engine::Guard("the dream machine's record", [&] { _storage.Save(); });
  }
  _writing = false;
  if (!written) return false;
  engine::Guard("the dream machine's reports", [&] { Analytics.Saved(before, next); });
  engine::Guard("the dream machine", [&] { Refresh(); });
  return true;
}

Result DreamMachineProvider::TryStageOperation(DreamMachineOperation op) {
  if (_writing) return Result::Busy;
  DreamMachineStorage record = GetState();
  if (!op.IsValid() || !record.Validate().empty()) return Result::Invalid;
  if (record.IsApplied(op.Id)) return Result::AlreadyApplied;
  const DreamMachineOperation& pending = record.PendingOperation;
  if (pending.IsPending()) {
    return pending.Matches(op) ? Result::Pending : pending.Id == op.Id ? Result::Invalid : Result::Busy;
  }
  if (op.Kind == Kind::Confirm) {
    const DreamMachineVehicleEntry* entry = TryGetDream(op.VehicleItemId);
    if (record.HasActiveDream() || record.IsExhausted() || !entry || entry->softPrice != op.SoftAmount)
      return Result::Invalid;
  } else if (!record.HasActiveDream() || record.ActiveCycle.Id != op.CycleId) {
    return Result::Invalid;
  }
  Analytics.Prepare(op);
  record.PendingOperation = op;
  if (!record.Validate().empty()) return Result::Invalid;
  return TryWrite(record) ? Result::Success : Result::SaveFailed;
}

Result DreamMachineProvider::TryCommitOperation(const std::string& operationId,
                                                const DreamMachineStorage& nextState) {
  if (_writing) return Result::Busy;
  const DreamMachineStorage current = GetState();
  if (!current.Validate().empty() || operationId.empty()) return Result::Invalid;
  if (current.IsApplied(operationId)) return Result::AlreadyApplied;
  const DreamMachineOperation& op = current.PendingOperation;
  if (!op.IsPending() || op.Id != operationId) return Result::Invalid;
  DreamMachineStorage next = nextState;
  next.PendingOperation = {};
  next.AppliedOperationIds = current.AppliedOperationIds;
  next.AppliedOperationIds.push_back(operationId);
  if (!next.Validate().empty() || !IsValidTransition(current, next)) return Result::Invalid;
  if (op.Kind == Kind::TradeIn) {
    for (DreamMachineCompletedCycle& done : next.History) {
      if (done.Completion == Kind::Purchase && done.Cycle.VehicleItemId == op.VehicleItemId)
        done.TradedIn = true;
    }
  }
  next.PendingAllCompleteEvent = next.IsExhausted();
  return TryWrite(next) ? Result::Success : Result::SaveFailed;
}

bool DreamMachineProvider::IsValidTransition(const DreamMachineStorage& current,
                                             const DreamMachineStorage& next) {
  const DreamMachineOperation& op = current.PendingOperation;
  const DreamMachineCycle &before = current.ActiveCycle, &after = next.ActiveCycle;
  if (next.History.size() < current.History.size() ||
      !std::equal(current.History.begin(), current.History.end(), next.History.begin()))
    return false;
  switch (op.Kind) {
    case Kind::Confirm:
      return !current.HasActiveDream() && next.UsedCycles == current.UsedCycles + 1 &&
             next.CompletedCycles == current.CompletedCycles &&
             after == DreamMachineCycle{op.CycleId, op.VehicleItemId, op.SoftAmount, 0};
    case Kind::TradeIn: {
      DreamMachineCycle expected = before;
      expected.TradeInCredit =
          int(std::min<int64_t>(int64_t(before.TradeInCredit) + op.SoftAmount, before.FixedSoftPrice));
      return next.UsedCycles == current.UsedCycles && next.CompletedCycles == current.CompletedCycles &&
             after == expected;
    }
    case Kind::Purchase:
    case Kind::ExternalAcquisition:
      return !next.HasActiveDream() && next.UsedCycles == current.UsedCycles &&
             next.CompletedCycles == current.CompletedCycles + 1 &&
             next.History.back() == DreamMachineCompletedCycle{before, op.Id, op.Kind, false};
    case Kind::None:
      break;
  }
  return false;
}

Result DreamMachineProvider::Cancel() {
  DreamMachineStorage next = GetState();
  next.PendingOperation = {};
  return TryWrite(next) ? Result::Success : Result::SaveFailed;
}

Result DreamMachineProvider::TryCancelCompletion(const std::string& operationId) {
  const DreamMachineOperation& pending = _storage.GetData().PendingOperation;
  return _writing || pending.Id != operationId || !pending.IsCompletion() ? Result::Invalid : Cancel();
}

Result DreamMachineProvider::TryCancelTradeIn(const std::string& operationId,
                                              const std::string& lastExchangeId) {
  const DreamMachineStorage& record = _storage.GetData();
  const DreamMachineOperation& pending = record.PendingOperation;
  return _writing || !pending.IsPending() || pending.Id != operationId || pending.Kind != Kind::TradeIn ||
                 lastExchangeId == operationId || record.IsApplied(operationId)
             ? Result::Invalid
             : Cancel();
}

bool DreamMachineProvider::TryRecordFailure(const DreamMachineOperation& op) {
  if (op.FailureReported) return false;
  DreamMachineStorage next = GetState();
  if (next.PendingOperation.Id != op.Id) return true;
  if (_writing || std::exchange(next.PendingOperation.FailureReported, true)) return false;
  return TryWrite(next);
}

void DreamMachineProvider::ReportHiddenStation() {
  DreamMachineStorage next = GetState();
  if (_writing || !next.PendingAllCompleteEvent || !next.IsExhausted() || !Analytics.HasStageListeners())
    return;
  next.PendingAllCompleteEvent = false;
  if (TryWrite(next)) Analytics.AllComplete(next);
}

}  // namespace machines
