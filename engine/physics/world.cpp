/*
 * Fits Bullet's collision world to nodes, colliders and rigid bodies, and reports to components
 * what touches what. Changes to nodes are first noted in two lists; SyncNow empties them by
 * teleporting bodies, rebuilding their shapes and moving colliders. Pairs of objects are sifted by
 * PairFilter, then by Dispatcher, and within compounds piece by piece through callbacks that reach
 * the world by the static `running`. After a step GatherTouches turns contact manifolds into
 * touches between pieces, and TellTouches must follow it, since it takes a touch that was not seen
 * in that step as ended. A Piece is the link throughout: a shape leads to it, and it leads back to
 * its collider or static set.
 */
#include "engine/physics/world.h"

#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btManifoldResult.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>

#include <algorithm>

#include "engine/base/log.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/joint.h"
#include "engine/physics/static_set.h"

namespace engine {

// --- pairs -------------------------------------------------------------------------------------------------------

int& PairCache::CountOf(btBroadphaseProxy* proxy) {
  // btCollisionObject has three integers for its user; the second one counts here.
  struct Access : btCollisionObject {
    using btCollisionObject::m_userIndex2;
  };
  // The struct exists only to name the protected member; no object of that type is ever made. The
  // proxy's client object must be a btCollisionObject, which holds for what Insert and Bullet's
  // own addRigidBody put in.
  return static_cast<btCollisionObject*>(proxy->m_clientObject)->*&Access::m_userIndex2;
}

// The base class also returns a pair that was there before, and null when the filter refuses. The
// returned pointer therefore does not tell whether a pair is new, so the counts go up only when
// the cache has grown.
btBroadphasePair* PairCache::addOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b) {
  int before = getNumOverlappingPairs();
  btBroadphasePair* pair = btHashedOverlappingPairCache::addOverlappingPair(a, b);
  if (getNumOverlappingPairs() > before) ++CountOf(a), ++CountOf(b);
  return pair;
}

// The mirror of addOverlappingPair: asking for a pair that is not there leaves the cache as large
// as it was, and both counts as they were. Pairs taken out behind the back of this method would
// leave the counts too high.
void* PairCache::removeOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b, btDispatcher* dispatcher) {
  int before = getNumOverlappingPairs();
  void* data = btHashedOverlappingPairCache::removeOverlappingPair(a, b, dispatcher);
  if (getNumOverlappingPairs() < before) --CountOf(a), --CountOf(b);
  return data;
}

// The count spares a walk over all pairs for an object that has none, and ends the walk as soon as
// the last one is gone.
void PairCache::removeOverlappingPairsContainingProxy(btBroadphaseProxy* proxy, btDispatcher* dispatcher) {
  if (CountOf(proxy) == 0) return;
  auto* object = static_cast<btCollisionObject*>(proxy->m_clientObject);
  btBroadphasePairArray& all = getOverlappingPairArray();
  // Bullet fills the hole of a removed pair with the last pair of the array. Going backwards, that
  // one has been looked at already, so none is skipped.
  for (int i = all.size(); i-- > 0 && CountOf(proxy) > 0;) {
    // The array may have become shorter than the index if more than one pair went at once.
    if (i >= all.size()) continue;
    btBroadphaseProxy* a = all[i].m_pProxy0;
    btBroadphaseProxy* b = all[i].m_pProxy1;
    if (a != proxy && b != proxy) continue;
    // What rested on this object may be asleep and would hang in the air once it is gone. Objects
    // without contact response carried nothing, so nobody is woken for them.
    if (object->hasContactResponse()) {
      static_cast<btCollisionObject*>((a == proxy ? b : a)->m_clientObject)->activate();
    }
    removeOverlappingPair(a, b, dispatcher);
  }
}

// Leaves the pairs themselves in the cache and drops only the collision algorithms they hold,
// along with their contacts; the counts do not change. The base class goes through all pairs for
// it, hence the test.
void PairCache::cleanProxyFromPairs(btBroadphaseProxy* proxy, btDispatcher* dispatcher) {
  if (CountOf(proxy) > 0) btHashedOverlappingPairCache::cleanProxyFromPairs(proxy, dispatcher);
}

// None for an object of several pieces.
static const Piece* SolePieceOf(const btCollisionObject& object) {
  const btCollisionShape* shape = object.getCollisionShape();
  if (!shape->isCompound()) return PieceOf(shape);
  auto* compound = static_cast<const btCompoundShape*>(shape);
  return compound->getNumChildShapes() == 1 ? PieceOf(compound->getChildShape(0)) : nullptr;
}

// Without a trigger, one freely moving object is enough. Two that are static or kinematic pair up
// only if both are movers and at least one of them only reports contacts, and then only if their
// layers collide. A trigger needs a mover on either side and never meets a static set.
bool PairFilter::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
  auto* first = static_cast<const btCollisionObject*>(a->m_clientObject);
  auto* second = static_cast<const btCollisionObject*>(b->m_clientObject);
  int flags = first->getUserIndex() | second->getUserIndex();
  if (!(flags & kIsTrigger)) {
    if (!first->isStaticOrKinematicObject() || !second->isStaticOrKinematicObject()) return true;
    if (!(flags & kOnlyReports) || !(first->getUserIndex() & second->getUserIndex() & kIsMover)) return false;
    // The limbs of a crowd overlap each other by the hundred.
    const Piece *one = SolePieceOf(*first), *other = SolePieceOf(*second);
    return !one || !other || Physics::World::running->physics.DoLayersCollide(one->Layer(), other->Layer());
  }
  if ((flags & kIsStaticSet) || !(flags & kIsMover)) return false;
  // The user pointer is the body an object belongs to, so a trigger does not pair with its own
  // body or with another trigger of it. Null means no body, and two such objects are not taken for
  // parts of the same one.
  return !first->getUserPointer() || first->getUserPointer() != second->getUserPointer();
}

// After the swap a compound, if there is one, is in `a`. Its children are tried one at a time
// against the whole of `b`, which is taken apart in turn by the recursion, so two compounds of 3
// and 4 children take at most 12 tests. A shape without a piece counts as a possible touch, and a
// compound without children touches nothing.
static bool AnyPiecesMayTouch(const btCollisionShape* a, const btCollisionShape* b) {
  if (b->isCompound()) std::swap(a, b);
  if (!a->isCompound()) {
    const Piece *first = PieceOf(a), *second = PieceOf(b);
    return !first || !second || Physics::World::running->MayTouch(*first, *second);
  }
  auto* compound = static_cast<const btCompoundShape*>(a);
  for (int i = 0; i < compound->getNumChildShapes(); ++i) {
    if (AnyPiecesMayTouch(compound->getChildShape(i), b)) return true;
  }
  return false;
}

