/*
 * Collides a box with one triangle of a mesh: on ground that is flat enough, each box corner that
 * has sunk in gets a contact of its own, and the other cases go to Bullet's general convex test.
 * The create function places an Algorithm in the dispatcher's memory. Its processCollision then
 * tries HoldCorners first and falls back when that holds nothing. The casts inside rely on the box
 * coming first and the triangle second.
 */
#include "engine/physics/world/box_on_ground.h"

#include <BulletCollision/CollisionDispatch/btManifoldResult.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>

#include "engine/physics/world/world.h"

namespace engine {
namespace {

// Of its least half: from then on a corner counts as under the ground. Cars may scrape over the foot of a ramp.
constexpr btScalar kSunk = 0.2f;

// Tests whether the point lies in the prism above and below the triangle, edges included. The face
// normal must fit the winding of the corners, as the one from calcNormal does.
bool IsOver(const btTriangleShape& triangle, const btVector3& face, const btVector3& point) {
  for (int i = 0; i < 3; ++i) {
    const btVector3 &from = triangle.m_vertices1[i], &to = triangle.m_vertices1[(i + 1) % 3];
    if (face.cross(to - from).dot(point - from) < 0) return false;
  }
  return true;
}

class Algorithm final : public btConvexConvexAlgorithm {
 public:
  using btConvexConvexAlgorithm::btConvexConvexAlgorithm;

  void processCollision(const btCollisionObjectWrapper* box, const btCollisionObjectWrapper* triangle,
                        const btDispatcherInfo& info, btManifoldResult* result) override {
    if (!HoldCorners(*box, *triangle, *result))
      btConvexConvexAlgorithm::processCollision(box, triangle, info, result);
  }

 private:
  // False when none is under the ground.
  static bool HoldCorners(const btCollisionObjectWrapper& first, const btCollisionObjectWrapper& second,
                          btManifoldResult& result) {
    const auto& box = static_cast<const btBoxShape&>(*first.getCollisionShape());
    const auto& triangle = static_cast<const btTriangleShape&>(*second.getCollisionShape());
    const btTransform& mesh = second.getWorldTransform();
    btVector3 face;
    triangle.calcNormal(face);
    const btVector3 up = mesh.getBasis() * face;
    if (!(up.y() > kSteepestGround)) return false;

    // In the triangle's space. What comes from below has its middle far below the face when it first touches it.
    const btTransform place = mesh.inverseTimes(first.getWorldTransform());
    const btVector3 half = box.getHalfExtentsWithMargin();
    const btScalar height = face.dot(place.getOrigin() - triangle.m_vertices1[0]);
    const btScalar least = half[half.minAxis()], sunk = least * kSunk;
    // With a least half of 0.5, sunk is 0.1: a box whose middle is more than 0.25 under the face
    // is left to Bullet. Lying flat with its middle at 0.45, its lowest corner is at -0.05 and
    // nothing is held; at 0.38 it is at -0.12 and the corners count.
    if (height < least * -0.5f) return false;
    if (height - (face * place.getBasis()).absolute().dot(half) > -sunk) return false;
    bool isHeld = false;
    for (int i = 0; i < 8; ++i) {
      const btVector3 corner = place * btVector3(i & 1 ? half.x() : -half.x(), i & 2 ? half.y() : -half.y(),
                                                 i & 4 ? half.z() : -half.z());
      const btScalar depth = face.dot(corner - triangle.m_vertices1[0]);
      if (depth > -sunk || !IsOver(triangle, face, corner)) continue;
      // Bullet wants the point on the triangle, so the corner is lifted back onto the face; the
      // negative depth means overlap.
      result.addContactPoint(up, mesh * (corner - face * depth), depth);
      isHeld = true;
    }
    return isHeld;
  }
};

}  // namespace

btCollisionAlgorithm* BoxOnGround::CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                            const btCollisionObjectWrapper* box,
                                                            const btCollisionObjectWrapper* triangle) {
  void* memory = info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(Algorithm));
  // The algorithms share _depths, so this object must outlive them.
  return new (memory) Algorithm(info.m_manifold, info, box, triangle, &_depths, 0, 0);
}

}  // namespace engine
