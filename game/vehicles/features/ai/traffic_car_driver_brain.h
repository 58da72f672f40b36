#pragma once
// The driver of a car in traffic. As long as he can, he lets the traffic motor glide the car along his path, and only
// names the speed and looks out. When physics has the car he drives it like any other driver, and tries to get it
// back into traffic. He asks his owner for the next path before the old one runs out:
//
//   NextPathRequested  ->  TryBeginNextPath  ->  (frames later)  TryAcceptNextPath or RejectNextPath
//
// An answer that comes after anything has changed is ignored.

#include <optional>

#include "game/vehicles/features/ai/car_driver_brain.h"

namespace vehicles {

class TrafficVehicleMotor;

struct TrafficPathRequest {
  int Session = 0, Version = 0, Request = 0;
  VehicleSimulationToken Token;
  engine::Vec3 Position, Direction;  // where the next path begins, and which way it should lead
  bool ExtendTraffic = false;        // it will be joined to the route that the car is on
};

class TrafficCarDriverBrain final : public CarDriverBrain {
 public:
  static constexpr float PathRetryDelay = 2;  // s after a request that came to nothing
  // The next path is asked for so many metres, or seconds, before the end.
  static constexpr float NextPathDistance = 20, NextPathTime = 3;

  explicit TrafficCarDriverBrain(const DriverSettings* settings);

  engine::Event<TrafficCarDriverBrain&> NextPathRequested;

  bool EnterVehicle(IEnterableVehicle* enterable) override;
  void OnExitVehicle() override;
  using CarDriverBrain::SetWaypoints;
  void SetWaypoints(TrafficPath positions, bool looped, bool brakeOnReach) override;

  bool OwnsVehicle() const;  // it is still the car, and the life of the car, that he got into
  bool IsUsingTraffic() const;
  bool IsPathRequestPending() const { return _routing.Pending.has_value(); }
  TrafficVehicleMotor* Motor() const;  // none until the car has first been in traffic
  // He stops at this place of his route, and is patient on the way there. Nothing: he may drive on.
  void WaitAt(std::optional<engine::Vec3> line) { _routing.StopLine = line; }

  bool TryBeginNextPath(TrafficPathRequest& request);
  bool IsCurrent(const TrafficPathRequest& request) const;
  bool TryAcceptNextPath(const TrafficPathRequest& request, const TrafficPath& path);
  void RejectNextPath(const TrafficPathRequest& request);
  void CancelPendingRequest();

 protected:
  void Update(float deltaTime) override;
  float GetDesiredSpeed(float maxSpeed, float desiredSpeed) override;
  engine::Vec3 GetTargetPosition() override;
  bool ShouldAvoidObstacle(engine::Collider& obstacle) override;
  float GetStuckSpeed(float deltaTime) override;

 private:
  // A pushed body may have a velocity and still get nowhere, so its speed is measured by its way.
  struct StuckObservation {
    engine::Vec3 Position;
    float Elapsed = 0;
    float Speed = 0;  // km/h
  };
  struct Routing {
    engine::Ref<IVehicleTrafficController> Controller;  // none: the car knows no traffic
    TrafficPath Path;
    bool Preparing = false;          // he wants the car in traffic
    bool WaitingForSupport = false;  // and holds still until its wheels are on the ground
    bool DestinationNotified = false;
    bool Cancelled = false;  // he does nothing until he enters a car again
    int Session = 0, Version = 0, Request = 0, Generation = 0;
    float PrepareTime = 0, RequestRetry = 0;  // seconds until the next attempt
    float Waited = 0;                         // seconds for somebody in his way
    VehicleSimulationMode PreviousMode = VehicleSimulationMode::DravoDriving;
    std::optional<TrafficPathRequest> Pending;
    std::optional<StuckObservation> Stuck;
    std::optional<engine::Vec3> StopLine;
  };

  VehicleSimulationController* Simulation() const;
  bool IsIn(VehicleSimulationMode mode) const;
  bool CanUseTraffic() const;
  void WantTraffic();
  bool CanRequestPath() const;
  void ClearDrivingInput();
  bool IsInHisWay(const engine::Collider& obstacle) const;

  bool KeepUpWith(VehicleSimulationController& simulation);
  void TryToRecover(VehicleSimulationController& simulation);
  void PrepareTraffic(float deltaTime);
  bool TryStartTraffic();
  void GuideMotor(float deltaTime);
  float SpeedForStopLine() const;
  bool LosesPatience(float deltaTime);
  void FollowProgress();
  void DrivePassive(float deltaTime);
  void DriveByHand(float deltaTime);
  void ObservePhysicalMotion(float deltaTime);
  bool TryExtend(const TrafficPathRequest& request, const TrafficPath& path);

  Routing _routing;
};

}  // namespace vehicles
