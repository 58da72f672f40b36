/*
 * Places the start, finish, checkpoints and arrows of an air track under one root node. The start,
 * checkpoints and arrows are also registered with the visuals, which UpdateVisuals brings in line
 * with a racer's progress. Spawn comes first, and Dispose takes everything out again.
 */
#include "game/minigames/races/tracks/race_air_track_spawner.h"

#include "engine/data/archive.h"
#include "game/core/assets/instantiate.h"
#include "game/minigames/races/tracks/race_air_track_data.h"

ENGINE_ASSET(minigames::RaceAirTrackElementsConfig);

namespace minigames {

using engine::Node;

void RaceAirTrackElementsConfig::Fields(engine::Archive& a) {
  a("StartTemplate", StartTemplate)("CheckpointTemplate", CheckpointTemplate)("FinishTemplate",
                                                                              FinishTemplate);
  a("DirectionArrowTemplate", DirectionArrowTemplate)("DirectionArrowColor", DirectionArrowColor);
}

bool RaceAirTrackSpawner::Spawn(const RaceAirTrackData& track) {
  const RaceAirTrackElementsConfig& elements = *_elementsConfig;
  // Tested before anything is created, so a failure leaves no half-built track.
  if (!elements.StartTemplate || !elements.CheckpointTemplate || !elements.FinishTemplate ||
      !elements.DirectionArrowTemplate)
    return false;
  _root = Node::Create("Air race track");
  _visuals.SetStart(SpawnElement(*elements.StartTemplate, track.Start));
  SpawnElement(*elements.FinishTemplate, track.Finish);
  for (size_t i = 0; i < track.checkpoints.size(); ++i)
    _visuals.AddCheckpoint(SpawnElement(*elements.CheckpointTemplate, track.checkpoints[i]), int(i));
  for (const RaceAirTrackMarker& marker : track.directionArrows) {
    Node& arrow = SpawnElement(*elements.DirectionArrowTemplate, marker);
    RaceTrackVisuals::SetDirectionArrowColor(arrow, elements.DirectionArrowColor);
    // An arrow carries the index of the gate it leads to: 0 before the first checkpoint, and the
    // number of checkpoints on the way to the finish.
    _visuals.AddDirectionArrow(arrow, track.GetGateIndexAt(marker.Distance));
  }
  return true;
}

Node& RaceAirTrackSpawner::SpawnElement(const engine::Template& source, const RaceAirTrackMarker& marker) {
  Node& element = core::Instantiate(source, {_root.Get(), {marker.Pose.Position, marker.Pose.Rotation}});
  element.SetLocalScale(engine::Vec3::One() * marker.Radius);
  return element;
}

// The visuals were given nodes below the root, so they are cleared before it is destroyed. Without
// a root the call does no harm.
void RaceAirTrackSpawner::Dispose() {
  _visuals.Clear();
  if (_root) _root->Destroy();
  _root.Clear();
}

}  // namespace minigames
