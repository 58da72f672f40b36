/*
 * Turns four events of the machine's State into one call with a type, so that a rule needs a
 * single method. InventoryProcessors owns the rules, and both it and they refer to a machine that
 * must outlive them.
 */
#pragma once
// Rules that run on every change of the inventory.

#include <memory>
#include <vector>

#include "engine/base/object.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace state {

ENGINE_ENUM(SlotEventType, Changed, Created, Loaded, Removed);

class IInventoryProcessor {
 public:
  // The rules are deleted through this interface, which needs a virtual destructor.
  virtual ~IInventoryProcessor() = default;
  virtual void Process(InventorySlot& slot, SlotEventType type) = 0;
};

class AbstractInventoryProcessor : public IInventoryProcessor {
 protected:
  explicit AbstractInventoryProcessor(InventoryMachine& machine) : Machine(machine) {}
  InventoryMachine& Machine;
};

class InventoryProcessors : public engine::Tracked {
 public:
  explicit InventoryProcessors(InventoryMachine& machine) : _machine(machine) {}
  void Initialize();
  void AddListeners();
  void RemoveListeners();
  void Process(InventorySlot& slot, SlotEventType type);

 private:
  // The delta is dropped: rules compare the present amounts, which they ask of the machine.
  void OnChanged(InventorySlot& slot, int) { Process(slot, SlotEventType::Changed); }
  void OnCreated(InventorySlot& slot) { Process(slot, SlotEventType::Created); }
  void OnLoaded(InventorySlot& slot) { Process(slot, SlotEventType::Loaded); }
  void OnRemoved(InventorySlot& slot) { Process(slot, SlotEventType::Removed); }

  InventoryMachine& _machine;
  std::vector<std::unique_ptr<IInventoryProcessor>> _processors;
  // Remembers what was added, so RemoveListeners can end it all at once.
  core::Subscriptions _listening;
};

}  // namespace state
