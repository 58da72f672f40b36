#pragma once
// How boxes meet the triangles of a mesh. Bullet finds one point a step, and round it the box goes on turning: what is
// pressed against the ground, by a hand or by what stands on it, would sink in and fall through. Here all its corners
// that are under the ground are held at once.

#include <BulletCollision/CollisionDispatch/btConvexConvexAlgorithm.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpaPenetrationDepthSolver.h>

namespace engine {

// For btCollisionDispatcher::registerCollisionCreateFunc. It outlives the world.
class BoxOnGround final : public btCollisionAlgorithmCreateFunc {
 public:
  btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                 const btCollisionObjectWrapper* box,
                                                 const btCollisionObjectWrapper* triangle) override;

 private:
  btGjkEpaPenetrationDepthSolver _depths;
};

}  // namespace engine
