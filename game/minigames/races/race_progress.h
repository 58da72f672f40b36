#pragma once
// How far a racer has come, and who leads. Gates are numbered across laps: the checkpoints of the first lap, its
// finish, those of the second ... So the count of passed gates is the number of the next one.

#include <optional>
#include <span>
#include <string>

#include "game/minigames/races/race_track_data.h"

namespace minigames {

class IRaceProgress {
 public:
  virtual ~IRaceProgress() = default;
  virtual int PassedCheckpoints() const = 0;  // the last finish counts as one, those of earlier laps don't
  virtual int PassedGates() const = 0;
  virtual int TotalCheckpoints() const = 0;
  virtual bool IsFinished() const = 0;
  virtual RaceTrackPose Target() const = 0;
  // The turn at the next gate in degrees, below 0 to the left; none unless it is sharper than this.
  virtual std::optional<float> TryGetTargetTurn(float minimumAngle) const = 0;
};

class RaceProgress final : public IRaceProgress {
 public:
  explicit RaceProgress(const RaceCarTrackData& track);

  int PassedCheckpoints() const override { return _passedCheckpoints; }
  int PassedGates() const override { return _passedGates; }
  int TotalCheckpoints() const override { return _totalCheckpoints; }
  bool IsFinished() const override { return _isFinished; }
  RaceTrackPose Target() const override { return GetTarget(_lapIndex, _checkpointIndex); }
  std::optional<float> TryGetTargetTurn(float minimumAngle) const override;

  int LapIndex() const { return _lapIndex; }
  int CheckpointIndex() const { return _checkpointIndex; }
  RaceTrackPose GetTarget(int lap, int checkpoint) const;  // behind the last checkpoint: the finish
  RaceTrackPose PreviousTarget() const;
  std::optional<RaceTrackPose> TryGetNextTarget() const;
  bool TryPass(int lap, int checkpoint, bool isFinish);  // only the gate that is due counts

 private:
  const RaceTrackLapData& Lap(int index) const { return _track.laps[size_t(index)]; }
  bool IsFinishDue() const { return _checkpointIndex == Lap(_lapIndex).CheckpointsCount(); }
  bool IsLastLap() const { return _lapIndex + 1 == _track.LapsCount(); }

  const RaceCarTrackData& _track;
  int _lapIndex = 0, _checkpointIndex = 0, _passedCheckpoints = 0, _passedGates = 0, _totalCheckpoints = 1;
  bool _isFinished = false;
};

struct RaceStanding {
  int Id = 0;  // of his car
  std::string Name;
  bool IsPlayer = false;
  int FinishedPosition = 0;  // 0 while he races
  int PassedGates = 0;       // -1 without a car
  float Distance = 0;        // metres since the last gate

  bool operator<(const RaceStanding& other) const;  // he is ahead of the other

  // Places count from 1.
  static int GetParticipantPosition(std::span<const RaceStanding> standings, int id);  // 0: not there
  static int GetPlayerPosition(std::span<const RaceStanding> standings);
};

}  // namespace minigames
