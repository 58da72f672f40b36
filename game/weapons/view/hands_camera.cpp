/*
 * Adds a second camera below the eyes that draws only the layers of arms and held items, after
 * clearing depth alone, so the picture of the world stays behind them. Each late update it follows
 * the eyes' field of view and the main camera's shadow setting.
 */
#include "game/weapons/view/hands_camera.h"

#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/virtual_camera.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"

namespace weapons {

using core::TagsLayers;

constexpr float kEyepiece = 0.095f, kArmsLength = 5;  // m

HandsCamera::HandsCamera(engine::VirtualCamera& eyes, float narrowest) : _eyes(eyes), _narrowest(narrowest) {}

uint32_t HandsCamera::Layers() {
  return uint32_t(TagsLayers::MaskOf({TagsLayers::LayerFpsItems, TagsLayers::LayerFpsArms}));
}

void HandsCamera::OnCreated() {
  _camera = &GetNode().AddComponent<engine::Camera>();
  _camera->clear = engine::Camera::Clear::Depth;
  _camera->layers = Layers();
  _camera->order = 1;
  _camera->near = 0.015f;
  _camera->hasEffects = false;
}

void HandsCamera::OnLateUpdate() {
  _camera->SetEnabled(_eyes == engine::VirtualCamera::Live());
  if (const engine::Camera* world = engine::Camera::Main()) _camera->hasShadows = world->hasShadows;
  // With a narrowest view of 50, eyes at 20 degrees still show the hands at 50, and as 20 is below
  // 25 nothing beyond 0.095 m is drawn. At 30 degrees the limit is 5 m again.
  _camera->fieldOfView = std::max(_eyes->fieldOfView, _narrowest);
  // Through a scope he sees its eyepiece and the world, not the rest of the gun.
  _camera->far = _eyes->fieldOfView < _narrowest / 2 ? kEyepiece : kArmsLength;
}

}  // namespace weapons