bool Dispatcher::needsCollision(const btCollisionObject* a, const btCollisionObject* b) {
  if (!btCollisionDispatcher::needsCollision(a, b)) return false;
  if ((a->getUserIndex() | b->getUserIndex()) & kIsPassive) return false;
  // A sweep asks only here, and then meets every piece of the other.
  if (a->getCcdMotionThreshold() > 0 || b->getCcdMotionThreshold() > 0)
    return AnyPiecesMayTouch(a->getCollisionShape(), b->getCollisionShape());
  // Two objects of one piece each are decided here. A shape that has no piece of its own is let
  // through, and for compounds ChildrenMayTouch then decides for each pair of children.
  const Piece* first = PieceOf(a->getCollisionShape());
  const Piece* second = PieceOf(b->getCollisionShape());
  return !first || !second || Physics::World::running->MayTouch(*first, *second);
}

namespace {

// The leaf shape behind a contact: for a mesh the wrapper holds one triangle, and its parent the mesh.
const Piece* LeafOf(const btCollisionObjectWrapper* wrapper) {
  for (; wrapper; wrapper = wrapper->m_parent) {
    if (const Piece* piece = PieceOf(wrapper->getCollisionShape())) return piece;
  }
  return nullptr;
}

// Bullet asks this for the children of a compound against another shape and for those of two
// compounds. A child without a piece is let through.
bool ChildrenMayTouch(const btCollisionShape* a, const btCollisionShape* b) {
  const Piece* first = PieceOf(a);
  const Piece* second = PieceOf(b);
  return !first || !second || Physics::World::running->MayTouch(*first, *second);
}

// A piece of a static set has no collider and gets the default material.
const PhysicMaterial& MaterialOf(const Piece* piece) {
  static const PhysicMaterial plain;
  return piece && piece->collider ? piece->collider->Material() : plain;
}

// A winning friction beats one that does not win, and of two winners the smaller counts; otherwise
// it is the mean. For 0.2 and 0.8 that gives 0.2 if the first wins or both do, 0.8 if only the
// second wins, and 0.5 if neither does.
float FrictionBetween(const PhysicMaterial& a, const PhysicMaterial& b) {
  if (a.frictionWins != b.frictionWins) return a.frictionWins ? a.friction : b.friction;
  return a.frictionWins ? std::min(a.friction, b.friction) : (a.friction + b.friction) * 0.5f;
}

// Each triangle is solid up to its own edges, so what slides over flat ground trips over the edge of the next one.
// Ground therefore only ever pushes along its face, also across the seam of two meshes; walls stay as they are.
// `side` is 1 when the contact's normal points away from the triangle, and -1 when towards it.
void SmoothOverGround(btManifoldPoint& point, const btCollisionObjectWrapper& wrapper, float side) {
  constexpr float kSteepestGround = 0.7f;  // cosine
  if (wrapper.getCollisionShape()->getShapeType() != TRIANGLE_SHAPE_PROXYTYPE) return;
  btVector3 face;
  static_cast<const btTriangleShape*>(wrapper.getCollisionShape())->calcNormal(face);
  face = wrapper.getWorldTransform().getBasis() * face;
  float agreement = face.dot(point.m_normalWorldOnB) * side;
  // Left alone are faces steeper than about 45 degrees or facing down, contacts that come from
  // behind the face, and those that already point along it. The negated comparison also turns away
  // a normal that is not a number.
  if (!(face.y() > kSteepestGround) || agreement < -kSteepestGround || agreement > 0.99999f) return;

  point.m_normalWorldOnB = face * side;
  // The depth was measured along the old normal, and only its share along the face remains. A
  // depth of -0.1 with an agreement of 0.6 becomes -0.06; a contact straight from the side becomes
  // 0 and no longer pushes anything out.
  point.m_distance1 *= std::max(agreement, 0.0f);
  btVector3 apart = point.m_normalWorldOnB * point.m_distance1;
  const btTransform& owner = wrapper.getCollisionObject()->getWorldTransform();
  // Only the point on the triangle is moved, and the one on the other object stays. The local
  // point has to follow, because Bullet works out the world points from the local ones when it
  // refreshes a manifold in later steps.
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
  // These indices are what PieceAt gets in GatherTouches to find the two pieces again. They are
  // the places of the pieces in their compound or set, not the triangle numbers that Bullet may
  // have put there.
  point.m_index0 = first ? first->index : 0;
  point.m_index1 = second ? second->index : 0;
  const PhysicMaterial &m = MaterialOf(first), &n = MaterialOf(second);
  // The friction of a btRigidBody is that of its first part only, so the values Bullet has
  // combined from the two objects are replaced by those of the pieces that really touch.
  point.m_combinedFriction = FrictionBetween(m, n);
  point.m_combinedRestitution = (m.bounciness + n.bounciness) * 0.5f;
  SmoothOverGround(point, *b, 1);
  SmoothOverGround(point, *a, -1);
  return true;
}

// For the contact that a swept body is about to make.
btScalar MeanFriction(const btCollisionObject* a, const btCollisionObject* b) {
  return (a->getFriction() + b->getFriction()) * 0.5f;
}
btScalar MeanBounce(const btCollisionObject* a, const btCollisionObject* b) {
  return (a->getRestitution() + b->getRestitution()) * 0.5f;
}

const Piece* PieceAt(const btCollisionObject* object, int index) {
  const btCollisionShape* shape = object->getCollisionShape();
  if (!shape->isCompound()) return PieceOf(shape);
  auto* compound = static_cast<const btCompoundShape*>(shape);
  // An index that belongs to no child is drawn to the nearest one. The compound must have at least
  // one child, or the upper limit would be -1.
  return PieceOf(compound->getChildShape(Clamp(index, 0, compound->getNumChildShapes() - 1)));
}

// From a node's space into that of a node above it.
btTransform PlaceWithin(const Node& node, const Node& above) {
  // `above` must be the node itself or stand above it, otherwise the walk runs off the top of the
  // tree.
  Vec3 position;
  Quat rotation;
  for (const Node* at = &node; at != &above; at = at->Parent()) {
    position = at->LocalPosition() + at->LocalRotation() * (at->LocalScale() * position);
    rotation = at->LocalRotation() * rotation;
  }
  // The body's transform carries no scale, so the scale of its node goes into the position. A node
  // at (1, 0, 0) directly below an unturned one of scale 2 ends up at (2, 0, 0).
  return ToBt(above.Scale() * position, rotation);
}

// How many bodies stand above it.
int DepthOf(const RigidBody& body) {
  // Bodies that are switched off count as well, unlike in FindBody; for the order it only matters
  // that a lower body gets a higher number.
  int depth = 0;
  for (const Node* node = body.GetNode().Parent(); node; node = node->Parent()) {
    depth += node->GetComponent<RigidBody>() != nullptr;
  }
  return depth;
}

// The volume of the bounding box and not of the shape, which is good enough to weigh parts against
// each other. The lower limit keeps the sum in Refresh above zero, which divides by it.
float VolumeOf(const btCollisionShape& shape) {
  btVector3 low, high;
  shape.getAabb(btTransform::getIdentity(), low, high);
  btVector3 size = high - low;
  return std::max(size.x() * size.y() * size.z(), 1e-9f);
}

}  // namespace

