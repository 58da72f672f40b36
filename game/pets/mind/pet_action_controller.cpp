/*
 * Carries out the orders a player gives his pet, each behind the same checks and cooldowns. Most
 * go through TryPerform, which checks, takes the price, cancels what the pet was doing, runs the
 * effect and starts the cooldown. A dig is finished later: its reward waits in _pendingDigReward
 * until the view reports the mark in the motion. Initialize and Release tie that event to the
 * current unit.
 */
#include "game/pets/mind/pet_action_controller.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/pets/body/pet_bot_unit.h"
#include "game/pets/body/pet_view.h"
#include "game/pets/mind/pet_action_rules.h"
#include "game/pets/mind/pet_behaviour_controller.h"
#include "game/pets/mind/pet_vitals_controller.h"
#include "game/pets/pets_settings.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace pets {

namespace {

float Now() { return engine::TheClock().Time(); }

}  // namespace

void PetActionController::Initialize(PetBotUnit& unit) {
  // Lets go of the unit before, so its view no longer calls here and its unfinished dig isn't paid
  // out by the new pet. Cooldowns are kept, so a change of pet doesn't shorten them.
  Release();
  _petUnit = unit;
  unit.View()->OnDigRewardRequested.Add(this, &PetActionController::GivePendingDigReward);
}

void PetActionController::Release() {
  if (_petUnit && _petUnit->View())
    _petUnit->View()->OnDigRewardRequested.Remove(this, &PetActionController::GivePendingDigReward);
  _petUnit.Clear();
  _pendingDigReward.reset();
}

float PetActionController::GetCooldown(PetAction action) const {
  return PetActionRules::GetCooldown(action, _settings.DefaultActionCooldown, _settings.DigCooldown);
}

bool PetActionController::IsOnCooldown(PetAction action) const {
  const auto end = _cooldownEnds.find(action);
  return end != _cooldownEnds.end() && end->second > Now();
}

// With a cooldown of 10 s and 4 s to go this is 1 - 4 / 10 = 0.6. Once the time is up it is 0 and
// not 1.
float PetActionController::GetCooldownProgress(PetAction action) const {
  const float cooldown = GetCooldown(action);
  if (!IsOnCooldown(action) || cooldown <= 0) return 0;
  return engine::Clamp01(1 - (_cooldownEnds.at(action) - Now()) / cooldown);
}

bool PetActionController::CanPerform(PetAction action) const {
  const PetBotUnit* unit = _pet.unit();
  if (!unit || _pet.type() == PetType::None) return false;
  if (!PetActionRules::IsAvailable(_links.vitals.LifeState(), _pet.type(), action)) return false;
  if (action == PetAction::AttackAll && !unit->View()->CanAttack) return false;
  if (action == PetAction::Poop && !_links.behaviour.CanSpawnPoop()) return false;
  // A dig is refused when no reward could be received, so the player doesn't spend its cooldown
  // for want of any result.
  if (action == PetAction::Dig &&
      (!_settings.DigRewards ||
       !_settings.DigRewards->HasAvailableRewards(
           [this](const PetDigReward& reward) { return _links.rewardsFacade.CanReceive(reward); })))
    return false;
  return !IsOnCooldown(action);
}

// Needs a unit, which CanPerform has made sure of. A dig whose mark hasn't come yet loses its
// reward here.
void PetActionController::CancelPrevious() {
  _pet.unit()->View()->FinishKnockback();
  _links.behaviour.CancelCommand();
  _pendingDigReward.reset();
  // Defend is the mode that an action leaves behind, unless its effect sets another.
  if (_pet.mode() != PetBehaviourMode::Defend) _pet.setMode(PetBehaviourMode::Defend);
}

// What is paid for has happened before anything is written.
bool PetActionController::TryPerform(PetAction action, int tokenPrice, const std::function<void()>& effect) {
  if (!CanPerform(action)) return false;
  state::Trade trade{&_links.inventoryStorage, &_links.petStorage};
  // Called for free actions too, with a price of 0.
  if (!_links.inventoryMachine.TrySpendTokens(tokenPrice)) {
    _links.eventMachine.FireNotEnoughTokens();
    return false;
  }
  // Registered only after the tokens are gone, so undoing the trade gives back just what was
  // taken.
  trade.OnFailure([&] { _links.inventoryMachine.ChangeTokenAmount(tokenPrice); });
  // Has to come before the effect: a dig's effect stores the new pending reward, which this would
  // otherwise wipe.
  CancelPrevious();
  effect();
  BeginCooldown(action);
  // Free actions don't cause a save of their own.
  if (tokenPrice > 0) _links.saveMachine.SilentSave();
  trade.Done();
  return true;
}

void PetActionController::BeginCooldown(PetAction action) {
  // An action without a cooldown leaves no entry, and IsOnCooldown takes a missing entry as ready.
  if (GetCooldown(action) > 0) _cooldownEnds[action] = Now() + GetCooldown(action);
}

bool PetActionController::Revive() {
  return TryPerform(PetAction::Revive, _settings.ReviveTokenCost, [this] { _links.vitals.Revive(); });
}

bool PetActionController::Feed() {
  return TryPerform(PetAction::Feed, _settings.FeedTokenCost, [this] { _links.vitals.Feed(); });
}

// The health is given at once and doesn't wait for a mark in the motion.
bool PetActionController::Stroke() {
  return TryPerform(PetAction::Pet, 0, [this] {
    _pet.unit()->AddHp(_settings.HealHp);
    _pet.unit()->Brain()->show.PlayEmoteAnimation(PetEmoteId);
  });
}

bool PetActionController::Poop() {
  return TryPerform(PetAction::Poop, 0, [this] {
    _links.behaviour.BeginPoopAction();
    _pet.unit()->Brain()->show.PlayEmoteAnimation(PoopEmoteId);
  });
}

bool PetActionController::Dig() {
  if (!_settings.DigRewards) return false;
  // The reward is drawn and resolved before TryPerform, so a failed draw cancels nothing and
  // starts no cooldown. The pickup or ammo is settled here, not when the motion reaches its mark.
  const PetDigReward* drawn = _settings.DigRewards->TryGetReward(
      [this](const PetDigReward& reward) { return _links.rewardsFacade.CanReceive(reward); });
  PetReward reward;
  if (!drawn || !_links.rewardsFacade.TryResolve(drawn, reward)) return false;
  return TryPerform(PetAction::Dig, 0, [&] {
    _pendingDigReward = reward;
    _pet.unit()->Brain()->show.PlayEmoteAnimation(DigEmoteId);
  });
}

void PetActionController::GivePendingDigReward() {
  if (!_pendingDigReward) return;
  // Emptied before it is given, so a mark that comes twice pays out once.
  const PetReward reward = *std::exchange(_pendingDigReward, std::nullopt);
  _links.rewardsFacade.Give(reward);
}

// Goes past TryPerform, so the pet keeps its mode and its current command. The cooldown starts
// only if the withdrawal worked.
bool PetActionController::WithdrawBank() {
  if (!CanPerform(PetAction::WithdrawBank) || !_pet.withdrawBank()) return false;
  BeginCooldown(PetAction::WithdrawBank);
  return true;
}

bool PetActionController::SetBehaviourMode(PetAction action, PetBehaviourMode mode) {
  return TryPerform(action, 0, [&] {
    // CancelPrevious may have switched to Defend just before. Going from Hold to Follow thus
    // passes through Defend, and the mode asked for is set last.
    _pet.setMode(mode);
    _links.behaviour.Apply(mode);
  });
}

}  // namespace pets
