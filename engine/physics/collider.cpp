/*
 * Ties colliders on nodes to Bullet objects in the physics world. Enabling attaches a collider and
 * disabling detaches it, while moves are only noted. A change of size goes through RebuildShape,
 * and the BuildShape of each kind fills a Solid with a Bullet shape at the node's scale, with an
 * offset where the kind has a centre. Queries give a neutral answer while the collider is out of
 * the world; bounds and closest points call Sync before they read any pose.
 */
#include "engine/physics/collider.h"

#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btShapeHull.h>

#include <algorithm>

#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/model/mesh.h"
#include "engine/physics/world/collision_mesh.h"
#include "engine/physics/world/world.h"

namespace engine {
namespace {

Physics::World& TheWorld() { return ThePhysics().GetWorld(); }

// Sizes must not be negative, but a mirrored node has a negative scale. Offsets use the signed
// scale instead, so that the centre is mirrored too.
Vec3 Positive(Vec3 scale) { return {std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)}; }
float Largest(Vec3 v) { return std::max({v.x, v.y, v.z}); }
constexpr float kLeast = 1e-3f;  // nothing is thinner, in m

}  // namespace

Collider::Collider() : _solid(std::make_unique<Solid>()) {}
Collider::~Collider() {
  // The world may be gone before the last collider, hence the test instead of TheWorld().
  if (Physics::World::running) Physics::World::running->Detach(*this);
  // Ignoring is entered on both sides. Without this the others would keep a pointer to a destroyed
  // collider.
  for (Collider* other : _solid->ignored) std::erase(other->_solid->ignored, this);
}

void Collider::OnEnabled() { TheWorld().Attach(*this); }
void Collider::OnDisabled() { TheWorld().Detach(*this); }
void Collider::OnMoved() {
  Physics::World* world = Physics::World::running;
  // While the world writes a body's pose, the moves of that body's own colliders are not noted.
  // The first test on writing matters: with nothing being written, null would equal the null _body
  // of a collider without a body, and its moves would be lost.
  if (world && !(world->writing && world->writing == _body)) world->Note(*this);
}

void Collider::SetTrigger(bool isTrigger) {
  if (_isTrigger == isTrigger) return;
  bool isInWorld = _solid->isInWorld;
  // Detach has to see the flag that Attach saw, so the flag changes between the two.
  if (isInWorld) TheWorld().Detach(*this);
  _isTrigger = isTrigger;
  if (isInWorld) TheWorld().Attach(*this);
}

void Collider::SetMaterial(const PhysicMaterial& material) {
  _material = material;
  btCollisionObject* object = _solid->object.get();
  // Without an object of its own the collider is the body's whole shape, and the body carries the
  // material. In a compound several colliders share the body, so the values stay in _material
  // alone.
  if (!object && _body && !_body->_solid->compound) object = &_body->_solid->body;
  if (!object) return;
  object->setFriction(material.friction);
  object->setRestitution(material.bounciness);
}

void Collider::RebuildShape() {
  if (_solid->isInWorld) {
    TheWorld().Reshape(*this);
  } else {
    // Out of the world the old shape is only dropped, and nothing is built here.
    _solid->shape.reset();
  }
}

namespace {
btTransform PlaceOf(const RigidBody* body, const btTransform& inBody, const Collider& collider,
                    const btTransform& bodyNode) {
  // A collider with a body follows the body's node through its place within the body, one without
  // follows its own node. Callers still pass the result through Solid::Place.
  return body ? bodyNode * inBody : ToBt(collider.GetNode().Position(), collider.GetNode().Rotation());
}
}  // namespace

Bounds Collider::GetBounds() const {
  if (!_solid->isInWorld) return {};
  TheWorld().Sync();
  btTransform place =
      PlaceOf(_body, _solid->inBody, *this, _body ? _body->_solid->NodePlace() : btTransform());
  btVector3 low, high;
  _solid->shape->getAabb(_solid->Place(place), low, high);
  return BoundsOf(low, high);
}