// --- the world ---------------------------------------------------------------------------------------------------

Physics::World* Physics::World::running = nullptr;

Physics::World::World(Physics& physics) : physics(physics) {
  running = this;
  pairs.setOverlapFilterCallback(&filter);
  // Bullet then refreshes the boxes of active objects only. Whatever moves a static or sleeping
  // object has to bring its box up to date itself, as Moved and the calls of updateSingleAabb do.
  dynamics.setForceUpdateAllAabbs(false);
  dynamics.setGravity(ToBt(physics.Gravity()));
  dynamics.getSolverInfo().m_solverMode |= SOLVER_USE_WARMSTARTING;
  // These hooks are globals of Bullet and not part of one world, so they find their world through
  // `running`, which is the one made last.
  gContactAddedCallback = OnContactAdded;
  gCalculateCombinedFrictionCallback = MeanFriction;
  gCalculateCombinedRestitutionCallback = MeanBounce;
  gCompoundChildShapePairCallback = ChildrenMayTouch;
  gCompoundCompoundChildShapePairCallback = ChildrenMayTouch;
}

Physics::World::~World() {
  // A newer world may have taken over in the meantime, and must stay the running one.
  if (running == this) running = nullptr;
}

// Symmetric: one side that avoids the other is enough. Layers are asked first, then the layers
// excluded by each side's body, then each collider's own list of ignored ones. With
// `_excludedLayers` at 8, which is bit 3, a body avoids whatever is on layer 3.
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

// The count has to be zero before the proxy exists, since creating it may already add pairs. Group
// 1 and mask -1 do not hold anything apart, as that is left to the filter callback.
void Physics::World::Insert(btCollisionObject& object) {
  btVector3 low, high;
  object.getCollisionShape()->getAabb(object.getWorldTransform(), low, high);
  object.setUserIndex2(0);
  object.setBroadphaseHandle(broadphase.createProxy(low, high, object.getCollisionShape()->getShapeType(),
                                                    &object, 1, -1, &dispatcher));
}

// Does nothing for an object that was not inserted or has been removed already. The algorithms go
// first while both objects of a pair still exist, then the proxy goes with its pairs.
void Physics::World::Remove(btCollisionObject& object) {
  btBroadphaseProxy* proxy = object.getBroadphaseHandle();
  if (!proxy) return;
  pairs.cleanProxyFromPairs(proxy, &dispatcher);
  broadphase.destroyProxy(proxy, &dispatcher);
  object.setBroadphaseHandle(nullptr);
}

// To be called after the transform or shape of an inserted object has changed; the object must
// have a proxy. Sleepers that touch a static object are woken before its box moves, because
// afterwards the pairs that lead to them may be gone.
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

// --- colliders ---------------------------------------------------------------------------------------------------

// Also one that is about to be switched on with its node.
RigidBody* Physics::World::FindBody(const Collider& collider) {
  const Node& own = collider.GetNode();
  for (const Node* node = &own; node; node = node->Parent()) {
    auto* body = node->GetComponent<RigidBody>();
    if (body && body->IsEnabled() && node->IsActive()) return body;
  }
  return nullptr;
}

// The offset is reset first because BuildShape is handed the solid and may set another one. The
// shape's user pointer leads to the piece inside the solid, so the two must live equally long.
void Physics::World::Build(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  solid.scale = collider.GetNode().Scale();
  solid.offset.setIdentity();
  collider.BuildShape(solid, solid.scale);
  solid.piece.collider = &collider;
  solid.shape->setUserPointer(&solid.piece);
}

void Physics::World::Reshape(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  // The old shape has to outlive this call: until the new one is set, the collision object or the
  // body's compound still points to it.
  std::unique_ptr<btCollisionShape> old = std::move(solid.shape);
  Build(collider);
  if (solid.object) {
    solid.object->setCollisionShape(solid.shape.get());
    // Bullet chose the algorithms of the existing pairs by the old type of shape, so they have to
    // be made anew.
    pairs.cleanProxyFromPairs(solid.object->getBroadphaseHandle(), &dispatcher);
    const Node& node = collider.GetNode();
    solid.object->setWorldTransform(solid.Place(collider._body
                                                    ? collider._body->_solid->NodePlace() * solid.inBody
                                                    : ToBt(node.Position(), node.Rotation())));
    Moved(*solid.object);
  } else {
    // Without an object of its own the collider is a solid part of a body. Noting that body for
    // later would not do, as the old shape is deleted on return.
    Refresh(*collider._body);
  }
}

