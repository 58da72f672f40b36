#include "game/vehicles/physics/boats/boat_settings.h"

#include "engine/content/content.h"
#include "engine/data/archive.h"

namespace vehicles {

using engine::Archive;

void BoatBuoyancySettings::Fields(Archive& a) {
  a("waterLineOffset", waterLineOffset)("fullLiftDepth", fullLiftDepth)("verticalDamping", verticalDamping);
  a("waterDrag", waterDrag)("waterAngularDrag", waterAngularDrag);
  a("uprightTorque", uprightTorque)("tiltDamping", tiltDamping);
}

void BoatEngineSettings::Fields(Archive& a) {
  a("maxSpeed", maxSpeed)("reverseMaxSpeed", reverseMaxSpeed)("acceleration", acceleration);
  a("turnRate", turnRate)("turnResponse", turnResponse)("lowSpeedTurnFactor", lowSpeedTurnFactor);
  a("lateralGrip", lateralGrip)("brakeDrag", brakeDrag);
  a("minEnginePitch", minEnginePitch)("maxEnginePitch", maxEnginePitch);
}

void BoatNitroSettings::Fields(Archive& a) {
  a("duration", duration)("thrustMultiplier", thrustMultiplier)("maxSpeedMultiplier", maxSpeedMultiplier);
  a("windFadeInTime", windFadeInTime)("windFadeOutTime", windFadeOutTime);
}

void BoatMassSettings::Fields(Archive& a) { a("centerOfMass", centerOfMass)("inertiaTensor", inertiaTensor); }

void BoatSinkSettings::Fields(Archive& a) {
  a("buoyancyFadeTime", buoyancyFadeTime)("maxSinkSpeed", maxSinkSpeed)("bowDownTorque", bowDownTorque);
}

void BoatCapsizeSettings::Fields(Archive& a) {
  a("minEngineUpright", minEngineUpright)("flipDelay", flipDelay)("flipDuration", flipDuration);
  a("flipLift", flipLift)("maxFlipAttempts", maxFlipAttempts);
}

void BoatSplashSettings::Fields(Archive& a) { a("minSpeed", minSpeed)("fullSpeed", fullSpeed); }

void BoatImpactSplashSettings::Fields(Archive& a) {
  a("splashTemplate", splashTemplate)("minImpactSpeed", minImpactSpeed)("fullImpactSpeed", fullImpactSpeed);
  a("minScale", minScale)("maxScale", maxScale)("boatScale", boatScale);
  a("cooldown", cooldown)("poolSize", poolSize);
}

void BoatPropellerSettings::Fields(Archive& a) {
  a("maxSpinSpeed", maxSpinSpeed)("spinResponse", spinResponse);
}

void BoatSettings::Fields(Archive& a) {
  a("buoyancy", buoyancy)("engine", engine)("nitro", nitro)("sinking", sinking);
  a("massDistribution", massDistribution)("capsize", capsize);
  a("splash", splash)("impactSplash", impactSplash)("propellerSpin", propellerSpin);
}

}  // namespace vehicles