Vec3 Collider::ClosestPoint(Vec3 point) const {
  if (!_solid->isInWorld) return point;
  TheWorld().Sync();
  btTransform place =
      PlaceOf(_body, _solid->inBody, *this, _body ? _body->_solid->NodePlace() : btTransform());
  // Of a mesh only triangles within the distance of some surface point matter.
  Bounds around = GetBounds();
  // This is only the fallback if no piece is visited. For a ball of radius 1 and the point (2, 2,
  // 0) the bounds give (1, 1, 0), but the surface is at (0.71, 0.71, 0). As nearest starts out
  // huge, the first piece replaces the fallback.
  Vec3 best = around.ClosestPoint(point);
  float nearest = 1e30f;
  Physics::World::SplitLeaf(nullptr, *_solid->shape, _solid->Place(place), _solid->piece, around,
                            [&](const Convex& convex) {
                              Vec3 on = ClosestPointOn(convex, point);
                              float square = (on - point).SqrLength();
                              if (square < nearest) nearest = square, best = on;
                            });
  return best;
}

bool Collider::Raycast(Vec3 origin, Vec3 direction, float distance, Hit* hit) const {
  if (!_solid->isInWorld) return false;
  std::vector<Hit> hits(64);
  // Asks for all hits on the collider's layer and picks its own, so things in front do not hide
  // it. Triggers are included because this collider may be one.
  int count =
      ThePhysics().RaycastAll(origin, direction, distance, MaskOf(GetNode().layer), hits, Triggers::Include);
  for (int i = 0; i < count; ++i) {
    if (hits[size_t(i)].collider != this) continue;
    if (hit) *hit = hits[size_t(i)];
    return true;
  }
  return false;
}

// --- shapes ------------------------------------------------------------------------------------------------------

void BoxCollider::Set(Vec3 size, Vec3 center) { _size = size, _center = center, RebuildShape(); }
void BoxCollider::BuildShape(Solid& solid, Vec3 scale) {
  // Bullet takes half sizes. A flat box of size (1, 0, 1) still gets a half height of 1 mm.
  Vec3 half = _size * Positive(scale) * 0.5f;
  solid.shape = std::make_unique<btBoxShape>(
      btVector3(std::max(half.x, kLeast), std::max(half.y, kLeast), std::max(half.z, kLeast)));
  solid.offset.setOrigin(ToBt(_center * scale));
}

void SphereCollider::Set(float radius, Vec3 center) { _radius = radius, _center = center, RebuildShape(); }
void SphereCollider::BuildShape(Solid& solid, Vec3 scale) {
  // A Bullet sphere cannot be stretched, so the largest scale counts: radius 0.5 at scale (1, 3,
  // 2) becomes 1.5.
  solid.shape = std::make_unique<btSphereShape>(std::max(_radius * Largest(Positive(scale)), kLeast));
  solid.offset.setOrigin(ToBt(_center * scale));
}

void CapsuleCollider::Set(float radius, float height, Vec3 center, Axis axis) {
  _radius = radius, _height = height, _center = center, _axis = axis;
  RebuildShape();
}
void CapsuleCollider::BuildShape(Solid& solid, Vec3 scale) {
  Vec3 size = Positive(scale);
  float along = _axis == Axis::X ? size.x : _axis == Axis::Y ? size.y : size.z;
  float across = _axis == Axis::X   ? std::max(size.y, size.z)
                 : _axis == Axis::Y ? std::max(size.x, size.z)
                                    : std::max(size.x, size.y);
  // Bullet measures only the stretch between the centres of the round ends: radius 0.5 and height
  // 2 leave 1. At scale (2, 1, 1) an upright one gets radius 1 and length 0, a ball; the limit
  // keeps the length from going negative.
  float radius = std::max(_radius * across, kLeast), length = std::max(_height * along - 2 * radius, 0.0f);
  if (_axis == Axis::X) {
    solid.shape = std::make_unique<btCapsuleShapeX>(radius, length);
  } else if (_axis == Axis::Y) {
    solid.shape = std::make_unique<btCapsuleShape>(radius, length);
  } else {
    solid.shape = std::make_unique<btCapsuleShapeZ>(radius, length);
  }
  solid.offset.setOrigin(ToBt(_center * scale));
}