void Physics::World::Attach(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  // The shape outlives Detach and is used again as long as the scale is exactly the same.
  if (!solid.shape || !(solid.scale == collider.GetNode().Scale())) Build(collider);
  bool isCapsule = dynamic_cast<CharacterCapsule*>(&collider) != nullptr;
  // A character capsule always stands for itself, even below a node with a body.
  collider._body = isCapsule ? nullptr : FindBody(collider);
  solid.isInWorld = true;
  if (RigidBody* body = collider._body) {
    solid.inBody = PlaceWithin(collider.GetNode(), body->GetNode());
    body->_colliders.push_back(&collider);
    if (!collider._isTrigger) {
      // A solid part gets no collision object, since its shape goes into that of the body. The
      // rebuild waits for SyncNow, so adding ten colliders in a row costs one Refresh; a body not
      // yet in the world is refreshed when it is attached.
      body->_solid->isStale = true;
      if (body->_solid->isInWorld) Note(*body);
      return;
    }
  }
  solid.object = std::make_unique<btCollisionObject>();
  btCollisionObject& object = *solid.object;
  object.setCollisionShape(solid.shape.get());
  object.setFriction(collider._material.friction);
  object.setRestitution(collider._material.bounciness);
  int flags = collider._isTrigger ? kIsTrigger : 0;
  // A trigger of a body counts as a mover, which lets it pass the filter against things that stand
  // still. One without a body meets only movers.
  if (collider._body || isCapsule) flags |= kIsMover;
  if (isCapsule) flags |= kIsCapsule;
  object.setUserIndex(flags);
  object.setUserPointer(collider._body);
  if (collider._isTrigger) {
    object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_NO_CONTACT_RESPONSE);
  } else if (isCapsule) {
    object.setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
  } else {
    object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT);
    object.forceActivationState(ISLAND_SLEEPING);
  }
  if (collider._body) {
    object.setWorldTransform(solid.Place(collider._body->_solid->NodePlace() * solid.inBody));
  } else {
    object.setWorldTransform(solid.Place(ToBt(collider.GetNode().Position(), collider.GetNode().Rotation())));
  }
  Insert(object);
}

void Physics::World::Detach(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  if (!solid.isInWorld) return;
  solid.isInWorld = false;
  // The list holds plain pointers, so the collider must leave it before it can be destroyed.
  if (solid.isMoved) std::erase(movedColliders, &collider), solid.isMoved = false;
  // Its touches vanish without anybody being told that they ended. They point to the piece, which
  // may not live much longer.
  if (solid.touches > 0) Forget(solid.piece);
  if (solid.object) Remove(*solid.object), solid.object.reset();
  if (RigidBody* body = collider._body) {
    std::erase(body->_colliders, &collider);
    if (!collider._isTrigger) {
      body->_solid->isStale = true;
      // The shape may be deleted before the next step.
      if (body->_solid->isInWorld) Refresh(*body);
    }
    collider._body = nullptr;
  }
}

void Physics::World::Note(Collider& collider) {
  // The flag says that the collider is in the list, so it is there once at most however often its
  // node moves.
  if (collider._solid->isMoved || !collider._solid->isInWorld) return;
  collider._solid->isMoved = true;
  movedColliders.push_back(&collider);
}

void Physics::World::Note(RigidBody& body) {
  // As with colliders, listed once at most; Detach takes it out again.
  if (body._solid->isListed || !body._solid->isInWorld) return;
  body._solid->isListed = true;
  changedBodies.push_back(&body);
}

// Its node has moved.
void Physics::World::Place(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  const Node& node = collider.GetNode();
  bool isCapsule = solid.object && (solid.object->getUserIndex() & kIsCapsule);
  // A move can also mean a new parent, and with it another body. Capsules are left out because
  // they have no body even where FindBody would find one, and would be attached anew with each
  // move.
  if (!isCapsule && FindBody(collider) != collider._body) {
    Detach(collider);
    Attach(collider);
    return;
  }
  // Compares squares, so 1e-8 allows a deviation of one part in ten thousand: at a scale of length
  // 1 anything up to 0.0001 counts as rounding and not as a reason for a new shape.
  if ((node.Scale() - solid.scale).SqrLength() > 1e-8f * solid.scale.SqrLength()) {
    Reshape(collider);
    return;
  }
  if (RigidBody* body = collider._body) {
    btTransform inBody = PlaceWithin(node, body->GetNode());
    // The node moved only along with its body, which takes its parts with it and places its
    // triggers in PlaceTriggers.
    if (inBody == solid.inBody) return;
    solid.inBody = inBody;
    if (!collider._isTrigger) {
      if (MoveWithinBody(collider)) return;
      body->_solid->isStale = true;
      Note(*body);
      return;
    }
    solid.object->setWorldTransform(solid.Place(body->_solid->NodePlace() * inBody));
  } else {
    solid.object->setWorldTransform(solid.Place(ToBt(node.Position(), node.Rotation())));
  }
  Moved(*solid.object);
}

// The short way for an animated part: moves one child of the compound instead of rebuilding the
// body. It works only while the centre of mass need not follow the parts, that is when it was
// given or the body is kinematic. On false nothing has changed, and the caller marks the body as
// stale.
bool Physics::World::MoveWithinBody(Collider& collider) {
  RigidBody::Solid& body = *collider._body->_solid;
  Collider::Solid& solid = *collider._solid;
  bool keepsItsCenter = body.hasCenter || collider._body->_isKinematic;
  if (!keepsItsCenter || body.isStale || !body.isInWorld || !body.compound) return false;
  // The index may stem from an earlier compound, so the child in that place must really be this
  // collider's shape.
  int index = solid.piece.index;
  if (index >= body.compound->getNumChildShapes() || body.compound->getChildShape(index) != solid.shape.get())
    return false;
  // Children of the compound are placed relative to the centre of mass, not to the node.
  btTransform toCenter(btQuaternion::getIdentity(), -body.center);
  body.compound->updateChildTransform(index, toCenter * solid.Place(solid.inBody));
  dynamics.updateSingleAabb(&body.body);
  return true;
}

// Works off both lists until they are empty. Bodies come first, because Place puts a trigger where
// its body is by then.
void Physics::World::SyncNow() {
  // A collider may add its body to the list and the other way round.
  while (!movedColliders.empty() || !changedBodies.empty()) {
    while (!changedBodies.empty()) {
      RigidBody* body = changedBodies.back();
      // Taken out and unmarked before the work begins, so that the work itself can list the body
      // again.
      changedBodies.pop_back();
      RigidBody::Solid& solid = *body->_solid;
      solid.isListed = false;
      if (solid.isMoved) Teleport(*body);
      if (solid.isStale) Refresh(*body);
    }
    while (!movedColliders.empty()) {
      Collider* collider = movedColliders.back();
      movedColliders.pop_back();
      collider->_solid->isMoved = false;
      Place(*collider);
    }
  }
}

