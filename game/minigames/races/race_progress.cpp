/*
 * Follows one racer from gate to gate and ranks racers against each other. Lap and checkpoint
 * index together name the gate that is due, and TryPass alone moves them on; targets and turns are
 * worked out from them. RaceStanding takes the resulting counts as plain values and orders them.
 */
#include "game/minigames/races/race_progress.h"

namespace minigames {

using engine::Vec3;

RaceProgress::RaceProgress(const RaceCarTrackData& track) : _track(track) {
  // The total starts at 1 for the last finish: three laps of 4 checkpoints make 13, while the
  // gates passed come to 15.
  for (const RaceTrackLapData& lap : track.laps) _totalCheckpoints += lap.CheckpointsCount();
}

RaceTrackPose RaceProgress::GetTarget(int lap, int checkpoint) const {
  return checkpoint < Lap(lap).CheckpointsCount() ? Lap(lap).checkpoints[size_t(checkpoint)]
                                                  : Lap(lap).Finish;
}

RaceTrackPose RaceProgress::PreviousTarget() const {
  if (_checkpointIndex > 0) return GetTarget(_lapIndex, _checkpointIndex - 1);
  return _lapIndex == 0 ? Lap(0).Start : Lap(_lapIndex - 1).Finish;
}

std::optional<RaceTrackPose> RaceProgress::TryGetNextTarget() const {
  if (!IsFinishDue()) return GetTarget(_lapIndex, _checkpointIndex + 1);
  if (IsLastLap()) return std::nullopt;
  // If the next lap has no checkpoints, GetTarget gives its finish here.
  return GetTarget(_lapIndex + 1, 0);
}

std::optional<float> RaceProgress::TryGetTargetTurn(float minimumAngle) const {
  const auto next = TryGetNextTarget();
  if (!next) return std::nullopt;
  const Vec3 gate = Target().Position;
  const Vec3 inbound = (gate - PreviousTarget().Position).Flat(), outbound = (next->Position - gate).Flat();
  const float angle = Vec3::Angle(inbound, outbound);
  if (angle <= minimumAngle) return std::nullopt;
  // The sign comes from the cross product: inbound (0, 0, 1) and outbound (1, 0, 0) give y = 1, so
  // +90, a right turn.
  return Vec3::Cross(inbound, outbound).y < 0 ? -angle : angle;
}

bool RaceProgress::TryPass(int lap, int checkpoint, bool isFinish) {
  if (_isFinished || lap != _lapIndex || isFinish != IsFinishDue()) return false;
  if (!isFinish) {
    if (checkpoint != _checkpointIndex) return false;
    ++_checkpointIndex, ++_passedCheckpoints;
  } else if (IsLastLap()) {
    _isFinished = true, ++_passedCheckpoints;
  } else {
    // The finish of an earlier lap counts as a gate but not as a checkpoint.
    ++_lapIndex, _checkpointIndex = 0;
  }
  ++_passedGates;
  return true;
}

bool RaceStanding::operator<(const RaceStanding& other) const {
  auto rank = [](const RaceStanding& s) {
    // Tuples compare from the left and false sorts first: finishers by place, then more gates,
    // then more metres. So 5 gates and 10 m beat 4 gates and 80 m. The player wins a tie, and the
    // id settles the rest.
    return std::tuple(s.FinishedPosition < 1, s.FinishedPosition, -s.PassedGates, -s.Distance, !s.IsPlayer,
                      s.Id);
  };
  return rank(*this) < rank(other);
}

// The place is the index plus one, so the standings must already be sorted.
int RaceStanding::GetParticipantPosition(std::span<const RaceStanding> standings, int id) {
  auto found = std::ranges::find(standings, id, &RaceStanding::Id);
  return found == standings.end() ? 0 : int(found - standings.begin()) + 1;
}

int RaceStanding::GetPlayerPosition(std::span<const RaceStanding> standings) {
  auto found = std::ranges::find(standings, true, &RaceStanding::IsPlayer);
  // A missing player counts as first, unlike the 0 for an unknown id above.
  return found == standings.end() ? 1 : int(found - standings.begin()) + 1;
}

}  // namespace minigames
