/*
 * Two timed guards for branches: one waits out a random rest after an action's last exit, the
 * other limits how often a chance is rolled.
 */
#include "game/npc/proactive/behavior/conditions.h"

#include "engine/base/rng.h"
#include "engine/engine.h"

namespace npc {

void ConditionActionCooldown::RefreshCooldownTime() {
  _cooldownTime = engine::TheRandom().Range(MinCooldownTime, MaxCooldownTime);
}

bool ConditionActionCooldown::Holds() {
  constexpr float kSameRun = 0.001f;  // s
  const float exit = Action.ExitActionTime;
  if (exit <= 0) return true;
  // A new exit time marks a new run, so the rest is drawn once per run; drawing at each call would
  // keep moving the deadline.
  if (std::fabs(exit - _lastExitActionTime) > kSameRun) {
    _lastExitActionTime = exit;
    RefreshCooldownTime();
  }
  return exit + _cooldownTime < Blackboard::Time;
}

bool ConditionChance::Holds() {
  if (Blackboard::Time < _nextCheckTime) return false;
  _nextCheckTime = Blackboard::Time + CheckRateTime;
  return engine::TheRandom().Chance(Chance);
}

}  // namespace npc
