/*
 * Keeps the coin ammo equal to the money, with negative money counted as zero. A change of the
 * ammo is carried over to the money; other news that matters here sets the ammo. Each correction
 * raises news that leads back into Process, which stops once both amounts agree.
 */
#include "game/state/inventory/coin_ammo_processor.h"

#include <algorithm>

#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/amounts.h"

namespace state {

void CoinAmmoProcessor::Process(InventorySlot& slot, SlotEventType type) {
  if (type == SlotEventType::Removed) return;
  const InventorySettings& settings = Machine.Settings();
  ItemObject* coinAmmo = settings.CoinAmmoItem;
  ItemObject* coinshooter = settings.CoinshooterItem;
  if (slot.Item != settings.moneyItem && slot.Item != coinAmmo && slot.Item != coinshooter) return;

  int money = std::max(0, Machine.GetMoneyAmount());
  int ammo = Machine.GetItemAmount(coinAmmo);
  if (type == SlotEventType::Changed && slot.Item == coinAmmo) {
    // Ammo gone from 100 to 97 gives -3 for the money.
    if (ammo != money) SyncMoney(AddAmount(ammo, -int64_t(money)));
    return;
  }
  bool hasAmmo = Machine.HasAnyItem(coinAmmo);
  // With no money both amounts are 0, so the missing slot must be asked for separately.
  if ((ammo != money || !hasAmmo) && (hasAmmo || Machine.HasAnyItem(coinshooter)))
    Machine.SetItemAmount(coinAmmo, money);
}

void CoinAmmoProcessor::SyncMoney(int difference) {
  struct Flag {
    Flag() { _isSyncingMoney = true; }
    // A destructor resets the flag even when a listener throws.
    ~Flag() { _isSyncingMoney = false; }
  } syncing;
  Machine.ChangeMoneyAmount(difference);
}

}  // namespace state
