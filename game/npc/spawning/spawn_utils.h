#pragma once

#include "engine/math/vec.h"

namespace engine {
class Node;
}

namespace npc {

struct SpawnPoint {
  bool InFront = false;  // of the one it was found for
  engine::Vec3 Position;
  float Angle = 0;  // degrees from that one's heading
};

// Places around somebody who moves. Metres and degrees.
class SpawnUtils {
 public:
  static constexpr float HalfCircleAngle = 180;
  static constexpr float GroundRayLength = 50;
  static constexpr float GroundOriginOffset = 1;  // above the place, where the search for the ground begins
  static constexpr float GroundOffset = 0.1f;     // above the ground
  // For those who put something there.
  static constexpr float VehicleSpawnOffset = 1.3f;
  static constexpr float FootHeightOffset = 0.05f;
  static constexpr float GroundPlaneOffset = 0.185f;

  // Within `angleRange` to both sides of the heading, or of the opposite one. What lies within `fov` of the
  // heading counts as in front. On the ground, where there is any below.
  static SpawnPoint GetSpawnPosition(const engine::Node& mover, float angleRange, float fov,
                                     float normalSpawnDistance, float frontSpawnDistance,
                                     bool findOnlyBackwardPoint);
};

}  // namespace npc
