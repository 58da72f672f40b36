#pragma once
// Carries out the commands of the pet's menu: it asks whether the pet can, takes the price, ends what it was doing, and
// lets the command rest.

#include <map>
#include <optional>

#include "engine/base/event.h"
#include "game/pets/care/pet_rewards_facade.h"
#include "game/pets/i_pet_commands.h"

namespace state {
class AnyStorage;
class EventMachine;
class InventoryMachine;
class SaveMachine;
}  // namespace state

namespace pets {

class PetBehaviourController;
class PetBotUnit;
class PetVitalsController;
class PetsSettings;

class PetActionController : public engine::Tracked {
 public:
  static constexpr int PetEmoteId = 2, PoopEmoteId = 4, DigEmoteId = 5;

  struct Links {
    state::InventoryMachine& inventoryMachine;
    state::SaveMachine& saveMachine;
    state::EventMachine& eventMachine;
    state::AnyStorage &inventoryStorage, &petStorage;
    PetRewardsFacade& rewardsFacade;
    PetVitalsController& vitals;
    PetBehaviourController& behaviour;
  };
  struct Pet {                          // as its controller has it
    std::function<PetBotUnit*()> unit;  // null until one has spawned
    std::function<PetType()> type;
    std::function<PetBehaviourMode()> mode;
    std::function<void(PetBehaviourMode)> setMode;
    std::function<bool()> withdrawBank;
  };
  PetActionController(const Links& links, const PetsSettings& settings, Pet pet)
      : _links(links), _settings(settings), _pet(std::move(pet)) {}

  void Initialize(PetBotUnit& unit);
  void Release();  // the rests go on

  bool CanPerform(PetAction action) const;
  bool IsOnCooldown(PetAction action) const;
  float GetCooldownProgress(PetAction action) const;  // 0 when ready, else growing to 1
  float GetCooldown(PetAction action) const;          // s

  // True when it was done.
  bool Revive();
  bool Feed();
  bool Stroke();
  bool Poop();
  bool Dig();
  bool WithdrawBank();
  bool SetBehaviourMode(PetAction action, PetBehaviourMode mode);

 private:
  bool TryPerform(PetAction action, int tokenPrice, const std::function<void()>& effect);
  void CancelPrevious();
  void BeginCooldown(PetAction action);
  void GivePendingDigReward();

  const Links _links;
  const PetsSettings& _settings;
  const Pet _pet;
  std::map<PetAction, float> _cooldownEnds;  // game time
  engine::Ref<PetBotUnit> _petUnit;
  std::optional<PetReward> _pendingDigReward;  // until it has dug it up
};

}  // namespace pets
