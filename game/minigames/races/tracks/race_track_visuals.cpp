#include "game/minigames/races/tracks/race_track_visuals.h"

#include "engine/render/mesh_renderer.h"
#include "game/map/targets/radar_target.h"
#include "game/minigames/races/race_progress.h"

namespace minigames {

void RaceTrackVisuals::Checkpoint::SetAlpha(float alpha) const {
  for (auto& renderer : renderers) {
    renderer->tint.a = engine::Clamp01(alpha);
    renderer->SetEnabled(alpha > 0);
  }
}

float RaceTrackVisuals::AlphaOf(int gatesAhead, bool finished) const {
  if (gatesAhead < 0) return _settings.PassedAlpha;
  if (finished || gatesAhead > 1) return _settings.DistantAlpha;
  return gatesAhead == 0 ? _settings.NextAlpha : _settings.FollowingAlpha;
}

void RaceTrackVisuals::AddCheckpoint(engine::Node& gate, int index) {
  Checkpoint& checkpoint = _checkpoints.emplace_back();
  checkpoint.Index = index;
  for (auto* renderer : gate.GetBelow<engine::MeshRenderer>(true)) {
    if (renderer->IsEnabled()) checkpoint.renderers.push_back(renderer);
  }
  checkpoint.radar = gate.GetFirstBelow<map::RadarTargetBehaviour>(true);
  if (checkpoint.radar) checkpoint.radar->SetRenderOrder(-index, false);
  checkpoint.SetAlpha(AlphaOf(index, false));
}

void RaceTrackVisuals::AddDirectionArrow(engine::Node& arrow, int gateIndex) {
  _directionArrows.push_back({arrow, gateIndex});
  arrow.SetActive(gateIndex <= 1);
}

void RaceTrackVisuals::SetDirectionArrowColor(engine::Node& arrow, engine::Color color) {
  for (auto* renderer : arrow.GetBelow<engine::MeshRenderer>(true)) renderer->tint = color;
}

void RaceTrackVisuals::Update(const IRaceProgress& progress, bool missed) {
  const int passed = progress.PassedGates();
  if (_start) _start->SetActive(passed == 0);
  for (const Checkpoint& checkpoint : _checkpoints) {
    const int ahead = checkpoint.Index - passed;
    checkpoint.SetAlpha(AlphaOf(ahead, progress.IsFinished()));
    if (!checkpoint.radar) continue;
    std::optional<engine::Color> color;
    if (ahead < 0) color = _settings.PassedRadarColor;
    if (ahead == 0 && missed) color = _settings.MissedRadarColor;
    checkpoint.radar->SetColor(color);
    checkpoint.radar->SetRenderOrder(-checkpoint.Index, ahead < 0);
  }
  for (const DirectionArrow& arrow : _directionArrows) {
    arrow.Root->SetActive(!progress.IsFinished() &&
                          (arrow.GateIndex == passed || arrow.GateIndex == passed + 1));
  }
}

void RaceTrackVisuals::Clear() {
  _checkpoints.clear();
  _directionArrows.clear();
  _start.Clear();
}

}  // namespace minigames
