#include "game/player/camera/distant_view.h"

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/virtual_camera.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"

namespace player {

using core::TagsLayers;

namespace {

constexpr float kScope = 35;    // degrees: a narrower view is one through a scope
constexpr float kFarthest = 1;  // m

}  // namespace

void DistantView::OnCreated() { _near = GetNode().Require<engine::Camera>().near; }

float DistantView::FreeWay() const {
  const engine::Node& eye = GetNode();
  const auto& camera = eye.Require<engine::Camera>();
  const engine::LayerMask seen =
      ~engine::LayerMask(TagsLayers::MaskOf({"Player", "PlayerAI", TagsLayers::VehiclesRagdollDamage}));
  const float radius = kFarthest / camera.Projection().At(0, 0);  // half the width of the view there
  engine::Hit hit;
  float way = kFarthest;
  // A wall that the ball overlaps from the start is none to it.
  if (engine::ThePhysics().Raycast(eye.Position(), eye.Forward(), way, seen, &hit)) way = hit.distance;
  if (engine::ThePhysics().SphereCast(eye.Position(), radius, eye.Forward(), way, seen, &hit))
    way = hit.distance;
  return way;
}

// The nearer the view begins, the coarser are its depths far away.
void DistantView::OnLateUpdate() {
  auto& camera = GetNode().Require<engine::Camera>();
  // A zoomed selfie shows his own face, which no ray finds.
  const bool isScope = camera.fieldOfView < kScope && _eyes == engine::VirtualCamera::Live();
  camera.near = isScope ? std::max(_near, FreeWay() * 0.9f) : _near;
}

}  // namespace player
