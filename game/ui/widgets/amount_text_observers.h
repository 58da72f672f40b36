#pragma once
// A text that follows how much of one item the player has. Stands beside its Label.

#include <string>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
}
namespace state {
class InventoryMachine;
class InventorySlot;
class ItemObject;
}  // namespace state

namespace ui {

class ItemAmountTextObserver : public engine::Component {
 public:
  explicit ItemAmountTextObserver(state::ItemObject* item = nullptr) : item(item) {}
  int defaultAmount = 0;    // shown before Init
  state::ItemObject* item;  // none: it never listens
  std::string format = "{0}";
  bool animated = true;
  float duration = 0.4f;  // seconds of one count

  engine::Label& Label() const;
  void Init(state::InventoryMachine& inventoryMachine);
  void AddListeners();
  void RemoveListeners();
  void Refresh();
  void SetForce(int amount);  // without counting

  void OnEnabled() override { Refresh(); }

 protected:
  virtual void SetAmountText(int amount);

 private:
  void OnLoaded(state::InventorySlot& slot);
  void OnSlotCreated(state::InventorySlot& slot);
  void OnChanged(state::InventorySlot& slot, int) { OnSlotCreated(slot); }
  void OnRemoved(state::InventorySlot&) { CountTo(0); }
  void CountTo(int amount);

  engine::Ref<state::InventoryMachine> _inventoryMachine;
  int _amount = 0;
  engine::Tween _animation;
};

// The bare number, red below zero.
class ResourceAmountTextObserver : public ItemAmountTextObserver {
 public:
  using ItemAmountTextObserver::ItemAmountTextObserver;

 private:
  void SetAmountText(int amount) override;
};

}  // namespace ui
