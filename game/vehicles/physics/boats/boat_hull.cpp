// How large a boat is, for those who look for room for it or beside it.

#include "engine/physics/collider.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/physics/boats/boat_controller.h"

namespace vehicles {

using engine::Bounds;
using engine::Collider;
using engine::Vec3;
using scene::WaterLevel;

namespace {

constexpr float kWaterExitMargin = 1;  // m

// In the space of its own node.
Bounds LocalBox(const Collider& collider) {
  if (auto* box = dynamic_cast<const engine::BoxCollider*>(&collider)) {
    return Bounds::FromCenter(box->Center(), box->Size());
  }
  if (auto* ball = dynamic_cast<const engine::SphereCollider*>(&collider)) {
    return Bounds::FromCenter(ball->Center(), Vec3::One() * (2 * ball->Radius()));
  }
  if (auto* capsule = dynamic_cast<const engine::CapsuleCollider*>(&collider)) {
    const engine::Axis axis = capsule->Direction();
    Vec3 size = Vec3::One() * (2 * capsule->Radius());
    float& length = axis == engine::Axis::X ? size.x : axis == engine::Axis::Y ? size.y : size.z;
    length = std::max(length, capsule->Height());
    return Bounds::FromCenter(capsule->Center(), size);
  }
  auto* hull = dynamic_cast<const engine::ConvexCollider*>(&collider);
  if (!hull) return Bounds::FromCenter({}, {});
  Bounds bounds;
  for (Vec3 point : hull->Points()) bounds.Add(point);
  return bounds;
}

bool IsSolid(const Collider& collider) { return collider.IsEnabled() && !collider.IsTrigger(); }

}  // namespace

Bounds BoatController::GetHullBounds() const {
  Bounds hull;
  for (const Collider* collider : GetNode().GetBelow<Collider>()) {
    if (!IsSolid(*collider) || collider->AttachedBody() != &body) continue;
    const Bounds box = LocalBox(*collider);
    for (int i = 0; i < 8; ++i) {
      Vec3 corner(i & 1 ? box.max.x : box.min.x, i & 2 ? box.max.y : box.min.y,
                  i & 4 ? box.max.z : box.min.z);
      hull.Add(GetNode().ToLocal(collider->GetNode().ToWorld(corner)));
    }
  }
  return hull.IsEmpty() ? Bounds::FromCenter({}, {}) : hull;
}

float BoatController::GetRestingWaterline() const {
  float mean = 0;
  for (Vec3 point : view.floatPoints) mean += point.y / float(view.floatPoints.size());
  return WaterLevel::SurfaceOffset + mean + settings.buoyancy.fullLiftDepth / 2 -
         settings.buoyancy.waterLineOffset;
}

Vec3 BoatController::GetWaterExitPosition() const {
  Bounds box = Bounds::FromCenter(GetNode().Position(), {});
  for (const Collider* collider : GetNode().GetBelow<Collider>()) {
    if (IsSolid(*collider)) box.Add(collider->GetBounds());
  }
  const Vec3 right = GetNode().Right().Flat().Normalized(), extents = box.Extents();
  const float reach = extents.x * std::fabs(right.x) + extents.z * std::fabs(right.z) + kWaterExitMargin;
  const float height = WaterLevel::IsKnown() ? WaterLevel::SurfaceHeight() : box.max.y;
  return box.Center().Flat() + right * reach + Vec3::Up() * height;
}

}  // namespace vehicles
