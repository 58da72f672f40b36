#include "game/npc/brain/brain_walk.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kArrival = 0.25f;      // m beyond the stopping distance
constexpr float kPassing = 1.2f;       // m before a waypoint at which it heads for the next
constexpr float kGoalMoved = 0.5f;     // m after which a new way is looked for
constexpr float kAskInterval = 0.3f;   // s between two searches
constexpr int kMostRefusals = 3;       // then the goal counts as out of this world
constexpr float kStanding = 0.3f;      // m/s
constexpr float kFastest = 14;         // m/s; whoever is faster was put somewhere else
constexpr float kFleeLeg = 14;         // m of flight in one direction
constexpr float kCatchUpDistance = 3;  // m behind its place from which a follower runs

}  // namespace

engine::NavAgent& BrainWalk::Agent() const { return _brain.Agent(); }
Vec3 BrainWalk::Position() const { return _brain.GetNode().Position(); }

void BrainWalk::Reset(const WalkSettings& settings) {
  MovementState kept = startingMovementState;
  static_cast<WalkSettings&>(*this) = settings;
  movementState = startingMovementState = kept;
  ShareWaypoints(nullptr);
  waypointIndex = 0;
  waypointTimer = waitTime = stationaryIdleTimer = stationaryIdleSeconds = 0;
  reachedDestination = _hasOrder = _isStopped = _reachedFollower = false;
  _followTarget.Clear();
  _turn.reset();
  Stand();
  Agent().SetStopped(false);
  Agent().stoppingDistance = stoppingDistance;
}

void BrainWalk::StartHere() {
  startingPosition = wanderCenter = _singleDestination = _lastPosition = Position();
  _hasStarted = true;
}

void BrainWalk::Measure(float delta) {
  Vec3 velocity = _brain.GetNode().Rotation().Inverse() * (Position() - _lastPosition).Flat() / delta;
  _lastPosition = Position();
  if (velocity.SqrLength() > kFastest * kFastest || _brain.IsHelpless()) velocity = {};
  NpcAnimator::Parameters& shown = _brain.Animator().parameters;
  float follow = std::min(1.0f, delta * 10);
  shown.VelocityX += (velocity.x - shown.VelocityX) * follow;
  shown.VelocityZ += (velocity.z - shown.VelocityZ) * follow;
}

// --- orders ---

void BrainWalk::ChangeWanderType(WanderType type) {
  if (type == wanderType) return;
  wanderType = type;
  // An order stands when it is told to go where it was sent.
  if (type != WanderType::Destination) _hasOrder = false;
  if (!_hasOrder && !_brain.IsInCombat()) Stand();
}

void BrainWalk::SetDestination(Vec3 position) {
  _singleDestination = position;
  _hasOrder = true;
  reachedDestination = false;
  if (_brain.IsInCombat()) return;
  GoTo(position);
  // At once, so that the caller finds the agent on its way.
  if (Agent().IsOnMesh()) Ask();
}

void BrainWalk::StopMovement() {
  _isStopped = true;
  Agent().SetStopped(true);
}

void BrainWalk::ResumeMovement() {
  _isStopped = false;
  Agent().SetStopped(!_brain.IsActivated());
}

void BrainWalk::ShareWaypoints(std::shared_ptr<WaypointList> list) {
  _waypoints = list ? std::move(list) : std::make_shared<WaypointList>();
  _waypointStep = 1;
}

void BrainWalk::NextWaypoint() {
  int count = int(_waypoints->size());
  if (count < 2) {
    waypointIndex = 0;
  } else if (waypointType == WaypointType::Random) {
    waypointIndex = (waypointIndex + engine::TheRandom().Range(1, count)) % count;
  } else if (waypointType == WaypointType::Loop) {
    waypointIndex = (waypointIndex + 1) % count;
  } else {
    if (waypointIndex >= count - 1) _waypointStep = -1;
    if (waypointIndex <= 0) _waypointStep = 1;
    waypointIndex = engine::Clamp(waypointIndex + _waypointStep, 0, count - 1);
  }
}

void BrainWalk::GenerateWanderPoint() {
  if (_brain.IsInCombat()) return;
  _hasOrder = false;
  waypointTimer = 0;
  waitTime = engine::TheRandom().Range(minWaitTime, maxWaitTime);
  Vec3 point;
  if (!engine::TheNavigation().FindRandomPoint(wanderCenter, float(wanderRadius), Agent().agentType,
                                               Agent().areaMask, engine::TheRandom(), &point)) {
    return Stand();
  }
  reachedDestination = false;
  GoTo(point);
}

void BrainWalk::SetFollowTarget(Node* target) {
  if (!target && _followTarget.IsEmpty()) return;
  _followTarget = target;
  _reachedFollower = false;
  if (_brain.IsInCombat()) return;
  if (!target) movementState = startingMovementState;
  Stand();
  RefreshFollowingStoppingDistance();
}

