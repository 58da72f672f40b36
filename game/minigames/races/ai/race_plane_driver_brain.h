/*
 * Declares the driver that the shared air brain calls through its overrides: bound to a plane, he
 * races by Fly, and after OnStopped the same Fly keeps him circling.
 */
#pragma once
// Flies a plane by its stick, rudder and throttle alone.

#include "game/minigames/races/ai/race_air_driver_brain.h"

namespace vehicles {
class SimpleAirPlaneController;
}  // namespace vehicles

namespace minigames {

class RacePlaneDriverBrain final : public RaceAirDriverBrain {
 public:
  RacePlaneDriverBrain(const RaceAirTrackData& track, const RacesPlaneDriverConfig& config, int seed,
                       float gateRadiusMargin)
      : RaceAirDriverBrain(track, config, seed, gateRadiusMargin), _control(config.Control) {}

  void PrepareFlight(float speed) override;

 private:
  bool CanFly(vehicles::IVehicle& vehicle) const override;
  void OnBound(vehicles::IVehicle& vehicle) override;
  void OnUnbound() override;
  void OnStopped() override;
  void OnMoved() override;
  void Fly(float deltaTime) override;

  engine::Vec3 GetOrbitTarget();
  void ApplyControls(engine::Vec3 aim, float deltaTime);
  void SetTurnRates(engine::Vec3 rates);

  // Refers into the config that the constructor got, which therefore has to outlive the brain.
  const RacesPlaneDriverConfig::ControlSettings& _control;
  engine::Ref<vehicles::SimpleAirPlaneController> _controller;
  engine::Vec3 _turnRates;  // pitch, yaw and roll, degrees a second
  // The circle starts at _departurePosition, one FinishOrbitRadius from the centre.
  engine::Vec3 _orbitCenter, _departurePosition;
  // Set by OnStopped alone; once he is past the departure point it stays false until the next
  // stop.
  bool _isDeparting = false;
};

}  // namespace minigames
