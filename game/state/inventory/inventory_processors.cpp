/*
 * Hands the inventory's news to a list of rules, in the order of the list. Initialize fills that
 * list and belongs before AddListeners, since news that finds it empty has no effect.
 */
#include "game/state/inventory/inventory_processors.h"

#include "game/state/inventory/coin_ammo_processor.h"
#include "game/state/inventory/inventory_machine.h"

namespace state {

void InventoryProcessors::Initialize() {
  // Emptied first, so that a second call does not double the rules.
  _processors.clear();
  _processors.push_back(std::make_unique<CoinAmmoProcessor>(_machine));
}

void InventoryProcessors::AddListeners() {
  _listening.Add(_machine.State.OnChangedEvent, this, &InventoryProcessors::OnChanged);
  _listening.Add(_machine.State.OnCreatedEvent, this, &InventoryProcessors::OnCreated);
  _listening.Add(_machine.State.OnLoadedEvent, this, &InventoryProcessors::OnLoaded);
  _listening.Add(_machine.State.OnRemovedEvent, this, &InventoryProcessors::OnRemoved);
}
void InventoryProcessors::RemoveListeners() { _listening.Clear(); }

void InventoryProcessors::Process(InventorySlot& slot, SlotEventType type) {
  // A rule that changes the inventory causes a nested round through all rules before this one goes
  // on.
  for (const auto& processor : _processors) processor->Process(slot, type);
}

}  // namespace state
