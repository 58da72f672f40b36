/*
 * Carries out a trade-in on the terms the player was shown, or says why it cannot. Sell runs Check
 * first, which quotes the entry afresh and compares the terms; only a match reaches the provider,
 * and each failure is reported to analytics.
 */
#include "game/machines/dreams/trade_in/trade_in_sale.h"

#include "game/core/catalogues/unit_settings.h"
#include "game/machines/dreams/trade_in/dream_machine_garages.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"

namespace machines {

using Result = DreamMachineOperationResult;
using Issue = DreamMachineSaleIssue;

Issue DreamMachineTradeInSale::Check(const DreamMachineTradeInQuote& shown) const {
  const DreamMachineTradeInEntry& entry = shown.Entry;
  if (!entry.Vehicle || !_links.inventory.HasPersistentItem(entry.Vehicle)) return Issue::NoOwnership;
  // Of the earlier progress only the purchase price is compared; the other differences in it do
  // not spoil the offer by themselves.
  const auto now = _links.catalog.TryQuote(entry);
  if (now && now->CycleId == shown.CycleId && now->FixedPrice == shown.FixedPrice &&
      now->Before.PurchasePrice == shown.Before.PurchasePrice && now->Valuation == shown.Valuation &&
      now->Credit == shown.Credit && now->Wallet == shown.Wallet)
    return Issue::None;
  // A missing quote does not tell its cause, so the world is asked separately.
  return _links.catalog.IsAvailable(*entry.Vehicle) ? Issue::OfferChanged : Issue::VehicleInWorld;
}

Result DreamMachineTradeInSale::Sell(const DreamMachineTradeInQuote& shown) {
  const Issue issue = Check(shown);
  state::ItemObject* vehicle = shown.Entry.Vehicle;
  Result result = Result::Invalid;
  if (issue == Issue::None) {
    result = _links.provider.TryChange(DreamMachineOperationKind::TradeIn, *vehicle, shown.Valuation, [&] {
      // Check has just had a quote, which requires unit settings for this vehicle, so the pointer
      // is not null here. The lambda captures locals by reference and must not outlive the call.
      _links.garages.ClearAssignments(_links.mapper.GetUnitSettingsByItemObject(vehicle)->id);
    });
  }
  if (result == Result::Success) return result;
  // Without a vehicle Check says NoOwnership too, but that is reported as not_eligible with id -1.
  const char* reason = result == Result::SaveFailed                ? "save_failed"
                       : vehicle && issue == Issue::NoOwnership    ? "ownership_changed"
                       : vehicle && issue == Issue::VehicleInWorld ? "unsafe_world_state"
                                                                   : "not_eligible";
  _links.provider.Analytics.Failure(false, reason, vehicle ? vehicle->id : -1, shown.Valuation);
  return result;
}

}  // namespace machines
