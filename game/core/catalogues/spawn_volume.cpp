/*
 * Measures how much room a unit takes and compares such boxes. Each counted component gives bounds
 * in its own node's space; their corners are carried into the root's axes and gathered in one box,
 * which is then set at the wanted pose. Solid colliders decide, and drawn meshes are asked only
 * when the colliders give nothing. Templates go through the same path on a temporary copy, and
 * UnitSettings keeps that result so that LoadAsync only has to place it.
 */
#include "game/core/catalogues/spawn_volume.h"

#include <array>
#include <limits>

#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/assets/local_asset_reference_loader.h"
#include "game/core/catalogues/unit_settings.h"

namespace core {

using engine::Bounds;
using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

// Replaces a scale of 0 as divisor, and is also the limit up to which a squared size counts as
// none.
constexpr float kTiny = std::numeric_limits<float>::denorm_min();
constexpr float kTouchTolerance = 0.0001f;  // m; also keeps parallel edges from counting as a gap

// Round shapes stay round on a stretched node, so their size is worked out in the world and brought back.
Bounds RoundBounds(Vec3 center, Vec3 worldSize, Vec3 scale) {
  // The node's scale is applied again when the corners go to the world, so it is divided out here.
  // A sphere of radius 1 on a node scaled (2, 1, 1) is 4 wide in the world; its local size becomes
  // (2, 4, 4), which the scale turns back into 4 each way.
  return Bounds::FromCenter(center,
                            {worldSize.x / std::max(scale.x, kTiny), worldSize.y / std::max(scale.y, kTiny),
                             worldSize.z / std::max(scale.z, kTiny)});
}

Bounds CapsuleBounds(Vec3 center, float radius, float height, engine::Axis axis, Vec3 scale) {
  std::array<float, 3> by{scale.x, scale.y, scale.z};
  size_t along = size_t(axis);
  // The thickness follows the larger scale across the axis, the length the scale along it, but
  // never less than the thickness. With radius 0.5, height 2, axis Y and scale (1, 3, 2), the
  // diameter is 2 and the length 6.
  float diameter = 2 * radius * std::max(by[(along + 1) % 3], by[(along + 2) % 3]);
  std::array<float, 3> size{diameter, diameter, diameter};
  size[along] = std::max(diameter, by[along] * height);
  return RoundBounds(center, {size[0], size[1], size[2]}, scale);
}

// In the space of the component's node; empty for what doesn't count.
Bounds ColliderBounds(const engine::Component& component) {
  auto* collider = dynamic_cast<const engine::Collider*>(&component);
  // Triggers take up no room, so they count as little as components that are no colliders.
  if (!collider || collider->IsTrigger()) return {};
  // A mirrored node has a negative scale, which must not turn a size negative.
  Vec3 scale = Abs(collider->GetNode().Scale());
  if (auto* box = dynamic_cast<const engine::BoxCollider*>(collider)) {
    // A box stretches with its node, so unlike the round shapes it needs no correction; the same
    // goes for the hull's points below.
    return Bounds::FromCenter(box->Center(), box->Size());
  }
  if (auto* sphere = dynamic_cast<const engine::SphereCollider*>(collider)) {
    float diameter = 2 * sphere->Radius() * std::max({scale.x, scale.y, scale.z});
    return RoundBounds(sphere->Center(), Vec3::One() * diameter, scale);
  }
  if (auto* capsule = dynamic_cast<const engine::CapsuleCollider*>(collider)) {
    return CapsuleBounds(capsule->Center(), capsule->Radius(), capsule->Height(), capsule->GetAxis(), scale);
  }
  if (auto* walker = dynamic_cast<const engine::CharacterCapsule*>(collider)) {
    return CapsuleBounds({}, walker->Radius(), walker->Height(), engine::Axis::Y, scale);
  }
  Bounds bounds;
  if (auto* hull = dynamic_cast<const engine::ConvexCollider*>(collider)) {
    for (Vec3 point : hull->Points()) bounds.Add(point);
  }
  return bounds;
}

Bounds RendererBounds(const engine::Component& component) {
  auto* renderer = dynamic_cast<const engine::MeshRenderer*>(&component);
  return renderer && renderer->GetModel() ? renderer->GetModel()->GetBounds() : Bounds();
}

// Along the root's axes, at the size it has in the world. The root itself may be switched off.
Bounds Measure(const Node& root, Bounds (*boundsOf)(const engine::Component&)) {
  Bounds all;
  // Only the root's turn and position are undone, not its scale, so the result stays in metres of
  // the world.
  Quat intoRoot = root.Rotation().Inverse();
  root.Visit([&](const Node& node) {
    // The root is let through because MeasureTemplate switches its copy off before measuring it.
    if (&node != &root && !node.IsActiveSelf()) return false;
    for (auto& component : node.Components()) {
      Bounds own = component->IsEnabled() ? boundsOf(*component) : Bounds();
      // The bits of the number pick the corner: 5 is 1 + 4, so max.x, min.y and max.z. All eight
      // are needed, since on a turned node any of them may reach farthest.
      for (int corner = 0; corner < 8 && !own.IsEmpty(); ++corner) {
        Vec3 point(corner & 1 ? own.max.x : own.min.x, corner & 2 ? own.max.y : own.min.y,
                   corner & 4 ? own.max.z : own.min.z);
        all.Add(intoRoot * (node.ToWorld(point) - root.Position()));
      }
    }
    return true;
  });
  return all;
}

SpawnVolume Placed(Vec3 center, Vec3 extents, Vec3 position, const Quat& rotation, float clearance) {
  // The centre is an offset along the unit's own axes, so it turns with the unit before the
  // position is added. A negative clearance counts as 0.
  return {position + rotation * center, extents + Vec3::One() * std::max(clearance, 0.0f), rotation};
}

// A template is a recipe: it is measured on a copy that never wakes.
std::optional<SpawnVolume> MeasureTemplate(const engine::Template* source) {
  if (!source) return std::nullopt;
  Node& copy = Node::Build(source->Key(), nullptr, [&](Node& node) {
    // Must come before the recipe adds its components, or they could wake while the copy is being
    // built.
    node.SetActive(false);
    source->build(node);
  });
  std::optional<SpawnVolume> volume = SpawnVolume::TryCreate(&copy, {}, {}, 0);
  copy.Destroy();
  return volume;
}

std::array<Vec3, 3> AxesOf(const SpawnVolume& box) {
  return {box.Rotation.Right(), box.Rotation.Up(), box.Rotation.Forward()};
}

// Half the length of the box's shadow on a line: each half size counts by how far its axis points
// along it.
float Reach(Vec3 extents, const std::array<Vec3, 3>& axes, Vec3 along) {
  return Vec3::Dot(extents, engine::Abs({Vec3::Dot(along, axes[0]), Vec3::Dot(along, axes[1]),
                                         Vec3::Dot(along, axes[2])}));
}

}  // namespace

