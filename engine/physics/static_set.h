#pragma once
// A block of the city to collide with, without nodes: thousands of boxes and meshes that come and go together.
// Fill it on any thread; Show and Hide cost about a microsecond for each piece.
//
// Who finds a piece gets a Collider all the same: a stand-in, made when it is first asked for, on a node of its own
// with the piece's pose and layer. It answers as every collider does, and is gone when the set is hidden.

#include <cstdint>
#include <memory>
#include <span>

#include "engine/base/object.h"
#include "engine/physics/physics.h"

namespace engine {

class CollisionMesh;

class StaticSet {
 public:
  StaticSet();
  ~StaticSet();
  StaticSet(const StaticSet&) = delete;
  StaticSet& operator=(const StaticSet&) = delete;

  // The tag comes back in Found::tag.
  void AddBox(const Pose& pose, Vec3 size, int layer, uint32_t tag = 0);
  // Upright, with the pose's origin in its middle: posts, trunks, bollards.
  void AddCylinder(const Pose& pose, float radius, float height, int layer, uint32_t tag = 0);
  // The hull around some points. What falls fast may pass through a mesh, but not through this.
  void AddHull(const Pose& pose, std::span<const Vec3> points, int layer, uint32_t tag = 0);
  void AddMesh(const Pose& pose, std::shared_ptr<const CollisionMesh> mesh, int layer, uint32_t tag = 0);
  int Count() const;

  // What hits report as their node; the stand-ins hang below it.
  Ref<Node> node;

  void Show();
  void Hide();
  bool IsShown() const;

  struct Data;

 private:
  friend struct Physics::World;
  Collider& StandInFor(int index);
  std::unique_ptr<Data> _data;
};

}  // namespace engine
