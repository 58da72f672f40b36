#pragma once
// The root of all that a designer says about the races: which meetings there are, their tracks and their pay.

#include <vector>

#include "game/core/base/enums.h"
#include "game/minigames/races/race_track_data.h"
#include "game/minigames/states/races_state.h"

namespace shop {
class GiftDayItem;
}  // namespace shop

namespace minigames {

class RacesMeetingsConfig;
class RacesSessionConfig;
class RacesUIConfig;

struct RacingMeetingTransportExtensions {
  static bool Supports(RacingMeetingTransport transport, core::UnitCategory category);
  static bool Supports(RacingMeetingTransport transport, const core::UnitSettings* model);  // no job vehicles
};

struct RaceSeriesRewardSettings {
  shop::GiftDayItem* Reward = nullptr;                 // for three stars on every track
  shop::GiftDayItem* DuplicateCompensation = nullptr;  // money for who owns it already
  void Fields(engine::Archive& a);
};

struct RaceRewardsSettings {
  static constexpr int MaxStars = 3;

  std::vector<float> placeMultipliers{1, 0.7f, 0.5f, 0.3f};  // later places get the last
  int BaseMoneyPerMinute = 150;
  float IncomeMultiplier = 1, FirstVictoryMultiplier = 1;

  static int GetStars(int position);
  int GetBaseReward(const RaceTrackData& track) const;
  int GetFinishReward(int base, int position) const;
  int GetFirstVictoryBonus(int base) const;
  void Fields(engine::Archive& a);
};

struct NumberedRaceTrack {
  int Number = 0;
  RaceTrackData* Track = nullptr;
  void Fields(engine::Archive& a);
};

class RaceMeetingData : public engine::Asset {
 public:
  RaceSeriesRewardSettings SeriesReward;
  RacingMeetingPlace Place = RacingMeetingPlace::SchoolParking;
  RacingMeetingTransport Transport = RacingMeetingTransport::Cars;
  std::vector<NumberedRaceTrack> Tracks;

  int SeriesId() const { return int(Place); }
  // Those of its own transport, by number: what "first" and "next" mean everywhere.
  std::vector<NumberedRaceTrack> GetOrderedTracks() const;
  const RaceTrackData* GetNextTrack(const RaceTrackData* current) const;  // null behind the last
  void Fields(engine::Archive& a) override;
};

class RacesSettings : public engine::Asset {
 public:
  std::vector<RaceMeetingData*> meetings;
  RacesMeetingsConfig* MeetingsConfig = nullptr;
  RacesSessionConfig* SessionConfig = nullptr;
  RacesUIConfig* UIConfig = nullptr;
  RaceRewardsSettings Rewards;

  // Both null when there is none.
  const RaceMeetingData* GetMeeting(RacingMeetingPlace place, RacingMeetingTransport transport) const;
  const RaceTrackData* GetTrack(RacingMeetingPlace place, RacingMeetingTransport transport, int number) const;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace minigames
