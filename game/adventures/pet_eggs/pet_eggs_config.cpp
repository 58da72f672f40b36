/*
 * Names the saved keys of the pet egg settings and finds an egg's entry by its pet. Each Fields
 * function hands its members to the archive under those names, and the same function serves
 * reading and other passes, so a renamed key no longer matches data written under the old one.
 * PetEggsConfig::Fields takes in the nested settings first and then checks the egg list it has
 * just read. Both GetEgg overloads return pointers into that list, so they hold only while it is
 * not resized or replaced.
 */
#include "game/adventures/pet_eggs/pet_eggs_config.h"

#include <algorithm>
#include <set>

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/map/navigation/object_highlighter.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(adventures::PetEggsConfig);

namespace adventures {

using engine::Archive;

void PetEggSettings::Fields(Archive& a) {
  // The limits for the wait are in hours: 0 is allowed and means ready at once, 168 is seven days.
  a("id", id)("pet", pet)("hatchHours", hatchHours, engine::Between(0, 168))("tint", tint)("look", look)(
      "scale", scale)("adventureReward", adventureReward);
}

void PetEggSlotsSettings::Fields(Archive& a) {
  // Slots are counted from 0 and one is free when its number is below this value. With free = 1
  // slot 0 is open from the start; with 0 each slot has to be unlocked.
  a("total", total, engine::AtLeast(1))("free", free, engine::AtLeast(0));
}
void PetEggPose::Fields(Archive& a) { a("position", position)("rotation", rotation)("scale", scale); }

void PetEggCarrySettings::Fields(Archive& a) {
  a("hands", hands)("icon", icon)("held", held)("seat", seat)("dropDistance", dropDistance)(
      "dropSpeed", dropSpeed)("freezeDistance", freezeDistance);
}

void PetEggPickupSettings::Fields(Archive& a) {
  a("holdSeconds", holdSeconds)("resetSlowdown", resetSlowdown)("barDistance", barDistance);
  a("hitPenaltySeconds", hitPenaltySeconds)("shotPenaltySeconds", shotPenaltySeconds)(
      "penaltyCooldownSeconds", penaltyCooldownSeconds);
}

void PetEggHintSettings::Fields(Archive& a) {
  a("npc", npc)("marker", marker, engine::MayBeMissing)("popup", popup, engine::MayBeMissing)(
      "stealHint", stealHint, engine::MayBeMissing)("nearBaseDistance", nearBaseDistance);
}

void PetEggGuardUnit::Fields(Archive& a) {
  a("unit", unit)("scale", scale)("health", health)("hitHealthShare", hitHealthShare);
}

void PetEggGuardSettings::Fields(Archive& a) {
  a("wakeDistance", wakeDistance)("sleepDistance", sleepDistance)("engageDistance", engageDistance)(
      "leashDistance", leashDistance);
  a("speedOverPlayer", speedOverPlayer)("respawnSeconds", respawnSeconds)("respawnDistance", respawnDistance);
  a("scale", scale)("units", units)("flyerHealthMultiplier", flyerHealthMultiplier);
  a("carryHeight", carryHeight)("pickupDistance", pickupDistance);
  a("ringRadius", ringRadius)("flyerRingRadius", flyerRingRadius)("escapeSeconds", escapeSeconds);
  a("ringFollowTime", ringFollowTime)("ringLeadTime", ringLeadTime)("ringTurnSpeed", ringTurnSpeed);
  a("regroupDistance", regroupDistance)("moveThreshold", moveThreshold)("moveAcceleration", moveAcceleration)(
      "moveTurnSpeed", moveTurnSpeed)("turnInPlaceAngle", turnInPlaceAngle);
  a("radiusJitter", radiusJitter)("angleJitter", angleJitter)("drift", drift)("driftSpeed", driftSpeed)(
      "speedJitter", speedJitter)("retargetInterval", retargetInterval);
  a("aimSeconds", aimSeconds)("dashSpeed", dashSpeed)("dashAcceleration", dashAcceleration)(
      "dashTurnSpeed", dashTurnSpeed)("maxDashSeconds", maxDashSeconds);
  a("hitRadius", hitRadius)("hitHealthShare", hitHealthShare)("recoverSeconds", recoverSeconds)(
      "shootSeconds", shootSeconds)("restSeconds", restSeconds)("firstTurnSeconds", firstTurnSeconds);
  a("attackerHighlight", attackerHighlight)("healthBar", healthBar)("flyerHealthBarOffset",
                                                                    flyerHealthBarOffset);
}

const PetEggSettings* PetEggsConfig::GetEgg(const state::PetObject* pet) const {
  // The search also runs for a null pet and could then match an entry whose pet is unset. The test
  // of pet in the return turns that match into null.
  auto found = std::ranges::find(eggs, pet, &PetEggSettings::pet);
  return pet && found != eggs.end() ? &*found : nullptr;
}

const PetEggSettings* PetEggsConfig::GetEgg(int petId) const {
  // Entries without a pet are passed over before their id is read. If two entries share a pet, the
  // first in the list wins.
  auto found = std::ranges::find_if(
      eggs, [petId](const PetEggSettings& egg) { return egg.pet && egg.pet->id == petId; });
  return found == eggs.end() ? nullptr : &*found;
}

void PetEggsConfig::Fields(Archive& a) {
  a("eggs", eggs)("Slots", Slots)("Carry", Carry)("Pickup", Pickup)("Guards", Guards)("Hint", Hint);
  a("EggPrefab", EggPrefab)("NestPrefab", NestPrefab)("DiscoverDistance", DiscoverDistance);
  // The check below is for data coming in; other passes leave here.
  if (!a.IsReading()) return;
  std::set<std::string> ids;
  for (const PetEggSettings& egg : eggs) {
    // insert gives false in second when the id is already in the set. The ids "a", "b", "a" lead
    // to one report, at the third entry, and the list itself is left as it was read.
    if (!ids.insert(egg.id).second) a.Report("eggs: \"" + egg.id + "\" is there twice");
  }
}

}  // namespace adventures
