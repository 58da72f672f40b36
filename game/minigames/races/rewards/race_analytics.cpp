/*
 * Turns the steps of a race into named events, each with a list of parameters. Prepare stores the
 * one current attempt; Start, Finish, Cancel and Reward test its flags and report through
 * EmitForAttempt, which adds what is common to the attempt. Open and SeriesReward need no attempt
 * and go straight to Emit, where both paths meet and the event is fired.
 */
#include "game/minigames/races/rewards/race_analytics.h"

#include "engine/base/errors.h"
#include "game/core/base/new_id.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/races/races_storage.h"
#include "game/state/events/event_machine.h"

namespace minigames {

namespace {

services::Param RaceType(RacingMeetingTransport transport) {
  return {"race_type", transport == RacingMeetingTransport::Cars ? RaceAnalytics::RaceTypeCar
                                                                 : RaceAnalytics::RaceTypePlane};
}

}  // namespace

void RaceAnalytics::Open(const RaceMeetingData& meeting, const RaceTrackData* track, bool hasOwnedVehicle) {
  if (!track) return;
  Emit("race_open", {RaceType(track->Transport()),
                     {"series_id", meeting.SeriesId()},
                     {"track_id", track->id},
                     {"has_owned_vehicle", int(hasOwnedVehicle)}});
}

// Replaces the earlier attempt, even one still running, without an event for it. The track is kept
// by address, so it must outlive the attempt.
void RaceAnalytics::Prepare(const RaceMeetingData& meeting, const RaceTrackData& track,
                            const core::UnitSettings& model, std::string source) {
  _attempt = Attempt{core::NewId(), &track, meeting.SeriesId(), model.id, std::move(source)};
}

void RaceAnalytics::Start() {
  // The exchange stands last, so Started is set only on an attempt that exists and has not ended.
  // A second Start finds it true and sends nothing.
  if (!_attempt || _attempt->Ended || std::exchange(_attempt->Started, true)) return;
  EmitForAttempt("race_start", {{"source", _attempt->Source}});
}

void RaceAnalytics::Finish(const RaceResult& result, int stars) {
  // Tracks are compared by address: the result must point at the very object given to Prepare.
  if (!_attempt || !_attempt->Started || _attempt->Ended || result.Track != _attempt->Track) return;
  // Kept because Reward accepts only a receipt with an equal result.
  _attempt->Result = result;
  _attempt->Ended = true;
  // Seconds go out as whole milliseconds: 62.5 becomes 62500.
  EmitForAttempt("race_finish", {{"place", result.Position},
                                 {"stars", stars},
                                 {"time_ms", int64_t(std::nearbyint(double(result.Time) * 1000))}});
}

void RaceAnalytics::Cancel(const std::string& reason, int checkpointIndex) {
  // Ended is set even if the attempt never started, which blocks a later Start, but race_cancel
  // follows only a race_start.
  if (!_attempt || std::exchange(_attempt->Ended, true) || !_attempt->Started) return;
  EmitForAttempt("race_cancel", {{"reason", reason}, {"checkpoint_index", checkpointIndex}});
}

void RaceAnalytics::Reward(const RaceRewardReceipt& receipt) {
  // Before Finish the stored result is empty and equals no receipt, so an early call leaves
  // Rewarded untouched.
  if (!_attempt || _attempt->Result != receipt.Result || std::exchange(_attempt->Rewarded, true)) return;
  // One event for each part above zero: 500 for the finish and no bonus give a single event.
  for (auto [type, amount] : {std::pair(RewardTypeFinish, receipt.FinishMoney),
                              std::pair(RewardTypeFirstVictory, receipt.FirstVictoryBonus)}) {
    if (amount > 0) EmitForAttempt("race_reward", {{"reward_type", type}, {"amount", amount}});
  }
}

void RaceAnalytics::SeriesReward(const RaceSeriesRewardOperation& operation) {
  // A negative id gives way to the first item's: -1 with item 42 in front sends 42, while -1
  // without items stays -1.
  int rewardId = operation.RewardId < 0 && !operation.Items.empty() ? operation.Items.front().ItemId
                                                                    : operation.RewardId;
  Emit("race_series_reward",
       {RaceType(operation.Transport), {"series_id", operation.SeriesId}, {"reward_id", rewardId}});
}

void RaceAnalytics::EmitForAttempt(const char* name, std::vector<services::Param> more) {
  const Attempt& attempt = *_attempt;
  // The callers have checked _attempt already; here it is dereferenced without a test.
  more.insert(more.begin(), {RaceType(attempt.Track->Transport()),
                             {"series_id", attempt.SeriesId},
                             {"track_id", attempt.Track->id},
                             {"attempt_id", attempt.Id},
                             {"vehicle_id", attempt.VehicleId}});
  Emit(name, std::move(more));
}

void RaceAnalytics::Emit(const char* name, std::vector<services::Param> parameters) {
  engine::Guard(name, [&] { _events.FireRaceAnalytics({name, std::move(parameters)}); });
}

}  // namespace minigames
