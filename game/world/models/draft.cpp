#include "game/world/models/draft.h"

namespace world {

void Draft::Prism(const engine::Outline& outline, float x0, float x1) {
  // Turned so that the outline's x runs along z, its y upwards, and the height along x.
  auto place = b.At(engine::Matrix::FromAxes({0, 0, 1}, {1, 0, 0}, {0, 1, 0}));
  b.Extrude(outline, x0, x1, 0, {}, true);
}

// Solid things are the same in every level: they are noted once, in the one that is always made.
void Draft::Touch(Vec3 center, Vec3 size, PartLayer layer) {
  ++_part.touches[size_t(level)];
  if (!IsFar()) return;
  engine::Matrix place = b.Place();
  Quat turn = Quat::LookRotation(place.Column(2), place.Column(1));
  _part.colliders.push_back({.layer = layer, .pose = {place.Point(center), turn}, .size = size});
}

void Draft::TouchHull(const std::vector<Vec3>& points, PartLayer layer) {
  ++_part.touches[size_t(level)];
  if (!IsFar()) return;
  PartCollider& hull = _part.colliders.emplace_back();
  hull.kind = PartCollider::Kind::Convex;
  hull.layer = layer;
  for (Vec3 point : points) hull.points.push_back(b.Place().Point(point));
}

void Draft::Light(Vec3 at, uint32_t color, float strength, float radius) {
  if (IsNear()) _part.lights.push_back({b.Place().Point(at), Color::Hex(color), strength, radius});
}

void Draft::Glow(Vec3 at, uint32_t color, float strength, float size, bool streak) {
  if (IsNear()) _part.glows.push_back({b.Place().Point(at), Color::Hex(color), strength, size, streak});
}

Part Prop::Build(const PropOrder& order, void (*recipe)(Prop&)) {
  Part part;
  for (int level = kNear; level <= kFar; ++level) {
    Prop prop(order, part, level);
    recipe(prop);
    part.levels[level] = prop.b.Take();
  }
  // Nobody misses a bench that is a few hundred metres away.
  constexpr float kSeenFromFar = 3.2f;
  if (part.levels[kFar].GetBounds().Size().Length() < kSeenFromFar) part.levels[kFar] = {};
  return part;
}

void Prop::Post(float radius, float height, PartLayer layer) {
  ++_part.touches[size_t(level)];
  if (!IsFar()) return;
  _part.colliders.push_back({.kind = PartCollider::Kind::Capsule,
                             .layer = layer,
                             .pose = {{0, height / 2, 0}, {}},
                             .size = {radius * 2, height, radius * 2}});
}

void Prop::Loose(float kilograms, float density) {
  _part.density = density;
  _part.mass = kilograms;
  for (PartCollider& collider : _part.colliders) collider.layer = PartLayer::Dynamics;
}

}  // namespace world
