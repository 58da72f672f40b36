#include "game/state/inventory/inventory_state.h"

#include <gmock/gmock.h>

#include "game/state/inventory/items.h"

namespace state {
namespace {

struct Listener : engine::Tracked {
  void OnAny(InventorySlot&, int delta) { seen += "any" + std::to_string(delta) + " "; }
  void OnMoney(InventorySlot&, int delta) { seen += "money" + std::to_string(delta) + " "; }
  std::string seen;
};

TEST(InventoryStateTest, TellsEverybodyAndThenThoseOfTheItem) {
  ItemObject money, gold;
  InventoryObject inventory;
  InventorySlot moneySlot(inventory, &money, 1), goldSlot(inventory, &gold, 1);
  InventoryState state;
  Listener listener;
  state.AddOnChangedListener(&money, &listener, &Listener::OnMoney);
  state.AddOnChangedListener(&money, &listener, &Listener::OnMoney);
  state.OnChangedEvent.Add(&listener, &Listener::OnAny);
  state.RemoveOnChangedListener(&gold, &listener, &Listener::OnMoney);  // never added
  state.OnChanged(moneySlot, 3);
  state.OnChanged(goldSlot, 4);
  EXPECT_EQ(listener.seen, "any3 money3 money3 any4 ");
  listener.seen.clear();
  state.RemoveOnChangedListener(&money, &listener, &Listener::OnMoney);
  state.OnChanged(moneySlot, -1);
  state.RemoveOnChangedListener(&money, &listener, &Listener::OnMoney);
  state.OnChanged(moneySlot, -1);
  EXPECT_EQ(listener.seen, "any-1 money-1 any-1 ");
}

}  // namespace
}  // namespace state
