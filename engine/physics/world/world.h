#pragma once
// What the parts of physics share behind their headers. For the .cpp files of engine/physics only.

#include <btBulletDynamicsCommon.h>

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/world/box_on_ground.h"
#include "engine/physics/world/geometry.h"
#include "engine/scene/node.h"

namespace engine {

class StaticSet;

constexpr float kSteepestGround = 0.7f;  // the height of the normal: steeper ones are walls

// Stands behind every leaf shape (btCollisionShape::getUserPointer): whose it is.
struct Piece {
  Collider* collider = nullptr;  // or a piece of a static set:
  StaticSet* set = nullptr;
  int layer = 0;
  uint32_t tag = 0;
  int index = 0;          // within its body's compound, or within its set
  Ref<Collider> standIn;  // of a static piece that has been found
  Collider* AsCollider() const { return collider ? collider : standIn.Get(); }
  int Layer() const { return collider ? collider->GetNode().layer : layer; }
};

// btCollisionObject::getUserIndex.
enum ObjectFlags : int {
  kIsTrigger = 1,
  kIsMover = 2,
  kIsStaticSet = 4,
  kIsPassive = 8,
  kIsCapsule = 16,
  kOnlyReports = 32
};

struct Collider::Solid {
  Piece piece;
  std::unique_ptr<btCollisionShape> shape;
  btTransform offset = btTransform::getIdentity();  // of the shape in the node's space, scaled
  Vec3 scale;                                       // for which it was built
  btTransform inBody = btTransform::getIdentity();  // of the node in the body's node
  std::unique_ptr<btCollisionObject> object;        // without a body, for triggers and for capsules
  std::vector<Collider*> ignored;
  int touches = 0;
  bool isMoved = false, isInWorld = false;
  btTransform Place(const btTransform& node) const { return node * offset; }
};

struct RigidBody::Solid {
  explicit Solid(const btRigidBody::btRigidBodyConstructionInfo& info) : body(info) {}
  btRigidBody body;  // its origin is the centre of mass
  std::unique_ptr<btCompoundShape> compound;
  btVector3 center{0, 0, 0}, ownInertia{0, 0, 0}, inertia{1, 1, 1};
  bool hasCenter = false, hasInertia = false;
  // Of the node. `previous` and `current` are the last two steps'.
  Pose previous, current, shown, target;
  bool hasTarget = false, isStale = true, isMoved = false, isListed = false, isInWorld = false;
  bool isBetween = false;  // the node shows a pose between two steps
  bool isSmooth = false;   // the last step moved it
  btEmptyShape nothing;
  int depth = 0;  // bodies above it
  Vec3 velocityBefore;
  std::vector<Joint*> joints;  // also those of other bodies that end here
  btTransform NodePlace() const {
    const btTransform& place = body.getWorldTransform();
    return btTransform(place.getBasis(), place.getOrigin() - place.getBasis() * center);
  }
};

// Counts the pairs of each object, so that removing what touches nothing costs nothing, and wakes what rested on a
// removed one.
class PairCache final : public btHashedOverlappingPairCache {
 public:
  btBroadphasePair* addOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b) override;
  void* removeOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b, btDispatcher* dispatcher) override;
  void removeOverlappingPairsContainingProxy(btBroadphaseProxy* proxy, btDispatcher* dispatcher) override;
  void cleanProxyFromPairs(btBroadphaseProxy* proxy, btDispatcher* dispatcher) override;
  static int& CountOf(btBroadphaseProxy* proxy);
};

class PairFilter final : public btOverlapFilterCallback {
 public:
  bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
};

class Dispatcher final : public btCollisionDispatcher {
 public:
  using btCollisionDispatcher::btCollisionDispatcher;
  bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override;
};

struct Physics::World {
  explicit World(Physics& physics);
  ~World();

  // --- members, in the order in which they depend on each other ---
  Physics& physics;
  btDefaultCollisionConfiguration configuration;
  BoxOnGround boxOnGround;
  Dispatcher dispatcher{&configuration};
  PairCache pairs;
  PairFilter filter;
  btDbvtBroadphase broadphase{&pairs};
  btSequentialImpulseConstraintSolver solver;
  btDiscreteDynamicsWorld dynamics{&dispatcher, &broadphase, &solver, &configuration};

  std::vector<RigidBody*> bodies;  // those above others come first
  std::vector<Joint*> springs;
  std::vector<Collider*> movedColliders;
  std::vector<RigidBody*> changedBodies;
  RigidBody* writing = nullptr;  // its node is being moved by physics itself
  bool isOrdered = true;
  float step = 0.02f;
  int stepsSinceRescue = 0;
  static World* running;

