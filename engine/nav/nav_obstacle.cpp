/*
 * Registers an obstacle with the crowd while it is enabled, and works out its upright pose and
 * scaled size from the node afresh at each call.
 */
#include "engine/nav/nav_obstacle.h"

#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_crowd.h"
#include "engine/nav/navigation.h"
#include "engine/scene/node.h"

namespace engine {

Pose NavObstacle::WorldPose() const {
  Vec3 forward = GetNode().Forward();
  return {GetNode().ToWorld(center), Quat::Yaw(YawOf(forward))};
}

Vec3 NavObstacle::WorldSize() const { return size * GetNode().Scale(); }

void NavObstacle::OnEnabled() { TheNavigation().Crowd().Add(*this); }
void NavObstacle::OnDisabled() { TheNavigation().Crowd().Remove(*this); }

}  // namespace engine
