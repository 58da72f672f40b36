#pragma once
// The player's races.

#include <string>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/minigames/races/racing_meeting_transport.h"
#include "game/state/storage/amounts.h"
#include "game/state/storage/saved_dictionary.h"

namespace minigames {

struct RaceTrackRecord {
  int BestStars = 0;     // 0 to 3
  int BestPosition = 0;  // 0: none yet
  float BestTime = 0;    // seconds; 0: none yet
  bool FirstVictoryRewarded = false;

  template <class A>
  void Fields(A& a) {
    state::SavedAmount(a, "BestStars", BestStars);
    if (BestStars > 3) BestStars = 0;
    a("BestPosition", BestPosition, engine::Count);
    a("BestTime", BestTime, engine::AtLeast(0));
    a("FirstVictoryRewarded", FirstVictoryRewarded);
  }
};

struct RaceSeriesRewardItem {
  int ItemId = 0, Amount = 1;

  template <class A>
  void Fields(A& a) {
    a("ItemId", ItemId);
    state::SavedAmount(a, "Amount", Amount);
    Amount = std::max(Amount, 1);
  }
};
// A series prize on its way into the inventory.
struct RaceSeriesRewardOperation {
  int SeriesId = 0;  // the meeting place
  RacingMeetingTransport Transport = RacingMeetingTransport::Cars;
  int RewardId = 0;  // item id of the prize's first item, or -1
  std::string GiftName;
  std::vector<RaceSeriesRewardItem> Items;

  template <class A>
  void Fields(A& a) {
    a("SeriesId", SeriesId);
    a("Transport", Transport);
    a("RewardId", RewardId);
    a("GiftName", GiftName);
    a("Items", Items);
  }
};

struct RacesStorage {
  state::SavedDictionary<int, RaceTrackRecord> Tracks;  // by track id
  std::vector<int> RewardedSeries;
  std::vector<RaceSeriesRewardOperation> PendingSeriesRewards;
  int LastVehicleId = -1;  // the last car raced, from before there were other transports
  state::SavedDictionary<RacingMeetingTransport, int> LastVehicles;

  const RaceTrackRecord* GetRecord(int trackId) const { return Tracks.Find(trackId); }
  RaceTrackRecord& GetOrCreateRecord(int trackId) { return Tracks[trackId]; }

  // Of the unit that he last chose; -1 for none.
  int GetLastVehicleId(RacingMeetingTransport transport) const {
    return LastVehicles.Get(transport, transport == RacingMeetingTransport::Cars ? LastVehicleId : -1);
  }
  void SetLastVehicleId(RacingMeetingTransport transport, int id) {
    LastVehicles[transport] = id;
    if (transport == RacingMeetingTransport::Cars) LastVehicleId = id;
  }

  template <class A>
  void Fields(A& a) {
    a("Tracks", Tracks);
    a("RewardedSeries", RewardedSeries);
    a("PendingSeriesRewards", PendingSeriesRewards);
    a("LastVehicleId", LastVehicleId, engine::AtLeast(-1));
    a("LastVehicles", LastVehicles, engine::AtLeast(-1));
    constexpr size_t kMostPlaces = 1000;  // each has one prize to win
    if (PendingSeriesRewards.size() > kMostPlaces) PendingSeriesRewards.resize(kMostPlaces);
  }
};

}  // namespace minigames
