#pragma once
// A brain's legs: where it goes when it is left alone, whom it follows, and which way it faces.

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/event.h"
#include "game/npc/brain/brain_settings.h"

namespace engine {
class NavAgent;
class Node;
}  // namespace engine

namespace npc {

class NpcBrain;

class BrainWalk : public WalkSettings {
 public:
  using WaypointList = std::vector<engine::Vec3>;

  explicit BrainWalk(NpcBrain& brain) : _brain(brain) {}

  MovementState movementState = MovementState::Walk;
  engine::Vec3 startingPosition;  // a stationary one comes back here after a fight
  engine::Vec3 wanderCenter;      // of dynamic wandering

  void ChangeWanderType(WanderType type);
  void GenerateWanderPoint();

  // --- waypoints; the list may be changed at any time ---
  int waypointIndex = 0;  // the one it is heading for
  WaypointList& Waypoints() const { return *_waypoints; }
  void ShareWaypoints(std::shared_ptr<WaypointList> list);
  void NextWaypoint();

  // --- orders ---
  // Goes there whatever its wander type, which takes over again on arrival.
  void SetDestination(engine::Vec3 position);
  engine::Vec3 SingleDestination() const { return _singleDestination; }
  bool reachedDestination = false;
  engine::Event<> OnReachedDestination;
  void StopMovement();  // until it is resumed, or a fight begins
  void ResumeMovement();
  bool IsStopped() const { return _isStopped; }
  bool isMoving = false;  // has somewhere to go

  // --- waiting; seconds. A wait ends when its timer has passed its time. ---
  float waypointTimer = 0, waitTime = 0;
  float stationaryIdleTimer = 0, stationaryIdleSeconds = 0;

  // --- following, as a Companion or a Pet ---
  void SetFollowTarget(engine::Node* target);
  engine::Node* FollowTarget() const;
  bool IsReachedFollower() const { return _reachedFollower; }
  void RefreshFollowingStoppingDistance();

  // --- turning while it stands; -1 seconds: until it is stopped ---
  void RotateTowards(engine::Node* target, int seconds);
  void RotateTowards(engine::Vec3 position, int seconds);
  void StopRotateTowards() { _turn.reset(); }
  bool IsRotatingTowards() const { return _turn.has_value(); }

  // It was carried this far, and its legs need not show it.
  void DiscountCarriage(engine::Vec3 moved) { _lastPosition += moved.Flat(); }

 private:
  friend class NpcBrain;
  friend class BrainCombat;

  struct Turn {
    engine::Ref<engine::Node> node;
    engine::Vec3 position;
    float secondsLeft = 0;  // below 0: for ever
  };

  engine::NavAgent& Agent() const;
  engine::Vec3 Position() const;
  void Reset(const WalkSettings& settings);
  void StartHere();
  bool HasStarted() const { return _hasStarted; }
  void Measure(float delta);

  void Wander(float delta);
  void WalkWaypoints(float delta);
  bool IsKeptFrom(engine::Vec3 point, float delta);
  void WaitAtWanderPoint(float delta);
  void Follow(engine::Node& leader);
  void Arrive();
  void EnterCombat(bool wasCalm);
  void LeaveCombat();
  void RunFrom(engine::Vec3 danger);
  void StepBackFrom(engine::Vec3 point);
  void StepAside(engine::Vec3 way, float speed);  // facing what it faces

  // What it wants in this frame; Steer passes it on to the agent.
  void GoTo(engine::Vec3 goal);
  void Stand();
  void Face(engine::Vec3 point) { _facing = point; }
  bool HasArrived(float tolerance) const;
  void Steer(float delta);
  void AskForPath(float delta);
  void Ask();
  bool KnowsItsWay() const;
  void TurnInPlace(float delta);

  NpcBrain& _brain;
  std::shared_ptr<WaypointList> _waypoints = std::make_shared<WaypointList>();
  int _waypointStep = 1;
  engine::Vec3 _singleDestination, _lastPosition, _agentsGoal;
  std::optional<engine::Vec3> _goal, _askedFor, _facing;
  std::optional<Turn> _turn;
  engine::Ref<engine::Node> _followTarget;
  float _sinceAsked = 0;                 // s
  engine::Vec3 _keptFrom;                // a waypoint that something may stand on
  float _nearest = 0, _sinceNearer = 0;  // m from it, s since he came nearer
  int _refusals = 0;                     // of this goal by the agent
  bool _hasOrder = false, _isStopped = false, _reachedFollower = false, _hasStarted = false;
};

}  // namespace npc
