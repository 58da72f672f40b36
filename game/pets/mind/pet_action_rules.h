#pragma once
// Which commands a pet takes in which state, and how long each rests.

#include "game/pets/i_pet_commands.h"
#include "game/pets/pets_storage.h"

namespace pets {

struct PetActionRules {
  static constexpr bool IsAvailable(PetLifeState state, PetType type, PetAction action) {
    if (state == PetLifeState::Hungry) return action == PetAction::Feed;
    if (state == PetLifeState::Dead) return action == PetAction::Revive;
    if (action == PetAction::Poop || action == PetAction::Dig) return type == PetType::Dog;
    return action != PetAction::Revive && action != PetAction::Feed;
  }
  // Seconds.
  static constexpr float GetCooldown(PetAction action, float defaultCooldown, float digCooldown) {
    if (action == PetAction::Revive || action == PetAction::Feed) return 0;
    return action == PetAction::Dig ? digCooldown : defaultCooldown;
  }
};

}  // namespace pets
