#include "engine/physics/world/world.h"

#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btManifoldResult.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>

#include <algorithm>

namespace engine {

namespace {

// The leaf shape behind a contact: for a mesh the wrapper holds one triangle, and its parent the mesh.
const Piece* LeafOf(const btCollisionObjectWrapper* wrapper) {
  for (; wrapper; wrapper = wrapper->m_parent) {
    if (const Piece* piece = PieceOf(wrapper->getCollisionShape())) return piece;
  }
  return nullptr;
}

bool ChildrenMayTouch(const btCollisionShape* a, const btCollisionShape* b) {
  const Piece* first = PieceOf(a);
  const Piece* second = PieceOf(b);
  return !first || !second || Physics::World::running->MayTouch(*first, *second);
}

const PhysicMaterial& MaterialOf(const Piece* piece) {
  static const PhysicMaterial plain;
  return piece && piece->collider ? piece->collider->Material() : plain;
}

float FrictionBetween(const PhysicMaterial& a, const PhysicMaterial& b) {
  if (a.frictionWins != b.frictionWins) return a.frictionWins ? a.friction : b.friction;
  return a.frictionWins ? std::min(a.friction, b.friction) : (a.friction + b.friction) * 0.5f;
}

// Each triangle is solid up to its own edges, so what slides over flat ground trips over the edge of the next one.
// Ground therefore only ever pushes along its face, also across the seam of two meshes; walls stay as they are.
// `side` is 1 when the contact's normal points away from the triangle, and -1 when towards it.
void SmoothOverGround(btManifoldPoint& point, const btCollisionObjectWrapper& wrapper,
                      const btCollisionObjectWrapper& other, float side) {
  if (wrapper.getCollisionShape()->getShapeType() != TRIANGLE_SHAPE_PROXYTYPE) return;
  btVector3 face;
  static_cast<const btTriangleShape*>(wrapper.getCollisionShape())->calcNormal(face);
  face = wrapper.getWorldTransform().getBasis() * face;
  float agreement = face.dot(point.m_normalWorldOnB) * side;
  if (!(face.y() > kSteepestGround) || agreement > 0.99999f) return;

  // A push downwards is right for what comes from below. For what barely touches from above, rounding has turned the
  // normal over, and such a contact would hold it to the ground the harder the more it rises.
  const bool pushesDown = agreement < -kSteepestGround;
  const btVector3& onGround = side > 0 ? point.m_positionWorldOnB : point.m_positionWorldOnA;
  if (pushesDown && face.dot(other.getWorldTransform().getOrigin() - onGround) <= 0) return;

  point.m_normalWorldOnB = face * side;
  point.m_distance1 *= pushesDown ? agreement : std::max(agreement, 0.0f);
  btVector3 apart = point.m_normalWorldOnB * point.m_distance1;
  const btTransform& owner = wrapper.getCollisionObject()->getWorldTransform();
  if (side > 0) {
    point.m_positionWorldOnB = point.m_positionWorldOnA - apart;
    point.m_localPointB = owner.invXform(point.m_positionWorldOnB);
  } else {
    point.m_positionWorldOnA = point.m_positionWorldOnB + apart;
    point.m_localPointA = owner.invXform(point.m_positionWorldOnA);
  }
}

// Notes which child of a compound it was, and gives the contact that child's material.
bool OnContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                    const btCollisionObjectWrapper* b, int, int) {
  const Piece* first = LeafOf(a);
  const Piece* second = LeafOf(b);
  point.m_index0 = first ? first->index : 0;
  point.m_index1 = second ? second->index : 0;
  const PhysicMaterial &m = MaterialOf(first), &n = MaterialOf(second);
  point.m_combinedFriction = FrictionBetween(m, n);
  point.m_combinedRestitution = (m.bounciness + n.bounciness) * 0.5f;
  SmoothOverGround(point, *b, *a, 1);
  SmoothOverGround(point, *a, *b, -1);
  return true;
}

// For the contact that a swept body is about to make.
btScalar MeanFriction(const btCollisionObject* a, const btCollisionObject* b) {
  return (a->getFriction() + b->getFriction()) * 0.5f;
}
btScalar MeanBounce(const btCollisionObject* a, const btCollisionObject* b) {
  return (a->getRestitution() + b->getRestitution()) * 0.5f;
}

}  // namespace

Physics::World* Physics::World::running = nullptr;

Physics::World::World(Physics& physics) : physics(physics) {
  running = this;
  pairs.setOverlapFilterCallback(&filter);
  dynamics.setForceUpdateAllAabbs(false);
  dispatcher.registerCollisionCreateFunc(BOX_SHAPE_PROXYTYPE, TRIANGLE_SHAPE_PROXYTYPE, &boxOnGround);
  dynamics.setGravity(ToBt(physics.Gravity()));
  dynamics.getSolverInfo().m_solverMode |= SOLVER_USE_WARMSTARTING;
  gContactAddedCallback = OnContactAdded;
  gCalculateCombinedFrictionCallback = MeanFriction;
  gCalculateCombinedRestitutionCallback = MeanBounce;
  gCompoundChildShapePairCallback = ChildrenMayTouch;
  gCompoundCompoundChildShapePairCallback = ChildrenMayTouch;
}

Physics::World::~World() {
  if (running == this) running = nullptr;
}

bool Physics::World::MayTouch(const Piece& a, const Piece& b) const {
  if (!physics.DoLayersCollide(a.Layer(), b.Layer())) return false;
  auto avoids = [](const Piece& own, const Piece& other) {
    if (!own.collider) return false;
    const RigidBody* body = own.collider->_body;
    if (body && (body->_excludedLayers >> other.Layer() & 1)) return true;
    auto& ignored = own.collider->_solid->ignored;
    return !ignored.empty() && std::find(ignored.begin(), ignored.end(), other.AsCollider()) != ignored.end();
  };
  return !avoids(a, b) && !avoids(b, a);
}

void Physics::World::Insert(btCollisionObject& object) {
  btVector3 low, high;
  object.getCollisionShape()->getAabb(object.getWorldTransform(), low, high);
  object.setUserIndex2(0);
  object.setBroadphaseHandle(broadphase.createProxy(low, high, object.getCollisionShape()->getShapeType(),
                                                    &object, 1, -1, &dispatcher));
}

void Physics::World::Remove(btCollisionObject& object) {
  btBroadphaseProxy* proxy = object.getBroadphaseHandle();
  if (!proxy) return;
  pairs.cleanProxyFromPairs(proxy, &dispatcher);
  broadphase.destroyProxy(proxy, &dispatcher);
  object.setBroadphaseHandle(nullptr);
}

void Physics::World::Moved(btCollisionObject& object) {
  btVector3 low, high;
  object.getCollisionShape()->getAabb(object.getWorldTransform(), low, high);
  btBroadphaseProxy* proxy = object.getBroadphaseHandle();
  if (PairCache::CountOf(proxy) > 0 && object.isStaticObject() && object.hasContactResponse()) {
    for (int i = 0; i < pairs.getNumOverlappingPairs(); ++i) {
      const btBroadphasePair& pair = pairs.getOverlappingPairArray()[i];
      if (pair.m_pProxy0 != proxy && pair.m_pProxy1 != proxy) continue;
      static_cast<btCollisionObject*>(
          (pair.m_pProxy0 == proxy ? pair.m_pProxy1 : pair.m_pProxy0)->m_clientObject)
          ->activate();
    }
  }
  broadphase.setAabb(proxy, low, high, &dispatcher);
}

}  // namespace engine
