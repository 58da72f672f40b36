#pragma once
// Shapes on nodes. A collider belongs to the RigidBody on its node or on the nearest node above; without one it
// stands still (it may be moved, but nothing is pushed). The node's scale sizes it, the node's layer filters it.
// It may move within its body at every step; that is cheap, and keeps its contacts, once the body is kinematic or
// has its centre of mass set.

#include <memory>
#include <vector>

#include "engine/physics/physics.h"
#include "engine/scene/component.h"

namespace engine {

struct Mesh;

// Two that touch rub and bounce by the mean of both.
struct PhysicMaterial {
  float friction = 0.6f;
  float bounciness = 0;
  // This friction counts, whatever the other one's: skids that glide, soles that grip. Of two such, the lower.
  bool frictionWins = false;
  bool operator==(const PhysicMaterial&) const = default;
};

class Collider : public Component {
 public:
  ~Collider() override;

  // A trigger stops nothing: it notices bodies and capsules (OnTriggerEnter and the like, on both sides).
  bool IsTrigger() const { return _isTrigger; }
  void SetTrigger(bool isTrigger);
  const PhysicMaterial& Material() const { return _material; }
  void SetMaterial(const PhysicMaterial& material);
  RigidBody* AttachedBody() const { return _body; }

  Bounds GetBounds() const;             // in the world; empty while it is off
  Vec3 ClosestPoint(Vec3 point) const;  // the point itself when it lies inside
  Vec3 ClosestPointOnBounds(Vec3 point) const { return GetBounds().ClosestPoint(point); }
  bool Raycast(Vec3 origin, Vec3 direction, float distance, Hit* hit = nullptr) const;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnMoved() override;

  struct Solid;  // its part of the world

 protected:
  Collider();
  // Builds the shape at this scale into the solid.
  virtual void BuildShape(Solid& solid, Vec3 scale) = 0;
  void RebuildShape();  // after a change of size

 private:
  friend class Physics;
  friend class RigidBody;
  friend class CharacterCapsule;
  friend class StandInCollider;
  friend struct Physics::World;
  std::unique_ptr<Solid> _solid;
  RigidBody* _body = nullptr;
  PhysicMaterial _material;
  bool _isTrigger = false;
};

class BoxCollider : public Collider {
 public:
  explicit BoxCollider(Vec3 size = {1, 1, 1}, Vec3 center = {}) : _size(size), _center(center) {}
  Vec3 Size() const { return _size; }
  Vec3 Center() const { return _center; }
  void Set(Vec3 size, Vec3 center);

 protected:
  void BuildShape(Solid& solid, Vec3 scale) override;

 private:
  Vec3 _size, _center;
};

class SphereCollider : public Collider {
 public:
  explicit SphereCollider(float radius = 0.5f, Vec3 center = {}) : _radius(radius), _center(center) {}
  float Radius() const { return _radius; }
  Vec3 Center() const { return _center; }
  void Set(float radius, Vec3 center);

 protected:
  void BuildShape(Solid& solid, Vec3 scale) override;

 private:
  float _radius;
  Vec3 _center;
};

enum class Axis : uint8_t { X, Y, Z };

class CapsuleCollider : public Collider {
 public:
  // The height includes both round ends.
  explicit CapsuleCollider(float radius = 0.5f, float height = 2, Vec3 center = {}, Axis axis = Axis::Y)
      : _radius(radius), _height(height), _center(center), _axis(axis) {}
  float Radius() const { return _radius; }
  float Height() const { return _height; }
  Vec3 Center() const { return _center; }
  Axis GetAxis() const { return _axis; }
  Axis Direction() const { return _axis; }
  void Set(float radius, float height, Vec3 center, Axis axis = Axis::Y);

 protected:
  void BuildShape(Solid& solid, Vec3 scale) override;

 private:
  float _radius, _height;
  Vec3 _center;
  Axis _axis;
};

// The hull around some points.
class ConvexCollider : public Collider {
 public:
  explicit ConvexCollider(std::vector<Vec3> points);
  explicit ConvexCollider(const Mesh& mesh);
  const std::vector<Vec3>& Points() const { return _points; }
  void Set(std::vector<Vec3> points) { _points = std::move(points), RebuildShape(); }

 protected:
  void BuildShape(Solid& solid, Vec3 scale) override;

 private:
  std::vector<Vec3> _points;
};

// Triangles ready to collide with, shared by all that look alike. May be made on any thread.
class CollisionMesh {
 public:
  explicit CollisionMesh(const Mesh& mesh);
  CollisionMesh(std::vector<Vec3> corners, std::vector<int> indices);
  ~CollisionMesh();
  struct Data;
  Data& GetData() const { return *_data; }

 private:
  std::unique_ptr<Data> _data;
};

// Any triangles, for what stands still or moves by itself (a kinematic body).
class MeshCollider : public Collider {
 public:
  explicit MeshCollider(std::shared_ptr<const CollisionMesh> mesh);
  explicit MeshCollider(const Mesh& mesh);

 protected:
  void BuildShape(Solid& solid, Vec3 scale) override;

 private:
  std::shared_ptr<const CollisionMesh> _mesh;
};

}  // namespace engine
