/*
 * Draws a random direction around a mover, steps out along it by one of two distances and sets the
 * point on the ground.
 */
#include "game/npc/spawning/spawn_utils.h"

#include <cmath>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"

namespace npc {

using engine::Vec3;

SpawnPoint SpawnUtils::GetSpawnPosition(const engine::Node& mover, float angleRange, float fov,
                                        float normalSpawnDistance, float frontSpawnDistance,
                                        bool findOnlyBackwardPoint) {
  // With an angleRange of 60, backward points are drawn from 120 to 240 degrees, others from -60
  // to 60.
  float middle = findOnlyBackwardPoint ? HalfCircleAngle : 0;
  SpawnPoint point;
  point.Angle = engine::TheRandom().Range(middle - angleRange, middle + angleRange);
  point.InFront = std::fabs(engine::DeltaAngle(0, point.Angle)) <= fov;  // 350 degrees are almost ahead
  float distance = point.InFront ? frontSpawnDistance : normalSpawnDistance;
  float yaw = mover.Rotation().Euler().y + point.Angle;
  point.Position = mover.Position() + engine::Quat::Yaw(yaw).Forward() * distance;

  static const auto layers =
      engine::LayerMask(~core::TagsLayers::MaskOf({core::TagsLayers::LayerIgnoreRaycast}));
  engine::Hit ground;
  // The ray starts 1 m above the point and is 50 m long, so it finds ground down to 49 m below;
  // without a hit the point keeps the mover's height.
  if (engine::ThePhysics().Raycast(point.Position + Vec3::Up() * GroundOriginOffset, -Vec3::Up(),
                                   GroundRayLength, layers, &ground)) {
    point.Position = ground.point + Vec3::Up() * GroundOffset;
  }
  return point;
}

}  // namespace npc
