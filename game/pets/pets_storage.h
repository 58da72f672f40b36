#pragma once
// The player's pets.

#include "engine/data/field_rule.h"
#include "game/pets/pet_type.h"
#include "game/state/storage/amounts.h"
#include "game/state/storage/saved_dictionary.h"

namespace pets {

ENGINE_ENUM(PetLifeState, Alive, Dead, Hungry);

struct PetVitalsData {
  int hp = 0;
  float satiety = 100;  // 0 to 100
  bool isDead = false;

  PetLifeState GetLifeState() const {
    if (isDead || hp < 1) return PetLifeState::Dead;
    return satiety <= 0 ? PetLifeState::Hungry : PetLifeState::Alive;
  }

  template <class A>
  void Fields(A& a) {
    a("hp", hp, engine::Count)("satiety", satiety, engine::Between(0, 100))("isDead", isDead);
  }
};

struct PetsStorage {
  int currentPetId = 0;  // item id; 0: none was ever chosen
  bool isFirstPetReceived = false;
  int collectedTokens = 0, collectedMoney = 0;  // in the pet's bank
  state::SavedDictionary<PetType, PetVitalsData> petVitals;

  template <class A>
  void Fields(A& a) {
    a("currentPetId", currentPetId, engine::Count);
    a("isFirstPetReceived", isFirstPetReceived);
    state::SavedAmount(a, "collectedTokens", collectedTokens);
    state::SavedAmount(a, "collectedMoney", collectedMoney);
    a("petVitals", petVitals);
  }

  // None of these writes; the caller asks for that.
  bool TryGetVitals(PetType type, PetVitalsData& vitals) const {
    const PetVitalsData* found = petVitals.Find(type);
    if (found) vitals = *found;
    return found;
  }
  PetVitalsData& GetOrCreateVitals(PetType type) { return petVitals[type]; }
  void SetVitals(PetType type, int hp, float satiety, bool isDead) {
    petVitals[type] = {hp, satiety, isDead};
  }
  void SetHp(PetType type, int value) { petVitals[type].hp = value; }
  void SetSatiety(PetType type, float value) { petVitals[type].satiety = value; }
  void SetIsDead(PetType type, bool isDead) { petVitals[type].isDead = isDead; }
  bool IsDead(PetType type) const { return petVitals.Get(type).isDead; }
};

}  // namespace pets
