/*
 * Turns the designer's data into answers for the rest of the races: which vehicles fit a
 * transport, what a place pays, and which track follows which. Pay starts from GetBaseReward,
 * whose result callers pass on to the finish reward and the victory bonus. Lookups of tracks go
 * through GetOrderedTracks, so they agree on order and on what is left out.
 */
#include "game/minigames/races/races_settings.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/races/meetings/races_meetings_config.h"
#include "game/minigames/races/session/races_session_config.h"
#include "game/minigames/races/ui/races_ui_config.h"
#include "game/shop/gifts/gifts_service_data.h"

ENGINE_ASSET(minigames::RaceMeetingData);
ENGINE_ASSET(minigames::RacesSettings);

namespace minigames {

namespace {

// Halves go to the even neighbour.
int RoundMoney(float amount, int least) {
  // Clamped as a double before the cast, because a value beyond int would make the cast undefined
  // and a float cannot hold INT32_MAX exactly. So 52.5 gives 52.
  return int(std::clamp(std::nearbyint(double(amount)), double(least), double(INT32_MAX)));
}

}  // namespace

bool RacingMeetingTransportExtensions::Supports(RacingMeetingTransport transport,
                                                core::UnitCategory category) {
  using core::UnitCategory;
  if (transport == RacingMeetingTransport::Cars) return category == UnitCategory::Car;
  // A transport other than Cars and Air supports nothing.
  return transport == RacingMeetingTransport::Air &&
         (category == UnitCategory::Helicopter || category == UnitCategory::Plane);
}

bool RacingMeetingTransportExtensions::Supports(RacingMeetingTransport transport,
                                                const core::UnitSettings* model) {
  return model && !model->isSpecializedVehicle && Supports(transport, model->unitCategory);
}

void RaceSeriesRewardSettings::Fields(engine::Archive& a) {
  a("Reward", Reward)("DuplicateCompensation", DuplicateCompensation);
}

// Places 1, 2 and 3 give 3, 2 and 1 stars, and from the fourth on there are none.
int RaceRewardsSettings::GetStars(int position) { return std::clamp(MaxStars + 1 - position, 0, MaxStars); }

// Pays for the mean duration, counted as one minute at least. With durations 2 and 4, 150 per
// minute and both multipliers at 1, that is 3 * 150 = 450.
int RaceRewardsSettings::GetBaseReward(const RaceTrackData& track) const {
  float minutes = std::max(float(track.MinDuration + track.MaxDuration) * 0.5f, 1.0f);
  return RoundMoney(track.RewardMultiplier * (IncomeMultiplier * (minutes * float(BaseMoneyPerMinute))), 1);
}

// Needs at least one multiplier. With the defaults and a base of 450, third place gets 0.5 * 450 =
// 225, and ninth falls back to the last entry: 135.
int RaceRewardsSettings::GetFinishReward(int base, int position) const {
  int place = std::clamp(position - 1, 0, int(placeMultipliers.size()) - 1);
  return RoundMoney(placeMultipliers[size_t(place)] * float(base), 1);
}

// May be 0, unlike the other two rewards, so a multiplier of 0 turns the bonus off.
int RaceRewardsSettings::GetFirstVictoryBonus(int base) const {
  return RoundMoney(FirstVictoryMultiplier * float(base), 0);
}

void RaceRewardsSettings::Fields(engine::Archive& a) {
  a("placeMultipliers", placeMultipliers)("BaseMoneyPerMinute", BaseMoneyPerMinute, engine::AtLeast(0));
  a("IncomeMultiplier", IncomeMultiplier)("FirstVictoryMultiplier", FirstVictoryMultiplier);
}

void NumberedRaceTrack::Fields(engine::Archive& a) { a("Number", Number)("Track", Track); }

// Works on a copy, so Tracks keeps its own order. Empty entries and those of another transport
// drop out; equal numbers stay as listed.
std::vector<NumberedRaceTrack> RaceMeetingData::GetOrderedTracks() const {
  std::vector<NumberedRaceTrack> ordered = Tracks;
  std::erase_if(ordered, [&](auto& entry) { return !entry.Track || entry.Track->Transport() != Transport; });
  std::ranges::stable_sort(ordered, {}, &NumberedRaceTrack::Number);
  return ordered;
}

const RaceTrackData* RaceMeetingData::GetNextTrack(const RaceTrackData* current) const {
  const auto ordered = GetOrderedTracks();
  // Written as i + 1 < size because size - 1 would wrap around for an empty list. A track that is
  // not in the list also ends in null.
  for (size_t i = 0; i + 1 < ordered.size(); ++i) {
    if (ordered[i].Track == current) return ordered[i + 1].Track;
  }
  return nullptr;
}

void RaceMeetingData::Fields(engine::Archive& a) {
  a("SeriesReward", SeriesReward)("Place", Place)("Transport", Transport)("Tracks", Tracks);
}

// The first match wins if two meetings share place and transport.
const RaceMeetingData* RacesSettings::GetMeeting(RacingMeetingPlace place,
                                                 RacingMeetingTransport transport) const {
  for (const RaceMeetingData* meeting : meetings) {
    if (meeting && meeting->Place == place && meeting->Transport == transport) return meeting;
  }
  return nullptr;
}

const RaceTrackData* RacesSettings::GetTrack(RacingMeetingPlace place, RacingMeetingTransport transport,
                                             int number) const {
  const RaceMeetingData* meeting = GetMeeting(place, transport);
  if (!meeting) return nullptr;
  // Compares the designer's number, not the position: with tracks 1, 2 and 5, asking for 3 finds
  // nothing.
  for (const NumberedRaceTrack& entry : meeting->GetOrderedTracks()) {
    if (entry.Number == number) return entry.Track;
  }
  return nullptr;
}

void RacesSettings::Fields(engine::Archive& a) {
  a("meetings", meetings)("MeetingsConfig", MeetingsConfig)("SessionConfig", SessionConfig);
  a("UIConfig", UIConfig)("Rewards", Rewards);
}

// Reports and goes on, so one run can name both problems.
void RacesSettings::Check(const std::function<void(std::string)>& report) const {
  if (!MeetingsConfig || !SessionConfig || !UIConfig)
    report("MeetingsConfig, SessionConfig and UIConfig are needed");
  if (Rewards.placeMultipliers.empty()) report("Rewards.placeMultipliers: the winner needs one");
}

}  // namespace minigames
