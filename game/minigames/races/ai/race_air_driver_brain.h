#pragma once
// Who flies an aircraft in a race. For an opponent he flies all of it; for the player he only holds the controls
// during the launch and behind the finish.

#include <memory>

#include "game/minigames/races/ai/race_air_navigation.h"
#include "game/minigames/races/ai/race_air_obstacle_avoidance.h"
#include "game/vehicles/features/input/ai_vehicle_input.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace minigames {

class IRaceAirDriver : public engine::Tracked, public vehicles::IVehicleDriver {
 public:
  virtual RaceAirProgress& Progress() = 0;
  virtual bool EnterVehicle(
      vehicles::IEnterableVehicle* enterable) = 0;            // false for another kind of aircraft
  virtual bool BindVehicle(vehicles::IVehicle* vehicle) = 0;  // without taking its seat
  virtual void ExitVehicle() = 0;
  virtual void PrepareFlight(float speed) = 0;  // m/s; it has been put into the air
  virtual bool StartRace() = 0;
  virtual void StopRace() = 0;  // he flies on as one does behind the finish
  virtual void ResetAfterRecovery() = 0;
  virtual void UpdateFrame(float deltaTime) = 0;
};

// What those of helicopters and planes have in common.
class RaceAirDriverBrain : public IRaceAirDriver {
 public:
  // Of the kind that the config is made for. The seed gives him his own weave.
  static std::unique_ptr<IRaceAirDriver> Create(const RaceAirTrackData& track,
                                                const RacesAirDriverConfig& config, int seed,
                                                float gateRadiusMargin);
  // The share of the way that a value with this response time goes in one step.
  static float Response(float deltaTime, float responseTime);

  RaceAirProgress& Progress() override { return _progress; }
  bool HasVehicle() const { return _body.IsAlive(); }
  bool IsRacing() const { return _isRacing; }

  bool EnterVehicle(vehicles::IEnterableVehicle* enterable) override;
  bool BindVehicle(vehicles::IVehicle* vehicle) override;
  void ExitVehicle() override;
  bool StartRace() override;
  void StopRace() override;
  void ResetAfterRecovery() override;
  void UpdateFrame(float deltaTime) override;

  vehicles::IVehicleInput* GetVehicleInput() override { return &_input; }
  bool CanForceExitVehicle() const override { return false; }
  void OnExitVehicle() override;

 protected:
  RaceAirDriverBrain(const RaceAirTrackData& track, const RacesAirDriverConfig& config, int seed,
                     float gateRadiusMargin)
      : _track(track), _config(config), _progress(track, gateRadiusMargin), _seed(seed) {}

  virtual bool CanFly(vehicles::IVehicle& vehicle) const = 0;
  virtual void OnBound(vehicles::IVehicle& vehicle) = 0;
  virtual void OnUnbound() = 0;
  virtual void OnStopped() = 0;
  virtual void OnMoved() = 0;  // after a recovery
  virtual void Fly(float deltaTime) = 0;

  float GetTurnSpeed(engine::Vec3 forward, engine::Vec3 toAim, engine::Vec3 later) const;
  float Approach(float speed, float deltaTime) const;  // from his set point towards this one

  const RaceAirTrackData& _track;
  const RacesAirDriverConfig& _config;
  RaceAirProgress _progress;
  vehicles::AIVehicleInput _input;
  engine::Ref<engine::RigidBody> _body;
  std::optional<RaceAirNavigation> _navigation;
  std::optional<RaceAirObstacleAvoidance> _avoidance;
  engine::Vec3 _previousPosition;
  float _targetSpeed = 0;  // m/s

 private:
  const int _seed;
  engine::Ref<vehicles::IEnterableVehicle> _enterable;
  bool _isRacing = false;
};

}  // namespace minigames
