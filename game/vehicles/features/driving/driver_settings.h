#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/core/base/tags_layers.h"

namespace vehicles {

// How an AI driver steers. Chances and percents are fractions.
class DriverSettings : public engine::Asset {
 public:
  float waypointSwitchDistance = 6;
  float reachRadius = 6;
  float maxSpeed = 80;
  float accelerationSensitivity = 0.1f;
  float brakeSensitivity = 1;
  float steeringSensitivity = 3;
  float minAccelPercent = 0.95f;
  float maxAccelPercent = 1.05f;
  float minBrakePercent = 0.98f;
  float maxBrakePercent = 1;
  float minMaxSpeedPercent = 0.98f;
  float maxMaxSpeedPercent = 1.02f;
  float minConstantSpeedDuration = 3;
  float maxConstantSpeedDuration = 7;
  float cautiousTurnDistance = 60;
  float cautiousStopDistance = 40;
  float cautiousMaxAngle = 60;
  float cautiousSpeedFactor = 0.1f;
  float cautiousAngularVelocityFactor = 20;
  float overturnMaxTime = 3;
  float minStuckSpeed = 1;
  float maxStuckTime = 5;
  float maxReverseTime = 1;
  int maxStuckReverseAttempts = 3;
  core::LayerSet checkObstaclesLayerMask;
  float checkObstacleFrequency = 1;
  float checkObstacleRadius = 20;
  float dodgeObstacleTime = 1;
  float dodgeObstacleMaxSteering = 0.8f;
  float useHornChance = 0.4f;
  float leaveCarHealthPercent = 0.1f;
  float WaypointDistance() const { return waypointSwitchDistance; }
  float DestinationDistance() const { return reachRadius; }
  float AccelSens() const { return accelerationSensitivity; }
  float BrakeSens() const { return brakeSensitivity; }
  float SteerSens() const { return steeringSensitivity; }
  const core::LayerSet& CheckObstacleLayerMask() const { return checkObstaclesLayerMask; }
  void Fields(engine::Archive& a) override;
};

}  // namespace vehicles
