/*
 * Holds the saved state of the dreams and the operations that change it. A cycle starts in
 * ActiveCycle, moves to History when it is completed, and leaves the ids of its operations in
 * AppliedOperationIds, by which Validate refuses to have one applied again. The Fields templates
 * name what is saved, for reading and writing alike.
 */
#pragma once
// The dream machine: the vehicle that the player saves for, and those already won.

#include <string>
#include <vector>

#include "engine/data/enum.h"
#include "engine/data/field_rule.h"
#include "game/state/inventory/inventory_grant_source.h"
#include "game/state/storage/amounts.h"

namespace machines {

// The order matters: IsValid takes the range from Confirm to ExternalAcquisition, so a kind
// outside it is turned down.
ENGINE_ENUM(DreamMachineOperationKind, None, Confirm, TradeIn, Purchase, ExternalAcquisition);

struct DreamMachineCycle {
  std::string Id;
  int VehicleItemId = -1;  // -1: no dream chosen
  int FixedSoftPrice = 0;
  int TradeInCredit = 0;  // 0 to the price

  bool HasTarget() const { return VehicleItemId >= 0; }
  bool IsValid() const;
  // Compares all fields; Validate uses it to tell a blank cycle from one with leftovers.
  bool operator==(const DreamMachineCycle&) const = default;

  template <class A>
  void Fields(A& a) {
    a("Id", Id);
    a("VehicleItemId", VehicleItemId, engine::AtLeast(-1));
    state::SavedAmount(a, "FixedSoftPrice", FixedSoftPrice);
    state::SavedAmount(a, "TradeInCredit", TradeInCredit);
  }
};

struct DreamMachineCompletedCycle {
  DreamMachineCycle Cycle;
  // Must also be in AppliedOperationIds, or the history fails validation.
  std::string OperationId;
  DreamMachineOperationKind Completion = DreamMachineOperationKind::None;
  bool TradedIn = false;  // the vehicle was given away again

  bool operator==(const DreamMachineCompletedCycle&) const = default;

  template <class A>
  void Fields(A& a) {
    a("Cycle", Cycle)("OperationId", OperationId)("Completion", Completion)("TradedIn", TradedIn);
  }
};

// One change of the dream.
struct DreamMachineOperation {
  // An empty Id means that nothing is pending. For Confirm, CycleId is the new cycle's; for the
  // rest it is the active one's.
  std::string Id, CycleId;
  DreamMachineOperationKind Kind = DreamMachineOperationKind::None;
  int VehicleItemId = -1;
  int SoftAmount = 0;
  bool FailureReported = false;  // by older builds
  bool HasBalanceBefore = false;
  int BalanceBefore = 0;
  state::InventoryGrantSource GrantSource = state::InventoryGrantSource::Other;

  bool IsPending() const { return !Id.empty(); }
  bool IsEmpty() const;
  bool IsValid() const;
  bool Matches(const DreamMachineOperation& other) const;
  bool IsCompletion() const {
    return Kind == DreamMachineOperationKind::Purchase ||
           Kind == DreamMachineOperationKind::ExternalAcquisition;
  }

  template <class A>
  void Fields(A& a) {
    a("Id", Id);
    a("CycleId", CycleId);
    a("Kind", Kind);
    a("VehicleItemId", VehicleItemId);
    a("SoftAmount", SoftAmount);
    a("FailureReported", FailureReported);
    a("HasBalanceBefore", HasBalanceBefore);
    a("BalanceBefore", BalanceBefore);
    a("GrantSource", GrantSource);
  }
};

struct DreamMachineStorage {
  static constexpr int CurrentVersion = 1, CycleLimit = 3;

  int Version = CurrentVersion;
  // UsedCycles counts the active dream as well, so it is CompletedCycles or one more.
  int UsedCycles = 0, CompletedCycles = 0;
  // Set by the completion that reaches CycleLimit and kept until the provider tells of it.
  bool PendingAllCompleteEvent = false;
  DreamMachineCycle ActiveCycle;
  std::vector<DreamMachineCompletedCycle> History;
  DreamMachineOperation PendingOperation;  // of an older build that was killed between its steps
  std::vector<std::string> AppliedOperationIds;

  bool HasActiveDream() const { return ActiveCycle.HasTarget(); }
  bool IsExhausted() const { return CompletedCycles >= CycleLimit; }
  bool IsApplied(const std::string& operationId) const;
  // What is wrong with the record, or with its pending operation; nothing for a sound one.
  std::string Validate() const;
  void Apply(const DreamMachineOperation& operation);

  template <class A>
  void Fields(A& a) {
    constexpr int kMost = 1000;  // no build comes so far
    a("Version", Version, engine::Between(1, kMost));
    // A version of exactly 1000 is read as 1, while one such as 2 is kept and then refused by
    // Validate.
    if (a.IsReading() && Version == kMost) Version = CurrentVersion;
    a("UsedCycles", UsedCycles);
    a("CompletedCycles", CompletedCycles);
    a("PendingAllCompleteEvent", PendingAllCompleteEvent);
    a("ActiveCycle", ActiveCycle);
    a("History", History);
    a("PendingOperation", PendingOperation);
    a("AppliedOperationIds", AppliedOperationIds);
  }
};

}  // namespace machines