std::optional<SpawnVolume> SpawnVolume::TryCreate(const Node* root, Vec3 position, const Quat& rotation,
                                                  float clearance) {
  if (!root) return std::nullopt;
  Bounds box = Measure(*root, ColliderBounds);
  if (box.IsEmpty()) box = Measure(*root, RendererBounds);
  // A flat box passes; only one without size in all three directions is refused.
  if (box.Size().SqrLength() <= kTiny) return std::nullopt;
  return Placed(box.Center(), box.Extents(), position, rotation, clearance);
}

engine::Task<std::optional<SpawnVolume>> SpawnVolume::LoadTemplateAsync(UnitSettings* settings) {
  if (!settings->TemplateRef().IsValid()) {
    co_return MeasureTemplate(engine::TheContent().Find<engine::Template>(settings->Template().key));
  }
  LocalAssetGOReferenceLoader<Node> loader(settings->TemplateRef());
  std::optional<SpawnVolume> volume;
  std::exception_ptr error;
  try {
    volume = MeasureTemplate(co_await loader.LoadAsync());
  } catch (...) {
    // The error is held back so that the loader is released on both ways out, then thrown on to
    // whoever awaits.
    error = std::current_exception();
  }
  loader.Release();
  if (error) std::rethrow_exception(error);
  co_return volume;
}

// The pose is taken by value because the caller's own may be gone when the wait ends.
engine::Task<std::optional<SpawnVolume>> SpawnVolume::LoadAsync(UnitSettings* settings, Vec3 position,
                                                                Quat rotation, float clearance) {
  std::optional<SpawnVolume> own = co_await settings->GetSpawnVolumeAsync();
  if (!own) co_return std::nullopt;
  co_return Placed(own->Center, own->Extents, position, rotation, clearance);
}

// Two boxes are apart exactly when some axis shows a gap between their shadows. Three axes of each
// box and the nine cross products of their edges are enough to find it. Boxes that just touch
// count as overlapping.
bool SpawnVolume::Overlaps(const SpawnVolume& other) const {
  const std::array<Vec3, 3> mine = AxesOf(*this), theirs = AxesOf(other);
  auto separates = [&](Vec3 axis) {
    return std::fabs(Vec3::Dot(axis, other.Center - Center)) >
           Reach(Extents, mine, axis) + Reach(other.Extents, theirs, axis) + kTouchTolerance;
  };
  for (size_t i = 0; i < 3; ++i) {
    if (separates(mine[i]) || separates(theirs[i])) return false;
    for (Vec3 edge : theirs) {
      if (separates(Vec3::Cross(mine[i], edge))) return false;
    }
  }
  return true;
}

SpawnVolume SpawnVolume::ExtendDown(float distance) const {
  // Half the distance goes into the centre and half into the size, so the top of an upright box
  // stays: from 0 to 2 high, extended by 4, it reaches from -4 to 2. A tilted box grows along each
  // of its axes by that axis's share.
  Vec3 half = Vec3::Up() * (std::max(distance, 0.0f) / 2);
  return {Center - half, Extents + Abs(Rotation.Inverse() * half), Rotation};
}

std::vector<engine::Found> SpawnVolume::GetOverlaps() const {
  return engine::ThePhysics().OverlapBox(Center, Extents, Rotation, engine::kAllLayers);
}

}  // namespace core
