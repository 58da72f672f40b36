#pragma once
// Shows the player only what lies just ahead: the next two gates and their arrows.

#include <vector>

#include "engine/scene/node.h"

namespace engine {
class MeshRenderer;
}  // namespace engine
namespace map {
class RadarTargetBehaviour;
}  // namespace map

namespace minigames {

class IRaceProgress;

struct RaceCheckpointVisualSettings {
  float NextAlpha = 0.5f, FollowingAlpha = 0.25f, PassedAlpha = 0, DistantAlpha = 0;
  engine::Color MissedRadarColor{1, 0, 0}, PassedRadarColor{0.5f, 0.5f, 0.5f};

  template <class A>
  void Fields(A& a) {
    a("NextAlpha", NextAlpha)("FollowingAlpha", FollowingAlpha)("PassedAlpha", PassedAlpha)("DistantAlpha",
                                                                                            DistantAlpha);
    a("MissedRadarColor", MissedRadarColor)("PassedRadarColor", PassedRadarColor);
  }
};

class RaceTrackVisuals {
 public:
  explicit RaceTrackVisuals(const RaceCheckpointVisualSettings& settings) : _settings(settings) {}

  void SetStart(engine::Node& start) { _start = start; }  // seen until the first gate
  void AddCheckpoint(engine::Node& gate, int index);
  void AddDirectionArrow(engine::Node& arrow, int gateIndex);
  static void SetDirectionArrowColor(engine::Node& arrow, engine::Color color);
  void Update(const IRaceProgress& progress, bool missed);
  void Clear();

 private:
  struct Checkpoint {
    int Index = 0;
    std::vector<engine::Ref<engine::MeshRenderer>> renderers;
    engine::Ref<map::RadarTargetBehaviour> radar;
    void SetAlpha(float alpha) const;
  };
  struct DirectionArrow {
    engine::Ref<engine::Node> Root;
    int GateIndex = 0;
  };

  float AlphaOf(int gatesAhead, bool finished) const;

  const RaceCheckpointVisualSettings& _settings;
  std::vector<Checkpoint> _checkpoints;
  std::vector<DirectionArrow> _directionArrows;
  engine::Ref<engine::Node> _start;
};

}  // namespace minigames
