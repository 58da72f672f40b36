#pragma once
// Walks a node over the navigation mesh: it finds the way, follows it, and steps round other walkers and obstacles.
// It needs no brain, and goes on when a tile under it is built anew.
//
//   NavAgent& agent = node.AddComponent<NavAgent>();
//   agent.speed = 1.4f;
//   agent.SetDestination(door);
//   ... if (!agent.IsPathPending() && agent.RemainingDistance() <= agent.stoppingDistance) ...
//
// When it is switched on it looks for the mesh near its node, and keeps looking until there is one. Switched off, it
// forgets its path and leaves the node alone.

#include <memory>
#include <vector>

#include "engine/data/enum.h"
#include "engine/nav/navigation.h"
#include "engine/scene/component.h"

namespace engine {

// How far ahead it sees others coming. With None it walks through people and obstacles; others still avoid it.
ENGINE_ENUM(NavAvoidance, None, Medium, High);

struct NavPath {
  PathState state = PathState::None;
  std::vector<Vec3> corners;  // both ends included
};

class NavAgent : public Component {
 public:
  NavAgent();
  ~NavAgent() override;

  int agentType = 0;  // Navigation::FindAgentType; 0 is "Humanoid"
  AreaMask areaMask = kAllAreas;
  float radius = 0.35f;        // m
  float height = 1.8f;         // m
  float baseOffset = 0;        // m that the node stands above the ground, times its scale
  float speed = 3.5f;          // m/s
  float acceleration = 8;      // m/s²
  float angularSpeed = 360;    // degrees a second
  float stoppingDistance = 0;  // m before the end of the path
  bool autoBraking = true;     // slows down in time; off, it passes the end at full speed
  NavAvoidance avoidance = NavAvoidance::Medium;
  bool updatesPosition = true;  // off: it walks on unseen, see NextPosition
  bool updatesRotation = true;  // turns the node where it goes

  // --- where to ---
  // The search runs in one of the next frames; the old path is followed meanwhile. A goal that cannot be reached gives
  // a partial path to the nearest place. False when the agent is not on the mesh or no mesh lies near the goal.
  bool SetDestination(Vec3 goal);
  // Searches at once, without following the result.
  bool CalculatePath(Vec3 goal, NavPath& path) const;
  NavPath GetPath() const;  // what is left of it
  // Heads for the path's end at once. False when it has none.
  bool SetPath(const NavPath& path);
  void ResetPath();
  // Stopped, it brakes and keeps its path.
  void SetStopped(bool stopped) { _isStopped = stopped; }
  bool IsStopped() const { return _isStopped; }

  // --- moving it by hand ---
  // To the nearest place of the mesh, without a path. False, and nothing changes, when there is none within 3 m.
  bool Warp(Vec3 position);
  void Move(Vec3 offset);  // slides along the mesh's edges
  void SetVelocity(Vec3 velocity);

  // Walks on a small mesh of its own (a boat's deck) that is built about the origin and lies at this pose; call it
  // again to move that mesh, and the agent with it. Null: back to the world's mesh.
  void UseMesh(std::shared_ptr<const Navigation> mesh, const Pose& pose = {});

  // --- how it stands ---
  bool IsOnMesh() const;
  bool HasPath() const;
  bool IsPathPending() const;
  Vec3 Destination() const;     // on the mesh; its own place until it is given one
  Vec3 SteeringTarget() const;  // the next corner
  // Along the path; as the crow flies while one is pending; 0 without any.
  float RemainingDistance() const;
  Vec3 Velocity() const;
  Vec3 DesiredVelocity() const;
  Vec3 NextPosition() const;  // where the node stands, or would stand

  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  friend class NavCrowd;
  struct Walk;
  const Navigation& Ways() const;
  bool Place(Vec3 at);
  bool KeepFooting();
  void RequestSearch();
  void Search();
  bool CanWalkStraightTo(Vec3 point) const;
  Vec3 WantedVelocity(float seconds);
  void Advance(float seconds);
  void FindGround(float mostChange);
  void MoveNode();

  std::unique_ptr<Walk> _walk;
  bool _isStopped = false;
};

}  // namespace engine
