#pragma once
// Moves one car cheaply: its body is kinematic, and the motor sets it a little further along a route in every physics
// step. When a contact is about to happen the motor stops being ready, and the car's simulation hands it to physics.
// It keeps its route meanwhile, drives the body by nudges and finds the way back (traffic_vehicle_motor_recovery.cpp).
//
// Metres, seconds, m/s. What it refuses leaves it as it was.

#include <optional>
#include <vector>

#include "game/vehicles/physics/traffic/traffic_recovery_drive.h"
#include "game/vehicles/physics/traffic/traffic_route.h"

namespace vehicles {

class TrafficObservationProvider;
class TrafficVehicleObserver;
struct TrafficBodyBounds;

class TrafficVehicleMotor final : public IVehicleTrafficMotor {
 public:
  static constexpr float RecoveryProjectionDistance =
      30;  // so far from its route a car still heads back to it

  // They outlive the motor. The last three may be missing.
  struct Parts {
    ITrafficRoadProbe& road;
    ITrafficVehiclePresentation& presentation;
    ITrafficVehicleObserver* observer = nullptr;
    ITrafficRecoveryProbe* recoveryProbe = nullptr;
    TrafficObservationProvider* observationProvider = nullptr;
  };
  TrafficVehicleMotor(engine::RigidBody& body, const TrafficVehicleSettings& settings,
                      const TrafficVehicleSize& size, const Parts& parts);

  // --- where to, and how fast ---
  // The car must stand on the route and look along it. While it runs, the new route takes over in place.
  bool TrySetRoute(const TrafficPath& points, bool looped, float cruiseSpeed,
                   const VehicleMotionState& motion, bool recovering);
  // Draws another cruise speed every now and then.
  bool SetCruiseRange(float minimum, float maximum, float minimumDuration, float maximumDuration,
                      uint32_t seed);
  // From now on a driver names the speed and looks out for obstacles; the motor no longer brakes for them.
  bool ConfigureAmbientDriving(float obstacleRange, float maximumSpeed);
  void SetDesiredSpeed(float speed);
  void SetObstacleManeuver(bool required) { _ambient.Maneuvering = required; }

  // --- for the car's simulation ---
  bool IsReady() const override { return _isReady; }
  VehicleMotionState Motion() const override { return _motion; }
  void Activate(const VehicleMotionState& motion) override;
  void Deactivate() override { Deactivate(false); }
  void Deactivate(bool preserveRecovery);
  void FixedStep(float deltaTime) override;
  void Reset() override;
  // No only for an oncoming car that will pass clear.
  bool ShouldAvoidVehicle(const IVehicleTrafficMotor& other) const override;

  // --- how it stands ---
  const TrafficRoute* Route() const { return _route.get(); }
  float Distance() const { return _movement.Distance; }
  float Acceleration() const { return _movement.Acceleration; }
  bool HasArrived() const { return _movement.Arrived; }
  bool HasDrivenInTraffic() const { return _ambient.HasDriven; }
  bool IsDrivingPhysically() const { return _recoveryDrive.IsDriving(); }
  bool RequiresObstacleDriving() const {
    return _ambient.Enabled && (_ambient.Maneuvering || _ambient.Blocked);
  }
  float ShortestSwing(float aside) const;  // m along the road that it needs to get so far to the side
  float TurningRadius() const { return 1.2f / _maximumCurvature; }  // m, with a little in hand
  bool Yields() const { return _settings.Observation.Yields; }
  const TrafficObservation& Observation() const { return _observation; }

  // --- while physics has the car ---
  void StepRecovery(const TrafficControls& controls, float deltaTime);
  void StopRecovery();
  // A point of the route for the driver to steer at.
  bool TryGetRecoveryTarget(engine::Vec3 position, const TrafficPath& path, bool looped,
                            engine::Vec3& target);
  // Whether the car could glide on from where it is, and at which distance of the route.
  bool TryPrepareRecovery(const TrafficPath& path, const VehicleMotionState& motion, float& entry);
  bool PrepareRecovery(float entry, const VehicleMotionState& motion);

