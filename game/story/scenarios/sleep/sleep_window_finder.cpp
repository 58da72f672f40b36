#include "game/story/scenarios/sleep/sleep_window_finder.h"

#include <cfloat>

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/core/base/tags_layers.h"
#include "game/story/scenarios/sleep/bed_sleep_spot.h"
#include "game/story/scenarios/sleep/sleep_settings.h"

namespace story {
using core::TagsLayers;
using engine::Node;
using engine::Quat;
using engine::ThePhysics;
using engine::Vec3;
namespace {

Vec3 ThinAxis(const Node& node, Vec3 size) {
  if (size.x <= size.y && size.x <= size.z) return node.Right();
  return size.y <= size.z ? node.Up() : node.Forward();
}

bool IsWall(const engine::Hit& hit) {
  Vec3 size = hit.collider->GetBounds().Size();
  return std::max({size.x, size.y, size.z}) >= SleepWindowFinder::FurnitureSize;
}

}  // namespace

uint32_t SleepWindowFinder::SolidLayers() {
  return ~engine::MaskOf(TagsLayers::LayerIndex(TagsLayers::LayerIgnoreRaycast));
}

std::optional<engine::Pose> SleepWindowFinder::TryFind(const BedSleepSpot& bed, const SleepSettings& settings,
                                                       float fieldOfView) {
  Vec3 roomPoint = bed.lyingPoint->Position() + Vec3::Up() * RoomPointHeight;
  std::optional<View> best;
  auto score = [&](const View& view) {
    return view.clearDistance - 2 * Vec3::Distance(roomPoint, view.camera);
  };
  for (const engine::Found& found :
       ThePhysics().OverlapSphere(roomPoint, settings.windowSearchRadius, SolidLayers())) {
    const auto* glass = dynamic_cast<const engine::BoxCollider*>(found.collider);
    if (!glass || !glass->GetNode().GetComponent<SleepWindow>()) continue;
    auto view = TryGetView(*glass, roomPoint, bed.GetNode(), settings.windowFill, fieldOfView);
    if (view && (!best || score(*view) > score(*best))) best = view;
  }
  if (!best) return {};
  return engine::Pose{best->camera,
                      Quat::LookRotation(best->outward) * Quat::FromEuler(-settings.windowPitch, 0, 0)};
}

std::optional<SleepWindowFinder::View> SleepWindowFinder::TryGetView(const engine::BoxCollider& glass,
                                                                     Vec3 roomPoint, const Node& bed,
                                                                     float fill, float fieldOfView) {
  const Node& node = glass.GetNode();
  Vec3 center = node.ToWorld(glass.Center()), scale = node.Scale();
  Vec3 size(std::fabs(glass.Size().x * scale.x), std::fabs(glass.Size().y * scale.y),
            std::fabs(glass.Size().z * scale.z));

  Vec3 outward = ThinAxis(node, size).Flat();
  if (outward.Length() < 0.1f) return {};  // a skylight
  outward = outward.Normalized();
  if (Vec3::Dot(center - roomPoint, outward) < 0) outward = -outward;
  Vec3 side = Vec3::Cross(Vec3::Up(), outward);
  float width = size.x * std::fabs(Vec3::Dot(node.Right(), side)) +
                size.y * std::fabs(Vec3::Dot(node.Up(), side)) +
                size.z * std::fabs(Vec3::Dot(node.Forward(), side));
  float fillDistance =
      glass.GetBounds().Size().y / 2 / std::tan(fieldOfView / 2 / engine::kRadToDeg) / std::max(fill, 0.1f);

  Vec3 camera;
  float clearance = -1;
  for (float shift : Shifts) {
    Vec3 from = center + side * (width * shift) - outward * GlassOffset;
    float free =
        std::min(fillDistance, ObstacleDistance(from, -outward, fillDistance, CameraRadius, bed, false));
    if (free <= clearance) continue;
    camera = from - outward * free;
    clearance = free;
    if (free >= fillDistance) break;
  }
  if (clearance < MinCameraDistance) return {};

  Vec3 toRoom = roomPoint - camera;
  if (ObstacleDistance(camera, toRoom, toRoom.Length(), 0, bed, true) < toRoom.Length()) return {};

  engine::Hit hit;
  bool isBlocked = ThePhysics().Raycast(center + outward * GlassOffset, Quat::AngleAxis(-5, side) * outward,
                                        MaxClearDistance, SolidLayers(), &hit);
  return View{camera, outward, isBlocked ? hit.distance : MaxClearDistance};
}

float SleepWindowFinder::ObstacleDistance(Vec3 from, Vec3 direction, float distance, float radius,
                                          const Node& bed, bool wallsOnly) {
  if (distance <= 0) return FLT_MAX;
  std::array<engine::Hit, 32> hits;
  int count = radius > 0 ? ThePhysics().SphereCastAll(from, radius, direction, distance, SolidLayers(), hits)
                         : ThePhysics().RaycastAll(from, direction, distance, SolidLayers(), hits);
  for (const engine::Hit& hit : std::span(hits).first(size_t(count))) {
    if (hit.distance > 0 && !hit.collider->GetNode().IsBelow(bed) && (!wallsOnly || IsWall(hit)))
      return hit.distance;
  }
  return FLT_MAX;
}

}  // namespace story
