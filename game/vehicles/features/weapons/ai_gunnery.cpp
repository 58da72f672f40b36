/*
 * Names the keys under which the tuning of the police's tank and helicopter gunners is read. Each
 * key is spelled like its member, and a key renamed here no longer finds the values that records
 * hold under the former name.
 */
#include "game/vehicles/features/weapons/ai_gunnery.h"

#include "engine/data/archive.h"

namespace vehicles {

void TankTurretSettings::Fields(engine::Archive& a) {
  a("MaxShotDistance", MaxShotDistance)("ShootCheckInterval", ShootCheckInterval);
  a("ShiftingShotRobot", ShiftingShotRobot)("CheckObstacleLayerMask", CheckObstacleLayerMask);
}

void PoliceHelicopterSettings::Fields(engine::Archive& a) {
  a("CheckObstacleLayerMask", CheckObstacleLayerMask);
  a("MinFiringDistance", MinFiringDistance)("MaxFiringDistance", MaxFiringDistance);
  a("MaxRiseVelocity", MaxRiseVelocity)("MaxLandingVelocity", MaxLandingVelocity);
  a("MinFlightAltitude", MinFlightAltitude)("MaxFlightAltitude", MaxFlightAltitude);
  a("MaxAcceleration", MaxAcceleration);
  a("ShiftingShotRobot", ShiftingShotRobot);
}

}  // namespace vehicles
