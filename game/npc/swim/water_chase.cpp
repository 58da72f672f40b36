/*
 * Runs a decision on a timer and steers the agent by it. Update looks at the target, settles on
 * Chase or Hold and calls Approach, which sends the agent to the ground nearest the target. While
 * that lasts, _saved holds the fighter's own distances and area mask, and EndApproach puts them
 * back. CanStepOff and CanSwimOnFromShallows then tell whether this is the moment to leave the
 * land; both rest on ShouldEnter.
 */
#include "game/npc/swim/water_chase.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"

namespace npc {

using engine::Vec3;

void WaterChase::Forget(float pause) {
  _decision = WaterChaseDecision::None;
  _checkTimer = pause;
}

// During an approach the combat distance may be the short one for chasing, so the weapon's real
// range is read from _saved.
float WaterChase::FiringRange() const { return _saved ? _saved->attackDistance : _ai.combat.attackDistance; }

bool WaterChase::IsInFiringRange(Vec3 point) const {
  return _ai.combat.Weapon() == WeaponType::Ranged && !_ai.senses.IsTargetObstructed() &&
         Vec3::Distance(_ai.GetNode().Position(), point) <= FiringRange();
}

bool WaterChase::Update(float delta) {
  engine::NavAgent& agent = _ai.Agent();
  // Done before the timer is looked at, so that he does not stand still until the next check.
  if (_saved && agent.IsOnMesh() && agent.IsPathPending() && agent.speed <= 0)
    agent.speed = _ai.walk.runSpeed;
  if ((_checkTimer -= delta) > 0) return false;
  _checkTimer = _settings.waterCheckInterval;
  const engine::Node* target = _ai.IsFighting() ? _ai.CurrentTarget() : nullptr;
  // Once the target is back on land the decision is dropped, and its next time in the water is
  // decided anew.
  if (!target || !_waters.IsOverWater(target->Position())) {
    _decision = WaterChaseDecision::None;
    EndApproach();
    return true;
  }
  // Tested at every look and ahead of the kept decision, so a Hold turns into a Chase when the
  // target comes into the shallows.
  if (isAllowed && _waters.FloorHeight(target->Position(), Waters::Surface() - _settings.wadeDepth)) {
    _decision = WaterChaseDecision::Chase;  // nobody minds wet feet
  } else if (_decision == WaterChaseDecision::None) {
    // Drawn once and then kept. Drawn at every look, a chance of 0.3 would have sent him in after
    // five looks in 83 of 100 cases.
    bool chases = isAllowed && (isAlways || engine::TheRandom().Value() < _settings.waterChaseChance);
    _decision = chases ? WaterChaseDecision::Chase : WaterChaseDecision::Hold;
  }
  if (agent.IsOnMesh() && _waters.NearestGround(_ai.GetNode().Position(), _settings.waterProbeDistance)) {
    Approach(target->Position());
  }
  return true;
}

void WaterChase::SetDistances(const Saved& distances) {
  _ai.combat.attackDistance = distances.attackDistance;
  _ai.combat.tooCloseDistance = distances.tooCloseDistance;
  _ai.Agent().stoppingDistance = distances.stoppingDistance;
}

void WaterChase::Approach(Vec3 target) {
  engine::NavAgent& agent = _ai.Agent();
  // Only the first call saves; a later one would save the distances set for the chase.
  if (!_saved) {
    _saved =
        Saved{_ai.combat.attackDistance, _ai.combat.tooCloseDistance, agent.stoppingDistance, agent.areaMask};
    agent.areaMask = _waters.GroundAreas();
    _ai.combat.isLedByOthers = true;
  }
  bool isInRange = IsInFiringRange(target);
  bool closesIn = _decision == WaterChaseDecision::Chase && !isInRange;
  // The closing 0 stands in the place of the area mask, which SetDistances does not read.
  SetDistances(closesIn ? Saved{_settings.chaseStopDistance, 0, _settings.chaseStopDistance, 0} : *_saved);
  if (isInRange || agent.IsStopped()) return;
  std::optional<Vec3> edge = _waters.NearestGround(target, _settings.waterApproachRadius);
  engine::NavPath path;
  if (edge && agent.CalculatePath(*edge, path)) agent.SetPath(path);
}

void WaterChase::EndApproach() {
  if (!_saved) return;
  SetDistances(*_saved);
  _ai.Agent().areaMask = _saved->areaMask;
  _ai.combat.isLedByOthers = false;
  // Last, since the lines above still read it, and its being empty marks the approach as over.
  _saved.reset();
  if (!_ai.IsInCombat()) _ai.walk.RefreshFollowingStoppingDistance();  // what was saved was a fighter's
}

bool WaterChase::ShouldEnter() const {
  const engine::NavAgent& agent = _ai.Agent();
  Vec3 position = _ai.GetNode().Position();
  return _decision == WaterChaseDecision::Chase && _ai.CurrentTarget() && agent.IsOnMesh() &&
         agent.HasPath() && position.y - Waters::Surface() <= _settings.waterEnterHeight &&
         (agent.Destination() - position).Flat().Length() <= _settings.waterEnterDistance &&
         !IsInFiringRange(_ai.CurrentTarget()->Position());
}

bool WaterChase::CanSwimOnFromShallows() const {
  return _ai.GetNode().Position().y < Waters::Surface() && ShouldEnter();
}

bool WaterChase::CanStepOff() const {
  constexpr float kLeastWay = 0.1f;  // m
  const engine::NavAgent& agent = _ai.Agent();
  if (!ShouldEnter() || agent.RemainingDistance() > agent.stoppingDistance + _settings.standUpReach)
    return false;
  Vec3 position = _ai.GetNode().Position(), way = (_ai.CurrentTarget()->Position() - position).Flat();
  // Right above or below the target there is no direction to go in.
  if (way.Length() < kLeastWay) return false;
  // Feels its way towards the target. With a reach of 0.5 m and an enter distance of 2 m it probes
  // at 0.5, 1 and so on up to 4 m; the first place with nothing solid above the surface settles
  // the answer.
  for (float along = _settings.standUpReach; along <= 2 * _settings.waterEnterDistance;
       along += _settings.standUpReach) {
    Vec3 probe = position + way.Normalized() * along + Vec3::Up() * _settings.enterMargin;
    if (_waters.HasSolidBelow(probe, probe.y - Waters::Surface())) continue;  // still dry, or a boat
    return _waters.HasWaterNear({probe.x, Waters::Surface(), probe.z}, _settings.waterEnterDistance);
  }
  return false;
}

}  // namespace npc
