/*
 * Reads a car's record into CarData, checks it and hands it to CarBuilder, which builds the
 * vehicle. Fields takes what "like" names first, then the shared vehicle fields, then the car's
 * tuning, so a later step overrides an earlier one. Check reports every fault it finds and goes
 * on, and which rules apply depends on the drive.
 */
#include "game/vehicles/physics/cars/car_data.h"

#include "engine/audio/clip.h"
#include "game/vehicles/physics/cars/car_builder.h"
#include "game/vehicles/physics/dynamics/assists/jump_assist.h"

namespace vehicles {

ENGINE_ASSET(CarData);

void AxleTuning::Fields(engine::Archive& a) { a("suspension", suspension)("wheel", wheel)("hover", hover); }

void CarSounds::Fields(::engine::Archive& a) {
  a("engine", engine, engine::MayBeMissing)("horn", horn, engine::MayBeMissing)(
      "siren", siren, engine::MayBeMissing)("nitro", nitro, engine::MayBeMissing)("glass", glass,
                                                                                  engine::MayBeMissing);
}

void CarTuning::Fields(engine::Archive& a) {
  a("vehicle", vehicle)("centerOfMassHeight", centerOfMassHeight)("springHeight", springHeight);
  a("inertiaBox", inertiaBox);
  // When read, "axles" fills both ends before "front" and "rear" are read, so a record can set a
  // common axle and change one end. Writing gives only the two ends.
  if (a.IsReading()) a("axles", front)("axles", rear);
  a("front", front)("rear", rear)("steering", steering)("hoverSteering", hoverSteering);
  a("drive", drive)("motor", motor)("gas", gas)("hoverMotor", hoverMotor);
  a("transmission", transmission)("gearbox", gearbox)("gearFactor", gearFactor)("continuous", continuous);
  a("assist", assist)("flip", flip)("jumpAssist", jumpAssist, engine::MayBeMissing);
  a("balancing", balancing)("balance", balance)("bikeBalance", bikeBalance);
  a("hitch", hitch)("towerHitch", towerHitch)("showsSuspension", showsSuspension);
  a("markSlip", markSlip)("damageFactor", damageFactor)("sounds", sounds)("traffic", traffic);
}

void CarData::Fields(engine::Archive& a) {
  const CarData* like = nullptr;
  if (a.IsReading()) a("like", like, engine::MayBeMissing);
  // The copy must come before the fields are read, or it would overwrite the record's own values.
  // Only these two parts are taken over.
  if (like) {
    static_cast<VehicleTraits&>(*this) = *like;
    static_cast<CarTuning&>(*this) = *like;
  }
  VehicleData::Fields(a);
  CarTuning::Fields(a);
}

void CarData::Check(const std::function<void(std::string)>& report) const {
  VehicleData::Check(report);
  bool turnsWheels = drive == CarDrive::Gearbox || drive == CarDrive::Continuous;
  // Written as !(x > 0) so that NaN fails too. The curve must also reach beyond 0 rpm.
  if (turnsWheels && !(gas.torqueCurve(0) > 0 && gas.torqueCurve.LastTime() > 0)) {
    report("gas.torqueCurve: without torque at 0 rpm it never starts");
  }
  if (drive == CarDrive::Gearbox && gearbox.gears.empty()) report("gearbox.gears: it needs at least one");
  if (drive == CarDrive::Continuous && !(continuous.minRatio > 0 && continuous.maxRatio > 0)) {
    report("continuous: both ratios must be above 0");
  }
  if (drive == CarDrive::Hover && !(front.hover.hoverDistance > 0 && rear.hover.hoverDistance > 0)) {
    report("axles.hover.hoverDistance: must be above 0");
  }
  // Asked of every drive, towed ones included.
  if (!(motor.maxBoost > 0)) report("motor.maxBoost: must be above 0");
}

IVehicle* CarData::BuildKind(VehicleBuild& build) const { return CarBuilder(build, *this).Build(); }

}  // namespace vehicles