  // --- who touches whom ---
  struct Touch {
    const Piece* a;
    const Piece* b;
    bool isTrigger = false, isNew = true;
    uint64_t seen = 0;
    int firstPoint = 0, points = 0;
    Vec3 relativeVelocity;  // of b as seen from a
    Vec3 impulse;           // on a
    uint64_t Key() const {
      return uint64_t(reinterpret_cast<uintptr_t>(a)) * 0x9E3779B97F4A7C15u ^
             uint64_t(reinterpret_cast<uintptr_t>(b));
    }
  };
  using TouchIndex = std::unordered_multimap<uint64_t, size_t>;  // places in `touches` by their keys
  std::vector<Touch> touches;
  std::vector<ContactPoint> points;  // normals towards a
  uint64_t steps = 0;
  void GatherTouches();
  static bool IsHeard(const Piece& piece, bool isTrigger);
  bool TakePoints(const btPersistentManifold& manifold, Touch& touch, unsigned& done);
  void Keep(Touch touch, bool isClose, TouchIndex& known);
  void TellTouches();
  struct Notice;
  std::vector<Notice> TakeNotices();
  static void TellTrigger(const Notice& notice, bool isSecond);
  static void TellContact(Notice& notice, bool isSecond);
  template <class Call>
  static void TellComponents(Node& node, unsigned use, Call call);
  void Forget(const Piece& piece);
  void Forget(const StaticSet& set);
  template <class Test>
  void Forget(Test test);
  static Found Describe(const Piece& piece);

  // --- keeping up with the nodes ---
  void Sync() {  // before every query and step
    if (!movedColliders.empty() || !changedBodies.empty()) SyncNow();
  }
  void SyncNow();
  void Note(RigidBody& body);
  void Note(Collider& collider);
  void Build(Collider& collider);
  void Attach(Collider& collider);
  void Detach(Collider& collider);
  void Place(Collider& collider);
  bool MoveWithinBody(Collider& collider);  // false when the body has to be made anew for it
  void Reshape(Collider& collider);         // keeps what it touches
  static RigidBody* FindBody(const Collider& collider);
  void Attach(RigidBody& body);
  void Detach(RigidBody& body);
  void Refresh(RigidBody& body);
  static std::vector<Collider*> SolidParts(const RigidBody& body);
  static btVector3 CenterOf(const std::vector<Collider*>& parts);
  static btVector3 InertiaOf(const RigidBody& body, const std::vector<Collider*>& parts);
  void SetShape(RigidBody& body, const std::vector<Collider*>& parts);
  static void SetResponse(RigidBody& body, const std::vector<Collider*>& parts);
  void Teleport(RigidBody& body);
  void ShowPose(RigidBody& body, const Pose& pose, bool isBetween);
  void OrderBodies();
  void PlaceTriggers(RigidBody& body);
  void ApplyDamping(RigidBody& body);
  void SolveSprings(float seconds);
  void CheckJoints();
  void RescueFallen();
  // The lowest free place for this box on the column below `top`; false when there is none.
  bool FindFreeGround(Vec3 at, Vec3 halfSize, const Node& self, Vec3* found);

  // --- objects that are not in Bullet's own list: they cost nothing in a step ---
  void Insert(btCollisionObject& object);
  void Remove(btCollisionObject& object);
  void Moved(btCollisionObject& object);

  // --- searching ---
  bool MayTouch(const Piece& a, const Piece& b) const;
  // Calls `visit(const btCollisionObject&, const btCollisionShape& leaf, const btTransform& place, const Piece&)`
  // for all leaf shapes whose boxes meet this one.
  template <class Visit>
  void VisitLeaves(const Bounds& bounds, LayerMask mask, Triggers triggers, Visit visit);
  // The same by convex pieces: a mesh gives its triangles.
  template <class Visit>
  void VisitPieces(const Bounds& bounds, LayerMask mask, Triggers triggers, Visit visit);
  template <class Visit>
  static void SplitLeaf(const btCollisionObject* object, const btCollisionShape& leaf,
                        const btTransform& place, const Piece& piece, const Bounds& bounds, Visit visit);
  // Those whose box `passes` lets through.
  template <class Passes, class Visit>
  void VisitWhere(Passes passes, LayerMask mask, Triggers triggers, Visit visit);
  template <class Passes, class Visit>
  static void VisitTree(const btDbvtNode& root, Passes& passes, LayerMask mask, Triggers triggers,
                        Visit& visit);
  // Those that a box of this size may meet on its way; `visit` may shorten the way.
  template <class Visit>
  void VisitAlong(Vec3 from, Vec3 direction, float& most, Vec3 halfSize, LayerMask mask, Triggers triggers,
                  Visit visit);
};

inline Bounds BoundsOf(const btVector3& low, const btVector3& high) { return {FromBt(low), FromBt(high)}; }
inline const Piece* PieceOf(const btCollisionShape* shape) {
  return static_cast<const Piece*>(shape->getUserPointer());
}

// A convex piece of a leaf shape that is not a mesh.
Convex MakeConvex(const btCollisionObject* object, const btCollisionShape& leaf, const btTransform& place,
                  const Piece& piece);

template <class Passes, class Visit>
void Physics::World::VisitWhere(Passes passes, LayerMask mask, Triggers triggers, Visit visit) {
  Sync();
  for (const btDbvt& set : broadphase.m_sets) {
    if (set.m_root) VisitTree(*set.m_root, passes, mask, triggers, visit);
  }
}

