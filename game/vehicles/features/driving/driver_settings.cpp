#include "game/vehicles/features/driving/driver_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(vehicles::DriverSettings);

namespace vehicles {

void DriverSettings::Fields(engine::Archive& a) {
  a("waypointSwitchDistance", waypointSwitchDistance)("reachRadius", reachRadius)("maxSpeed", maxSpeed)(
      "accelerationSensitivity", accelerationSensitivity)("brakeSensitivity", brakeSensitivity)(
      "steeringSensitivity", steeringSensitivity)("minAccelPercent", minAccelPercent)(
      "maxAccelPercent", maxAccelPercent)("minBrakePercent", minBrakePercent)(
      "maxBrakePercent", maxBrakePercent)("minMaxSpeedPercent", minMaxSpeedPercent)(
      "maxMaxSpeedPercent", maxMaxSpeedPercent)("minConstantSpeedDuration", minConstantSpeedDuration)(
      "maxConstantSpeedDuration", maxConstantSpeedDuration)("cautiousTurnDistance", cautiousTurnDistance)(
      "cautiousStopDistance", cautiousStopDistance)("cautiousMaxAngle", cautiousMaxAngle)(
      "cautiousSpeedFactor", cautiousSpeedFactor)(
      "cautiousAngularVelocityFactor", cautiousAngularVelocityFactor)("overturnMaxTime", overturnMaxTime)(
      "minStuckSpeed", minStuckSpeed)("maxStuckTime", maxStuckTime)("maxReverseTime", maxReverseTime)(
      "maxStuckReverseAttempts", maxStuckReverseAttempts)("checkObstaclesLayerMask", checkObstaclesLayerMask)(
      "checkObstacleFrequency", checkObstacleFrequency)("checkObstacleRadius", checkObstacleRadius)(
      "dodgeObstacleTime", dodgeObstacleTime)("dodgeObstacleMaxSteering", dodgeObstacleMaxSteering)(
      "useHornChance", useHornChance)("leaveCarHealthPercent", leaveCarHealthPercent);
}
}  // namespace vehicles
