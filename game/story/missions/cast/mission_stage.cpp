#include "game/story/missions/cast/mission_stage.h"

#include "game/npc/spawning/spawn_utils.h"
#include "game/npc/traffic/path_handler.h"
#include "game/player/player_handler.h"

namespace story {

using engine::Vec3;

std::optional<MissionSpawnData> MissionStage::FindPoseBehindPlayer(float distance, float error,
                                                                   Vec3 towards) const {
  npc::SpawnPoint spot = npc::SpawnUtils::GetSpawnPosition(*player.GetCameraTransform(), kSpawnAngleRange,
                                                           kViewAngle, distance, distance, true);
  Vec3 ground;
  if (!paths.GetNearestGroundPedestrianPosition(spot.Position, ground, error)) return std::nullopt;
  return MissionSpawnData{ground, FlatLook(ground, towards)};
}

engine::Quat FlatLook(Vec3 from, Vec3 to) {
  Vec3 way(to.x - from.x, 0, to.z - from.z);
  return way.Length() < 1e-5f ? engine::Quat() : engine::Quat::LookRotation(way);
}

}  // namespace story
