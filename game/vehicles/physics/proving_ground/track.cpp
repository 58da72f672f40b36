/*
 * Builds test ground as meshes in code. AddPlain and AddSlab lay out the faces, and AddGround
 * turns the mesh into a node on the ground layer, with the same mesh for collision and for
 * drawing.
 */
#include "game/vehicles/physics/proving_ground/track.h"

#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"

namespace vehicles::track {

using engine::Node;
using engine::Vec3;

namespace {

Node& AddGround(engine::Scene& scene, const char* name, const engine::Pose& place, const engine::Mesh& mesh) {
  Node& node = Node::Create(name, scene);
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerGround);
  node.SetPose(place.position, place.rotation);
  node.AddComponent<engine::MeshCollider>(mesh);
  // Not simplified, so that the ground seen is the ground driven on.
  node.AddComponent<engine::MeshRenderer>(engine::Model::Make(mesh, {.simplify = false}));
  return node;
}

}  // namespace

Node& AddPlain(engine::Scene& scene, engine::Rect area, uint32_t color, float height) {
  constexpr int kMostTiles = 60;  // along one side
  // Tiles are about 20 m long, within the limits: 1000 m gives 50 of 20 m, 3000 m gives 60 of 50
  // m, and 10 m gives a single one.
  auto tilesOn = [](float length) { return engine::Clamp(int(length / 20), 1, kMostTiles); };
  int columns = tilesOn(area.width), rows = tilesOn(area.height);
  Vec3 across(area.width / float(columns), 0, 0), along(0, 0, area.height / float(rows));
  engine::MeshBuilder b;
  for (int column = 0; column < columns; ++column) {
    for (int row = 0; row < rows; ++row) {
      // Takes 6 from each colour channel, as 0x808080 to 0x7A7A7A. A channel below 6 would borrow
      // from the one above it.
      b.Paint((column + row) % 2 ? color : color - 0x060606);
      b.Panel(Vec3(area.x, height, area.y) + across * float(column) + along * float(row), across, along,
              Vec3::Up());
    }
  }
  Node& plain = AddGround(scene, "Plain", {}, b.Get());
  plain.Require<engine::MeshRenderer>().castsShadow = false;
  return plain;
}

Node& AddSlab(engine::Scene& scene, const engine::Pose& place, Vec3 size, bool rises, uint32_t color) {
  float half = size.x / 2, nearTop = rises ? 0 : size.y;
  engine::MeshBuilder b;
  b.Paint(color);
  // For a size of (4, 1, 10) a ramp's top runs along (0, 1, 10) from height 0, a slab's along (0,
  // 0, 10) from height 1.
  Vec3 across(size.x, 0, 0), slope(0, size.y - nearTop, size.z);
  // This order of the cross product makes the normal point up, and on a ramp also back towards the
  // near edge.
  b.Panel({-half, nearTop, 0}, across, slope, Vec3::Cross(slope, across).Normalized());
  b.Panel({-half, 0, size.z}, across, {0, size.y, 0}, Vec3::Forward());
  // A ramp has no height at its near edge, hence no face there.
  if (!rises) b.Panel({-half, 0, 0}, across, {0, size.y, 0}, -Vec3::Forward());
  for (float side : {-1.0f, 1.0f}) {
    auto corner = [&](float y, float z) { return b.Point({side * half, y, z}, {side, 0, 0}); };
    // This triangle is the whole side of a ramp; a slab needs the second one to fill the
    // rectangle.
    b.Triangle(corner(0, 0), corner(0, size.z), corner(size.y, size.z));
    if (!rises) b.Triangle(corner(0, 0), corner(size.y, size.z), corner(size.y, 0));
  }
  return AddGround(scene, rises ? "Ramp" : "Slab", place, b.Get());
}

}  // namespace vehicles::track