template <class Passes, class Visit>
void Physics::World::VisitTree(const btDbvtNode& root, Passes& passes, LayerMask mask, Triggers triggers,
                               Visit& visit) {
  constexpr int kRoom = 128;
  const btDbvtNode* stack[kRoom] = {&root};
  for (int depth = 1; depth > 0;) {
    const btDbvtNode* node = stack[--depth];
    if (!passes(node->volume.Mins(), node->volume.Maxs())) continue;
    if (node->isinternal()) {
      const bool hasRoom = depth + 2 <= kRoom;  // a long row of things makes a deep tree
      for (const btDbvtNode* child : {node->childs[1], node->childs[0]}) {
        if (hasRoom) {
          stack[depth++] = child;
        } else {
          VisitTree(*child, passes, mask, triggers, visit);
        }
      }
      continue;
    }
    auto* object =
        static_cast<btCollisionObject*>(static_cast<btBroadphaseProxy*>(node->data)->m_clientObject);
    if ((object->getUserIndex() & kIsTrigger) && triggers == Triggers::Ignore) continue;
    const btCollisionShape* shape = object->getCollisionShape();
    if (shape->isCompound()) {
      auto* compound = static_cast<const btCompoundShape*>(shape);
      for (int i = 0; i < compound->getNumChildShapes(); ++i) {
        const btCollisionShape* leaf = compound->getChildShape(i);
        const Piece& piece = *PieceOf(leaf);
        if (!(mask >> piece.Layer() & 1)) continue;
        btTransform place = object->getWorldTransform() * compound->getChildTransform(i);
        btVector3 low, high;
        leaf->getAabb(place, low, high);
        if (passes(low, high)) visit(*object, *leaf, place, piece);
      }
    } else if (const Piece* piece = PieceOf(shape); piece && (mask >> piece->Layer() & 1)) {
      visit(*object, *shape, object->getWorldTransform(), *piece);
    }
  }
}

template <class Visit>
void Physics::World::VisitLeaves(const Bounds& bounds, LayerMask mask, Triggers triggers, Visit visit) {
  auto passes = [&](const btVector3& low, const btVector3& high) {
    return BoundsOf(low, high).Intersects(bounds);
  };
  VisitWhere(passes, mask, triggers, visit);
}

template <class Visit>
void Physics::World::VisitAlong(Vec3 from, Vec3 direction, float& most, Vec3 halfSize, LayerMask mask,
                                Triggers triggers, Visit visit) {
  auto inverse = [](float v) { return std::fabs(v) < 1e-12f ? 1e30f : 1 / v; };
  Vec3 speed(inverse(direction.x), inverse(direction.y), inverse(direction.z));
  auto passes = [&](const btVector3& low, const btVector3& high) {
    float enter = 0, leave = most;
    auto cut = [&](float from, float speed, float half, float low, float high) {
      float a = (low - half - from) * speed, b = (high + half - from) * speed;
      enter = std::max(enter, std::min(a, b)), leave = std::min(leave, std::max(a, b));
    };
    cut(from.x, speed.x, halfSize.x, low.x(), high.x());
    cut(from.y, speed.y, halfSize.y, low.y(), high.y());
    cut(from.z, speed.z, halfSize.z, low.z(), high.z());
    return enter <= leave;
  };
  VisitWhere(passes, mask, triggers, visit);
}

template <class Visit>
void Physics::World::SplitLeaf(const btCollisionObject* object, const btCollisionShape& leaf,
                               const btTransform& place, const Piece& piece, const Bounds& bounds,
                               Visit visit) {
  if (!leaf.isConcave()) {
    visit(MakeConvex(object, leaf, place, piece));
    return;
  }
  struct Triangles final : btTriangleCallback {
    Triangles(Visit& visit) : visit(visit) {}
    void processTriangle(btVector3* corners, int, int) override {
      Convex triangle;
      triangle.kind = Convex::Kind::Triangle;
      triangle.piece = piece, triangle.object = object;
      triangle.a = FromBt(*place * corners[0]);
      triangle.b = FromBt(*place * corners[1]);
      triangle.c = FromBt(*place * corners[2]);
      triangle.bounds.Add(triangle.a), triangle.bounds.Add(triangle.b), triangle.bounds.Add(triangle.c);
      if (triangle.bounds.Intersects(bounds)) visit(triangle);
    }
    Visit& visit;
    const Piece* piece = nullptr;
    const btCollisionObject* object = nullptr;
    const btTransform* place = nullptr;
    Bounds bounds;
  } triangles(visit);
  triangles.piece = &piece, triangles.object = object, triangles.place = &place, triangles.bounds = bounds;
  btVector3 low, high;
  btTransformAabb(ToBt(bounds.min), ToBt(bounds.max), 0, place.inverse(), low, high);
  static_cast<const btConcaveShape&>(leaf).processAllTriangles(&triangles, low, high);
}

template <class Visit>
void Physics::World::VisitPieces(const Bounds& bounds, LayerMask mask, Triggers triggers, Visit visit) {
  VisitLeaves(bounds, mask, triggers,
              [&](const btCollisionObject& object, const btCollisionShape& leaf, const btTransform& place,
                  const Piece& piece) { SplitLeaf(&object, leaf, place, piece, bounds, visit); });
}

}  // namespace engine
