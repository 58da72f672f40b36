#pragma once
// The pilot of a jet that hunts a stolen vehicle. He flies pass after pass at it, breaks away after each, and keeps
// clear of the ground. Whoever sends him fires his rockets, when TryGetShot allows it.

#include "game/vehicles/features/ai/driver_brain.h"

namespace engine {
class Archive;
}

namespace vehicles {

struct JetPilotSettings {
  float Speed = 70;                            // m/s
  float RocketSpeed = 90;                      // m/s; no field of a content file, as it is that of the rocket
  float FireRange = 220;                       // m
  float FireAngle = 90;                        // degrees off his nose
  float BreakDistance = 45, BreakHeight = 45;  // m from the target at which a pass ends, and then above it
  float BreakSeconds = 1.2f;
  float MinHeight = 15;  // m above ground or water
  float ObstacleLookAheadSeconds = 3;
  void Fields(engine::Archive& a);
};

class JetDriverBrain : public DriverBrain {
 public:
  enum class State { Attack, Break, Leave };

  explicit JetDriverBrain(const JetPilotSettings& settings) : DriverBrain(nullptr), _settings(settings) {}

  void Attack(IEnterableVehicle& target);
  void Leave();  // he climbs away
  State GetState() const { return _state; }
  // Where a rocket fired now would meet the target, if he is lined up for one.
  bool TryGetShot(engine::Vec3& aim) const;

 protected:
  void Update(float deltaTime) override;

 private:
  engine::Vec3 GetGoal();
  engine::Vec3 GetAimPoint() const;
  void Steer(engine::Vec3 goal);
  float WantedElevation(engine::Vec3 toGoal, float heading) const;
  float HeightAboveGround() const;
  bool IsObstacleAhead(engine::Vec3 goal) const;

  const JetPilotSettings _settings;
  engine::Ref<engine::Node> _target;
  engine::Ref<engine::RigidBody> _targetBody;
  State _state = State::Leave;
  engine::Vec3 _breakDirection;
  float _breakEndTime = 0;  // game time
};

}  // namespace vehicles
