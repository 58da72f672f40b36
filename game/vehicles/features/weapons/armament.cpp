/*
 * Reads an armament with its mounts, sight and gunners from a record and reports combinations that
 * cannot work. Check only reports and goes on, so one pass can name several mistakes.
 */
#include "game/vehicles/features/weapons/armament.h"

#include "engine/feedback/feedback.h"

namespace vehicles {

ENGINE_ASSET(Armament);

void WeaponMount::Fields(engine::Archive& a) {
  a("position", position)("barrel", barrel)("feedback", feedback, engine::MayBeMissing);
  // The weapon's keys are read from the mount's own level, beside position and barrel, and not
  // from a nested object.
  weapon.Fields(a);
}

void Sight::Fields(engine::Archive& a) {
  a("position", position)("pitch", pitch)("range", range)("frontDistance", frontDistance)("size", size);
  a("followCrosshair", followCrosshair)("findTargetDelay", findTargetDelay);
  a("targets", targets)("obstacles", obstacles);
}

void Armament::Fields(engine::Archive& a) {
  a("mounts", mounts)("turret", turret)("rotationSpeed", rotationSpeed)("restAim", restAim)("sight", sight);
  a("gunner", gunner)("tank", tank)("helicopter", helicopter);
}

void Armament::Check(const std::function<void(std::string)>& report) const {
  if (mounts.empty()) report("mounts: it needs at least one");
  for (const WeaponMount& mount : mounts) {
    if (!mount.weapon.bulletTemplate) report("mounts.bulletTemplate: it has nothing to fire");
    if (mount.weapon.maxFireDelay < mount.weapon.minFireDelay)
      report("mounts.maxFireDelay: must not be below minFireDelay");
  }
  if (gunner != AiGunner::None && turret == TurretMotion::None)
    report("turret: a gunner fires only once it has turned to the target");
  // This is checked whatever the gunner is. An armament without a helicopter passes through the
  // defaults, 22 above 12.
  if (!(helicopter.MaxFlightAltitude > helicopter.MinFlightAltitude))
    report("helicopter.MaxFlightAltitude: must be above MinFlightAltitude");
}

}  // namespace vehicles
