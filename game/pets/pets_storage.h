#pragma once
// The player's pets.

#include "game/pets/pet_type.h"
#include "game/state/storage/saved_dictionary.h"

namespace pets {

struct PetVitalsData {
  int hp = 0;
  float satiety = 100;  // 0 to 100
  bool isDead = false;

  template <class A>
  void Fields(A& a) {
    a("hp", hp)("satiety", satiety)("isDead", isDead);
  }
};

struct PetsStorage {
  int currentPetId = 0;  // item id; 0: none was ever chosen
  bool isFirstPetReceived = false;
  int collectedTokens = 0, collectedMoney = 0;  // in the pet's bank
  state::SavedDictionary<PetType, PetVitalsData> petVitals;

  template <class A>
  void Fields(A& a) {
    a("currentPetId", currentPetId);
    a("isFirstPetReceived", isFirstPetReceived);
    a("collectedTokens", collectedTokens);
    a("collectedMoney", collectedMoney);
    a("petVitals", petVitals);
  }
};

}  // namespace pets
