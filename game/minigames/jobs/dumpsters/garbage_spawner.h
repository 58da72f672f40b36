#pragma once
// Drops a pooled piece of garbage onto the pavement.

#include "game/minigames/jobs/dumpsters/dumpster_view.h"
#include "game/scene/objects/pool_handler.h"

namespace npc {
class PathHandler;
}

namespace minigames {

struct GarbageConfig;

using Garbage = scene::PooledItem<GarbageView>;

class GarbageSpawner {
 public:
  GarbageSpawner(const GarbageConfig& config, const npc::PathHandler& pathHandler)
      : _config(config), _pathHandler(pathHandler) {}

  // Somewhere on the circle; null when no pavement is near that point.
  Garbage* TrySpawn(engine::Vec3 centre, float radius);
  void Release(Garbage& garbage) { _pool.Release(garbage); }
  void Dispose() { _pool.ReleaseAll(); }

 private:
  static engine::Vec3 GetRandomPositionOnCircle(engine::Vec3 centre, float radius);
  bool IsSpawnable(engine::Vec3 point, engine::Vec3& pavement) const;

  const GarbageConfig& _config;
  const npc::PathHandler& _pathHandler;
  scene::PoolHandler<GarbageView> _pool;
};

}  // namespace minigames
