#pragma once
// What the landmarks are made with: the things that only this city has.

#include "engine/model/mesh_builder.h"
#include "game/world/city/parts.h"
#include "game/world/models/colors.h"

namespace world::landmarks {

using engine::MeshBuilder;
using engine::Surface;

constexpr uint32_t kKerb = 0xE3DACA, kPlanks = 0xB58A62;

// Draws solids and makes them solid to the touch in one go.
class Maker {
 public:
  explicit Maker(PartLayer layer) : layer(layer) {}
  PartLayer layer;
  Part part;
  MeshBuilder fine, plain;

  void Paint(uint32_t rgb, Surface surface = Surface::Matte, int variation = 0) {
    fine.Paint(rgb, surface, variation);
    plain.Paint(rgb, surface, variation);
  }
  void Show(Vec3 center, Vec3 size, float bevel = 0.03f) {
    fine.Box(center, size, bevel);
    plain.Box(center, size, 0);
  }
  void Touch(Vec3 center, Vec3 size) {
    part.colliders.push_back({.layer = layer, .pose = {center, {}}, .size = size});
  }
  void Box(Vec3 center, Vec3 size, float bevel = 0.03f) {
    Show(center, size, bevel);
    Touch(center, size);
  }
  // From one corner to the opposite one.
  void Between(Vec3 low, Vec3 high, float bevel = 0.03f) { Box((low + high) / 2, high - low, bevel); }
  // A solid with a flat bottom: its outline seen along x (z and y), from x0 to x1.
  void Prism(const std::vector<Vec2>& outline, float x0, float x1) {
    std::vector<Vec3> points;
    for (MeshBuilder* b : {&fine, &plain}) {
      size_t n = outline.size();
      float area = 0;
      for (size_t i = 0; i < n; ++i) {
        Vec2 a = outline[i], c = outline[(i + 1) % n];
        area += a.x * c.y - c.x * a.y;
      }
      for (size_t i = 0; i < n; ++i) {
        Vec2 a = outline[i], c = outline[(i + 1) % n], way = (c - a).Normalized() * (area > 0 ? 1.0f : -1.0f);
        Vec3 normal(0, -way.x, way.y);
        b->Quad(b->Point({x0, a.y, a.x}, normal), b->Point({x1, a.y, a.x}, normal),
                b->Point({x1, c.y, c.x}, normal), b->Point({x0, c.y, c.x}, normal));
      }
      for (float x : {x0, x1}) {
        Vec3 normal(x == x0 ? -1.0f : 1.0f, 0, 0);
        for (size_t i = 1; i + 1 < n; ++i) {
          b->Triangle(b->Point({x, outline[0].y, outline[0].x}, normal),
                      b->Point({x, outline[i].y, outline[i].x}, normal),
                      b->Point({x, outline[i + 1].y, outline[i + 1].x}, normal));
        }
      }
    }
    for (Vec2 p : outline) points.push_back({x0, p.y, p.x}), points.push_back({x1, p.y, p.x});
    part.colliders.push_back({.kind = PartCollider::Kind::Convex, .layer = layer, .points = points});
  }
  void Lamp(Vec3 at, float strength = 0.8f, float radius = 4, float glow = 1.6f) {
    part.lights.push_back({at, Color::Hex(0xFFDEAC), strength, radius});
    part.glows.push_back({at, Color::Hex(0xFFC478), 0.5f, glow});
  }
  // Big things keep their plain shape when far away.
  Part Take(bool seenFromFar) {
    part.levels[0] = fine.Take();
    part.levels[1] = plain.Take();
    if (seenFromFar) part.levels[2] = part.levels[1];
    return std::move(part);
  }
};

}  // namespace world::landmarks
