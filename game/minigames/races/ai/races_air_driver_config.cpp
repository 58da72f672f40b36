/*
 * Ties the settings of the air drivers to their names in an archive and checks those that must be
 * above zero. A nested group has a Fields of its own, so a config names the group and the group
 * names its values. The helicopter's and the plane's configs first run the shared Fields and then
 * add their Control. A new setting needs its member in the header and its name here.
 */
#include "game/minigames/races/ai/races_air_driver_config.h"

#include "engine/data/archive.h"

ENGINE_ASSET(minigames::RacesHelicopterDriverConfig);
ENGINE_ASSET(minigames::RacesPlaneDriverConfig);

namespace minigames {

void RaceAirAvoidanceSettings::Fields(engine::Archive& a) {
  a("Enabled", Enabled)("UseBoxCast", UseBoxCast)("ObstacleLayers", ObstacleLayers);
  a("DetectionInterval", DetectionInterval)("LookAheadTime", LookAheadTime);
  a("MinimumLookAhead", MinimumLookAhead)("Clearance", Clearance)("VehicleClearance", VehicleClearance);
  a("VehicleAvoidanceAngle", VehicleAvoidanceAngle)("SeparationWeight", SeparationWeight);
  a("EscapeSpeed", EscapeSpeed)("VerticalDetour", VerticalDetour);
  a("DirectionSwitchThreshold", DirectionSwitchThreshold)("SideCommitTime", SideCommitTime);
}

void RacesAirDriverConfig::RouteSettings::Fields(engine::Archive& a) {
  a("CruiseSpeed", CruiseSpeed)("TurnSpeed", TurnSpeed)("Acceleration", Acceleration);
  a("Deceleration", Deceleration)("GateAimRadius", GateAimRadius)("LookAheadDistance", LookAheadDistance);
  a("LookAheadTime", LookAheadTime)("TurnPreviewDistance", TurnPreviewDistance);
  a("SlowTurnAngle", SlowTurnAngle)("SharpTurnAngle", SharpTurnAngle)("GateExitDistance", GateExitDistance);
  a("ProjectionMargin", ProjectionMargin);
}

void RacesAirDriverConfig::AccuracySettings::Fields(engine::Archive& a) {
  a("Precision", Precision)("HorizontalDeviation", HorizontalDeviation);
  a("VerticalDeviation", VerticalDeviation)("Wavelength", Wavelength);
}

void RacesAirDriverConfig::Fields(engine::Archive& a) {
  a("Avoidance", Avoidance)("LaunchSpeed", LaunchSpeed)("LaunchDistance", LaunchDistance)("Route", Route);
  a("Accuracy", Accuracy);
}

// Reports each broken rule and goes on, so one run can show several faults.
void RacesAirDriverConfig::Check(const std::function<void(std::string)>& report) const {
  // Written as a negated comparison so that NaN is reported too; Wavelength <= 0 would let it
  // through.
  if (!(Accuracy.Wavelength > 0)) report("Accuracy.Wavelength must be above 0");
  if (!(Avoidance.LookAheadTime > 0 && Avoidance.MinimumLookAhead > 0))
    report("Avoidance.LookAheadTime and MinimumLookAhead must be above 0");
}

void RacesHelicopterDriverConfig::ControlSettings::Fields(engine::Archive& a) {
  a("FlightAcceleration", FlightAcceleration)("VelocityResponseTime", VelocityResponseTime);
  a("RotationResponseTime", RotationResponseTime)("TiltResponseTime", TiltResponseTime);
  a("FlightRotationSpeed", FlightRotationSpeed)("MaxTilt", MaxTilt)("AltitudeGain", AltitudeGain);
  a("VerticalSpeedGain", VerticalSpeedGain)("VerticalResponseTime", VerticalResponseTime);
  a("VerticalAcceleration", VerticalAcceleration);
  a("VerticalTrackingSpeedFactor", VerticalTrackingSpeedFactor)("ClimbSpeed", ClimbSpeed);
  a("DescentSpeed", DescentSpeed)("HoverGain", HoverGain)("HoverSpeed", HoverSpeed);
  a("FinishCoastTime", FinishCoastTime);
}

void RacesHelicopterDriverConfig::Fields(engine::Archive& a) {
  RacesAirDriverConfig::Fields(a);
  a("Control", Control);
}

void RacesHelicopterDriverConfig::Check(const std::function<void(std::string)>& report) const {
  // This override replaces the shared check, so without this call Wavelength and the avoidance
  // would go unchecked for helicopters.
  RacesAirDriverConfig::Check(report);
  if (!(Control.FlightAcceleration > 0 && Control.VelocityResponseTime > 0))
    report("Control.FlightAcceleration and VelocityResponseTime must be above 0");
}

void RacesPlaneDriverConfig::ControlSettings::Fields(engine::Archive& a) {
  // RotationGain and the speeds work together: at a gain of 3 the pitch reaches its 60 degrees a
  // second when the nose is 20 degrees off, yaw and roll reach their 90 at 30.
  a("MinimumSpeed", MinimumSpeed)("RotationGain", RotationGain)("YawSpeed", YawSpeed);
  a("PitchSpeed", PitchSpeed)("RollSpeed", RollSpeed)("SteeringResponseTime", SteeringResponseTime);
  // BankGain times the heading error gives the bank until MaxBank cuts it: 35 / 0.8, so from about
  // 44 degrees he leans no further.
  a("MaxBank", MaxBank)("BankGain", BankGain)("FinishSpeed", FinishSpeed);
  a("FinishDepartureDistance", FinishDepartureDistance)("FinishOrbitRadius", FinishOrbitRadius);
}

void RacesPlaneDriverConfig::Fields(engine::Archive& a) {
  RacesAirDriverConfig::Fields(a);
  a("Control", Control);
}

}  // namespace minigames
