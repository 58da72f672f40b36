#include "game/ui/widgets/amount_text_observers.h"

#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/text/label.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/palette.h"
#include "game/state/inventory/inventory_machine.h"

namespace ui {

engine::Label& ItemAmountTextObserver::Label() const { return GetNode().Require<engine::Label>(); }

void ItemAmountTextObserver::Init(state::InventoryMachine& inventoryMachine) {
  _inventoryMachine = inventoryMachine;
  Refresh();
}

void ItemAmountTextObserver::AddListeners() {
  if (!item) return;
  state::InventoryState& state = _inventoryMachine->State;
  state.AddOnLoadedListener(item, this, &ItemAmountTextObserver::OnLoaded);
  state.AddOnCreatedListener(item, this, &ItemAmountTextObserver::OnSlotCreated);
  state.AddOnChangedListener(item, this, &ItemAmountTextObserver::OnChanged);
  state.AddOnRemovedListener(item, this, &ItemAmountTextObserver::OnRemoved);
}

void ItemAmountTextObserver::RemoveListeners() {
  if (!item || !_inventoryMachine) return;
  state::InventoryState& state = _inventoryMachine->State;
  state.RemoveOnLoadedListener(item, this, &ItemAmountTextObserver::OnLoaded);
  state.RemoveOnCreatedListener(item, this, &ItemAmountTextObserver::OnSlotCreated);
  state.RemoveOnChangedListener(item, this, &ItemAmountTextObserver::OnChanged);
  state.RemoveOnRemovedListener(item, this, &ItemAmountTextObserver::OnRemoved);
}

void ItemAmountTextObserver::Refresh() {
  SetForce(_inventoryMachine ? _inventoryMachine->GetItemAmount(item) : defaultAmount);
}

void ItemAmountTextObserver::SetForce(int amount) {
  _animation.Stop();
  _amount = amount;
  SetAmountText(amount);
}

void ItemAmountTextObserver::OnLoaded(state::InventorySlot& slot) { SetForce(slot.Amount); }
void ItemAmountTextObserver::OnSlotCreated(state::InventorySlot& slot) { CountTo(slot.Amount); }

void ItemAmountTextObserver::CountTo(int amount) {
  if (!animated || !GetNode().IsActive()) return SetForce(amount);
  double from = std::exchange(_amount, amount);  // a float would lose the last digits of a fortune
  _animation.Stop();
  _animation = engine::TheTweens().Run(
      this, [=, this](float share) { SetAmountText(int(std::lround(from + (amount - from) * share))); },
      {.duration = duration, .ease = engine::ease::Linear, .unscaled = true});
}

void ItemAmountTextObserver::SetAmountText(int amount) {
  Label().SetText(core::Ln::Fill(format, {core::FormatValue(amount)}));
}

void ResourceAmountTextObserver::SetAmountText(int amount) {
  Label().SetText(core::Number(amount));
  Label().color = amount < 0 ? core::Palette::ResourceNegativeColor : core::Palette::ResourcePositiveColor;
}

}  // namespace ui
