#pragma once
// How much a weapon has left to fire, for the HUD, the picker and the save.

#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace weapons {

class IWeaponStatus {
 public:
  virtual ~IWeaponStatus() = default;

  engine::Event<int> OnAmmoChangedEvent;   // shots just spent
  engine::Event<> OnAmmoSlotUpdatedEvent;  // its place in the inventory was looked up again

  virtual state::WeaponObject* GetWeapon() const = 0;
  virtual state::AmmunitionObject* GetAmmunition() const = 0;
  virtual bool HasAmmo() const = 0;              // it uses ammunition, whether any is left or not
  virtual int GetAmmoId() const = 0;             // only when it does
  virtual int GetId() const = 0;                 // of the weapon
  virtual int GetAmmoCount() const = 0;          // in the magazine
  virtual int GetDeployedAmmoCount() const = 0;  // out in the world and still his: a placed mine
  virtual int GetTotalAmmoCount() const = 0;     // in the magazine and the inventory
  // Fills the magazine anew from an inventory that holds all the shots, as after loading.
  virtual void Load() = 0;
};

}  // namespace weapons