// --- bodies ------------------------------------------------------------------------------------------------------

void Physics::World::Attach(RigidBody& body) {
  RigidBody::Solid& solid = *body._solid;
  Node& node = body.GetNode();
  // With all three poses equal there is nothing to blend from wherever the body was when it was
  // last in the world.
  solid.current = solid.previous = solid.shown = {node.Position(), node.Rotation()};
  solid.isMoved = solid.isBetween = solid.isSmooth = solid.hasTarget = false;
  btTransform place = ToBt(solid.current.position, solid.current.rotation);
  // Bullet's origin of a body is its centre of mass. For an unturned node at (0, 1, 0) and a
  // centre of (0, 0.5, 0) it lies at (0, 1.5, 0).
  place.setOrigin(place * solid.center);
  solid.body.setWorldTransform(place);
  solid.body.setInterpolationWorldTransform(place);
  solid.body.clearForces();
  solid.body.setLinearVelocity({0, 0, 0});
  solid.body.setAngularVelocity({0, 0, 0});
  bodies.push_back(&body);
  isOrdered = false;
  // Colliders that stood alone until now, or belonged to a body above.
  node.Visit([&](const Node& below) {
    if (!below.IsActive()) return false;
    if (&below != &node) {
      // Below another enabled body the colliders belong to that one, so the visit does not go
      // deeper there.
      auto* other = below.GetComponent<RigidBody>();
      if (other && other->IsEnabled()) return false;
    }
    for (auto& component : below.Components()) {
      auto* collider = dynamic_cast<Collider*>(component.get());
      if (!collider || !collider->_solid->isInWorld || collider->_body == &body) continue;
      if (collider->_solid->object && (collider->_solid->object->getUserIndex() & kIsCapsule)) continue;
      // Attaching looks for the nearest body again and now finds this one; what hung on a body
      // above is taken from it on the way.
      Detach(*collider);
      Attach(*collider);
    }
    return true;
  });
  // Shape and mass have to be set before Bullet gets the body. As `isInWorld` is still false,
  // Refresh leaves the joints alone, and they are rebuilt once at the end when the body can be
  // used.
  solid.isStale = true;
  Refresh(body);
  PlaceTriggers(body);
  solid.body.forceActivationState(ACTIVE_TAG);
  solid.body.setDeactivationTime(0);
  dynamics.addRigidBody(&solid.body, 1, -1);
  solid.isInWorld = true;
  ApplyDamping(body);
  // Goes through a copy, since a joint that is rebuilt may change the list of the body.
  for (Joint* joint : std::vector<Joint*>(solid.joints)) joint->Rebuild();
}

void Physics::World::Detach(RigidBody& body) {
  RigidBody::Solid& solid = *body._solid;
  if (!solid.isInWorld) return;
  // Cleared first, so that detaching the colliders below does not refresh a body that is on its
  // way out, and the joints already find it gone.
  solid.isInWorld = false;
  if (solid.isListed) std::erase(changedBodies, &body), solid.isListed = false;
  // Joints have to let go before the body leaves the dynamics world.
  for (Joint* joint : std::vector<Joint*>(solid.joints)) joint->Rebuild();
  dynamics.removeRigidBody(&solid.body);
  std::erase(bodies, &body);
  // A copy, because Detach erases each collider from the original.
  std::vector<Collider*> colliders = body._colliders;
  for (Collider* collider : colliders) {
    Detach(*collider);
    // If only the body was switched off, its colliders stay: they join a body further up or stand
    // alone as static ones.
    if (body.GetNode().IsActive()) Attach(*collider);
  }
}

