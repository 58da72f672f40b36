#pragma once
// Tells the reports what happens at the dream machine: each stage once, and the money that it moves. It writes none
// itself, and a listener's error stays here.

#include <optional>
#include <set>
#include <string>
#include <tuple>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/machines/dreams/dream_machine_storage.h"

namespace state {
class InventorySlot;
}

namespace machines {

ENGINE_ENUM(DreamMachineStage, Exposure, Open, Preview, SelectionConfirmOpen, SelectionConfirm,
            SelectionCancel, TradeOpen, TradeRequest, TradeComplete, TradeFailure, TradeCancel,
            PurchaseRequest, PurchaseComplete, PurchaseFailure, CycleComplete, AllComplete);

struct DreamMachineEventData {
  DreamMachineStage Stage = DreamMachineStage::Exposure;
  DreamMachineStorage State;
  DreamMachineCycle Cycle;
  std::optional<DreamMachineOperation> Operation;
  int VehicleId = -1;
  std::string Screen;  // "selection" or "trade"
  std::string Reason;  // of a failure or a cancel
  std::optional<int> TradeItemId, Amount, EligibleCount;
};

class DreamMachineAnalytics : public engine::Tracked {
 public:
  static constexpr const char *SelectionScreen = "selection", *TradeScreen = "trade";

  DreamMachineAnalytics(DreamMachineProvider& provider, state::InventoryMachine& inventory)
      : _provider(provider), _inventory(inventory) {}
  void AddListeners();
  void RemoveListeners();

  engine::Event<const DreamMachineEventData&> OnStageEvent;
  engine::Event<const std::string&, int> OnSoftTransactionEvent;  // title, and how much he has got or paid
  bool HasStageListeners() const { return !OnStageEvent.IsEmpty(); }

  void Exposure(engine::Vec3 podium);  // somebody has seen this podium; told once a run
  // -1: the dream's own vehicle.
  void Screen(DreamMachineStage stage, const char* screen, int vehicleId = -1, const std::string& reason = {},
              std::optional<int> tradeItemId = {}, std::optional<int> amount = {},
              std::optional<int> eligibleCount = {});
  void Failure(bool isPurchase, const std::string& reason, int itemId, int amount);

  // For the provider.
  void Prepare(DreamMachineOperation& operation) const;
  void Changed(const DreamMachineStorage& before, const DreamMachineStorage& after,
               const DreamMachineOperation& operation);
  void AllComplete(const DreamMachineStorage& record);

 private:
  void CaptureGrant(state::InventorySlot& slot);
  void Raise(const DreamMachineEventData& data);
  void RaiseOperation(DreamMachineStage stage, const DreamMachineStorage& record,
                      const DreamMachineCycle& cycle, const DreamMachineOperation& operation);
  void RaiseTransaction(const char* title, int amount);

  DreamMachineProvider& _provider;
  state::InventoryMachine& _inventory;
  std::set<std::tuple<float, float, float>> _exposed;
  std::string _grantCycle;  // the one whose vehicle he has got elsewhere
  state::InventoryGrantSource _grantSource = state::InventoryGrantSource::Other;
};

}  // namespace machines
