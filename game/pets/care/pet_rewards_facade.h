#pragma once
// Turns what a dog has dug up into something that the player can have, and hands it over.

#include "game/pets/care/pet_dig_rewards.h"

namespace player {
class PlayerHandler;
}
namespace shop {
class GiftsController;
}

namespace pets {

// One find, ready to be given. Without a pickup and an item it is nothing.
struct PetReward {
  shop::GiftPickupItem* GiftPickup = nullptr;
  state::ItemObject* Item = nullptr;
  int Amount = 0;
};

class PetRewardsFacade {
 public:
  PetRewardsFacade(const player::PlayerHandler& playerHandler, const state::InventoryMapperProvider& mapper,
                   shop::GiftsController& giftsController)
      : _playerHandler(playerHandler), _mapper(mapper), _giftsController(giftsController) {}

  bool CanReceive(const PetDigReward& reward) const;
  bool TryResolve(const PetDigReward* reward, PetReward& result) const;
  state::ItemObject* GetCurrentWeaponAmmo() const;  // null when his weapon takes none
  static bool CanReceiveAmmoReward(const state::WeaponObject& weapon);
  void Give(const PetReward& reward);

 private:
  const player::PlayerHandler& _playerHandler;
  const state::InventoryMapperProvider& _mapper;
  shop::GiftsController& _giftsController;
};

}  // namespace pets
