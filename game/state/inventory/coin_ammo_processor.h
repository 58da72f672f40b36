#pragma once
// The coin shooter fires the player's money: its ammunition is always as much as there is money, and what it
// spends is spent.

#include "game/state/inventory/inventory_processors.h"

namespace state {

class CoinAmmoProcessor : public AbstractInventoryProcessor {
 public:
  explicit CoinAmmoProcessor(InventoryMachine& machine) : AbstractInventoryProcessor(machine) {}
  void Process(InventorySlot& slot, SlotEventType type) override;
  // While money follows the ammunition. Those who count earnings leave that out.
  static bool IsSyncingMoney() { return _isSyncingMoney; }

 private:
  void SyncMoney(int difference);
  static inline bool _isSyncingMoney = false;
};

}  // namespace state
