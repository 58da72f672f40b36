/*
 * Reads the machine's settings and sorts out which of them can be used. Fields binds the values to
 * the archive; Validate then splits the faults in two: trade-in errors, which close the whole
 * catalogue in the provider, and ids of single vehicles, which close only those.
 */
#include "game/machines/dreams/dream_machine_settings.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"

ENGINE_ASSET(machines::DreamMachineSettings);

namespace machines {

void DreamMachineVehicleEntry::Fields(engine::Archive& a) {
  a("vehicle", vehicle)("softPrice", softPrice, engine::Price);
}
// Zero gets past these field rules, but Validate reports it as a trade-in error.
void DreamMachineTradeInSettings::Fields(engine::Archive& a) {
  a("vehicles", vehicles)("softPerToken", softPerToken, engine::AtLeast(0))("pricePercent", pricePercent,
                                                                            engine::AtLeast(0));
}
void DreamMachineSettings::Fields(engine::Archive& a) {
  a("vehicles", vehicles)("tradeIn", tradeIn)("podiumTemplate", podiumTemplate)(
      "catalogTemplate", catalogTemplate)("tradeInTemplate", tradeInTemplate)(
      "resultTemplate", resultTemplate)("modelDisplayDistance", modelDisplayDistance);
}

// Needs an entry with a vehicle: it is dereferenced at once, and Validate skips empty entries
// before it calls this.
static bool CanBeDream(const DreamMachineVehicleEntry& entry, const state::InventoryMapperProvider& mapper) {
  const state::ItemObject& item = *entry.vehicle;
  const core::UnitSettings* unit = mapper.GetUnitSettingsByItemObject(&item);
  return item.id >= 0 && entry.softPrice > 0 && dynamic_cast<const state::VehicleObject*>(&item) &&
         !item.stackable && !item.IsConsumable() && unit &&
         (unit->unitCategory == core::UnitCategory::Car ||
          unit->unitCategory == core::UnitCategory::Helicopter ||
          unit->unitCategory == core::UnitCategory::Plane);
}

void DreamMachineSettings::Validate(const state::InventoryMapperProvider& mapper,
                                    std::vector<std::string>& errors, std::set<int>& invalidIds) const {
  // The provider passes the same containers each time, so old findings must go first.
  errors.clear();
  invalidIds.clear();
  if (!tradeIn.vehicles) errors.push_back("Trade-in requires the shop VehiclesAll category.");
  if (tradeIn.softPerToken < 1 || tradeIn.pricePercent < 1 || tradeIn.pricePercent > 100)
    errors.push_back("Trade-in requires a positive token rate and a percentage from 1 to 100.");
  std::set<int> seen;
  for (const DreamMachineVehicleEntry& entry : vehicles) {
    if (!entry.vehicle) continue;
    // An id that comes twice is invalid for both entries, since the provider looks vehicles up by
    // id and couldn't tell which price holds.
    if (!seen.insert(entry.vehicle->id).second || !CanBeDream(entry, mapper))
      invalidIds.insert(entry.vehicle->id);
  }
}

}  // namespace machines
