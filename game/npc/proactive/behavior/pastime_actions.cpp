/*
 * Drives what people do when they are not fighting: idling, following, staring, circling somebody
 * and wandering. A start claims or plans what the action needs. The updates of all but wandering
 * first test the reasons to end, then compare the state of `Npc` with the wanted one: if it
 * differs they give the order, otherwise they see to the details such as turning and jumping.
 * Actions that turn him towards something stop the turn in `OnExit`, before the base finishes.
 */
#include "game/npc/proactive/behavior/pastime_actions.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/base/sorting.h"
#include "game/npc/brain/npc_brain.h"

namespace npc {

using engine::TheRandom;
using Status = engine::TaskStatus;

// --- standing about ---

void ActionIdle::OnStart() {
  ActionPastime::OnStart();
  // Claims himself before looking around. Others who leave out observed nodes then pass him over,
  // and so does his own search in `DetectTarget`, which starts at his own position and could
  // otherwise find him at distance 0.
  Claim(Npc.GetTransform());
  DetectTarget();
}

// A player within `TargetDistance` always comes first. Otherwise the roll decides whether a
// neighbour is looked for at all; after a miss he has no target until the next refresh.
void ActionIdle::DetectTarget() {
  _target.Clear();
  _nextTargetRefreshTime = Blackboard::Time + TargetRefreshRate;
  if (Npc.Distance(Player().Position()) <= TargetDistance) {
    _target = Player();
  } else if (TheRandom().Chance(TargetNpcChance)) {
    _target = Blackboard.GetNearestNpc(Npc.GetPosition(), TargetDistance, true);
  }
}

Status ActionIdle::OnUpdate() {
  if (IsOverOrDamaged()) return Status::Success;
  if (Npc.GetState() != ProactiveState::Idling) {
    Npc.Idle();
    return Status::Continue;
  }
  if (_nextTargetRefreshTime < Blackboard::Time) DetectTarget();
  if (_target && !Npc.IsRotatingTowards()) Npc.RotateTowards(*_target, kTurnTime);
  Npc.Jump();
  return Status::Continue;
}

void ActionIdle::OnExit() {
  StopRotating();
  ActionPastime::OnExit();
}

// --- following ---

void ActionFollow::OnStart() {
  ActionPastime::OnStart();
  // The flag may still be set from the run before, and its old start time would then end this one
  // too early.
  _looking = false;
}

void ActionFollow::OnExit() {
  StopRotating();
  ActionPastime::OnExit();
}

Status ActionFollow::KeepFollowing(Node& target) {
  const bool follows = Npc.GetState() == ProactiveState::Following;
  // Success comes from a look that has lasted long enough: begun at 50 with a duration of 4, it
  // ends the action once `Time` is past 54.
  if (follows && _looking && _lookStartTime + _lookDuration < Blackboard::Time) return Status::Success;
  if (follows && Npc.GetFollowTarget() == &target) {
    LookAt(target);
    Npc.Jump();
  } else {
    Npc.Follow(target);
  }
  return Status::Continue;
}

// A turn is over before his next tick, so it is `_looking` that tells whether the look goes on.
void ActionFollow::LookAt(Node& target) {
  if (Npc.IsReachedFollower()) {
    if (!Npc.IsRotatingTowards()) Npc.RotateTowards(target, kTurnTime);
    // Only the first tick of a look goes on to set start and duration; stamping them on each tick
    // would never let it end.
    if (std::exchange(_looking, true)) return;
    _lookStartTime = Blackboard::Time;
    _lookDuration = TheRandom().Range(MinLookDuration, MaxLookDuration);
  } else if (std::exchange(_looking, false)) {
    Npc.StopRotateTowards();
    Npc.RefreshFollowingStoppingDistance();
  }
}

void ActionFollowPlayer::OnStart() {
  ActionFollow::OnStart();
  // The cooldown counts from the start of following, and `CanFollowPlayer` applies it to everyone
  // on this blackboard.
  Blackboard.SetLastFollowTime();
}

Status ActionFollowPlayer::OnUpdate() {
  if (IsOverOrDamaged() || Blackboard.IsPlayerDead()) return Status::Success;
  return KeepFollowing(Player());
}

void ActionFollowNpc::OnStart() {
  ActionFollow::OnStart();
  _targetAi = ClaimNearestNpc(NpcSearchRadius);
}

Status ActionFollowNpc::OnUpdate() {
  if (_targetAi.IsEmpty()) return Status::Failure;
  // Time is tested before the target's condition, so a run that has lasted its full time succeeds
  // even if the target is down by then.
  if (IsOver()) return Status::Success;
  if (!IsUpAndAbout(_targetAi.Get())) return Status::Failure;
  if (IsDamaged()) return Status::Success;
  return KeepFollowing(_targetAi->GetNode());
}

// --- staring ---

void ActionCurious::OnStart() {
  ActionPastime::OnStart();
  RefreshInterest();
}

// What he has seen stays claimed, so he moves on to something else.
void ActionCurious::RefreshInterest() {
  _observeTime = TheRandom().Range(MinObserveTime, MaxObserveTime);
  _observerDuration = 0;
  _hasInterest = false;
  // The order decides what he looks at, since the first kind with something in reach wins.
  // Shuffling keeps one kind from always being preferred.
  core::Sorting::Shuffle(_pickers);
  for (Picker pick : _pickers) {
    // Searches around the player, not around himself, and leaves out what is claimed.
    Node* thing = (Blackboard.*pick)(Player().Position(), SearchRadius, true);
    if (!thing) continue;
    _interest = Blackboard.GetNavMeshPosition(thing->Position());
    const Vec3 way = (_interest - Npc.GetPosition()).Normalized();
    // He stops `OffsetRadius` short of the thing, on his own side: from 0 towards a thing at 10
    // with an offset of 2 he goes to 8. Both points are moved onto the mesh where possible.
    _destination = Blackboard.GetNavMeshPosition(_interest - way * OffsetRadius);
    _hasInterest = true;
    return Claim(thing);
  }
}

Status ActionCurious::OnUpdate() {
  // `RefreshInterest` leaves `_hasInterest` false when no search finds anything, and that ends the
  // action.
  if (!_hasInterest || IsOverOrDamaged() || Blackboard.IsPlayerDead()) return Status::Success;
  // Comparing the destination is what makes him set off again after `Observe` has chosen a new
  // interest, as his state stays the same.
  if (Npc.GetState() == ProactiveState::Curious && Npc.GetDestination() == _destination) {
    Observe();
  } else {
    Npc.Curious(_destination);
  }
  return Status::Continue;
}

void ActionCurious::Observe() {
  const bool isThere = Npc.IsReachedDestination();
  if (!isThere) StopRotating();
  if (isThere && !Npc.IsRotatingTowards()) Npc.RotateTowards(_interest, kTurnTime);
  Npc.Jump();
  if (!isThere) return;
  // Only time spent at the spot counts, not the walk there.
  _observerDuration += Npc.GetDeltaTime();
  if (_observerDuration >= _observeTime) RefreshInterest();
}

void ActionCurious::OnExit() {
  StopRotating();
  ActionPastime::OnExit();
}

// --- running rings ---

bool ActionWanderNear::FindWaypoint(Vec3 center, float angle, Vec3& waypoint) const {
  // Angles are in degrees on the ground plane: 0 points along x, 90 along z.
  const float radians = angle * engine::kDegToRad;
  return Blackboard.GetNavMeshPosition(center + Vec3(std::cos(radians), 0, std::sin(radians)) * _radius,
                                       waypoint);
}

void ActionWanderNear::PlanRefresh() {
  _nextRefreshTime = Blackboard::Time + TheRandom().Range(MinRefreshTime, MaxRefreshTime);
}

void ActionWanderNear::CreateWaypoints(Vec3 center) {
  _radius = TheRandom().Range(MinRadius, MaxRadius);
  const int segments = TheRandom().Range(MinSegments, MaxSegments + 1);
  _waypoints.clear();
  _angles.clear();
  for (int i = 0; i < segments; ++i) {
    // Evenly spaced, then shaken: four segments give 0, 90, 180 and 270, each shifted by up to
    // `AngleVariation`.
    const float angle = 360 * float(i) / float(segments) + TheRandom().Range(-AngleVariation, AngleVariation);
    Vec3 waypoint;
    if (!FindWaypoint(center, angle, waypoint)) continue;
    // Angle and waypoint are stored together or not at all, so that one index fits both lists.
    _angles.push_back(angle);
    _waypoints.push_back(waypoint);
  }
  PlanRefresh();
}

void ActionWanderNear::UpdateWaypoints(Vec3 center) {
  // A reference to the list he is walking, so the ring moves along with its centre without a new
  // order.
  std::vector<Vec3>& walked = Npc.GetWaypoints();
  // With another length the angles would not match the points. Nothing is planned in this case, so
  // the next tick tries again.
  if (walked.size() != _angles.size()) return;
  for (size_t i = 0; i < walked.size(); ++i) {
    // A point that finds no mesh at the new place keeps its old position.
    if (Vec3 waypoint; FindWaypoint(center, _angles[i], waypoint)) walked[i] = waypoint;
  }
  PlanRefresh();
}

Status ActionWanderNear::KeepCircling(Vec3 center) {
  constexpr size_t kRing = 3;  // waypoints, at least
  if (Npc.GetState() == ProactiveState::WanderingWaypoints) {
    if (_nextRefreshTime < Blackboard::Time) UpdateWaypoints(center);
    Npc.Jump();
    return Npc.GetWanderType() == WanderType::Waypoints ? Status::Continue : Status::Failure;
  }
  // Points off the mesh were skipped, so there may be too few left for a ring.
  if (_waypoints.size() < kRing) return Status::Failure;
  Npc.WanderWaypoints(_waypoints, WaypointType::Loop);
  return Status::Continue;
}

void ActionWanderNearPlayer::OnStart() {
  ActionWanderNear::OnStart();
  CreateWaypoints(Player().Position());
}

Status ActionWanderNearPlayer::OnUpdate() {
  if (IsOverOrDamaged() || Blackboard.IsPlayerDead()) return Status::Success;
  return KeepCircling(Player().Position());
}

void ActionWanderNearNpc::OnStart() {
  ActionWanderNear::OnStart();
  _targetAi = ClaimNearestNpc(NpcSearchRadius);
  // Without a target the old waypoints remain, but the update fails before using them.
  if (_targetAi) CreateWaypoints(_targetAi->GetNode().Position());
}

Status ActionWanderNearNpc::OnUpdate() {
  if (_targetAi.IsEmpty()) return Status::Failure;
  if (IsOver()) return Status::Success;
  if (!IsUpAndAbout(_targetAi.Get())) return Status::Failure;
  if (IsDamaged() || Blackboard.IsPlayerDead()) return Status::Success;
  return KeepCircling(_targetAi->GetNode().Position());
}

// --- wandering ---

Status ActionWander::OnUpdate() {
  if (IsRefreshRequired && Blackboard::Time >= _nextRefreshTime) {
    // Moves the centre of his wandering to where the player is now, at most once per
    // `RefreshTime`.
    Npc.GetUnit()->SetDynamicWanderPosition(Player().Position());
    _nextRefreshTime = Blackboard::Time + RefreshTime;
  }
  if (Npc.GetState() == ProactiveState::Wandering) {
    Npc.Jump();
  } else {
    Npc.Wander();
  }
  // Success on every update: the order lives on in `Npc`, so the action need not keep running for
  // him to walk on.
  return Status::Success;
}

}  // namespace npc