Node* BrainWalk::FollowTarget() const { return _followTarget.Get(); }

void BrainWalk::RefreshFollowingStoppingDistance() {
  Agent().stoppingDistance = _followTarget ? followingStoppingDistance : stoppingDistance;
}

void BrainWalk::RotateTowards(Node* target, int seconds) {
  if (target) _turn = Turn{target, target->Position(), float(seconds)};
}

void BrainWalk::RotateTowards(Vec3 position, int seconds) { _turn = Turn{nullptr, position, float(seconds)}; }

// --- while it is calm ---

void BrainWalk::Wander(float delta) {
  if (_isStopped) return;
  bool follows = _brain.behaviour == Behaviour::Companion || _brain.behaviour == Behaviour::Pet;
  if (_hasOrder) {
    GoTo(_singleDestination);
    if (HasArrived(Agent().stoppingDistance + kArrival)) Arrive();
  } else if (follows && _followTarget) {
    Follow(*_followTarget);
  } else if (wanderType == WanderType::Waypoints) {
    WalkWaypoints(delta);
  } else if (_goal) {
    if (HasArrived(Agent().stoppingDistance + kArrival)) Arrive();
  } else if (wanderType == WanderType::Dynamic) {
    WaitAtWanderPoint(delta);
  }
}

void BrainWalk::Arrive() {
  _hasOrder = false;
  Stand();
  reachedDestination = true;
  OnReachedDestination();
}

void BrainWalk::WaitAtWanderPoint(float delta) {
  waypointTimer += delta;
  if (waypointTimer >= waitTime) GenerateWanderPoint();
}

void BrainWalk::WalkWaypoints(float delta) {
  const WaypointList& points = *_waypoints;
  if (points.empty()) return Stand();
  waypointIndex = engine::Clamp(waypointIndex, 0, int(points.size()) - 1);
  Vec3 point = points[size_t(waypointIndex)];
  float passing = std::max(kPassing, Agent().stoppingDistance + kArrival);
  if (points.size() == 1 && FlatDistance(Position(), point) <= passing) {
    if (_goal) Arrive();
    return;
  }
  GoTo(point);
  reachedDestination = HasArrived(passing) || (points.size() > 1 && IsKeptFrom(point, delta));
  if (!reachedDestination) return;
  NextWaypoint();
  GoTo(points[size_t(waypointIndex)]);
  OnReachedDestination();
}

// A car may have been parked on it.
bool BrainWalk::IsKeptFrom(Vec3 point, float delta) {
  constexpr float kBeside = 4, kNearer = 0.3f, kGivesUpAfter = 1.5f;  // m, m, s
  const float away = FlatDistance(Position(), point);
  if (away > kBeside || point != _keptFrom || away < _nearest - kNearer) {
    _keptFrom = point, _nearest = away, _sinceNearer = 0;
  } else if (Agent().DesiredVelocity().Length() > kStanding) {
    _sinceNearer += delta;
  }
  return _sinceNearer > kGivesUpAfter;
}

void BrainWalk::Follow(Node& leader) {
  constexpr float kSlack = 0.75f;  // m that the leader may move before it sets off again
  float behind = FlatDistance(Position(), leader.Position()) - Agent().stoppingDistance;
  _reachedFollower = behind <= (_reachedFollower ? kSlack : kArrival);
  if (_reachedFollower) {
    movementState = startingMovementState;
    return Stand();
  }
  if (behind > kCatchUpDistance) movementState = MovementState::Run;
  GoTo(leader.Position());
}

// --- in a fight ---

void BrainWalk::EnterCombat(bool wasCalm) {
  if (wasCalm) _turn.reset();
  movementState = MovementState::Run;
  Agent().stoppingDistance = 0;
  Stand();
  ResumeMovement();
}

void BrainWalk::LeaveCombat() {
  movementState = startingMovementState;
  RefreshFollowingStoppingDistance();
  Stand();
  if (wanderType == WanderType::Stationary) GoTo(startingPosition);
}

// Straight away where it can; along a wall or a shore where it can't.
void BrainWalk::RunFrom(Vec3 danger) {
  constexpr float kTurns[] = {0, 40, -40, 80, -80, 120, -120};
  constexpr float kNextLeg = 2.5f;                    // m before the end of this one
  constexpr float kTooNear = 8, kSecondThoughts = 1;  // m, s
  Vec3 from = Position(), away = (from - danger).Flat().Normalized();
  const bool runsIntoIt = _goal && _sinceAsked > kSecondThoughts && FlatDistance(from, danger) < kTooNear &&
                          Vec3::Dot(*_goal - from, away) < 0;
  if (_goal && !runsIntoIt && (!HasArrived(kNextLeg) || _sinceAsked < kAskInterval)) return;
  if (away == Vec3()) away = _brain.GetNode().Forward();
  float swerve = engine::TheRandom().Range(-15.0f, 15.0f), best = -1e9f;
  Vec3 goal = from + away * kFleeLeg;
  for (float turn : kTurns) {
    engine::NavHit end;
    Vec3 wanted = from + Quat::Yaw(turn + swerve) * away * kFleeLeg;
    bool isBlocked = engine::TheNavigation().Raycast(from, wanted, Agent().agentType, Agent().areaMask, &end);
    float worth = FlatDistance(end.position, danger) + 0.5f * FlatDistance(end.position, from);
    if (worth > best) best = worth, goal = end.position;
    if (!isBlocked) break;
  }
  GoTo(goal);
}

