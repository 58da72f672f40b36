#pragma once
// What a swimmer asks about land and water. The navigation mesh tells the two apart, rays find the floor.

#include <optional>
#include <vector>

#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "game/npc/swim/npc_ai_swim_settings.h"

namespace npc {

class Waters {
 public:
  Waters(const NpcAiSwimSettings& settings, int agentType, engine::LayerMask floorLayers);

  static float Surface();
  engine::AreaMask GroundAreas() const { return _groundAreas; }

  std::optional<engine::Vec3> NearestGround(engine::Vec3 point, float within) const;
  bool HasWaterNear(engine::Vec3 point, float within) const;
  bool IsOnWater(engine::Vec3 point) const;
  bool IsOverWater(engine::Vec3 point) const;  // at any height, in a boat for example

  // The height of the floor at this place, if it is no deeper than `lowest`.
  std::optional<float> FloorHeight(engine::Vec3 point, float lowest) const;
  bool HasSolidBelow(engine::Vec3 point, float distance) const;  // boats count too

  // Low enough, and leads inland.
  bool IsReachableShore(engine::Vec3 shore, engine::Vec3 from, float highestClimb) const;

 private:
  const NpcAiSwimSettings& _settings;
  int _agentType;
  engine::AreaMask _groundAreas, _waterAreas;
  engine::LayerMask _floorLayers;
  mutable std::vector<engine::Vec3> _shorePath;
};

// Looks for the nearest shore in widening rings, a few probes a frame.
class ShoreSearch {
 public:
  void Restart() { _shore.reset(), _probe = 0, _pause = 0; }
  void Continue(const Waters& waters, const NpcAiSwimSettings& settings, engine::Vec3 from, float delta);
  const std::optional<engine::Vec3>& Shore() const { return _shore; }

 private:
  std::optional<engine::Vec3> _shore;
  int _probe = 0;    // 0: the nearest ground of all, then ring by ring
  float _pause = 0;  // s until a search that found nothing begins again
};

}  // namespace npc
