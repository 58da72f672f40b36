/*
 * Connects the race tuning to the asset system: Fields binds each value to its name in the
 * archive, and Check reports references a race cannot do without.
 */
#include "game/minigames/races/session/races_session_config.h"

#include "engine/feedback/feedback.h"
#include "game/minigames/races/ai/races_participants_config.h"
#include "game/minigames/races/tracks/race_air_track_spawner.h"
#include "game/minigames/races/tracks/race_track_spawner.h"

ENGINE_ASSET(minigames::RacesSessionConfig);

namespace minigames {

void RacesSessionConfig::Fields(engine::Archive& a) {
  a("TrackElementsConfig", TrackElementsConfig)("AirTrackElementsConfig", AirTrackElementsConfig);
  a("ParticipantsConfig", ParticipantsConfig)("RecoveryConfig", RecoveryConfig);
  a("CheckpointSound", CheckpointSound)("StartingGrid", StartingGrid)("CarRouteLimits", CarRouteLimits);
  a("AirRouteLimits", AirRouteLimits)("AirGateRadiusMargin", AirGateRadiusMargin);
  a("ResumeCountdownDuration", ResumeCountdownDuration)("GroundReach", GroundReach);
}

// One message covers all three, without telling which is missing. Recovery() follows
// RecoveryConfig without a test, so an empty one must be caught here. The air elements and the
// checkpoint sound may be empty without a report.
void RacesSessionConfig::Check(const std::function<void(std::string)>& report) const {
  if (!TrackElementsConfig || !ParticipantsConfig || !RecoveryConfig)
    report("TrackElementsConfig, ParticipantsConfig and RecoveryConfig are needed");
}

}  // namespace minigames
