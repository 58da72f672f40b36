/*
 * Settles the active dream through the provider, as a purchase for the missing money or as an
 * acquisition elsewhere that pays out the credit. Ownership chooses between the two, not the buy
 * flag: whoever already has the vehicle gets his credit even if he asked to buy. Execute checks
 * and makes the change, and Complete turns a failed request to buy into a reason for the
 * analytics.
 */
#include "game/machines/dreams/purchase/dream_machine_purchase.h"

#include <limits>

#include "game/machines/dreams/dream_machine_economy.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace machines {

using Result = DreamMachineOperationResult;
using Kind = DreamMachineOperationKind;

Result DreamMachinePurchase::Complete(bool buy, state::ItemObject*& received) {
  received = nullptr;
  const Result result = Execute(buy, received);
  if (!buy || result == Result::Success) return result;
  const DreamMachineCycle& dream = _provider.GetState().ActiveCycle;
  const int price = dream.FixedSoftPrice - dream.TradeInCredit;
  // The first reason that fits is reported, so a failed save hides the others and a missing
  // catalogue entry comes before missing money.
  const char* reason = result == Result::SaveFailed                  ? "save_failed"
                       : !_provider.TryGetDream(dream.VehicleItemId) ? "invalid_catalog"
                       : _inventory.GetMoneyAmount() < price         ? "insufficient_soft"
                                                                     : "internal_error";
  _provider.Analytics.Failure(true, reason, dream.VehicleItemId, price);
  return result;
}

Result DreamMachinePurchase::Execute(bool buy, state::ItemObject*& received) {
  // A copy, so the figures stay the same whatever TryChange does to the state.
  const DreamMachineCycle dream = _provider.GetState().ActiveCycle;
  const DreamMachineVehicleEntry* entry = _provider.TryGetDream(dream.VehicleItemId);
  if (_provider.Status() != DreamMachineStatus::Active || !entry) return Result::Invalid;
  state::ItemObject& vehicle = *entry->vehicle;
  // A fixed price of 50000 with 12000 traded in leaves 38000 to pay.
  const int money = _inventory.GetMoneyAmount(), price = dream.FixedSoftPrice - dream.TradeInCredit;
  const bool isOwned = _inventory.HasPersistentItem(&vehicle);
  if (isOwned) {
    if (buy) _provider.Analytics.Failure(true, "already_owned", vehicle.id, price);
    // The payout must fit into an int. Money of 2147483000 and a credit of 1000 make 2147484000,
    // above the limit of 2147483647, so it is refused before anything changes. The sum is taken in
    // 64 bits, as it would overflow otherwise.
    if (int64_t(money) + dream.TradeInCredit > std::numeric_limits<int>::max()) return Result::Invalid;
  } else {
    const auto progress =
        DreamMachineEconomy::TryGetProgress(dream.FixedSoftPrice, money, dream.TradeInCredit);
    // Without a request to buy, a vehicle he does not own is never paid for.
    if (!buy || !progress || !progress->CanPurchase()) return Result::Invalid;
  }
  const Result result = isOwned ? _provider.TryChange(Kind::ExternalAcquisition, vehicle, dream.TradeInCredit)
                                : _provider.TryChange(Kind::Purchase, vehicle, price);
  if (result == Result::Success) received = &vehicle;
  return result;
}

}  // namespace machines
