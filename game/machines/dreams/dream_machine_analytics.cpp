/*
 * Turns changes of the dream machine into stage events and money events. Changed gives one
 * operation its sequence of events from the records before and after it, while Screen and Failure
 * read the provider's present state. CaptureGrant notes where the dream's vehicle came from, and
 * Prepare later copies the note into the operation. Every event leaves through Raise or
 * RaiseTransaction, which log a listener's exception.
 */
#include "game/machines/dreams/dream_machine_analytics.h"

#include "game/core/diagnostics/crash_logger.h"
#include "game/machines/dreams/dream_machine_provider.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace machines {

using Stage = DreamMachineStage;
using Kind = DreamMachineOperationKind;

// An exception ends only the one event: the caller goes on, and the later events of a sequence in
// Changed are still raised.
template <class Work>
static void Guarded(Work work) {
  try {
    work();
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

void DreamMachineAnalytics::AddListeners() {
  _inventory.State.OnCreatedEvent.Add(this, &DreamMachineAnalytics::CaptureGrant);
}
void DreamMachineAnalytics::RemoveListeners() {
  _inventory.State.OnCreatedEvent.Remove(this, &DreamMachineAnalytics::CaptureGrant);
}

void DreamMachineAnalytics::CaptureGrant(state::InventorySlot& slot) {
  if (!dynamic_cast<state::VehicleObject*>(slot.Item) || slot.IsTemporary()) return;
  if (_provider.Status() != DreamMachineStatus::Active) return;
  const DreamMachineStorage record = _provider.GetState();
  if (record.ActiveCycle.VehicleItemId != slot.Item->id) return;
  // The cycle is kept beside the source, so that Prepare passes over a note left from an earlier
  // dream.
  _grantCycle = record.ActiveCycle.Id;
  _grantSource = _inventory.CurrentGrantSource;
}

void DreamMachineAnalytics::Raise(const DreamMachineEventData& data) {
  Guarded([&] { OnStageEvent(data); });
}
void DreamMachineAnalytics::RaiseTransaction(const char* title, int amount) {
  // An amount of 0 moves no money and is not told.
  if (amount != 0) Guarded([&] { OnSoftTransactionEvent(title, amount); });
}

void DreamMachineAnalytics::RaiseOperation(Stage stage, const DreamMachineStorage& record,
                                           const DreamMachineCycle& cycle,
                                           const DreamMachineOperation& operation) {
  // The data copies the whole record, so it isn't built when nobody listens.
  if (!HasStageListeners()) return;
  DreamMachineEventData data;
  data.Stage = stage;
  data.State = record;
  data.Cycle = cycle;
  data.Operation = operation;
  data.VehicleId = cycle.VehicleItemId;
  Raise(data);
}

void DreamMachineAnalytics::Exposure(engine::Vec3 podium) {
  // The listeners are checked first: otherwise a podium seen before anybody listens would be
  // marked and never reported.
  if (HasStageListeners() && _exposed.insert({podium.x, podium.y, podium.z}).second)
    Screen(Stage::Exposure, "");
}

void DreamMachineAnalytics::Screen(Stage stage, const char* screen, int vehicleId, const std::string& reason,
                                   std::optional<int> tradeItemId, std::optional<int> amount,
                                   std::optional<int> eligibleCount) {
  if (!HasStageListeners()) return;
  DreamMachineEventData data;
  data.Stage = stage;
  data.State = _provider.GetState();
  data.Cycle = data.State.ActiveCycle;
  data.VehicleId = vehicleId == -1 ? data.Cycle.VehicleItemId : vehicleId;
  data.Screen = screen;
  data.Reason = reason;
  data.TradeItemId = tradeItemId;
  data.Amount = amount;
  data.EligibleCount = eligibleCount;
  Raise(data);
}

void DreamMachineAnalytics::Failure(bool isPurchase, const std::string& reason, int itemId, int amount) {
  if (!HasStageListeners()) return;
  DreamMachineEventData data;
  data.Stage = isPurchase ? Stage::PurchaseFailure : Stage::TradeFailure;
  data.State = _provider.GetState();
  data.Cycle = data.State.ActiveCycle;
  data.VehicleId = data.Cycle.VehicleItemId;
  data.Reason = reason;
  data.Amount = amount;
  // A purchase gives up no vehicle, so its item id is left out.
  if (!isPurchase) data.TradeItemId = itemId;
  Raise(data);
}

// Must run before the money moves, or the balance noted here would already include the operation.
void DreamMachineAnalytics::Prepare(DreamMachineOperation& operation) const {
  operation.HasBalanceBefore = true;
  operation.BalanceBefore = _inventory.GetMoneyAmount();
  if (operation.Kind == Kind::ExternalAcquisition && operation.CycleId == _grantCycle)
    operation.GrantSource = _grantSource;
}

void DreamMachineAnalytics::Changed(const DreamMachineStorage& before, const DreamMachineStorage& after,
                                    const DreamMachineOperation& op) {
  // The finished dream is taken from the record before, as the one after may no longer hold it.
  // Confirm is the other way round: its new cycle is only in the record after.
  const DreamMachineCycle& cycle = before.ActiveCycle;
  switch (op.Kind) {
    case Kind::Confirm:
      RaiseOperation(Stage::SelectionConfirm, after, after.ActiveCycle, op);
      break;
    case Kind::Purchase:
      RaiseOperation(Stage::PurchaseRequest, before, cycle, op);
      RaiseOperation(Stage::PurchaseComplete, after, cycle, op);
      // Negative, since he pays.
      RaiseTransaction("dream_vehicle_purchase", -op.SoftAmount);
      RaiseOperation(Stage::CycleComplete, after, cycle, op);
      break;
    case Kind::TradeIn:
      RaiseOperation(Stage::TradeRequest, before, cycle, op);
      RaiseOperation(Stage::TradeComplete, after, cycle, op);
      // Only what reaches his wallet counts. If 500 comes in and the credit rises from 200 to 500,
      // 300 is taken off and 200 is told; if the credit takes it all, nothing is.
      RaiseTransaction("dream_vehicle_trade",
                       op.SoftAmount + cycle.TradeInCredit - after.ActiveCycle.TradeInCredit);
      break;
    case Kind::ExternalAcquisition:
      RaiseTransaction("dream_vehicle_refund", op.SoftAmount);
      RaiseOperation(Stage::CycleComplete, after, cycle, op);
      break;
    case Kind::None:
      break;
  }
}

void DreamMachineAnalytics::AllComplete(const DreamMachineStorage& record) {
  DreamMachineEventData data;
  data.Stage = Stage::AllComplete;
  data.State = record;
  // The history must hold at least one entry here.
  data.Cycle = record.History.back().Cycle;
  data.VehicleId = data.Cycle.VehicleItemId;
  Raise(data);
}

}  // namespace machines
