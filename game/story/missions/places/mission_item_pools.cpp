#include "game/story/missions/places/mission_item_pools.h"

#include "game/story/missions/missions_service_data.h"

namespace story {

MissionItemPools::Icon& MissionItemPools::PoolIcon(MissionIconType type) {
  switch (type) {
    case MissionIconType::Exclamation:
      return _icons.Pool(_data.dialogueSignTemplate);
    case MissionIconType::Skull:
      return _icons.Pool(_data.skullSignTemplate);
    case MissionIconType::Explosion:
      return _icons.Pool(_data.explosionSignTemplate);
    case MissionIconType::Question:
      return _icons.Pool(_data.questionSignTemplate);
    case MissionIconType::Killer:
      return _icons.Pool(_data.killerSignTemplate);
    case MissionIconType::Token:
      return _icons.Pool(_data.tokenSignTemplate);
  }
  throw engine::KeyNotFound("There is no mission icon " + std::to_string(int(type)));
}

MissionItemPools::Particle& MissionItemPools::PoolParticle(MissionParticleType) {
  return _particles.Pool(_data.checkpointTemplate);
}

MissionItemPools::Gate& MissionItemPools::PoolTrackCheckpoint() {
  return _trackCheckPoints.Pool(_data.trackCheckpointTemplate);
}

void MissionItemPools::PlayAt(Particle& particle, engine::Vec3 position) {
  particle.GetTransform().SetPosition(position);
  particle.Show();
  particle.GetItem().Play();
}

}  // namespace story
