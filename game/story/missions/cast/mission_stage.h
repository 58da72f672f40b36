#pragma once
// What the controllers of characters, enemies and vehicles all work with.

#include <optional>

#include "engine/base/event.h"
#include "game/story/missions/places/mission_item_pools.h"
#include "game/story/missions/places/missions_points.h"

namespace npc {
class PathHandler;
}
namespace player {
class PlayerHandler;
}

namespace story {

struct MissionSpawnData {
  engine::Vec3 Position;
  engine::Quat Rotation;
};

struct MissionStage {
  static constexpr float kSpawnAngleRange = 90, kViewAngle = 81;  // degrees to each side

  engine::Event<>& updateLoop;
  const MissionsServiceData& data;
  const MissionsPoints& points;
  MissionItemPools& items;
  player::PlayerHandler& player;
  const npc::PathHandler& paths;

  // Ground within `error` of a spot so far behind the camera, turned towards a place. Metres.
  std::optional<MissionSpawnData> FindPoseBehindPlayer(float distance, float error,
                                                       engine::Vec3 towards) const;
};

// Upright; no turn at all when both lie above each other.
engine::Quat FlatLook(engine::Vec3 from, engine::Vec3 to);

}  // namespace story
