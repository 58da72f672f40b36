/*
 * Checks the saved record and carries out operations on it. Validate goes from the version through
 * counters, active dream and history to the pending operation, and returns the first fault as
 * text, or an empty string. Apply changes the record without checking, so an operation belongs in
 * PendingOperation and through Validate first.
 */
#include "game/machines/dreams/dream_machine_storage.h"

#include <algorithm>
#include <set>

namespace machines {
namespace {

using Kind = DreamMachineOperationKind;

bool IsBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == std::string::npos; }

// Cycle and operation ids must each be unique in the history, and each operation must also stand
// in the applied list. The inserts do the duplicate check as they go. Only a purchased vehicle may
// be marked TradedIn.
bool AreSound(const std::vector<DreamMachineCompletedCycle>& history, const DreamMachineStorage& record) {
  std::set<std::string> cycles, operations;
  return std::ranges::all_of(history, [&](const DreamMachineCompletedCycle& done) {
    const bool isPurchase = done.Completion == Kind::Purchase;
    return done.Cycle.IsValid() && cycles.insert(done.Cycle.Id).second &&
           record.IsApplied(done.OperationId) && operations.insert(done.OperationId).second &&
           (isPurchase || (done.Completion == Kind::ExternalAcquisition && !done.TradedIn));
  });
}

// Does its amount fit the dream that it belongs to?
bool Fits(const DreamMachineOperation& op, const DreamMachineCycle& dream) {
  switch (op.Kind) {
    case Kind::TradeIn:
      // May exceed what the dream still needs, as Apply stops the credit at the price.
      return op.SoftAmount > 0;
    case Kind::Purchase:
      // With price 1000 and credit 800 only an amount of 200 passes.
      return op.VehicleItemId == dream.VehicleItemId &&
             op.SoftAmount == dream.FixedSoftPrice - dream.TradeInCredit;
    case Kind::ExternalAcquisition:
      return op.VehicleItemId == dream.VehicleItemId && op.SoftAmount == dream.TradeInCredit;
    default:
      return true;
  }
}

}  // namespace

bool DreamMachineCycle::IsValid() const {
  return HasTarget() && !IsBlank(Id) && FixedSoftPrice > 0 && TradeInCredit >= 0 &&
         TradeInCredit <= FixedSoftPrice;
}

// Balance, GrantSource and FailureReported don't count here, because Matches leaves them out.
bool DreamMachineOperation::IsEmpty() const { return Matches({}); }
bool DreamMachineOperation::IsValid() const {
  return !IsBlank(Id) && !IsBlank(CycleId) && Kind >= Kind::Confirm && Kind <= Kind::ExternalAcquisition &&
         VehicleItemId >= 0 && SoftAmount >= 0;
}
bool DreamMachineOperation::Matches(const DreamMachineOperation& other) const {
  return Id == other.Id && CycleId == other.CycleId && Kind == other.Kind &&
         VehicleItemId == other.VehicleItemId && SoftAmount == other.SoftAmount;
}

bool DreamMachineStorage::IsApplied(const std::string& operationId) const {
  return std::ranges::count(AppliedOperationIds, operationId) > 0;
}

std::string DreamMachineStorage::Validate() const {
  if (Version != CurrentVersion) return "Unsupported or incomplete dream save.";
  if (CompletedCycles < 0 || CompletedCycles > CycleLimit || UsedCycles < 0 || UsedCycles > CycleLimit ||
      UsedCycles != CompletedCycles + HasActiveDream() || CompletedCycles != int(History.size()))
    return "Dream cycle counters and history disagree.";
  // Without a target every field must be at its default, so credit left over from an old dream is
  // a fault.
  if (HasActiveDream() ? !ActiveCycle.IsValid() : !(ActiveCycle == DreamMachineCycle()))
    return "Invalid active dream or trade-in credit.";
  const std::set<std::string> applied(AppliedOperationIds.begin(), AppliedOperationIds.end());
  if (applied.size() != AppliedOperationIds.size() || std::ranges::any_of(applied, IsBlank))
    return "Invalid or duplicate applied operation ID.";
  if (!AreSound(History, *this)) return "Invalid completed dream history.";

  auto isCompleted = [&](const std::string& cycle) {
    return std::ranges::any_of(History, [&](auto& done) { return done.Cycle.Id == cycle; });
  };
  if (HasActiveDream() && isCompleted(ActiveCycle.Id)) return "The active cycle is already completed.";
  const DreamMachineOperation& op = PendingOperation;
  // With an empty Id the other compared fields must be at their defaults too.
  if (!op.IsPending()) return op.IsEmpty() ? "" : "Invalid pending dream operation.";
  if (!op.IsValid() || IsApplied(op.Id)) return "Invalid pending dream operation.";
  // Confirm starts a new cycle and so needs the place free; the other kinds must name the active
  // cycle.
  const bool belongs = op.Kind == Kind::Confirm ? !HasActiveDream() && !IsExhausted() && op.SoftAmount > 0 &&
                                                      !isCompleted(op.CycleId)
                                                : HasActiveDream() && ActiveCycle.Id == op.CycleId;
  if (!belongs) return "The pending operation does not belong to the current cycle.";
  return Fits(op, ActiveCycle) ? "" : "The pending operation amount or vehicle does not match the dream.";
}

void DreamMachineStorage::Apply(const DreamMachineOperation& operation) {
  const DreamMachineOperation op = operation;  // it may be the pending one
  if (op.Kind == Kind::Confirm) {
    ++UsedCycles;
    ActiveCycle = {op.CycleId, op.VehicleItemId, op.SoftAmount, 0};
  } else if (op.Kind == Kind::TradeIn) {
    // Added in 64 bits, since the sum of two ints can overflow before the price caps it: 800 + 500
    // towards 1000 gives 1000.
    const int64_t credit = int64_t(ActiveCycle.TradeInCredit) + op.SoftAmount;
    ActiveCycle.TradeInCredit = int(std::min<int64_t>(credit, ActiveCycle.FixedSoftPrice));
    // Marks every past purchase of this vehicle; one got elsewhere stays unmarked, as AreSound
    // demands.
    for (DreamMachineCompletedCycle& done : History) {
      if (done.Completion == Kind::Purchase && done.Cycle.VehicleItemId == op.VehicleItemId)
        done.TradedIn = true;
    }
  } else {
    // The cycle must be copied to the history before it is blanked, and CompletedCycles raised
    // before IsExhausted reads it. UsedCycles stays, because it counted this dream at Confirm.
    History.push_back({ActiveCycle, op.Id, op.Kind, false});
    ActiveCycle = {};
    ++CompletedCycles;
    PendingAllCompleteEvent = IsExhausted();
  }
  AppliedOperationIds.push_back(op.Id);
  PendingOperation = {};
}

}  // namespace machines