 private:
  using RoutePointer = std::shared_ptr<const TrafficRoute>;
  // How the car stood to the route when it joined it. The height stays; the rest fades over the first metres.
  struct Entry {
    float HeightOffset = 0;
    engine::Vec3 Offset;
    engine::Quat Rotation;
    float Progress = 0;

    static Entry Of(const VehicleMotionState& motion, const TrafficRouteSample& sample);
    float Blend(float ahead = 0) const;  // 1 at first, then down to 0
    engine::Pose PoseAt(const TrafficRouteSample& sample, float ahead = 0) const;
  };
  struct Movement {
    float Distance = 0, Speed = 0, Acceleration = 0;
    float Pitch = 0, Roll = 0;  // degrees, for the eye
    bool Running = false, Arrived = false;
    float CruiseSpeed = 0, MaximumCruiseSpeed = 0;
  };
  struct Lookout {
    float ObstacleTimer = 0, ScanTimer = 0, ObservationElapsed = 0;
    bool Distant = false, ReducedScan = false, AlignScan = false;
    float ClearDistance = kUnlimited, ObservedDistance = kUnlimited;  // counted down while it drives
  };
  struct Cruising {
    struct Range {
      float Minimum, Maximum, MinimumDuration, MaximumDuration;
      bool operator==(const Range&) const = default;
    } range;
    uint32_t Random;
    float Timer = 0;
    float NextRandom();
  };
  // The route last built for a path, until it is committed or another path comes.
  struct RouteCandidate {
    TrafficPath Path;
    bool Looped = false;
    RoutePointer Route;
    std::optional<engine::Vec3> RejectedPosition;  // from where it was out of reach
  };
  struct AmbientDriving {
    bool Enabled = false, HasDriven = false, Maneuvering = false, Blocked = false;
    float Range = 0, MaximumSpeed = 0, DesiredSpeed = 0, Timer = 0;
  };

  RoutePointer GetRouteCandidate(const TrafficPath& path, bool looped, bool reuseCurrent);
  bool TryFindEntry(const TrafficRoute& route, engine::Vec3 position, bool recovering, float& distance);
  bool StandsOn(const TrafficGroundPose& ground, const VehicleMotionState& motion, float mostHeight,
                float mostTilt) const;
  bool TryGetGround(const TrafficRouteSample& sample, TrafficGroundPose& ground) const;
  std::vector<float> PlanSpeeds(const TrafficRoute& route, float cruiseSpeed) const;
  float SpeedLimit(float distance) const;
  void BecomeReady(const VehicleMotionState& motion);
  void UpdateCruise(float deltaTime);

  void Step(float deltaTime);
  float ProbeObstacles() const;
  void UpdateObservation(float deltaTime);
  bool MustHandOver() const;
  float Drive(float deltaTime);
  void Place(float step, float deltaTime, float viewerDistanceSquared);
  TrafficBodyBounds PredictBounds(const TrafficVehicleObserver& observer, float time) const;
  bool IsWayBackFree(float entry, const VehicleMotionState& motion) const;

  engine::RigidBody& _body;
  const TrafficVehicleSettings& _settings;
  const TrafficVehicleSize _size;
  const Parts _parts;
  TrafficRecoveryDrive _recoveryDrive;
  const float _maximumCurvature;
  const int _scanSlot;

  Movement _movement;
  Entry _entry;
  Lookout _lookout;
  RouteCandidate _candidate;
  RoutePointer _route;
  TrafficPath _source;              // what the route was built from
  std::vector<float> _speedLimits;  // one for each sample
  std::optional<Cruising> _cruising;
  AmbientDriving _ambient;
  bool _isReady = false;
  VehicleMotionState _motion;
  TrafficObservation _observation;
};

}  // namespace vehicles
