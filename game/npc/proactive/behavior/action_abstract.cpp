/*
 * Keeps the books for one run of a leaf: the start draws a time limit and takes the list slot, and
 * the exit gives back slot and claims and notes the time. Whatever is claimed in between is
 * remembered in _claimed, so a derived action that overrides OnStart or OnExit must still call
 * these.
 */
#include "game/npc/proactive/behavior/action_abstract.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/npc/brain/npc_brain.h"

namespace npc {

void ActionAbstract::OnStart() {
  StartActionTime = Blackboard::Time;
  _hasDuration = MinActionDuration + MaxActionDuration > 0;
  if (_hasDuration) _actionDuration = engine::TheRandom().Range(MinActionDuration, MaxActionDuration);
  if (_list) Blackboard.AddNpcToList(*_list, Npc);
}

void ActionAbstract::OnExit() {
  // The list is emptied before the releases, so a second exit finds no old claims to give back.
  for (const auto& node : std::exchange(_claimed, {})) Blackboard.RemoveObservable(node.Get());
  if (_list) Blackboard.RemoveNpcFromList(*_list, Npc);
  ExitActionTime = Blackboard::Time;
}

bool ActionAbstract::IsActionTimeFinished() const {
  return _hasDuration && StartActionTime + _actionDuration < Blackboard::Time;
}

void ActionAbstract::StopRotating() {
  if (Npc.GetUnit() && Npc.GetUnit()->Brain() && Npc.IsRotatingTowards()) Npc.StopRotateTowards();
}

void ActionAbstract::Claim(Node* node) {
  Blackboard.AddObservable(node);
  _claimed.emplace_back(node);
}

NpcBrain* ActionAbstract::ClaimNearestNpc(float radius) {
  // He stays claimed until OnExit, even when the search finds nobody.
  Claim(Npc.GetTransform());
  Node* nearest = Blackboard.GetNearestNpc(Npc.GetPosition(), radius, true);
  NpcBrain* brain = nearest ? nearest->GetComponent<NpcBrain>() : nullptr;
  if (brain) Claim(nearest);
  return brain;
}

bool ActionAbstract::IsUpAndAbout(const NpcBrain* brain) {
  return brain && !brain->IsDead() && brain->GetNode().IsActive();
}

}  // namespace npc
