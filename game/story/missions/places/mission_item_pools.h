#pragma once
// The signs that missions put into the world. Whoever takes one gives it back.

#include "engine/render/particles.h"
#include "game/scene/characters/follower.h"
#include "game/scene/objects/pool_handler.h"
#include "game/story/missions/mission_records.h"
#include "game/story/missions/places/track_checkpoint_binding.h"

namespace story {

enum class MissionParticleType { Checkpoint };

class MissionItemPools {
 public:
  using Icon = scene::PooledItem<scene::Follower>;
  using Particle = scene::PooledItem<engine::ParticleSystem>;
  using Gate = scene::PooledItem<TrackCheckpointBinding>;

  explicit MissionItemPools(const MissionsServiceData& data) : _data(data) {}

  Icon& PoolIcon(MissionIconType type);
  Particle& PoolParticle(MissionParticleType type);
  Gate& PoolTrackCheckpoint();

  // Nothing happens for an empty reference.
  template <class Item>
  static void GiveBack(engine::Ref<Item>& item) {
    if (item && item->IsAlive()) item->Release();
    item.Clear();
  }
  static void PlayAt(Particle& particle, engine::Vec3 position);

 private:
  const MissionsServiceData& _data;
  scene::PoolHandler<scene::Follower> _icons;
  scene::PoolHandler<engine::ParticleSystem> _particles;
  scene::PoolHandler<TrackCheckpointBinding> _trackCheckPoints;
};

}  // namespace story
