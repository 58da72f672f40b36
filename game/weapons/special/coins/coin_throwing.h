#pragma once
// The coin shooter: it fires the player's own money, which he may pick up again.

#include "game/weapons/kit/throwable.h"
#include "game/weapons/kit/throwing.h"
#include "game/weapons/kit/weapon_stats.h"

namespace weapons {

class Coin;

// Its magazine is no money: it is neither counted, saved nor loaded.
class CoinWeaponStats : public WeaponStats {
 public:
  int GetAmmoCount() const override { return 0; }
  void Load() override { RefreshStats(); }
};

class CoinThrowable : public Throwable {
 public:
  using Throwable::Throwable;
  engine::Event<> OnPickedUpEvent;

 protected:
  void OnFired(ThrowableBullet& bullet) override;

 private:
  void OnPickedUp(Coin& coin);
};

class CoinThrowing : public Throwing {
 public:
  CoinThrowing() : Throwing(kGunStates) {}
  void Subscribe() override;
  void Unsubscribe() override;

 protected:
  void Fire() override;
  void TryCharge() override {}  // a coin is taken at the press

 private:
  CoinThrowable& Launcher() const { return static_cast<CoinThrowable&>(*throwable); }
  void OnPickedUp();
};

}  // namespace weapons
