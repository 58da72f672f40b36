#pragma once
// Something on the navigation mesh that agents walk round while it is switched on: a car, a door, the player.

#include "engine/scene/component.h"

namespace engine {

class NavObstacle : public Component {
 public:
  explicit NavObstacle(Vec3 size = {1, 1, 1}, Vec3 center = {}) : size(size), center(center) {}

  Vec3 size, center;     // m, in the node's space
  bool isRound = false;  // upright, as wide as size.x: agents step aside as they do for each other
  // Once it stands still it is cut out of the mesh, so that searches know of it too. That builds a tile anew: it is
  // for doors and gates, not for cars.
  bool carves = false;
  float carvingMoveThreshold = 0.1f;  // m: a smaller move counts as standing still

  // Where it stands in the world, turned about the upright only, and how large it is there.
  Pose WorldPose() const;
  Vec3 WorldSize() const;

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
