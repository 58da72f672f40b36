/*
 * Fires coins out of the inventory and pays one back for each that is picked up: the coin tells
 * its launcher, and the launcher tells CoinThrowing.
 */
#include "game/weapons/special/coins/coin_throwing.h"

#include "game/weapons/kit/item_manager.h"
#include "game/weapons/special/coins/coin.h"

namespace weapons {

void CoinThrowable::OnFired(ThrowableBullet& bullet) {
  auto& coin = dynamic_cast<Coin&>(bullet);
  coin.OnPickedUpEvent.Remove(this, &CoinThrowable::OnPickedUp);  // of a life in which nobody came for it
  coin.OnPickedUpEvent.Add(this, &CoinThrowable::OnPickedUp);
}

void CoinThrowable::OnPickedUp(Coin& coin) {
  coin.OnPickedUpEvent.Remove(this, &CoinThrowable::OnPickedUp);
  OnPickedUpEvent();
}

void CoinThrowing::Subscribe() {
  Throwing::Subscribe();
  Launcher().OnPickedUpEvent.Add(this, &CoinThrowing::OnPickedUp);
}
void CoinThrowing::Unsubscribe() {
  Throwing::Unsubscribe();
  if (throwable) Launcher().OnPickedUpEvent.Remove(this, &CoinThrowing::OnPickedUp);
}

void CoinThrowing::Fire() {
  // Asks the inventory, since the magazine of CoinWeaponStats counts as 0.
  if (!IsReadyToThrow() || _weaponStats->GetInventoryAmmoCount() < 1) return;
  // Charged here, just before the throw, because TryCharge does nothing for coins.
  throwable->Charge();
  Throwing::Fire();
}

void CoinThrowing::OnPickedUp() {
  _weaponStats->AddAmmo(1);
  _itemManager->PlaySound({"weapons/coin back"});
}

}  // namespace weapons
