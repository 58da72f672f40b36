#include "game/machines/dreams/trade_in/trade_in_sale.h"

#include <limits>

#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/base/new_id.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/machines/dreams/busy.h"
#include "game/machines/dreams/trade_in/dream_machine_garages.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/state/storage/trade.h"

namespace machines {

using Result = DreamMachineOperationResult;
using Issue = DreamMachineSaleIssue;

constexpr char kNotEligible[] = "not_eligible", kOwnershipChanged[] = "ownership_changed";

Issue DreamMachineTradeInSale::Check(const DreamMachineTradeInQuote& shown) const {
  const DreamMachineTradeInEntry& entry = shown.Entry;
  if (!entry.Vehicle || !_links.inventory.HasPersistentItem(entry.Vehicle)) return Issue::NoOwnership;
  const auto now = _links.catalog.TryQuote(entry);
  if (now && now->CycleId == shown.CycleId && now->FixedPrice == shown.FixedPrice &&
      now->Before.PurchasePrice == shown.Before.PurchasePrice && now->Valuation == shown.Valuation &&
      now->Credit == shown.Credit && now->Wallet == shown.Wallet)
    return Issue::None;
  return _links.catalog.IsAvailable(*entry.Vehicle) ? Issue::OfferChanged : Issue::VehicleInWorld;
}

Result DreamMachineTradeInSale::Sell(const DreamMachineTradeInQuote& shown) {
  const Result result = ExecuteSale(shown);
  if (result != Result::Invalid && result != Result::SaveFailed) return result;
  const Issue issue = Check(shown);
  const char* reason = result == Result::SaveFailed     ? "save_failed"
                       : !shown.Entry.Vehicle           ? kNotEligible
                       : issue == Issue::NoOwnership    ? kOwnershipChanged
                       : issue == Issue::VehicleInWorld ? "unsafe_world_state"
                                                        : kNotEligible;
  const DreamMachineOperation pending = _links.provider.GetState().PendingOperation;
  _links.provider.Analytics.Failure(false, reason, shown.Entry.Vehicle ? shown.Entry.Vehicle->id : -1,
                                    pending.Kind == DreamMachineOperationKind::TradeIn ? &pending : nullptr,
                                    shown.Valuation);
  return result;
}

Result DreamMachineTradeInSale::ExecuteSale(const DreamMachineTradeInQuote& shown) {
  if (_busy) return Result::Busy;
  if (Check(shown) != Issue::None) return Result::Invalid;
  const Busy busy(_busy);
  try {
    _links.storage.Flush();
    if (engine::ThePreferences().IsFailing()) return Result::SaveFailed;  // before anything has changed hands
    if (Check(shown) != Issue::None) return Result::Invalid;
    state::Trade trade;  // from here on all is written at once
    DreamMachineOperation op;
    op.Id = core::NewId();
    op.CycleId = shown.CycleId;
    op.Kind = DreamMachineOperationKind::TradeIn;
    op.VehicleItemId = shown.Entry.Vehicle->id;
    op.SoftAmount = shown.Valuation;
    if (Result staged = _links.provider.TryStageOperation(op); staged != Result::Success) return staged;
    Reason reason;
    return Apply(op, reason);
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
    return Result::SaveFailed;
  }
}

Result DreamMachineTradeInSale::Apply(const DreamMachineOperation& op, Reason& reason) {
  DreamMachineStorage record = _links.provider.GetState();
  DreamMachineCycle& dream = record.ActiveCycle;
  state::ItemObject* item = _links.inventory.Settings().GetById(op.VehicleItemId);
  const core::UnitSettings* unit = _links.mapper.GetUnitSettingsByItemObject(item);
  const auto split =
      DreamMachineEconomy::TrySplitTradeIn(dream.FixedSoftPrice, dream.TradeInCredit, op.SoftAmount);
  if (!unit || op.VehicleItemId == dream.VehicleItemId || !split) {
    reason = kNotEligible;
    return Result::Invalid;
  }
  // The inventory may have it behind it: then only the credit is missing.
  if (_links.storage.GetData().LastExchangeId != op.Id &&
      !TryExchangeVehicle(op, *item, unit->id, split->Wallet, reason))
    return Result::Invalid;
  _links.storage.Flush();
  dream.TradeInCredit += split->Credit;
  return _links.provider.TryCommitOperation(op.Id, record);
}

bool DreamMachineTradeInSale::TryExchangeVehicle(const DreamMachineOperation& op, state::ItemObject& item,
                                                 int unitId, int wallet, Reason& reason) {
  state::InventoryMachine& inventory = _links.inventory;
  if (!inventory.HasPersistentItem(&item)) {
    reason = kOwnershipChanged;
    return false;
  }
  if (!_links.catalog.IsAvailable(item)) return false;
  _links.garages.ClearAssignments(unitId);
  if (item.stackable || &item == inventory.GetMoneyItem()) {
    reason = kNotEligible;
    return false;
  }
  if (int64_t(inventory.GetMoneyAmount()) + wallet > std::numeric_limits<int>::max() ||
      !_links.catalog.IsAvailable(item))
    return false;
  _links.storage.GetData().LastExchangeId = op.Id;
  inventory.Settings().inventory->RemoveAnyItem(&item);
  if (wallet > 0) inventory.ChangeMoneyAmount(wallet);
  return true;
}

bool DreamMachineTradeInSale::HasPendingSale() const {
  return _links.provider.Status() == DreamMachineStatus::RecoveryRequired &&
         _links.provider.GetState().PendingOperation.Kind == DreamMachineOperationKind::TradeIn;
}

Result DreamMachineTradeInSale::Recover() {
  if (_busy) return Result::Busy;
  if (!HasPendingSale()) return Result::Invalid;
  const Busy busy(_busy);
  try {
    state::Trade trade;
    const DreamMachineOperation op = _links.provider.GetState().PendingOperation;
    Reason reason;
    const Result result = Apply(op, reason);
    if (result != Result::Invalid || reason.empty()) return result;
    const std::string last = _links.storage.GetData().LastExchangeId;
    if (last == op.Id) return Result::Invalid;
    if (Result cancelled = _links.provider.TryCancelTradeIn(op.Id, last); cancelled != Result::Success)
      return cancelled;
    _links.provider.Analytics.Failure(false, reason, op.VehicleItemId, &op, op.SoftAmount);
    return Result::Invalid;
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
    return Result::SaveFailed;
  }
}

}  // namespace machines
