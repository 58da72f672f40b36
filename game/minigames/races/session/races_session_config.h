#pragma once
// The tuning of a running race.

#include "game/minigames/races/session/race_recovery.h"
#include "game/minigames/races/tracks/race_route_trackers.h"
#include "game/minigames/races/tracks/race_starting_grid.h"

namespace engine {
class Feedback;
}  // namespace engine

namespace minigames {

class RaceAirTrackElementsConfig;
class RacesParticipantsConfig;
class RaceTrackElementsConfig;

class RacesSessionConfig : public engine::Asset {
 public:
  RaceTrackElementsConfig* TrackElementsConfig = nullptr;
  RaceAirTrackElementsConfig* AirTrackElementsConfig = nullptr;
  RacesParticipantsConfig* ParticipantsConfig = nullptr;
  RacesRecoveryConfig* RecoveryConfig = nullptr;
  engine::Feedback* CheckpointSound = nullptr;
  RaceStartingGridSettings StartingGrid;
  RaceRouteLimits CarRouteLimits, AirRouteLimits{25};
  float AirGateRadiusMargin = 1;      // metres outside a ring that still count
  float ResumeCountdownDuration = 3;  // seconds of real time, after a pause
  float GroundReach = 30;  // metres beside the route that stay solid for opponents far from the player

  const RaceRecoverySettings& Recovery() const { return RecoveryConfig->Settings; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace minigames
