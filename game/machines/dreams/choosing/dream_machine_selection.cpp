/*
 * Decides whether a next dream can be chosen, and hands an accepted choice to the provider.
 * Confirm repeats the whole check, so an answer given late can't carry an outdated price.
 */
#include "game/machines/dreams/choosing/dream_machine_selection.h"

#include "game/machines/dreams/dream_machine_settings.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace machines {

bool DreamMachineSelection::CanBrowse() const {
  return _provider.Status() == DreamMachineStatus::Available && _provider.HasAvailableVehicles(_inventory);
}

bool DreamMachineSelection::CanConfirm(const DreamMachineVehicleEntry* entry, int shownPrice) const {
  // The entry must be the very object that the provider finds under this id; an equal copy is
  // refused.
  return CanBrowse() && entry && entry->vehicle && _provider.TryGetDream(entry->vehicle->id) == entry &&
         shownPrice > 0 && shownPrice == entry->softPrice && _provider.TryGetPreview(*entry) &&
         !_inventory.HasPersistentItem(entry->vehicle);
}

DreamMachineOperationResult DreamMachineSelection::Confirm(const DreamMachineVehicleEntry* entry,
                                                           int shownPrice) {
  return CanConfirm(entry, shownPrice)
             ? _provider.TryChange(DreamMachineOperationKind::Confirm, *entry->vehicle, shownPrice)
             : DreamMachineOperationResult::Invalid;
}

}  // namespace machines
