/*
 * Keeps the saved dream record and the player's inventory in step, and answers whether a vehicle
 * can be a dream and what an old one is worth. After a load the record is mended, a half-done
 * operation is ended, and Refresh checks the settings, works out one status and raises
 * OnChangedEvent. Later changes go through TryChange, which tries the operation on a copy of the
 * record, flushes the inventory, then swaps in the copy and moves money and vehicle. TryGetDream
 * and TryGetTradeInValue give nothing before the first Refresh.
 */
#include "game/machines/dreams/dream_machine_provider.h"

#include <algorithm>
#include <utility>

#include "engine/base/errors.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/base/new_id.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/machines/dreams/dream_machine_economy.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_data.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/state/storage/trade.h"

namespace machines {

using Result = DreamMachineOperationResult;
using Kind = DreamMachineOperationKind;
using Is = DreamMachineStatus;

// Analytics is declared before the references, so it is built first, while _storage and _inventory
// are not bound yet. Its constructor may keep the provider but must not read through it.
DreamMachineProvider::DreamMachineProvider(DreamMachineSettings* settings,
                                           state::Storage<DreamMachineStorage>& storage,
                                           state::InventoryMapperProvider& mapper,
                                           state::InventoryMachine& inventory,
                                           state::Storage<state::InventoryData>& inventoryStorage)
    : Analytics(*this, inventory),
      _settings(settings),
      _storage(storage),
      _mapper(mapper),
      _inventory(inventory),
      _inventoryStorage(inventoryStorage) {}

// The order matters: EndBrokenOff leaves a record alone that doesn't validate, so mending comes
// first, and Refresh comes last so that the status tells of the settled record.
void DreamMachineProvider::Initialize() {
  MendRecord();
  EndBrokenOff();
  Refresh();
}

void DreamMachineProvider::AddListeners() {
  if (std::exchange(_listening, true)) return;
  Analytics.AddListeners();
  _storage.OnLoadedEvent.Add(this, &DreamMachineProvider::OnLoaded);
  _storage.OnUpdateAfterLoadingEvent.Add(this, &DreamMachineProvider::Initialize);
}
void DreamMachineProvider::RemoveListeners() {
  if (!std::exchange(_listening, false)) return;
  Analytics.RemoveListeners();
  _storage.OnLoadedEvent.Remove(this, &DreamMachineProvider::OnLoaded);
  _storage.OnUpdateAfterLoadingEvent.Remove(this, &DreamMachineProvider::Initialize);
}

void DreamMachineProvider::OnLoaded() {
  MendRecord();
  Refresh();
}

// One wrong number doesn't close the machine: the others tell it. Every dream has a price of its own.
void DreamMachineProvider::MendRecord() {
  DreamMachineStorage& record = _storage.GetData();
  auto mend = [this](DreamMachineCycle& dream) {
    // A cycle without an Id counts as no dream, so its vehicle, price and credit go with it.
    if (dream.Id.empty()) dream = {};
    const std::vector<DreamMachineVehicleEntry>& entries = _settings->vehicles;
    auto is = [&](const DreamMachineVehicleEntry& entry) {
      return entry.vehicle && entry.vehicle->id == dream.VehicleItemId;
    };
    auto costs = [&](const DreamMachineVehicleEntry& entry) {
      return entry.vehicle && entry.softPrice == dream.FixedSoftPrice;
    };
    // The vehicle's id tells a missing price, and failing that the price tells the vehicle: a
    // dream with an unknown id and price 5000 becomes the first entry that costs 5000.
    if (auto entry = std::ranges::find_if(entries, is); entry != entries.end()) {
      if (dream.FixedSoftPrice < 1) dream.FixedSoftPrice = entry->softPrice;
    } else if (entry = std::ranges::find_if(entries, costs); entry != entries.end()) {
      dream.VehicleItemId = entry->vehicle->id;
    }
    dream.TradeInCredit = std::min(dream.TradeInCredit, dream.FixedSoftPrice);
  };
  mend(record.ActiveCycle);
  if (record.Validate().empty()) return;
  for (DreamMachineCompletedCycle& done : record.History) {
    if (!done.Cycle.IsValid()) mend(done.Cycle);
    if (done.Completion != Kind::ExternalAcquisition) done.Completion = Kind::Purchase;
  }
  // The history decides: two completed dreams and an active one give CompletedCycles 2 and
  // UsedCycles 3, whatever was saved.
  record.CompletedCycles = int(record.History.size());
  record.UsedCycles = record.CompletedCycles + record.HasActiveDream();
  // The pending operation is the last thing given up; if the record is still wrong after that,
  // FindStatus reports InvalidState.
  if (!record.Validate().empty()) record.PendingOperation = {};
}

void DreamMachineProvider::Refresh() {
  _settings->Validate(_mapper, _tradeInErrors, _invalidIds);
  _status = Is::Available;  // so that the catalogue answers
  _status = FindStatus();
  OnChangedEvent();
}

// The first match wins, so a bad record hides everything else. Faulty trade-in settings show as
// InvalidConfig only when there is no active dream; with one, TryGetDream finds nothing and the
// status is Unavailable.
Is DreamMachineProvider::FindStatus() const {
  const DreamMachineStorage& record = _storage.GetData();
  if (!record.Validate().empty()) return Is::InvalidState;
  if (record.IsExhausted()) return Is::Exhausted;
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
  // The category can be null in the settings, but Refresh then leaves an error in _tradeInErrors
  // and the check at the top has returned.
  if (std::ranges::count(rules.vehicles->products, product) == 0) return std::nullopt;
  return DreamMachineEconomy::TryGetTradeInValue(product->price, product->currency, rules.softPerToken,
                                                 rules.pricePercent);
}

// --- the record ------------------------------------------------------------------------------------------------------

Result DreamMachineProvider::TryChange(Kind kind, state::ItemObject& vehicle, int amount,
                                       const std::function<void()>& alongside) {
  // A copy, because GetState refers to the stored record, which is overwritten below while
  // Analytics.Changed still needs the old one.
  const DreamMachineStorage before = GetState();
  DreamMachineOperation op{.Id = core::NewId(),
                           .CycleId = kind == Kind::Confirm ? core::NewId() : before.ActiveCycle.Id,
                           .Kind = kind,
                           .VehicleItemId = vehicle.id,
                           .SoftAmount = amount};
  DreamMachineStorage after = before;
  // Set as pending only so that Validate checks the operation against the current dream; Apply
  // clears it again.
  after.PendingOperation = op;
  if (!after.Validate().empty()) return Result::Invalid;
  try {
    _inventoryStorage.Flush();
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
    return Result::SaveFailed;
  }
  if (engine::ThePreferences().IsFailing()) return Result::SaveFailed;  // before anything changes hands
  Analytics.Prepare(op);
  after.Apply(op);
  // A trade-in fills the credit up to the price and pays the rest as money: with price 1000,
  // credit 800 and a vehicle worth 500, toCredit is 200 and he gets 300. Buying then costs 1000 -
  // 1000 = 0, so no money moves.
  const int toCredit = after.ActiveCycle.TradeInCredit - before.ActiveCycle.TradeInCredit;
  const int money = kind == Kind::TradeIn               ? amount - toCredit
                    : kind == Kind::Purchase            ? -amount
                    : kind == Kind::ExternalAcquisition ? amount
                                                        : 0;

  const state::Trade trade{&_storage, &_inventoryStorage};
  // The record goes first, so that whoever hears of the inventory changes below already reads the
  // new dream through GetState.
  _storage.GetData() = after;
  // An error of whoever listens ends none of the rest.
  auto change = [](auto work) { engine::Guard("the dream machine", work); };
  if (alongside) change(alongside);
  if (kind == Kind::TradeIn) change([&] { _inventory.RemoveItemAny(&vehicle); });
  if (money != 0) change([&] { _inventory.ChangeMoneyAmount(money); });
  if (kind == Kind::Purchase) change([&] { _inventory.AddItem(&vehicle, 1); });
  change([&] { Analytics.Changed(before, after, op); });
  change([&] { Refresh(); });
  return Result::Success;
}

// Earlier builds wrote first what they were about to do, then the inventory, then the rest. Once the inventory has it
// behind it, the rest is done; else it has never begun, and he still has what he had.
void DreamMachineProvider::EndBrokenOff() {
  DreamMachineStorage& record = _storage.GetData();
  const DreamMachineOperation& op = record.PendingOperation;
  if (!op.IsPending() || !record.Validate().empty()) return;
  // Confirm touches no inventory, so it can be finished at once; the other kinds count as done
  // only if the inventory's last exchange carries this operation's id.
  if (op.Kind == Kind::Confirm || op.Id == _inventoryStorage.GetData().LastExchangeId) {
    record.Apply(op);
  } else {
    record.PendingOperation = {};
  }
  _storage.RequestFlush();
}

void DreamMachineProvider::ReportHiddenStation() {
  DreamMachineStorage& record = _storage.GetData();
  // Without a listener the flag stays set for a later call. It is cleared before the event goes
  // out, so a call from within a listener doesn't tell it twice.
  if (!record.PendingAllCompleteEvent || !record.IsExhausted() || !Analytics.HasStageListeners()) return;
  record.PendingAllCompleteEvent = false;
  _storage.RequestFlush();
  Analytics.AllComplete(record);
}

}  // namespace machines