// Builds shape, centre of mass, inertia, flags and factors anew from the colliders and settings of
// the body. Works in and out of the world, and leaves the node where it is.
void Physics::World::Refresh(RigidBody& body) {
  RigidBody::Solid& solid = *body._solid;
  solid.isStale = false;
  btTransform node = solid.NodePlace();

  std::vector<Collider*> parts;
  for (Collider* collider : body._colliders) {
    if (collider->_isTrigger) continue;
    // Bullet cannot collide meshes that move freely with one another and has no proper inertia for
    // them.
    if (collider->_solid->shape->isConcave() && !body._isKinematic) {
      log::Warning("\"{}\" moves freely, so its mesh collider is left out: give it convex ones.",
                   body.GetNode().name);
      continue;
    }
    parts.push_back(collider);
  }
  // The mean of the origins of the parts, weighted by volume. A part of volume 1 at x = 0 and one
  // of volume 3 at x = 4 give x = 3.
  if (!solid.hasCenter) {
    btVector3 sum(0, 0, 0);
    float volume = 0;
    for (Collider* part : parts) {
      float own = VolumeOf(*part->_solid->shape);
      sum += part->_solid->Place(part->_solid->inBody).getOrigin() * own;
      volume += own;
    }
    solid.center = volume > 0 ? sum / volume : btVector3(0, 0, 0);
  }

  btCollisionShape* shape = &solid.nothing;
  btTransform toCenter(btQuaternion::getIdentity(), -solid.center);
  std::unique_ptr<btCompoundShape> compound;
  // A single part that sits unturned on the centre of mass needs no compound around it, which
  // makes its contacts cheaper. The quaternion's w may be near 1 or -1, as both mean no turn.
  if (parts.size() == 1) {
    btTransform place = toCenter * parts[0]->_solid->Place(parts[0]->_solid->inBody);
    if (place.getOrigin().length2() < 1e-10f && std::fabs(place.getRotation().w()) > 1 - 1e-7f) {
      shape = parts[0]->_solid->shape.get();
    }
  }
  if (!parts.empty() && shape == &solid.nothing) {
    compound = std::make_unique<btCompoundShape>(true, int(parts.size()));
    for (Collider* part : parts) {
      // The index must equal the place in the compound: contacts carry it, and PieceAt and
      // MoveWithinBody look up the child by it.
      part->_solid->piece.index = compound->getNumChildShapes();
      compound->addChildShape(toCenter * part->_solid->Place(part->_solid->inBody),
                              part->_solid->shape.get());
    }
    shape = compound.get();
  }

  // The sum of the parts, each by its share of the volume.
  btVector3 inertia(0, 0, 0);
  float volume = 0;
  for (Collider* part : parts) volume += VolumeOf(*part->_solid->shape);
  for (Collider* part : parts) {
    float mass = body._mass * VolumeOf(*part->_solid->shape) / volume;
    btVector3 own(0, 0, 0);
    if (part->_solid->shape->isConcave()) continue;
    part->_solid->shape->calculateLocalInertia(mass, own);
    btTransform place = toCenter * part->_solid->Place(part->_solid->inBody);
    const btMatrix3x3& turn = place.getBasis();
    btVector3 at = place.getOrigin();
    // Turns the part's own inertia into the axes of the body and adds what its distance from the
    // centre contributes. A mass of 2 at (3, 0, 0) adds nothing about x and 18 about y and z. Only
    // the diagonal is kept, as Bullet takes no more.
    for (int axis = 0; axis < 3; ++axis) {
      btVector3 row = turn.getRow(axis);
      inertia[axis] +=
          row.x() * row.x() * own.x() + row.y() * row.y() * own.y() + row.z() * row.z() * own.z();
      inertia[axis] += mass * (at.length2() - at[axis] * at[axis]);
    }
  }
  for (int axis = 0; axis < 3; ++axis) {
    // Bullet takes an inertia of zero for one that can't be turned at all, so no axis may be left
    // at zero.
    if (!(inertia[axis] > 1e-9f)) inertia[axis] = parts.empty() ? 1.0f : 1e-6f;
  }
  solid.inertia = solid.hasInertia ? solid.ownInertia : inertia;

  btRigidBody& object = solid.body;
  // The algorithms of the pairs were made for the old shape, which is about to go.
  if (object.getBroadphaseHandle()) pairs.cleanProxyFromPairs(object.getBroadphaseHandle(), &dispatcher);
  object.setCollisionShape(shape);
  // Only now may the old compound be deleted, as the object pointed to it until the line before.
  solid.compound = std::move(compound);
  if (!parts.empty()) {
    // Used for contacts of swept bodies, by MeanFriction and MeanBounce; ordinary contacts get the
    // material of the piece that touches.
    object.setFriction(parts[0]->_material.friction);
    object.setRestitution(parts[0]->_material.bounciness);
  }
  // Has to come before the flags are read: with a mass of zero Bullet marks the object as static,
  // and that mark is taken off again below so that a kinematic body is only kinematic.
  object.setMassProps(body._isKinematic ? 0 : body._mass,
                      body._isKinematic ? btVector3(0, 0, 0) : solid.inertia);
  int flags = object.getCollisionFlags() &
              ~(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_KINEMATIC_OBJECT |
                btCollisionObject::CF_NO_CONTACT_RESPONSE);
  if (body._isKinematic) flags |= btCollisionObject::CF_KINEMATIC_OBJECT;
  if (parts.empty() || body._onlyReportsContacts) flags |= btCollisionObject::CF_NO_CONTACT_RESPONSE;
  // Bullet calls OnContactAdded only if one of the two objects has this flag.
  object.setCollisionFlags(flags | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
  object.setUserIndex(kIsMover | (body._detectsCollisions ? 0 : kIsPassive) |
                      (body._onlyReportsContacts ? kOnlyReports : 0));
  object.setUserPointer(&body);
  // The lowest three bits of the constraints freeze movement along x, y and z, the next three
  // turning about them. Dividing by 8 shifts the latter down: 18 gives 2 both ways, so y is frozen
  // for movement and for turning.
  auto free = [&](int first) {
    int frozen = int(body._constraints) / first;
    return btVector3(frozen & 1 ? 0.0f : 1.0f, frozen & 2 ? 0.0f : 1.0f, frozen & 4 ? 0.0f : 1.0f);
  };
  object.setLinearFactor(free(1));
  object.setAngularFactor(free(8));
  if (body._isContinuous && !parts.empty()) {
    btVector3 low, high;
    shape->getAabb(btTransform::getIdentity(), low, high);
    btVector3 size = high - low;
    // Sweeping begins when a body covers more than half its thinnest side in one step. A box of 1
    // by 0.2 by 1 gets a threshold of 0.1 and a sphere of radius 0.06, which fits inside it.
    float least = size[size.minAxis()] * 0.5f;
    object.setCcdMotionThreshold(least);
    object.setCcdSweptSphereRadius(least * 0.6f);
  } else {
    object.setCcdMotionThreshold(0);
  }
  // The node stays where it is, whatever became of the centre of mass.
  btTransform place(node.getBasis(), node * solid.center);
  // Joints hold on to a body relative to its centre of mass, so they are rebuilt when that has
  // shifted.
  if (!(place == object.getWorldTransform())) {
    object.setWorldTransform(place);
    object.setInterpolationWorldTransform(place);
    if (solid.isInWorld) {
      for (Joint* joint : std::vector<Joint*>(solid.joints)) joint->Rebuild();
    }
  }
  object.updateInertiaTensor();
  if (object.getBroadphaseHandle()) dynamics.updateSingleAabb(&object);
}

void Physics::World::ApplyDamping(RigidBody& body) {
  // Bullet takes the share lost in a second, and the square root of it for half a second; ours is a rate.
  auto share = [&](float drag) { return 1 - std::pow(std::max(0.0f, 1 - drag * step), 1 / step); };
  body._solid->body.setDamping(share(body._drag), share(body._angularDrag));
}

// The node was moved by somebody else.
void Physics::World::Teleport(RigidBody& body) {
  RigidBody::Solid& solid = *body._solid;
  solid.isMoved = false;
  Node& node = body.GetNode();
  Pose pose{node.Position(), node.Rotation()};
  if (solid.isBetween) {
    // Only half of the pose may have been set: the other half still shows the moment between two steps.
    if ((pose.position - solid.shown.position).SqrLength() < 1e-10f) pose.position = solid.current.position;
    if (std::fabs(Quat::Dot(pose.rotation, solid.shown.rotation)) > 1 - 1e-7f)
      pose.rotation = solid.current.rotation;
  }
  // Measured before the current pose is overwritten by the new one.
  float jump = (pose.position - solid.current.position).Length();
  solid.current = solid.previous = pose;
  solid.hasTarget = solid.isBetween = solid.isSmooth = false;
  btTransform place = ToBt(pose.position, pose.rotation);
  place.setOrigin(place * solid.center);
  solid.body.setWorldTransform(place);
  // A kinematic body that is carried on by its node takes along what it touches; a far jump pushes nothing.
  if (!body._isKinematic || jump > 2) solid.body.setInterpolationWorldTransform(place);
  // A sleeping body would otherwise stay at its new place without falling, and its box would not
  // be refreshed by Bullet.
  solid.body.activate(true);
  dynamics.updateSingleAabb(&solid.body);
  PlaceTriggers(body);
  // The node may have been hung below another one, which changes how many bodies stand above it.
  if (DepthOf(body) != solid.depth) isOrdered = false;
}

// Triggers have collision objects of their own and are not in the body's compound, so they have to
// be carried along by hand.
void Physics::World::PlaceTriggers(RigidBody& body) {
  for (Collider* collider : body._colliders) {
    if (!collider->_isTrigger) continue;
    Collider::Solid& solid = *collider->_solid;
    solid.object->setWorldTransform(solid.Place(body._solid->NodePlace() * solid.inBody));
    Moved(*solid.object);
  }
}

// Writes a pose of the simulation to the node. What is kept in `shown` is read back from the node
// and not copied from `pose`, so that Teleport compares like with like when it asks which half
// somebody else has changed.
void Physics::World::ShowPose(RigidBody& body, const Pose& pose, bool isBetween) {
  RigidBody::Solid& solid = *body._solid;
  Node& node = body.GetNode();
  writing = &body;
  node.SetPose(pose.position, pose.rotation);
  // Reading makes sure that the next move of a node is noticed.
  solid.shown = {node.Position(), node.Rotation()};
  for (Collider* collider : body._colliders) collider->GetNode().Position();
  writing = nullptr;
  solid.isBetween = isBetween;
}

// A node moves along with the one above it, so bodies further up have to come first. Stable, so
// that bodies of equal depth keep their order.
void Physics::World::OrderBodies() {
  isOrdered = true;
  for (RigidBody* body : bodies) body->_solid->depth = DepthOf(*body);
  std::stable_sort(bodies.begin(), bodies.end(),
                   [](RigidBody* a, RigidBody* b) { return a->_solid->depth < b->_solid->depth; });
}

// --- touches -----------------------------------------------------------------------------------------------------

Found Physics::World::Describe(const Piece& piece) {
  Found found;
  found.layer = piece.Layer();
  found.tag = piece.tag;
  if (piece.collider) {
    found.collider = piece.collider;
    // A collider with a body is described by the node of the body, not by its own.
    found.body = piece.collider->AttachedBody();
    found.node = found.body ? &found.body->GetNode() : &piece.collider->GetNode();
  } else if (piece.set) {
    // Pieces of a set have no collider, so the set provides one that stands in for them.
    found.collider = &piece.set->StandInFor(piece.index);
    found.node = piece.set->node ? piece.set->node.Get() : &found.collider->GetNode();
  }
  return found;
}

void Physics::World::Forget(const Piece& piece) {
  Forget([&](const Piece* side) { return side == &piece; });
}
// Also lowers the count of a collider on the other side of such a touch, though that collider
// itself remains.
void Physics::World::Forget(const StaticSet& set) {
  Forget([&](const Piece* side) { return side->set == &set; });
}

// `touches` of a solid is the number of entries in the list that name it, so both sides are
// lowered with each entry that goes. Nobody is told about the end of these touches.
template <class Test>
void Physics::World::Forget(Test test) {
  std::erase_if(touches, [&](const Touch& touch) {
    if (!test(touch.a) && !test(touch.b)) return false;
    for (const Piece* side : {touch.a, touch.b}) {
      if (side->collider) --side->collider->_solid->touches;
    }
    return true;
  });
}

// Brings the list of touches up to date from Bullet's manifolds. A touch found again gets the
// number of this step in `seen`, and one that keeps an older number has ended. Points are gathered
// in one array for all touches, which only holds until the next call.
void Physics::World::GatherTouches() {
  ++steps;
  points.clear();
  // Where the touch of two pieces stands in the list.
  auto key = [](const Piece* a, const Piece* b) {
    return uint64_t(reinterpret_cast<uintptr_t>(a)) * 0x9E3779B97F4A7C15u ^
           uint64_t(reinterpret_cast<uintptr_t>(b));
  };
  // Holds places in the list and not pointers, because the list may move in memory as it grows.
  // Different pairs may share a key, so the pieces themselves are compared after the lookup.
  std::unordered_multimap<uint64_t, size_t> known;
  for (size_t i = 0; i < touches.size(); ++i) known.emplace(key(touches[i].a, touches[i].b), i);

  constexpr unsigned kContacts = Component::kContact | Component::kContactStay;
  constexpr unsigned kTriggers = Component::kTrigger | Component::kTriggerStay;
  // Must match whom TellTouches calls: a trigger reaches the node of the collider and that of its
  // body, a contact only the body's node if there is one.
  auto uses = [](const Piece& piece, bool isTrigger) {
    if (!piece.collider) return 0u;
    RigidBody* body = piece.collider->_body;
    unsigned own = piece.collider->GetNode()._uses, ofBody = body ? body->GetNode()._uses : 0u;
    return isTrigger ? own | ofBody : body ? ofBody : own;
  };

  for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
    btPersistentManifold* manifold = dispatcher.getManifoldByIndexInternal(i);
    int count = manifold->getNumContacts();
    if (count == 0) continue;
    const btCollisionObject* first = manifold->getBody0();
    const btCollisionObject* second = manifold->getBody1();
    bool isTrigger = (first->getUserIndex() | second->getUserIndex()) & kIsTrigger;
    // One bit for each point that has been dealt with. If points 0 and 2 belong to the same two
    // pieces, the round for 0 leaves it at 5, so 2 is passed over later, and 1 starts a touch of
    // its own.
    unsigned done = 0;
    for (int p = 0; p < count; ++p) {
      if (done >> p & 1) continue;
      const btManifoldPoint& point = manifold->getContactPoint(p);
      const Piece* a = PieceAt(first, point.m_index0);
      const Piece* b = PieceAt(second, point.m_index1);
      if (!a || !b) continue;
      // Touches that no component of either side listens to are not recorded at all.
      if (!((uses(*a, isTrigger) | uses(*b, isTrigger)) & (isTrigger ? kTriggers : kContacts))) continue;

      Touch touch{};
      touch.a = a, touch.b = b, touch.isTrigger = isTrigger;
      touch.firstPoint = int(points.size());
      bool isClose = false;
      for (int q = p; q < count; ++q) {
        const btManifoldPoint& other = manifold->getContactPoint(q);
        if (PieceAt(first, other.m_index0) != a || PieceAt(second, other.m_index1) != b) continue;
        done |= 1u << q;
        // A manifold also keeps points with a small gap. A touch begins only with a point that
        // really meets or pushes, but goes on as long as there are points, so it doesn't flicker
        // on and off at the edge.
        isClose |= other.getDistance() <= 0 || other.getAppliedImpulse() > 0;
        if (isTrigger) continue;
        Vec3 normal = FromBt(other.m_normalWorldOnB);
        points.push_back({FromBt(other.getPositionWorldOnB()), normal, other.getAppliedImpulse()});
        // Bullet's normal points from the second object to the first, so the sum is the push on
        // `a`.
        touch.impulse += normal * other.getAppliedImpulse();
      }
      touch.points = int(points.size()) - touch.firstPoint;
      touch.seen = steps;

      Touch* old = nullptr;
      for (auto [at, end] = known.equal_range(key(a, b)); at != end; ++at) {
        Touch& candidate = touches[at->second];
        if (candidate.a == a && candidate.b == b) old = &candidate;
      }
      if (!old && !isClose) continue;
      auto velocity = [](const Piece& piece) {
        return piece.collider && piece.collider->_body ? piece.collider->_body->_solid->velocityBefore
                                                       : Vec3();
      };
      touch.relativeVelocity = velocity(*b) - velocity(*a);
      if (old) {
        touch.isNew =
            old->seen == steps ? old->isNew : false;  // a mesh and a body may share several manifolds
        // The first manifold of the step wins: its points and velocity stay, and the points of
        // later ones are not used.
        if (old->seen == steps) continue;
        *old = touch;
      } else {
        // Entered at once, so that another manifold of the same two pieces finds it within this
        // step.
        known.emplace(key(a, b), touches.size());
        for (const Piece* side : {a, b}) {
          if (side->collider) ++side->collider->_solid->touches;
        }
        touches.push_back(touch);
      }
    }
  }
}

