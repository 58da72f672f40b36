#pragma once
// The active pet as its menu sees it. Without a pet everything fails or is 0. Whoever has it must be Tracked.

#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "game/pets/pet_type.h"

namespace pets {

ENGINE_ENUM(PetAction, Revive, Feed, Pet, Hold, Follow, Defend, AttackAll, WithdrawBank, Poop, Dig);
ENGINE_ENUM(PetBehaviourMode, Follow, Hold, Defend, Aggressive);

class IPetCommands {
 public:
  struct Status {
    PetType Type = PetType::None;
    PetBehaviourMode BehaviourMode = PetBehaviourMode::Follow;
    bool IsUnitDead = false, IsUnitHungry = false, CanRide = false, CanStartRide = false;
    int CollectedMoney = 0, CollectedTokens = 0, FeedTokenCost = 0, ReviveTokenCost = 0, HealHp = 0;
  };
  virtual ~IPetCommands() = default;
  engine::Event<> OnUnitDeadEvent, OnStateChangedEvent;

  virtual Status GetStatus() const = 0;
  // True when it was done.
  virtual bool Perform(PetAction action) = 0;
  virtual bool Ride() = 0;
  virtual bool CanPerform(PetAction action) const = 0;
  virtual bool IsOnCooldown(PetAction action) const = 0;
  virtual float GetCooldownProgress(PetAction action) const = 0;  // 0 when ready, else growing to 1
};

}  // namespace pets
