/*
 * Finds the vehicles that can be given towards the active dream and works out what each brings.
 * GetEntries walks the trade-in products, TryGetVehicle reduces a product to its one vehicle, and
 * TryQuote applies the remaining rules and prices it. Nothing is cached: each quote is built from
 * the current state, so asking again shows whether an earlier one still holds.
 */
#include "game/machines/dreams/trade_in/trade_in_catalog.h"

#include <algorithm>
#include <limits>

#include "game/machines/dreams/dream_machine_provider.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"

namespace machines {

// Kept in 64 bits so that the sum in TryQuote cannot overflow before it is compared. Money of
// 2,147,483,000 plus a wallet part of 1,000 exceeds 2,147,483,647, and there is no quote.
constexpr int64_t kMostMoney = std::numeric_limits<int>::max();

std::optional<DreamMachineProgress> DreamMachineTradeInCatalog::TryGetProgress() const {
  const DreamMachineStorage record = _provider.GetState();
  if (_provider.Status() != DreamMachineStatus::Active || !record.HasActiveDream()) return std::nullopt;
  return DreamMachineEconomy::TryGetProgress(record.ActiveCycle.FixedSoftPrice, _inventory.GetMoneyAmount(),
                                             record.ActiveCycle.TradeInCredit);
}

state::ItemObject* DreamMachineTradeInCatalog::TryGetVehicle(const shop::ProductItemData* product) const {
  if (!product || product->lots.size() != 1) return nullptr;
  if (product->currency != core::CurrencyType::Soft && product->currency != core::CurrencyType::Token)
    return nullptr;
  const shop::ProductLotData& lot = product->lots.front();
  if (!lot.mainItem || lot.mainItem->dontAddToInventory || lot.mainItem->count != 1) return nullptr;
  state::ItemObject* item = lot.mainItem->item;
  // The catalogue must return this very object for its id, so a copy with the same id is refused.
  const bool isVehicle = dynamic_cast<state::VehicleObject*>(item) && item->id >= 0 && !item->stackable &&
                         !item->IsConsumable() && _inventory.Settings().GetById(item->id) == item;
  // A second vehicle in the lot would make the product's price cover both. Other extras do not
  // matter.
  const bool hasSecond = lot.extraItem && dynamic_cast<state::VehicleObject*>(lot.extraItem->item);
  return isVehicle && !hasSecond && _mapper.GetUnitSettingsByItemObject(item) ? item : nullptr;
}

std::optional<DreamMachineTradeInQuote> DreamMachineTradeInCatalog::TryQuote(
    const DreamMachineTradeInEntry& entry) const {
  const std::optional<DreamMachineProgress> before = TryGetProgress();
  if (!entry.Vehicle || !before || before->Missing == 0) return std::nullopt;
  // The product is resolved anew, so an entry that pairs a vehicle with the wrong product gets no
  // quote.
  if (TryGetVehicle(entry.Product) != entry.Vehicle || !_inventory.HasPersistentItem(entry.Vehicle) ||
      !IsAvailable(*entry.Vehicle))
    return std::nullopt;
  const std::optional<int> value = _provider.TryGetTradeInValue(entry.Product);
  const DreamMachineCycle dream = _provider.GetState().ActiveCycle;
  const DreamMachineVehicleEntry* target = _provider.TryGetDream(dream.VehicleItemId);
  // The dream vehicle cannot pay for itself, and once it is owned nothing else can be given for
  // it.
  if (!value || !target || target->vehicle == entry.Vehicle || _inventory.HasPersistentItem(target->vehicle))
    return std::nullopt;
  const auto split = DreamMachineEconomy::TrySplitTradeIn(dream.FixedSoftPrice, dream.TradeInCredit, *value);
  if (!split || int64_t(_inventory.GetMoneyAmount()) + split->Wallet > kMostMoney) return std::nullopt;
  return DreamMachineTradeInQuote{
      entry, dream.Id, *value, split->Credit, split->Wallet, dream.FixedSoftPrice, *before};
}

std::vector<DreamMachineTradeInEntry> DreamMachineTradeInCatalog::GetEntries() const {
  std::vector<DreamMachineTradeInEntry> offers;
  if (!TryGetProgress()) return offers;
  for (shop::ProductItemData* product : _provider.Settings().tradeIn.vehicles->products) {
    const DreamMachineTradeInEntry entry{TryGetVehicle(product), product};
    // The first product that yields a quote wins for its vehicle. One that fails is not added, so
    // a later product with the same vehicle still gets its chance.
    const bool isOffered =
        std::ranges::any_of(offers, [&](auto& offer) { return offer.Vehicle == entry.Vehicle; });
    if (!isOffered && TryQuote(entry)) offers.push_back(entry);
  }
  return offers;
}

}  // namespace machines