ConvexCollider::ConvexCollider(std::vector<Vec3> points) : _points(std::move(points)) {}
ConvexCollider::ConvexCollider(const Mesh& mesh) {
  for (const Vertex& vertex : mesh.vertices) _points.push_back(vertex.position);
}
void ConvexCollider::BuildShape(Solid& solid, Vec3 scale) {
  if (_points.empty()) throw ArgumentError("A convex collider needs points.");
  constexpr float kMargin = 0.01f;
  btConvexHullShape all;
  // With false the box is not recomputed for each point, so recalcLocalAabb must follow once all
  // are in.
  for (Vec3 point : _points) all.addPoint(ToBt(point * scale), false);
  all.recalcLocalAabb();
  // A margin here would push the reduced corners outwards; the final shape gets its own below.
  all.setMargin(0);
  // Few corners say as much as many.
  btShapeHull hull(&all);
  auto shape = std::make_unique<btConvexHullShape>();
  // Up to 32 points are taken as they are, and so are larger sets whose reduction fails.
  if (_points.size() > 32 && hull.buildHull(0)) {
    for (int i = 0; i < hull.numVertices(); ++i) shape->addPoint(hull.getVertexPointer()[i], false);
  } else {
    for (Vec3 point : _points) shape->addPoint(ToBt(point * scale), false);
  }
  shape->recalcLocalAabb();
  shape->setMargin(kMargin);
  solid.shape = std::move(shape);
}

CollisionMesh::CollisionMesh(std::vector<Vec3> corners, std::vector<int> indices)
    : _data(std::make_unique<Data>()) {
  _data->corners = std::move(corners), _data->indices = std::move(indices);
  _data->Build();
}
CollisionMesh::CollisionMesh(const Mesh& mesh) : _data(std::make_unique<Data>()) {
  _data->corners.reserve(mesh.vertices.size());
  for (const Vertex& vertex : mesh.vertices) _data->corners.push_back(vertex.position);
  _data->indices.assign(mesh.indices.begin(), mesh.indices.end());
  _data->Build();
}
// Defaulted here because the header only declares Data, and deleting it needs the whole type.
CollisionMesh::~CollisionMesh() = default;

void CollisionMesh::Data::Build() {
  if (indices.size() < 3) throw ArgumentError("A collision mesh needs triangles.");
  btIndexedMesh part;
  // Left-over indices are dropped: 25 of them make 8 triangles.
  part.m_numTriangles = int(indices.size() / 3);
  part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(indices.data());
  part.m_triangleIndexStride = 3 * sizeof(int);
  part.m_numVertices = int(corners.size());
  part.m_vertexBase = reinterpret_cast<const unsigned char*>(corners.data());
  part.m_vertexStride = sizeof(Vec3);
  // Bullet keeps pointers into corners and indices and copies neither, so both must stay unchanged
  // for as long as the shape lives. The part must be added before the shape is made, since its
  // constructor builds the tree from it.
  triangles.addIndexedMesh(part);
  shape = std::make_unique<btBvhTriangleMeshShape>(&triangles, true);
  shape->setMargin(0.01f);
}

std::unique_ptr<btCollisionShape> CollisionMesh::Data::MakeShape(Vec3 scale) {
  // Refers to the shared tree instead of copying it, so each node can have its own scale. The
  // result must not outlive this Data.
  return std::make_unique<btScaledBvhTriangleMeshShape>(shape.get(), ToBt(scale));
}

MeshCollider::MeshCollider(std::shared_ptr<const CollisionMesh> mesh) : _mesh(std::move(mesh)) {}
MeshCollider::MeshCollider(const Mesh& mesh) : _mesh(std::make_shared<CollisionMesh>(mesh)) {}
void MeshCollider::BuildShape(Solid& solid, Vec3 scale) { solid.shape = _mesh->GetData().MakeShape(scale); }

}  // namespace engine
