/*
 * Holds at most one attempt, whose flags decide which reports go out. The expected order is
 * Prepare, Start, then Finish or Cancel, and Reward after Finish; another Prepare begins anew.
 * Open and SeriesReward stand outside this order.
 */
#pragma once
// Reports the life of each attempt at a track on the event hub. A call that does not fit the attempt is ignored.

#include <optional>

#include "game/core/base/forward.h"
#include "game/minigames/races/rewards/race_result.h"
#include "game/services/analytics_event.h"

namespace minigames {

class RaceMeetingData;
struct RaceSeriesRewardOperation;

class RaceAnalytics {
 public:
  static constexpr const char *SourceActivity = "activity", *SourceRetry = "retry", *SourceNext = "next";
  static constexpr const char *ReasonLeave = "leave", *ReasonOffRoute = "off_route",
                              *ReasonVehicleExit = "vehicle_exit", *ReasonInterrupted = "interrupted";
  static constexpr const char *RaceTypeCar = "car", *RaceTypePlane = "plane";
  static constexpr const char *RewardTypeFinish = "finish", *RewardTypeFirstVictory = "first_victory";

  explicit RaceAnalytics(state::EventMachine& events) : _events(events) {}

  void Open(const RaceMeetingData& meeting, const RaceTrackData* track, bool hasOwnedVehicle);
  void Prepare(const RaceMeetingData& meeting, const RaceTrackData& track, const core::UnitSettings& model,
               std::string source);
  void Start();
  void Finish(const RaceResult& result, int stars);
  void Cancel(const std::string& reason, int checkpointIndex);
  void Reward(const RaceRewardReceipt& receipt);
  void SeriesReward(const RaceSeriesRewardOperation& operation);

 private:
  // The flags only go from false to true. They are reset by Prepare putting a new Attempt in place
  // of the old one.
  struct Attempt {
    std::string Id;
    // Not owned. Finish compares this address, and the events read the track's id and transport
    // through it.
    const RaceTrackData* Track = nullptr;
    int SeriesId = 0, VehicleId = 0;
    std::string Source;
    bool Started = false, Ended = false, Rewarded = false;
    // Empty until Finish, so no receipt can match an unfinished attempt.
    std::optional<RaceResult> Result{};
  };

  void Emit(const char* name, std::vector<services::Param> parameters);
  void EmitForAttempt(const char* name, std::vector<services::Param> more);

  // Not owned: the hub must outlive this object.
  state::EventMachine& _events;
  std::optional<Attempt> _attempt;
};

}  // namespace minigames
