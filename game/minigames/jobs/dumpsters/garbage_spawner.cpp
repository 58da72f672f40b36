/*
 * Picks a random point on a circle, looks for pavement near it and sets a pooled piece above that
 * spot. Pieces go back through Release, or all together through Dispose.
 */
#include "game/minigames/jobs/dumpsters/garbage_spawner.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"
#include "game/npc/traffic/path_handler.h"

namespace minigames {

using engine::Vec3;

Garbage* GarbageSpawner::TrySpawn(Vec3 centre, float radius) {
  Vec3 pavement;
  if (!IsSpawnable(GetRandomPositionOnCircle(centre, radius), pavement)) return nullptr;
  // Drawn only once pavement is found, so a failed try takes nothing from the pool.
  Garbage& garbage = _pool.Pool(_config.Catalog.Draw());
  garbage.GetTransform().SetPose(pavement + Vec3::Up() * _config.SpawnHeight, {});
  if (auto* body =
          garbage.GetTransform().GetComponent<engine::RigidBody>()) {  // nothing is left of its last throw
    body->SetVelocity({});
    body->SetAngularVelocity({});
  }
  return &garbage;
}

Vec3 GarbageSpawner::GetRandomPositionOnCircle(Vec3 centre, float radius) {
  // Normalizing keeps only the direction of the random point; the radius then sets the distance,
  // level with the centre.
  engine::Vec2 way = engine::TheRandom().InsideCircle().Normalized() * radius;
  return centre + Vec3(way.x, 0, way.y);
}

bool GarbageSpawner::IsSpawnable(Vec3 point, Vec3& pavement) const {
  return _pathHandler.GetNearestPedestrianPosition(point, pavement, _config.MaxSpawnErrorDistance);
}

}  // namespace minigames
