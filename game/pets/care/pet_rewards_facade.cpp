/*
 * Resolves a drawn reward into a concrete pickup or item and later hands it to the gifts
 * controller. Resolving and giving are separate, so the caller can keep a PetReward and give it at
 * a later moment.
 */
#include "game/pets/care/pet_rewards_facade.h"

#include "game/player/player_handler.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"

namespace pets {

bool PetRewardsFacade::CanReceive(const PetDigReward& reward) const {
  PetReward found;
  return TryResolve(&reward, found);
}

// The result is cleared first, so nothing from an earlier call remains. Nothing counts as a
// success with an empty result, which Give then ignores.
bool PetRewardsFacade::TryResolve(const PetDigReward* reward, PetReward& result) const {
  result = {};
  if (!reward || !reward->IsConfigured()) return false;
  switch (reward->Type) {
    case PetRewardType::Nothing:
      return true;
    case PetRewardType::CurrentWeaponAmmo:
      // The ammo is fixed here by the weapon now in hand, so a change of weapon before Give
      // doesn't alter it.
      result.Item = GetCurrentWeaponAmmo();
      result.Amount = result.Item ? reward->Amount : 0;
      return result.Item;
    case PetRewardType::GiftPickup:
      // Each call picks anew. The pick made inside CanReceive is thrown away, so what counts is
      // the result that the caller keeps.
      result.GiftPickup = reward->GetRandomGiftPickup();
      return result.GiftPickup && result.GiftPickup->gift;
  }
  return false;
}

// Null also when the weapon's category takes no reward or the mapper has no ammo for it.
state::ItemObject* PetRewardsFacade::GetCurrentWeaponAmmo() const {
  const state::WeaponObject* weapon = _playerHandler.GetCurrentWeapon();
  if (!weapon || !CanReceiveAmmoReward(*weapon)) return nullptr;
  const state::PurchasableObject* entry = _mapper.GetAmmoPurchasableObjectByItemObject(weapon);
  return entry ? entry->item : nullptr;
}

bool PetRewardsFacade::CanReceiveAmmoReward(const state::WeaponObject& weapon) {
  using enum core::WeaponCategory;
  const core::WeaponCategory category = weapon.weaponCategory;
  return category == Pistol || category == Shotgun || category == Rifle || category == Sniper;
}

void PetRewardsFacade::Give(const PetReward& reward) {
  if (reward.GiftPickup && reward.GiftPickup->gift) {
    _giftsController.PickupWithoutLootTracking(*reward.GiftPickup);
  } else if (reward.Item && reward.Amount > 0) {
    _giftsController.Pickup(reward.Item, reward.Amount);
  }
}

}  // namespace pets
