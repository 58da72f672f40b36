/*
 * Keeps static pieces as bare Bullet objects that enter and leave the world together. The Add
 * methods fill Data, Show inserts the pieces that are there at that moment, so fill the set first,
 * and Hide takes them out. Each shape points back to its Piece, which names the set and the index;
 * with these StandInFor makes a Collider on demand and keeps it until Hide.
 */
#include "engine/physics/static_set.h"

#include <BulletCollision/CollisionShapes/btConvexHullShape.h>

#include <deque>

#include "engine/engine.h"
#include "engine/physics/world/collision_mesh.h"
#include "engine/physics/world/world.h"

namespace engine {

static std::unique_ptr<btConvexHullShape> MakeHull(std::span<const btVector3> points) {
  constexpr float kMargin = 0.01f;
  auto hull = std::make_unique<btConvexHullShape>();
  // The bounds are left alone for each point and worked out once after the loop.
  for (const btVector3& point : points) hull->addPoint(point, false);
  hull->recalcLocalAabb();
  hull->setMargin(kMargin);
  return hull;
}

// Has the shape of a static piece, to answer questions about it. The world knows only the piece.
class StandInCollider final : public Collider {
 public:
  StandInCollider(const btCollisionShape& shape, std::shared_ptr<const CollisionMesh> mesh)
      : _mesh(std::move(mesh)) {
    if (_mesh) {
      _solid->shape = _mesh->GetData().MakeShape({1, 1, 1});
    } else if (shape.getShapeType() == BOX_SHAPE_PROXYTYPE) {
      // The constructor takes the outer size and subtracts the margin itself. A half extent of 1
      // is kept as 0.96 with a margin of 0.04, and passing 0.96 on would shrink the copy.
      _solid->shape =
          std::make_unique<btBoxShape>(static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin());
    } else if (shape.getShapeType() == CONVEX_HULL_SHAPE_PROXYTYPE) {
      const auto& hull = static_cast<const btConvexHullShape&>(shape);
      _solid->shape = MakeHull({hull.getUnscaledPoints(), size_t(hull.getNumPoints())});
    } else {
      // The cast holds because the Add methods make only boxes, cylinders, hulls and meshes.
      _solid->shape = std::make_unique<btCylinderShape>(
          static_cast<const btCylinderShape&>(shape).getHalfExtentsWithMargin());
    }
  }
  // Only sets the flag and inserts nothing, as the piece itself is already in the world.
  void OnEnabled() override { _solid->isInWorld = true; }
  void OnDisabled() override { _solid->isInWorld = false; }
  void OnMoved() override {}

 protected:
  void BuildShape(Solid&, Vec3) override {}  // it keeps the piece's

 private:
  std::shared_ptr<const CollisionMesh> _mesh;
};

struct StaticSet::Data {
  struct Part {
    Piece piece;
    std::unique_ptr<btCollisionShape> shape;
    btCollisionObject object;
    // Shared, so that the mesh lives at least as long as the part; null for the other shapes.
    std::shared_ptr<const CollisionMesh> mesh;
  };
  std::deque<Part> parts;  // never moved: the world points to them
  bool isShown = false;

  Part& Add(StaticSet* set, const Pose& pose, std::unique_ptr<btCollisionShape> shape, int layer,
            uint32_t tag) {
    Part& part = parts.emplace_back();
    part.piece.set = set, part.piece.layer = layer, part.piece.tag = tag;
    part.piece.index = int(parts.size()) - 1;
    part.shape = std::move(shape);
    // Leads from a shape that was hit back to its piece. The pointer holds because a deque does
    // not move its elements when it grows at the end.
    part.shape->setUserPointer(&part.piece);
    btCollisionObject& object = part.object;
    object.setCollisionShape(part.shape.get());
    object.setWorldTransform(ToBt(pose.position, pose.rotation));
    object.setUserIndex(kIsStaticSet);
    object.setFriction(PhysicMaterial().friction);
    object.forceActivationState(ISLAND_SLEEPING);
    return part;
  }
};

StaticSet::StaticSet() : _data(std::make_unique<Data>()) {}
// The world points into the parts, so they must leave it before they are freed.
StaticSet::~StaticSet() { Hide(); }

void StaticSet::AddBox(const Pose& pose, Vec3 size, int layer, uint32_t tag) {
  // Bullet wants half extents: a size of (4, 2, 6) becomes (2, 1, 3).
  _data->Add(this, pose, std::make_unique<btBoxShape>(ToBt(size * 0.5f)), layer, tag);
}
void StaticSet::AddCylinder(const Pose& pose, float radius, float height, int layer, uint32_t tag) {
  // Bullet's plain cylinder stands along y, which makes the middle value half the height.
  _data->Add(this, pose, std::make_unique<btCylinderShape>(btVector3(radius, height * 0.5f, radius)), layer,
             tag);
}
void StaticSet::AddHull(const Pose& pose, std::span<const Vec3> points, int layer, uint32_t tag) {
  std::vector<btVector3> corners;
  for (Vec3 point : points) corners.push_back(ToBt(point));
  _data->Add(this, pose, MakeHull(corners), layer, tag);
}
void StaticSet::AddMesh(const Pose& pose, std::shared_ptr<const CollisionMesh> mesh, int layer,
                        uint32_t tag) {
  // std::move is only a cast here; the pointer is emptied by the assignment, after MakeShape has
  // used the mesh.
  _data->Add(this, pose, mesh->GetData().MakeShape({1, 1, 1}), layer, tag).mesh = std::move(mesh);
}
int StaticSet::Count() const { return int(_data->parts.size()); }

void StaticSet::Show() {
  if (_data->isShown) return;
  Physics::World& world = ThePhysics().GetWorld();
  for (Data::Part& part : _data->parts) world.Insert(part.object);
  _data->isShown = true;
}

void StaticSet::Hide() {
  if (!_data->isShown) return;
  _data->isShown = false;
  Physics::World* world = Physics::World::running;
  if (!world) return;
  world->Forget(*this);
  for (Data::Part& part : _data->parts) {
    world->Remove(part.object);
    if (part.piece.standIn) part.piece.standIn->GetNode().Destroy();
    part.piece.standIn = nullptr;
  }
}

// The index is not checked and must lie from 0 to Count() - 1. Repeated calls give the same
// collider until the set is hidden.
Collider& StaticSet::StandInFor(int index) {
  Data::Part& part = _data->parts[size_t(index)];
  if (part.piece.standIn) return *part.piece.standIn;
  const btTransform& place = part.object.getWorldTransform();
  Node& own = Node::Create("static piece", node && node->IsActive() ? node.Get() : nullptr);
  own.SetPose(FromBt(place.getOrigin()), FromBt(place.getRotation()));
  own.layer = part.piece.layer;
  Collider& standIn = own.AddComponent<StandInCollider>(*part.shape, part.mesh);
  part.piece.standIn = &standIn;
  return standIn;
}

bool StaticSet::IsShown() const { return _data->isShown; }

}  // namespace engine
