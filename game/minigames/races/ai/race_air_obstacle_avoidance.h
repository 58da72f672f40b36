#pragma once
// Keeps an opponent in the air off houses and other aircraft. A few times a second it probes a fan of directions and
// picks the best; between two choices it holds that detour.

#include <array>
#include <functional>
#include <optional>

#include "engine/physics/physics.h"
#include "game/minigames/races/ai/races_air_driver_config.h"

namespace minigames {

class RaceAirObstacleAvoidance {
 public:
  using Constraint = std::function<engine::Vec3(engine::Vec3)>;

  // Every detour's aim goes through `constrainTarget`.
  RaceAirObstacleAvoidance(engine::RigidBody& body, const RaceAirAvoidanceSettings& settings,
                           Constraint constrainTarget);

  // Where to fly in place of `target`; it may lower the speed (m/s). No detour leads above the ceiling.
  engine::Vec3 GetTarget(float& speed, engine::Vec3 target, float ceiling, float deltaTime);
  void Reset();
  bool IsSeparating() const { return _isSeparating; }  // he touches something that stands, and is pushed free

 private:
  // What one choice starts from.
  struct Survey {
    engine::Vec3 Center, Right, Separation;
    float Speed = 0, LookAhead = 0, Ceiling = 0;
    bool OnlyVehicles = false;  // are in the way
  };
  struct Clearance {
    float Distance = 0;
    bool WorldBlocked = false;
  };
  struct Choice {
    engine::Vec3 Direction;
    float TargetDistance = 0, Free = 0, Score = -INFINITY;
    bool IsClear = false;
  };

  void Measure();
  void SelectDirection(float speed, float lookAhead, float ceiling);
  Choice Choose(const Survey& survey);
  void Consider(const Survey& survey, engine::Vec3 direction, float bonus, Choice& best);
  void Commit(const Survey& survey, const Choice& best, float speed);
  Clearance GetClearance(const Survey& survey, engine::Vec3 direction);
  float GetFreeDistance(const Survey& survey, engine::Vec3 direction, const engine::Collider& other,
                        const engine::RigidBody& owner) const;
  engine::Vec3 GetSeparation(const Survey& survey);
  engine::Vec3 GetPush(const Survey& survey, const engine::Collider& other, const engine::RigidBody* owner);

  bool IsObstacle(const engine::Found& found) const;
  bool Touches(const engine::Collider& other) const;
  bool Yields(const engine::RigidBody& other);  // true at most once for each in a pass
  bool HasPriority(const engine::RigidBody& other) const;
  float GetExtent(engine::Vec3 direction) const;

  engine::RigidBody& _body;
  const RaceAirAvoidanceSettings& _settings;
  const Constraint _constrainTarget;
  const engine::LayerMask _obstacleLayers, _vehicleLayers;
  std::vector<engine::Found> _neighbours, _overlaps;
  std::array<engine::Hit, 128> _hits;
  std::vector<const engine::RigidBody*> _checkedBodies;
  engine::Vec3 _center, _extents;  // his box, in his own frame
  float _radius = 0;
  engine::Vec3 _direction, _course;  // of the detour, and where he would rather fly
  float _timer = 0, _sideTime = 0, _side = 1;
  float _speed = 0, _targetDistance = 0;
  bool _avoiding = false, _isSeparating = false;
};

}  // namespace minigames
