#include "game/state/inventory/inventory_processors.h"

#include "game/state/inventory/coin_ammo_processor.h"
#include "game/state/inventory/inventory_machine.h"

namespace state {

void InventoryProcessors::Initialize() {
  _processors.clear();
  _processors.push_back(std::make_unique<CoinAmmoProcessor>(_machine));
}

void InventoryProcessors::AddListeners() {
  _machine.State.OnChangedEvent.Add(this, &InventoryProcessors::OnChanged);
  _machine.State.OnCreatedEvent.Add(this, &InventoryProcessors::OnCreated);
  _machine.State.OnLoadedEvent.Add(this, &InventoryProcessors::OnLoaded);
  _machine.State.OnRemovedEvent.Add(this, &InventoryProcessors::OnRemoved);
}
void InventoryProcessors::RemoveListeners() {
  _machine.State.OnChangedEvent.Remove(this, &InventoryProcessors::OnChanged);
  _machine.State.OnCreatedEvent.Remove(this, &InventoryProcessors::OnCreated);
  _machine.State.OnLoadedEvent.Remove(this, &InventoryProcessors::OnLoaded);
  _machine.State.OnRemovedEvent.Remove(this, &InventoryProcessors::OnRemoved);
}

void InventoryProcessors::Process(InventorySlot& slot, SlotEventType type) {
  for (const auto& processor : _processors) processor->Process(slot, type);
}

}  // namespace state
