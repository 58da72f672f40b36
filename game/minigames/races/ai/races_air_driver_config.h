#pragma once
// How an opponent flies. Metres, seconds and degrees; speeds in m/s.

#include "engine/content/asset.h"
#include "game/core/base/tags_layers.h"

namespace minigames {

struct RaceAirAvoidanceSettings {
  bool Enabled = true;
  bool UseBoxCast = false;  // he probes with his box, not with the ball round it
  core::LayerSet ObstacleLayers = core::TagsLayers::AllLayersMask;
  float DetectionInterval = 0.1f;
  float LookAheadTime = 3, MinimumLookAhead = 25;
  float Clearance = 2.5f, VehicleClearance = 1.5f;
  float VehicleAvoidanceAngle = 25;  // the widest detour while only vehicles are in the way
  float SeparationWeight = 2;
  float EscapeSpeed = 5;                   // from something that he touches
  float VerticalDetour = 6;                // of the ways over and under
  float DirectionSwitchThreshold = 0.35f;  // in favour of the detour that he is on
  float SideCommitTime = 1.2f;
  void Fields(engine::Archive& a);
};

class RacesAirDriverConfig : public engine::Asset {
 public:
  struct RouteSettings {
    float CruiseSpeed = 22, TurnSpeed = 14;
    float Acceleration = 4, Deceleration = 8;
    float GateAimRadius = 0.7f;  // the share of a ring's radius that he aims within
    float LookAheadDistance = 14, LookAheadTime = 0.8f;
    float TurnPreviewDistance = 30;
    float SlowTurnAngle = 25, SharpTurnAngle = 80;  // from the first he slows, at the second to TurnSpeed
    float GateExitDistance = 8;  // he turns back at least so far before a ring that he has missed
    float ProjectionMargin = 8;
    void Fields(engine::Archive& a);
  };
  // He weaves round the curve by (1 - Precision) of the deviations; a detour may use all of them.
  struct AccuracySettings {
    float Precision = 0.9f;
    float HorizontalDeviation = 20, VerticalDeviation = 6;
    float Wavelength = 80;
    void Fields(engine::Archive& a);
  };

  RaceAirAvoidanceSettings Avoidance;
  float LaunchSpeed = 22, LaunchDistance = 15;  // those of a track's first hold for everybody
  RouteSettings Route;
  AccuracySettings Accuracy;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class RacesHelicopterDriverConfig : public RacesAirDriverConfig {
 public:
  struct ControlSettings {
    float FlightAcceleration = 20;
    float VelocityResponseTime = 0.25f, RotationResponseTime = 0.3f, TiltResponseTime = 0.35f;
    float FlightRotationSpeed = 120, MaxTilt = 12;
    float AltitudeGain = 1, VerticalSpeedGain = 2;  // 1/s
    float VerticalResponseTime = 0.25f, VerticalAcceleration = 6;
    float VerticalTrackingSpeedFactor = 0.8f;  // the share of the next two that he counts on before a slope
    float ClimbSpeed = 3, DescentSpeed = 3;
    float HoverGain = 0.8f, HoverSpeed = 3;
    float FinishCoastTime = 2.5f;  // of flight, from the finish to where he hovers
    void Fields(engine::Archive& a);
  };

  ControlSettings Control;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class RacesPlaneDriverConfig : public RacesAirDriverConfig {
 public:
  struct ControlSettings {
    float MinimumSpeed = 12;
    float RotationGain = 3;  // 1/s
    float YawSpeed = 90, PitchSpeed = 60, RollSpeed = 90;
    float SteeringResponseTime = 0.2f;
    float MaxBank = 35, BankGain = 0.8f;
    // Behind the finish he flies straight on, then circles.
    float FinishSpeed = 18, FinishDepartureDistance = 100, FinishOrbitRadius = 55;
    void Fields(engine::Archive& a);
  };

  ControlSettings Control;
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
