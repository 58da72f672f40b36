#pragma once
// A thing that is being made. Its recipe describes it once and runs for each level of detail; every piece knows by
// itself how much of it is worth drawing.

#include "engine/model/mesh_builder.h"
#include "game/world/city/parts.h"
#include "game/world/models/colors.h"

namespace world {

using engine::MeshBuilder;
using engine::Rng;
using engine::Surface;

class Draft {
 public:
  enum Level { kNear, kMiddle, kFar };

  const int level;
  MeshBuilder b;
  Rng choose;  // draws the same in every level

  bool IsNear() const { return level == kNear; }
  bool IsFar() const { return level == kFar; }
  // Of something round that has so many segments from near by.
  int Round(int segments) const {
    return IsNear() ? segments : std::max(3, segments / (level == kMiddle ? 2 : 3));
  }

  void Box(Vec3 center, Vec3 size, float bevel = 0.05f, Vec2 top = {1, 1}) {
    b.Box(center, size, IsNear() ? bevel : 0, top);
  }
  void Rod(Vec3 from, Vec3 to, float radius, int segments = 6) {
    b.Rod(from, to, radius, radius, Round(segments));
  }
  // An outline in z and y, drawn out along x.
  void Prism(const engine::Outline& outline, float x0, float x1);

  // What one bumps into. It stands where the builder stands.
  void Touch(Vec3 center, Vec3 size, PartLayer layer);
  // The hull around a few points, for slopes.
  void TouchHull(const std::vector<Vec3>& points, PartLayer layer);

  void LeaveGroundLit() { _part.isOpen = true; }

  // Light at night.
  void Light(Vec3 at, uint32_t color, float strength, float radius);
  void Glow(Vec3 at, uint32_t color, float strength, float size, bool streak = false);

 protected:
  Draft(Part& part, int level, uint64_t seed) : level(level), b(seed), choose(seed), _part(part) {}
  Part& _part;
};

// A prop of the street or the garden.
class Prop : public Draft {
 public:
  Prop(const PropOrder& order, Part& part, int level)
      : Draft(part, level, uint64_t(order.variant) + 7), order(order) {}
  static Part Build(const PropOrder& order, void (*recipe)(Prop&));

  const PropOrder& order;

  void Touch(Vec3 center, Vec3 size) { Draft::Touch(center, size, PartLayer::Props); }
  void Post(float radius, float height, PartLayer layer = PartLayer::Props);  // a round thing to touch
  // It can be pushed over and carried. Give it exactly one box to touch.
  void Loose(float kilograms, float density = 0);
  void WalkRound(Vec2 size) { _part.avoided = size; }
  void BreaksAs(const char* material) { _part.breaksAs = material; }
};

#define WORLD_SHAPED_PROP(kind, recipe, variants) \
  WORLD_PROP(                                     \
      kind, [](const ::world::PropOrder& order) { return ::world::Prop::Build(order, recipe); }, variants)

}  // namespace world
