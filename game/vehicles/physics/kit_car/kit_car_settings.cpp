/*
 * Binds the tuning members to their keys in the content, one Fields per struct, with nested
 * structs and lists handled by the archive. The keys are what the records spell out, so renaming
 * one breaks existing content.
 */
#include "game/vehicles/physics/kit_car/kit_car_settings.h"

#include "engine/audio/clip.h"
#include "engine/data/archive.h"

namespace vehicles {

void CarWheels::Fields(engine::Archive& a) {
  a("frontWheelDrive", frontWheelDrive)("backWheelDrive", backWheelDrive);
  // The radius has no key, because KitCarData::AddWheels sets it from the shape.
  a("Weight", setting.Weight)("Distance", setting.Distance);
}

void HitGround::Fields(engine::Archive& a) {
  a("tag", tag)("grounded", grounded)("brakeSound", brakeSound)("groundSound", groundSound)("brakeColor",
                                                                                            brakeColor);
}

void CarSetting::Fields(engine::Archive& a) {
  a("hitGround", hitGround)("springs", springs)("dampers", dampers)("stiffness", stiffness);
  a("carPower", carPower)("shiftPower", shiftPower)("brakePower", brakePower);
  a("maxSteerAngle", maxSteerAngle)("shiftCentre", shiftCentre);
  a("shiftDownRPM", shiftDownRPM)("shiftUpRPM", shiftUpRPM)("idleRPM", idleRPM);
  // The order matters: index 0 is reverse.
  a("automaticGear", automaticGear)("gears", gears);
  a("LimitBackwardSpeed", LimitBackwardSpeed)("LimitForwardSpeed", LimitForwardSpeed);
}

}  // namespace vehicles
