/*
 * Ties the members of a mission's data to their names in the content, and reports what a designer
 * has left out or set wrongly. Check doesn't stop at the first mistake, so one pass can report
 * several. CheckShown and CheckBots take the name of the list, so that derived data can use them
 * for lists of its own.
 */
#include "game/story/missions/abstract_mission_data.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/text/word_ids.h"
#include "game/story/missions/places/story_place.h"

namespace story {

void AbstractMissionData::Fields(engine::Archive& a) {
  a("id", id)("title", title)("isSilent", isSilent)("closingMission", closingMission)("reward", reward);
  a("useMarkers", useMarkers)("hideCloseupMarkers", hideCloseupMarkers)("targets", targets)("zones", zones);
  a("objects", objects)("guards", guards);
  a("inventoryToRemove", inventoryToRemove)("inventoryToAdd", inventoryToAdd)("inventoryIfOwned",
                                                                              inventoryIfOwned);
  a("failOnArrest", failOnArrest)("failOnDeath", failOnDeath);
  a("limitedByTimer", limitedByTimer)("timerAutostart", timerAutostart)("timerTime", timerTime);
  a("character", character)("meetingPointId", meetingPointId, engine::MayBeMissing)("useFastTraveling",
                                                                                    useFastTraveling);
  a("fastTravelingDestinationPointId", fastTravelingDestinationPointId, engine::MayBeMissing);
  a("fastTravelingSpawnDistance", fastTravelingSpawnDistance);
  a("fastTravelingErrorDistance", fastTravelingErrorDistance);
}

void AbstractMissionData::Check(const Report& report) const {
  if (id.empty()) report("id is missing");
  // With 0, the first update after the countdown starts would find no time left and fail the
  // mission.
  if (limitedByTimer && timerTime <= 0) report("timerTime must be above 0");
  if (character != MissionCharacterId::None && !meetingPointId) report("a character needs a meetingPointId");
  if (useFastTraveling && !fastTravelingDestinationPointId)
    report("fastTravelingDestinationPointId is missing");
  CheckBots(guards, "guards", report);
  for (const core::WorldId* target : targets) CheckShown(target, "targets", report);
}

// What is never shown can be neither taken nor reached, and the mission would not end.
void AbstractMissionData::CheckShown(const core::WorldId* target, const char* field,
                                     const Report& report) const {
  // The cast gives null for a target that is not a StoryPlace, and such a target passes. A hidden
  // place with a radius of 1.8 must be in objects, because MissionBase switches those on at the
  // start; one with radius 0 need not be.
  const auto* place = dynamic_cast<const StoryPlace*>(target);
  const bool mustShow = place && place->isHidden && place->triggerRadius > 0;
  if (mustShow && std::ranges::count(objects, target) == 0)
    report(std::string(field) + ": " + place->Key() +
           " is hidden, and missing in objects, which would show it");
}

void AbstractMissionData::CheckBots(const std::vector<BotSpawnSettings>& bots, const char* field,
                                    const Report& report) {
  // The report names the list but not the entry, so two incomplete guards give the same sentence
  // twice.
  for (const BotSpawnSettings& bot : bots) {
    if (!bot.npc || !bot.placeId) report(std::string("each of ") + field + " needs npc and placeId");
  }
}

}  // namespace story
