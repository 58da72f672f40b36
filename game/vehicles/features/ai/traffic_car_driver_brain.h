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
#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"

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

  // What lies on his way, in metres from the middle of his car.
  struct Outlook {
    float ToPerson = kUnlimited;  // to where he would come too near to somebody on foot
    bool IsBrushing = false;      // somebody is at the side of his car
    float ToLeader = kUnlimited;  // to the middle of the car that he follows
    engine::Ref<TrafficCarDriverBrain> Leader;
  };

  explicit TrafficCarDriverBrain(const DriverSettings* settings);

  engine::Event<TrafficCarDriverBrain&> NextPathRequested;

  bool EnterVehicle(IEnterableVehicle* enterable) override;
  void OnExitVehicle() override;
  using CarDriverBrain::SetWaypoints;
  void SetWaypoints(TrafficPath positions, bool looped, bool brakeOnReach) override;

  bool OwnsVehicle() const;  // it is still the car, and the life of the car, that he got into
  bool IsUsingTraffic() const;
  bool KeepsToRoute() const;  // gliding or not, he drives where the motor's route leads
  bool IsPathRequestPending() const { return _routing.Pending.has_value(); }
  TrafficVehicleMotor* Motor() const;  // none until the car has first been in traffic
  // He stops at this place of his route, and is patient on the way there. Nothing: he may drive on.
  void WaitAt(std::optional<engine::Vec3> line) { _manners.StopLine = line; }
  void WaitBefore(engine::Vec3 line);  // the same, unless he has to stop earlier
  // He goes no further than this until he is told otherwise, whoever has the right of way.
  void HoldBackAt(std::optional<engine::Vec3> place) { _manners.HeldAt = place; }
  bool IsHeldBack() const { return _manners.HeldAt.has_value(); }
  void SetPassing(bool passes) { _manners.IsPassing = passes; }  // something in the road: he is careful
  bool CanTakeDetour() const;  // he is in traffic, or was and wants to get back
  // Drives on along this path, which passes through where he is. False, and nothing changes, if he glides and cannot
  // steer into it.
  bool TryTakeDetour(const TrafficPath& path);
  // He reverses a few metres, as far as it is free behind him. Where he has no room to turn, he gets some so.
  void BackOff();
  bool HasBackedOff() const;  // and waits for a moment
  // It holds until the next. He stops for the person, and queues behind the leader.
  void SetOutlook(const Outlook& outlook) { _manners.Ahead = outlook; }
  bool WaitsForPerson() const;
  bool WaitsAtLine() const { return _manners.StopLine || _manners.HeldAt; }
  VehicleMotionState Motion() const;                     // only while he owns the car
  float StandingTime() const { return _manners.Stood; }  // s, for whatever reason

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
  void Honk() override;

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
    VehicleSimulationMode PreviousMode = VehicleSimulationMode::DravoDriving;
    std::optional<TrafficPathRequest> Pending;
    std::optional<StuckObservation> Stuck;
  };
  // How he gets along with others. Times in seconds.
  struct Manners {
    Outlook Ahead;
    std::optional<engine::Vec3> StopLine, HeldAt;
    bool IsPassing = false;
    float Seated = 0;  // since he got in
    engine::Vec3 StoodAt;
    float Stood = 0;            // there
    float Waited = 0;           // for something in his way, without knowing why
    float WaitedForPerson = 0;  // until his way is free of people again
    int Honks = 0;              // where he stands
    float HonkedAfter = 0;      // of standing
    float HornRest = 0;         // in which he warns nobody again
    float BacksOff = 0;         // until he drives on
    float BackedOff = 1e9f;     // since he last began
  };

  VehicleSimulationController* Simulation() const;
  bool IsIn(VehicleSimulationMode mode) const;
  bool CanUseTraffic() const;
  void WantTraffic();
  bool CanRequestPath() const;
  void ClearDrivingInput();

  bool KeepUpWith(VehicleSimulationController& simulation);
  void TryToRecover(VehicleSimulationController& simulation);
  void PrepareTraffic(float deltaTime);
  bool TryStartTraffic();
  void GuideMotor(float deltaTime);
  void FollowProgress();
  void DrivePassive(float deltaTime);
  void DriveByHand(float deltaTime);
  void ObservePhysicalMotion(float deltaTime);
  bool TryExtend(const TrafficPathRequest& request, const TrafficPath& path);
  void Follow(const TrafficPath& path);

  // --- manners: traffic_car_manners.cpp ---
  float AllowedSpeed() const;  // m/s, as the others
  float SpeedUpTo(const std::optional<engine::Vec3>& line) const;
  float SpeedForPerson() const;
  float SpeedBehindLeader() const;
  bool Queues() const;
  bool IsHeldUp() const;  // by others: he may only crawl
  bool IsTooFast() const;
  void MeasureWaiting(float deltaTime);
  void WaitForPerson(float deltaTime);
  void WarnPerson(float deltaTime);
  bool LosesPatience(float deltaTime);
  void Reverse(float deltaTime);
  std::optional<float> SteeringBackwards() const;  // none when he cannot
  bool RunsPlayerDown() const;
  bool IsInHisWay(const engine::Collider& obstacle) const;

  Routing _routing;
  Manners _manners;
};

}  // namespace vehicles
