#pragma once
// Hangs the rings and arrows of an air track into the sky for one race.

#include "engine/content/asset.h"
#include "game/minigames/races/tracks/race_track_visuals.h"

namespace engine {
class Template;
}  // namespace engine

namespace minigames {

class RaceAirTrackData;
struct RaceAirTrackMarker;

// Each template has a radius of 1, and is scaled to that of its marker.
class RaceAirTrackElementsConfig : public engine::Asset {
 public:
  engine::Template *StartTemplate = nullptr, *CheckpointTemplate = nullptr, *FinishTemplate = nullptr;
  engine::Template* DirectionArrowTemplate = nullptr;
  engine::Color DirectionArrowColor{0.10196078f, 1, 0.1938494f};
  void Fields(engine::Archive& a) override;
};

class RaceAirTrackSpawner {
 public:
  RaceAirTrackSpawner(const RaceAirTrackElementsConfig* config, const RaceCheckpointVisualSettings& visuals)
      : _elementsConfig(config), _visuals(visuals) {}

  bool Spawn(const RaceAirTrackData& track);  // false when a template is missing
  void UpdateVisuals(const IRaceProgress& progress, bool missed) { _visuals.Update(progress, missed); }
  void Dispose();

 private:
  engine::Node& SpawnElement(const engine::Template& source, const RaceAirTrackMarker& marker);

  const RaceAirTrackElementsConfig* _elementsConfig;
  RaceTrackVisuals _visuals;
  engine::Ref<engine::Node> _root;
};

}  // namespace minigames