namespace {
struct Notice {
  // Kept as references that can be asked whether the collider still lives. They are empty for
  // pieces of a static set.
  Ref<Collider> a, b;
  Found foundA, foundB;
  bool isTrigger, isNew, isOver;
  std::vector<ContactPoint> points;  // towards a
  Vec3 relativeVelocity, impulse;
};
}  // namespace

// Copies everything into notices before the first call, because a component may switch off or
// destroy colliders, and that changes the list of touches through Detach and Forget.
void Physics::World::TellTouches() {
  if (touches.empty()) return;
  std::vector<Notice> notices;
  for (Touch& touch : touches) {
    bool isOver = touch.seen != steps;
    notices.push_back({touch.a->collider,
                       touch.b->collider,
                       Describe(*touch.a),
                       Describe(*touch.b),
                       touch.isTrigger,
                       touch.isNew,
                       isOver,
                       {},
                       touch.relativeVelocity,
                       touch.impulse});
    if (!isOver) {
      // Copied out of the common array, as it may be filled anew before all notices are told.
      notices.back().points.assign(points.begin() + touch.firstPoint,
                                   points.begin() + touch.firstPoint + touch.points);
      continue;
    }
    // The entry is erased below, so the counts of both sides go down here, as they do in Forget.
    for (const Piece* side : {touch.a, touch.b}) {
      if (side->collider) --side->collider->_solid->touches;
    }
  }
  std::erase_if(touches, [&](const Touch& touch) { return touch.seen != steps; });

  // From here on anything may be switched off or destroyed.
  auto tell = [](Node& node, unsigned use, auto call) {
    auto& components = node.Components();
    // By index and with the size asked each time, since a call may add components to the node.
    for (size_t i = 0; i < components.size(); ++i) {
      Component& component = *components[i];
      if ((component._uses & use) && component._active) Guard(node.name, [&] { call(component); });
    }
  };
  // An empty reference never had a collider and is not gone; one that had a collider is gone when
  // that is destroyed or inactive.
  auto isGone = [](const Ref<Collider>& ref) {
    return !ref.IsEmpty() && !(ref.IsAlive() && ref->IsActive());
  };
  for (Notice& notice : notices) {
    for (int side = 0; side < 2; ++side) {
      // Asked again for the second side, because the call to the first may have destroyed either
      // collider.
      if (isGone(notice.a) || isGone(notice.b)) break;
      Collider* own = (side ? notice.b : notice.a).Get();
      Collider* other = (side ? notice.a : notice.b).Get();
      if (!own) continue;
      if (notice.isTrigger) {
        if (!other) continue;
        // Beginning and end share one flag, and only staying has its own.
        unsigned use = notice.isNew || notice.isOver ? Component::kTrigger : Component::kTriggerStay;
        auto call = [&](Component& component) {
          if (notice.isOver) {
            component.OnTriggerExit(*other);
          } else if (notice.isNew) {
            component.OnTriggerEnter(*other);
          } else {
            component.OnTriggerStay(*other);
          }
        };
        Node& node = own->GetNode();
        RigidBody* body = own->AttachedBody();
        tell(node, use, call);
        // The body's node hears it as well, but not twice when the collider sits on the same node.
        if (body && &body->GetNode() != &node) tell(body->GetNode(), use, call);
        continue;
      }
      Contact contact;
      contact.collider = own;
      contact.other = side ? notice.foundA : notice.foundB;
      contact.relativeVelocity = side ? -notice.relativeVelocity : notice.relativeVelocity;
      contact.impulse = side ? -notice.impulse : notice.impulse;
      if (side) {
        // Each side gets normals, impulse and velocity as seen from itself. Turning the normals in
        // place is fine because the second side is the last to use them.
        for (ContactPoint& point : notice.points) point.normal = -point.normal;
      }
      contact.points = notice.points;
      unsigned use = notice.isNew || notice.isOver ? Component::kContact : Component::kContactStay;
      RigidBody* body = own->AttachedBody();
      tell(body ? body->GetNode() : own->GetNode(), use, [&](Component& component) {
        if (notice.isOver) {
          component.OnContactExit(contact);
        } else if (notice.isNew) {
          component.OnContactEnter(contact);
        } else {
          component.OnContactStay(contact);
        }
      });
    }
  }
}

}  // namespace engine
