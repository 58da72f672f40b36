#pragma once
// Puts the gates, marks and arrows of a car track into the world for one race.

#include "engine/content/asset.h"
#include "game/minigames/races/race_track_data.h"
#include "game/minigames/races/tracks/race_route.h"
#include "game/minigames/races/tracks/race_track_visuals.h"

namespace engine {
class Template;
}  // namespace engine
namespace vehicles {
class IVehicle;
}  // namespace vehicles

namespace minigames {

class RaceTrackElementsConfig : public engine::Asset {
 public:
  engine::Template *RacerStartTemplate = nullptr, *StartTemplate = nullptr, *DirectionArrowTemplate = nullptr;
  engine::Template *CheckpointTemplate = nullptr, *FinishTemplate = nullptr;  // each needs a trigger
  engine::Color DirectionArrowColor{1, 0.8980392f, 0.5411765f};
  RaceCheckpointVisualSettings CheckpointVisuals;
  void Fields(engine::Archive& a) override;
};

// On a gate's trigger: tells which vehicle has come in.
class RaceGateView : public engine::Component {
 public:
  using OnVehicleEntered = std::function<void(const RaceGateView&, vehicles::IVehicle&)>;

  RaceGateView(int lapIndex, int checkpointIndex, bool isFinish, OnVehicleEntered callback)
      : LapIndex(lapIndex),
        CheckpointIndex(checkpointIndex),
        IsFinish(isFinish),
        _onVehicleEntered(std::move(callback)) {}

  const int LapIndex, CheckpointIndex;
  const bool IsFinish;

  void OnTriggerEnter(engine::Collider& other) override;

 private:
  OnVehicleEntered _onVehicleEntered;
};

class RaceTrackSpawner {
 public:
  explicit RaceTrackSpawner(const RaceTrackElementsConfig& config)
      : _elementsConfig(config), _visuals(config.CheckpointVisuals) {}

  bool Spawn(const RaceCarTrackData& track, const RaceRoute& route,
             const RaceGateView::OnVehicleEntered& onGate);
  void UpdateVisuals(const IRaceProgress& progress, bool missed) { _visuals.Update(progress, missed); }
  void Dispose();

 private:
  engine::Node& SpawnElement(const engine::Template* source, const RaceTrackPose& pose);
  void SpawnArrows(const RaceTrackLapData& lap, int firstGate, const RaceRoute& route);

  const RaceTrackElementsConfig& _elementsConfig;
  RaceTrackVisuals _visuals;
  engine::Ref<engine::Node> _root;
};

}  // namespace minigames
