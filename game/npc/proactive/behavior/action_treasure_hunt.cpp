/*
 * The tree's tick starts, checks and ends the hunt, while the Observe routine picks up the coins
 * between ticks. Both work on _target and _observation, and a false Active tells either side that
 * the hunt is over. Each way out goes through ClearObservation, which gives back the slot among
 * the treasure hunters.
 */
#include "game/npc/proactive/behavior/action_treasure_hunt.h"

#include "game/npc/brain/npc_brain.h"
#include "game/scene/damage/destruction_settings.h"

namespace npc {

using engine::Wait;
using Status = engine::TaskStatus;

void ActionTreasureHunt::OnStart() {
  ActionAbstract::OnStart();
  StopObservation();
  if (!CanObserve()) return;
  _observation.Unit = Npc.GetUnit();
  _observation.Unit->OnReleaseEvent.Add(this, &ActionTreasureHunt::OnUnitReleased);
  _observation.Active = true;
  Blackboard.AddNpcToList(BlackboardList::TreasureHunters, Npc);
  if (FindTarget()) _observation.Routine = Blackboard.StartWork(Observe(this));
  // No coin in range means no routine, so the slot is returned at once and the next OnUpdate
  // fails.
  if (!_observation.Routine) ClearObservation();
}

Status ActionTreasureHunt::OnUpdate() {
  if (!_observation.Active || !CanObserve()) return Status::Failure;
  if (IsActionTimeFinished() || IsDamaged()) return Status::Success;
  if (Npc.GetState() == ProactiveState::TreasureHunt) return Status::Continue;
  if (!HasTarget()) return Status::Failure;
  Npc.TreasureHunt(_target->Position());
  return Status::Continue;
}

void ActionTreasureHunt::OnExit() {
  StopObservation();
  ActionAbstract::OnExit();
}

bool ActionTreasureHunt::FindTarget() {
  _target = Blackboard.GetNearestTreasure(Npc.GetPosition(), SearchRadius, false);
  return HasTarget();
}

bool ActionTreasureHunt::GoForNextCoin() {
  if (!FindTarget()) return false;
  Npc.TreasureHunt(_target->Position());
  return true;
}

// One that he can't get to is his from as near as he comes.
bool ActionTreasureHunt::TryPickCoin() {
  // At 3 m he is still too far off while walking, yet he takes the coin if his way ends there.
  if (!Npc.IsReachedDestination() && Npc.Distance(_target->Position()) > PickDistance) return false;
  std::exchange(_target, {})->SetActive(false);
  const Vec3 head =
      Npc.GetUnit()->Brain()->senses.Eyes();  // far from the player his limbs are not moved along
  Blackboard.PlayEffect({core::EffectName::MoneyPick, head + Vec3::Up() * HeadOffset, {}});
  return true;
}

// The action can be gone after a wait, so self is tested again after each one.
engine::Routine ActionTreasureHunt::Observe(engine::Ref<ActionTreasureHunt> self) {
  auto goesOn = [&] { return self && self->_observation.Active && self->CanObserve(); };
  for (co_yield Wait::Frame(); goesOn(); co_yield Wait::Frame()) {
    // Somebody else may have been faster.
    if (!self->HasTarget() && !self->GoForNextCoin()) break;
    // Copied first, since a successful pick empties _target.
    const Vec3 coin = self->_target->Position();
    if (self->TryPickCoin()) {
      co_yield Wait::Seconds(PickDelay);
      // He may have died or been released during the pause, so everything is checked again.
      if (!goesOn() || !self->GoForNextCoin()) break;
    } else if (Vec3::Distance(self->Npc.GetDestination(), coin) > ChangeDistance) {
      self->Npc.TreasureHunt(coin);  // it still rolls
    }
  }
  if (self) self->ClearObservation();
}

void ActionTreasureHunt::ClearObservation() {
  if (_observation.Unit) _observation.Unit->OnReleaseEvent.Remove(this, &ActionTreasureHunt::OnUnitReleased);
  _observation = {};
  _target.Clear();
  Blackboard.RemoveNpcFromList(BlackboardList::TreasureHunters, Npc);
}

void ActionTreasureHunt::StopObservation() {
  // Kept aside, because ClearObservation wipes the handle that StopWork needs.
  const engine::RoutineHandle routine = _observation.Routine;
  ClearObservation();
  Blackboard.StopWork(routine);
}

}  // namespace npc
