#include "game/minigames/races/tracks/race_track_spawner.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/assets/instantiate.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/vehicles/physics/i_vehicle.h"

ENGINE_ASSET(minigames::RaceTrackElementsConfig);

namespace minigames {

using engine::Node;

namespace {

bool InitGate(Node& gate, int lap, int checkpoint, bool isFinish,
              const RaceGateView::OnVehicleEntered& onGate) {
  bool hasTrigger = false;
  for (engine::Collider* collider : gate.GetBelow<engine::Collider>()) {
    if (!collider->IsEnabled() || !collider->IsTrigger()) continue;
    collider->GetNode().AddComponent<RaceGateView>(lap, checkpoint, isFinish, onGate);
    hasTrigger = true;
  }
  if (!hasTrigger) core::CrashLogger::LogError("Race gate " + gate.name + " has no active trigger.");
  return hasTrigger;
}

int NearestSection(const RaceRoute& route, engine::Vec3 position, int first, int last) {
  auto away = [&](int index) {
    const RaceRoute::Section& section = route.Sections[size_t(index)];
    return (section.GetPosition(section.Project(position, 0, section.Length(), 0)) - position).SqrLength();
  };
  int nearest = first;
  for (int index = first + 1; index <= last; ++index) {
    if (away(index) < away(nearest)) nearest = index;
  }
  return nearest;
}

}  // namespace

void RaceTrackElementsConfig::Fields(engine::Archive& a) {
  a("RacerStartTemplate", RacerStartTemplate)("StartTemplate", StartTemplate)("CheckpointTemplate",
                                                                              CheckpointTemplate);
  a("FinishTemplate", FinishTemplate)("DirectionArrowTemplate", DirectionArrowTemplate);
  a("DirectionArrowColor", DirectionArrowColor)("CheckpointVisuals", CheckpointVisuals);
}

void RaceGateView::OnTriggerEnter(engine::Collider& other) {
  engine::RigidBody* body = other.AttachedBody();
  if (auto* vehicle = body ? body->GetNode().GetInParents<vehicles::IVehicle>() : nullptr)
    _onVehicleEntered(*this, *vehicle);
}

bool RaceTrackSpawner::Spawn(const RaceCarTrackData& track, const RaceRoute& route,
                             const RaceGateView::OnVehicleEntered& onGate) {
  const RaceTrackElementsConfig& elements = _elementsConfig;
  _root = Node::Create("Race track");
  _visuals.SetStart(SpawnElement(elements.StartTemplate, track.laps.front().Start));
  for (const RaceTrackPose& slot : track.racerStarts) SpawnElement(elements.RacerStartTemplate, slot);

  int firstGate = 0;
  for (int lapIndex = 0; lapIndex < track.LapsCount(); ++lapIndex) {
    const RaceTrackLapData& lap = track.laps[size_t(lapIndex)];
    for (int i = 0; i < lap.CheckpointsCount(); ++i) {
      Node& gate = SpawnElement(elements.CheckpointTemplate, lap.checkpoints[size_t(i)]);
      if (!InitGate(gate, lapIndex, i, false, onGate)) return false;
      _visuals.AddCheckpoint(gate, firstGate + i);
    }
    if (!InitGate(SpawnElement(elements.FinishTemplate, lap.Finish), lapIndex, lap.CheckpointsCount(), true,
                  onGate))
      return false;
    SpawnArrows(lap, firstGate, route);
    firstGate += lap.CheckpointsCount() + 1;
  }
  return true;
}

void RaceTrackSpawner::SpawnArrows(const RaceTrackLapData& lap, int firstGate, const RaceRoute& route) {
  for (size_t i = 0; i < lap.directionArrows.size(); ++i) {
    Node& arrow = SpawnElement(_elementsConfig.DirectionArrowTemplate, lap.directionArrows[i]);
    RaceTrackVisuals::SetDirectionArrowColor(arrow, _elementsConfig.DirectionArrowColor);
    const int assigned = lap.GetDirectionArrowCheckpointIndex(int(i));
    _visuals.AddDirectionArrow(arrow, assigned >= 0 ? firstGate + assigned
                                                    : NearestSection(route, arrow.Position(), firstGate,
                                                                     firstGate + lap.CheckpointsCount()));
  }
}

Node& RaceTrackSpawner::SpawnElement(const engine::Template* source, const RaceTrackPose& pose) {
  if (!source) throw engine::ContentError(_elementsConfig.Key() + " lacks a template.");
  return core::Instantiate(*source, {_root.Get(), {pose.Position, pose.Rotation}});
}

void RaceTrackSpawner::Dispose() {
  _visuals.Clear();
  if (_root) _root->Destroy();
  _root.Clear();
}

}  // namespace minigames
