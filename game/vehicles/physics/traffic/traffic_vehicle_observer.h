#pragma once
// The eyes of one car in traffic: it finds what moves around the car, forecasts the car's own way along its route and
// tells how fast it may go and whether a contact is so near that physics must take over.

#include <array>
#include <vector>

#include "engine/physics/physics.h"
#include "game/vehicles/physics/traffic/traffic_actor.h"
#include "game/vehicles/physics/traffic/traffic_motor_parts.h"

namespace vehicles {

class TrafficObservationProvider;

class TrafficVehicleObserver final : public ITrafficVehicleObserver {
 public:
  static constexpr int Capacity = 128;  // with more around it, the car stops

  TrafficVehicleObserver(engine::RigidBody& body, const TrafficVehicleSettings& settings,
                         engine::LayerMask mask, const TrafficVehicleSize& size,
                         TrafficObservationProvider& provider);

  TrafficObservation Observe(const TrafficRoute& route, float distance, const VehicleMotionState& motion,
                             float desiredSpeed, float elapsed, float contactRange) override;
  void Reset() override;
  TrafficBodyBounds GetBodyBounds(engine::Vec3 position, const engine::Quat& rotation) const;

 private:
  struct Moment {
    TrafficBodyBounds Bounds;
    float Time = 0, Distance = 0;  // from now and here
  };

  void CaptureActors(engine::Vec3 position, float radius);
  bool TryCapture(engine::Collider& collider, bool shared, float minimumMass, TrafficActor& actor) const;
  void BuildForecast(const TrafficRoute& route, float distance, const VehicleMotionState& motion,
                     float desiredSpeed, bool contactsOnly);
  // With the actor while the car goes from one moment of its forecast to the next; seconds after the first.
  bool TryGetContact(size_t moment, const TrafficBodyBounds& box, engine::Vec3 velocity, float margin,
                     float horizon, float& time) const;
  void PredictContact(const TrafficActor& actor, engine::Vec3 velocity, engine::Vec3 ownVelocity,
                      TrafficObservation& seen) const;
  bool IsOnRoute(const TrafficActor& actor, const TrafficRoute& route, float distance) const;
  bool TryFollow(const TrafficActor& actor, engine::Vec3 velocity, engine::Vec3 ownVelocity,
                 TrafficObservation& seen) const;
  void GiveWay(const TrafficActor& actor, engine::Vec3 velocity, float speed, TrafficObservation& seen) const;
  float StoppingSpeed(float gap, float speed, float speedAtGap) const;
  float HoldLimit(float limit, float elapsed);

  engine::RigidBody& _body;
  const TrafficVehicleSettings& _settings;
  TrafficObservationProvider& _provider;
  const engine::LayerMask _mask;
  const engine::Vec3 _center, _halfExtents;

  std::vector<engine::Found> _colliders;
  std::vector<int> _participants;
  std::vector<TrafficActor> _current, _previous;
  std::vector<Moment> _forecast;
  engine::Bounds _region;  // around all of the forecast
  float _time = 0, _heldLimit = kUnlimited, _releaseTimer = 0;
};

}  // namespace vehicles
