#pragma once
// The pet as the menu of its commands sees it.

#include "game/core/screens/subscriptions.h"
#include "game/pets/i_pet_commands.h"

namespace pets {

class PetController;

class PetsHandler : public engine::Tracked, public IPetCommands {
 public:
  explicit PetsHandler(PetController* petController) : _petController(petController) {}

  engine::Event<> OnBehaviourChangedEvent;

  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  Status GetStatus() const override;
  bool Perform(PetAction action) override;
  bool Ride() override;
  bool CanPerform(PetAction action) const override;
  bool IsOnCooldown(PetAction action) const override;
  float GetCooldownProgress(PetAction action) const override;

 private:
  PetController* _petController;  // null: every answer is no
  core::Subscriptions _listening;
};

}  // namespace pets
