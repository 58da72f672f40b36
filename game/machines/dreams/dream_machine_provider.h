#pragma once
// The dream that the player saves for. It alone writes the record. Each change is staged, done to the inventory and
// committed within one state::Trade, so a kill leaves all of it or nothing. Saves of earlier builds may hold one that was
// only staged: it is recovered at the start.
//
//   Confirm              DreamMachineSelection     he chooses a vehicle
//   TradeIn              DreamMachineTradeInSale   he gives an old one for it
//   Purchase, External   DreamMachinePurchase      he buys it, or has got it elsewhere

#include <set>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/machines/dreams/dream_machine_analytics.h"
#include "game/machines/dreams/dream_machine_storage.h"
#include "game/state/storage/storage.h"

namespace state {
struct PreviewData;
}

namespace machines {

struct DreamMachineVehicleEntry;

ENGINE_ENUM(DreamMachineOperationResult, Success, Pending, AlreadyApplied, Busy, Invalid, SaveFailed);
ENGINE_ENUM(DreamMachineStatus, Uninitialized, Available, Active, Exhausted, Unavailable, RecoveryRequired,
            InvalidState, InvalidConfig);

class DreamMachineProvider : public engine::Tracked {
 public:
  DreamMachineProvider(DreamMachineSettings* settings, state::Storage<DreamMachineStorage>& storage,
                       state::InventoryMapperProvider& mapper, state::InventoryMachine& inventory);
  void Initialize() { Refresh(); }
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnChangedEvent;
  DreamMachineAnalytics Analytics;

  DreamMachineStatus Status() const { return _status; }
  const DreamMachineSettings& Settings() const { return *_settings; }
  const DreamMachineStorage& GetState() const {
    return _storage.GetData();
  }  // change a copy and hand it back

  // Null: this is no dream.
  const DreamMachineVehicleEntry* TryGetDream(int itemId) const;
  bool HasAvailableVehicles(const state::InventoryMachine& inventory) const;  // that he does not own yet
  const state::PreviewData* TryGetPreview(
      const DreamMachineVehicleEntry& entry) const;  // null without a model
  std::optional<int> TryGetTradeInValue(const shop::ProductItemData* product) const;

  DreamMachineOperationResult TryStageOperation(DreamMachineOperation op);
  DreamMachineOperationResult TryCommitOperation(const std::string& operationId,
                                                 const DreamMachineStorage& nextState);
  DreamMachineOperationResult TryCancelCompletion(const std::string& operationId);
  DreamMachineOperationResult TryCancelTradeIn(const std::string& operationId,
                                               const std::string& lastExchangeId);
  // Marks its failure as told; false when it was before.
  bool TryRecordFailure(const DreamMachineOperation& op);
  // The podiums are gone: tells once that all dreams have come true.
  void ReportHiddenStation();

 private:
  void Refresh();
  DreamMachineStatus FindStatus() const;
  bool TryWrite(const DreamMachineStorage& next);
  DreamMachineOperationResult Cancel();
  static bool IsValidTransition(const DreamMachineStorage& current, const DreamMachineStorage& next);

  DreamMachineSettings* _settings;
  state::Storage<DreamMachineStorage>& _storage;
  state::InventoryMapperProvider& _mapper;
  std::vector<std::string> _tradeInErrors;
  std::set<int> _invalidIds;
  DreamMachineStatus _status = DreamMachineStatus::Uninitialized;
  bool _listening = false, _writing = false;
};

}  // namespace machines
