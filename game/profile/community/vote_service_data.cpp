#include "game/profile/community/vote_service_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(profile::VoteEventData);
ENGINE_ASSET(profile::VoteServiceData);

namespace profile {

void VoteEventData::Fields(engine::Archive& a) {
  a("id", id)("title", title)("description", description)("type", type)(
      "durationSeconds", durationSeconds, engine::AtLeast(60))("incrementPerSecond", incrementPerSecond)(
      "startValue", startValue)("totalValue", totalValue)("background", background)("icon", icon)(
      "simpleVoteValue", simpleVoteValue)("rewardVoteValue", rewardVoteValue)("splashClip", splashClip,
                                                                              engine::MayBeMissing);
}
void VoteEventData::Check(const std::function<void(std::string)>& report) const {
  if (id.empty()) report("id is missing");
  if (totalValue < 1 || durationSeconds < 1) report("totalValue and durationSeconds must be above 0");
}
void VoteServiceData::Fields(engine::Archive& a) {
  a("events", events)("zombieEvent", zombieEvent);
  if (a.IsReading() && events.empty()) a.Report("events: it needs at least one");
}

}  // namespace profile