void BrainWalk::StepBackFrom(Vec3 point) { StepAside(Position() - point, walkSpeed); }

void BrainWalk::StepAside(Vec3 way, float speed) {
  if (!Agent().IsOnMesh() || _isStopped) return;
  Agent().Move(way.Flat().Normalized() * (speed * engine::TheClock().DeltaTime()));
}

// --- steering ---

void BrainWalk::GoTo(Vec3 goal) {
  if (!_goal || (*_goal - goal).SqrLength() > kGoalMoved * kGoalMoved) _refusals = 0;
  _goal = goal;
  isMoving = true;
}

void BrainWalk::Stand() {
  if (_goal) Agent().ResetPath();
  _goal.reset();
  _askedFor.reset();
  isMoving = false;
}

// A partial path counts: its end is as near as it gets.
bool BrainWalk::HasArrived(float tolerance) const {
  constexpr float kStorey = 2;  // m
  Vec3 way = *_goal - Position();
  if (_refusals >= kMostRefusals || (way.Flat().Length() <= tolerance && std::fabs(way.y) < kStorey))
    return true;
  if (_askedFor != _goal || !KnowsItsWay() || Agent().IsPathPending()) return false;
  return Agent().RemainingDistance() <= tolerance;
}

void BrainWalk::AskForPath(float delta) {
  _sinceAsked += delta;
  if (!KnowsItsWay()) _askedFor.reset();
  if (!_goal || !Agent().IsOnMesh() || _brain.combat.isLedByOthers) return;
  if (_askedFor) {
    float moved = (*_askedFor - *_goal).Length();
    // What it chases keeps moving, so that way is looked for only now and then.
    bool chases = _brain.IsFighting() || _followTarget.IsAlive();
    bool isLost = !Agent().HasPath() && !Agent().IsPathPending();
    bool isDue = chases ? _sinceAsked >= kAskInterval && (moved > kGoalMoved || isLost) : moved > 0;
    if (!isDue) return;
  } else if (_refusals > 0 && _sinceAsked < kAskInterval) {
    return;
  }
  Ask();
}

void BrainWalk::Ask() {
  _sinceAsked = 0;
  if (Agent().SetDestination(*_goal)) {
    _askedFor = _goal;
    _agentsGoal = Agent().Destination();
  } else {
    _askedFor.reset();
    ++_refusals;
  }
}

// An agent that was switched off or warped has forgotten where it was going.
bool BrainWalk::KnowsItsWay() const { return Agent().IsOnMesh() && Agent().Destination() == _agentsGoal; }

void BrainWalk::TurnInPlace(float delta) {
  std::optional<Vec3> point = std::exchange(_facing, std::nullopt);
  float speed = point ? combatTurnSpeed : stationaryTurnSpeed;
  Agent().angularSpeed = point ? 0 : movingTurnSpeed;
  if (_turn) {
    if (_turn->node) _turn->position = _turn->node->Position();
    if (!point && Agent().Velocity().Length() < kStanding) point = _turn->position;
    if (_turn->secondsLeft >= 0 && (_turn->secondsLeft -= delta) < 0) _turn.reset();
  }
  Vec3 way = point ? (*point - Position()).Flat() : Vec3();
  if (way.SqrLength() < 1e-4f) return;
  Node& node = _brain.GetNode();
  Quat wanted = Quat::LookRotation(way);
  if (Quat::Angle(node.Rotation(), wanted) > 0)
    node.SetRotation(Quat::RotateTowards(node.Rotation(), wanted, speed * delta));
}

void BrainWalk::Steer(float delta) {
  constexpr float kWhileTurning = 0.25f;  // of its speed
  AskForPath(delta);
  engine::NavAgent& agent = Agent();
  agent.autoBraking =
      _brain.IsInCombat() ? !_brain.IsFleeing() : _hasOrder || wanderType != WanderType::Waypoints;
  agent.speed = movementState == MovementState::Run ? runSpeed : walkSpeed;
  if (!_brain.IsInCombat() && _brain.show.IsEmoting()) {
    agent.speed = 0;
  } else if (!_facing &&
             Vec3::Angle(agent.DesiredVelocity().Flat(), _brain.GetNode().Forward()) > turnInPlaceAngle) {
    agent.speed *= kWhileTurning;
  }
  TurnInPlace(delta);
}

}  // namespace npc
