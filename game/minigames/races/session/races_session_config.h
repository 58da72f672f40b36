#pragma once
// The tuning of a running race.

#include "game/minigames/races/session/race_recovery.h"
#include "game/minigames/races/tracks/race_route_trackers.h"
#include "game/minigames/races/tracks/race_starting_grid.h"

namespace engine {
class Feedback;
}  // namespace engine

namespace minigames {

class RacesParticipantsConfig;
class RaceTrackElementsConfig;

// Not built yet: the rings, limits and margin of air races.
class RacesSessionConfig : public engine::Asset {
 public:
  RaceTrackElementsConfig* TrackElementsConfig = nullptr;
  RacesParticipantsConfig* ParticipantsConfig = nullptr;
  RacesRecoveryConfig* RecoveryConfig = nullptr;
  engine::Feedback* CheckpointSound = nullptr;
  RaceStartingGridSettings StartingGrid;
  RaceRouteLimits CarRouteLimits;
  float ResumeCountdownDuration = 3;  // seconds of real time, after a pause
  float GroundReach = 30;  // metres beside the route that stay solid for opponents far from the player

  const RaceRecoverySettings& Recovery() const { return RecoveryConfig->Settings; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace minigames
