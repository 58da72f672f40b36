#pragma once
// The dream that the player saves for. It alone writes the record, and does all that changes it:
//
//   Confirm              DreamMachineSelection     he chooses a vehicle
//   TradeIn              DreamMachineTradeInSale   he gives an old one for it
//   Purchase, External   DreamMachinePurchase      he buys it, or has got it elsewhere

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/machines/dreams/dream_machine_analytics.h"
#include "game/machines/dreams/dream_machine_storage.h"
#include "game/state/storage/storage.h"

namespace state {
struct InventoryData;
struct PreviewData;
}  // namespace state

namespace machines {

struct DreamMachineVehicleEntry;

ENGINE_ENUM(DreamMachineOperationResult, Success, Invalid, SaveFailed);
ENGINE_ENUM(DreamMachineStatus, Uninitialized, Available, Active, Exhausted, Unavailable, InvalidState,
            InvalidConfig);

class DreamMachineProvider : public engine::Tracked {
 public:
  DreamMachineProvider(DreamMachineSettings* settings, state::Storage<DreamMachineStorage>& storage,
                       state::InventoryMapperProvider& mapper, state::InventoryMachine& inventory,
                       state::Storage<state::InventoryData>& inventoryStorage);
  void Initialize();
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnChangedEvent;
  DreamMachineAnalytics Analytics;

  DreamMachineStatus Status() const { return _status; }
  const DreamMachineSettings& Settings() const { return *_settings; }
  const DreamMachineStorage& GetState() const { return _storage.GetData(); }

  // Null: this is no dream.
  const DreamMachineVehicleEntry* TryGetDream(int itemId) const;
  bool HasAvailableVehicles(const state::InventoryMachine& inventory) const;  // that he does not own yet
  const state::PreviewData* TryGetPreview(
      const DreamMachineVehicleEntry& entry) const;  // null without a model
  std::optional<int> TryGetTradeInValue(const shop::ProductItemData* product) const;

  // Money, vehicle and record change together. `amount` is the price that he chose it for, what the old vehicle is worth,
  // what he still pays, or the credit that he has back. Whoever asks has checked that he may. `alongside` is done with it.
  DreamMachineOperationResult TryChange(DreamMachineOperationKind kind, state::ItemObject& vehicle,
                                        int amount, const std::function<void()>& alongside = {});
  // The podiums are gone: tells once that all dreams have come true.
  void ReportHiddenStation();

 private:
  void OnLoaded();
  void MendRecord();
  void Refresh();
  DreamMachineStatus FindStatus() const;
  void EndBrokenOff();

  DreamMachineSettings* _settings;
  state::Storage<DreamMachineStorage>& _storage;
  state::InventoryMapperProvider& _mapper;
  state::InventoryMachine& _inventory;
  state::Storage<state::InventoryData>& _inventoryStorage;
  std::vector<std::string> _tradeInErrors;
  std::set<int> _invalidIds;
  DreamMachineStatus _status = DreamMachineStatus::Uninitialized;
  bool _listening = false;
};

}  // namespace machines
