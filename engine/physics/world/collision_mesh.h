#pragma once
// The inside of a CollisionMesh. For the .cpp files of engine/physics only.

#include <btBulletCollisionCommon.h>

#include <memory>
#include <vector>

#include "engine/physics/collider.h"

namespace engine {

struct CollisionMesh::Data {
  std::vector<Vec3> corners;
  std::vector<int> indices;
  btTriangleIndexVertexArray triangles;
  std::unique_ptr<btBvhTriangleMeshShape> shape;
  void Build();
  // One for each user: it carries whose it is.
  std::unique_ptr<btCollisionShape> MakeShape(Vec3 scale);
};

}  // namespace engine
