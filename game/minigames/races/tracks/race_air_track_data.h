#pragma once
// An air track, and how far a racer has come on it. The content names only the curve's nodes and where the rings
// hang; the rest is worked out when it is read.

#include "game/core/base/enums.h"
#include "game/minigames/races/race_progress.h"
#include "game/minigames/races/tracks/race_air_spline.h"

namespace minigames {

class RacesAirDriverConfig;
class RacesHelicopterDriverConfig;
class RacesPlaneDriverConfig;

struct RaceAirTrackMarker {
  float Progress = 0, Distance = 0;  // on the curve
  float Radius = 0;                  // metres
  RaceTrackPose Pose;                // looks the way one flies through it
};

class RaceAirTrackData : public RaceTrackData {
 public:
  std::vector<engine::Vec3> nodes;
  std::vector<engine::Vec3> rings;  // on the curve: the start, the checkpoints, the finish
  float GateRadius = 10, ArrowSize = 3, ArrowSpacing = 70;  // metres
  std::vector<RacesHelicopterDriverConfig*> helicopterDriverConfigs;
  std::vector<RacesPlaneDriverConfig*> planeDriverConfigs;

  // --- what follows from these ---
  RaceAirTrackMarker Start, Finish;
  std::vector<RaceAirTrackMarker> checkpoints, directionArrows;
  void LayOut();

  RacingMeetingTransport Transport() const override { return RacingMeetingTransport::Air; }
  const RaceAirSpline& Spline() const { return _spline; }
  std::vector<const RacesAirDriverConfig*> GetDriverConfigs(core::UnitCategory category) const;
  // The number of the first gate that does not lie before this distance; behind the checkpoints, the finish.
  int GetGateIndexAt(float distance) const;
  const RaceAirTrackMarker& GetGate(int index) const;  // -1 is the start
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  RaceAirTrackMarker MarkerAt(float progress, float radius) const;

  RaceAirSpline _spline;
};

class RaceAirProgress final : public IRaceProgress {
 public:
  // The margin, in metres, counts as part of every ring.
  RaceAirProgress(const RaceAirTrackData& track, float radiusMargin)
      : _track(track), _radiusMargin(std::max(radiusMargin, 0.0f)) {}

  int PassedCheckpoints() const override { return _gateIndex; }
  int PassedGates() const override { return _gateIndex; }
  int TotalCheckpoints() const override { return int(_track.checkpoints.size()) + 1; }
  bool IsFinished() const override { return _gateIndex >= TotalCheckpoints(); }
  RaceTrackPose Target() const override { return TargetGate().Pose; }
  std::optional<float> TryGetTargetTurn(float) const override { return std::nullopt; }

  const RaceAirTrackMarker& TargetGate() const { return _track.GetGate(_gateIndex); }
  const RaceAirTrackMarker& Previous() const { return _track.GetGate(_gateIndex - 1); }
  float DistanceOf(engine::Vec3 position) const;  // along the track, kept between those two

  bool TryPass(engine::Vec3 previous, engine::Vec3 position);  // any number of gates, in their order
  bool HasMissedCheckpoint() const {
    return _hasMissedCheckpoint;
  }  // he has flown past the ring, not through it
  void ResetMissedCheckpoint() { _hasMissedCheckpoint = false; }

 private:
  std::optional<engine::Vec3> Crosses(const RaceAirTrackMarker& gate, engine::Vec3 previous,
                                      engine::Vec3 position);

  const RaceAirTrackData& _track;
  const float _radiusMargin;
  int _gateIndex = 0;
  bool _hasMissedCheckpoint = false;
};

}  // namespace minigames
