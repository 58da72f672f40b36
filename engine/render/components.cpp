// The components that are drawn enter the lists of the scene and leave them.

#include "engine/math/measures.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/painters/scene_lists.h"
#include "engine/render/painters/scene_view.h"
#include "engine/render/scenery/light_map.h"
#include "engine/render/scenery/room_light.h"
#include "engine/render/scenery/static_batch.h"
#include "engine/scene/node.h"

namespace engine {

SceneLists& TheSceneLists() {
  static SceneLists lists;
  return lists;
}

void MeshRenderer::OnEnabled() {
  auto& all = TheSceneLists().meshes;
  _index = int(all.size());
  all.push_back(this);
}

void MeshRenderer::OnDisabled() {
  auto& all = TheSceneLists().meshes;
  if (_index < 0) return;
  all[size_t(_index)] = all.back();
  all[size_t(_index)]->_index = _index;
  all.pop_back();
  _index = -1;
}

void MeshRenderer::SetModel(ModelRef model) { _model = std::move(model); }

void SkinnedRenderer::SetBones(std::vector<Ref<Node>> bones) {
  _bones = std::move(bones);
  _restInverse.clear();
  Matrix toLocal = PlaceOf(GetNode()).Inverse();
  for (const Ref<Node>& bone : _bones) _restInverse.push_back((toLocal * PlaceOf(*bone)).Inverse());
}

StaticBatch::StaticBatch() = default;
StaticBatch::~StaticBatch() = default;

void StaticBatch::Add(ModelRef model, const ModelCopy& copy, bool castsShadow) {
  Add(std::move(model), std::vector<ModelCopy>{copy}, castsShadow);
}

void StaticBatch::Add(ModelRef model, const std::vector<ModelCopy>& copies, bool castsShadow) {
  if (!model || copies.empty()) return;
  for (auto& group : _groups) {
    if (group->model != model || group->castsShadow != castsShadow) continue;
    group->copies.insert(group->copies.end(), copies.begin(), copies.end());
    return;
  }
  _groups.push_back(std::make_unique<Group>(Group{std::move(model), castsShadow, copies, {}, {}, {}, 0}));
}

void StaticBatch::Add(const LampGlow& glow) { _glows.push_back(glow); }
void StaticBatch::Add(const SolidBlock& block) { _blocks.push_back(block); }

void StaticBatch::OnEnabled() {
  Matrix node = PlaceOf(GetNode());
  _bounds = {};
  for (auto& group : _groups) {
    group->instances.clear();
    group->spheres.clear();
    group->scales.clear();
    group->reach = 0;
    for (const ModelCopy& copy : group->copies) {
      Matrix place = node * Matrix::FromPose(copy.position, Quat::Yaw(copy.yaw), copy.scale);
      float size =
          std::max({place.Column(0).Length(), place.Column(1).Length(), place.Column(2).Length(), 1e-6f});
      Sphere sphere{place.Point(group->model->GetBounds().Center()), group->model->Radius() * size};
      group->instances.push_back(MakeInstance(place, copy.tint));
      group->spheres.push_back(sphere);
      group->scales.push_back(size);
      group->reach = std::max(group->reach, group->model->Levels().back()->distance * size);
      _bounds.Add(sphere.GetBounds());
    }
  }
  _worldGlows = _glows;
  for (LampGlow& glow : _worldGlows) glow.position = node.Point(glow.position);
  _worldBlocks = _blocks;
  for (SolidBlock& block : _worldBlocks) {
    block.foot = node.Point(block.foot);
    block.yaw += YawOf(GetNode().Forward());
  }
  TheSceneLists().batches.push_back(this);
  ++TheSceneLists().stillVersion;
}

void StaticBatch::OnDisabled() {
  SceneLists::Remove(TheSceneLists().batches, this);
  ++TheSceneLists().stillVersion;
}

void Camera::OnEnabled() { TheSceneLists().cameras.push_back(this); }
void Camera::OnDisabled() { SceneLists::Remove(TheSceneLists().cameras, this); }
void LineRenderer::OnEnabled() { TheSceneLists().lines.push_back(this); }
void LineRenderer::OnDisabled() { SceneLists::Remove(TheSceneLists().lines, this); }
void Billboard::OnEnabled() { TheSceneLists().billboards.push_back(this); }
void Billboard::OnDisabled() { SceneLists::Remove(TheSceneLists().billboards, this); }
void PaintedSheet::OnEnabled() { TheSceneLists().sheets.push_back(this); }
void PaintedSheet::OnDisabled() { SceneLists::Remove(TheSceneLists().sheets, this); }
void GlowSprite::OnEnabled() { TheSceneLists().glows.push_back(this); }
void GlowSprite::OnDisabled() { SceneLists::Remove(TheSceneLists().glows, this); }

void GroundLight::OnEnabled() { TheSceneLists().groundLights.push_back(this); }
void GroundLight::OnDisabled() { SceneLists::Remove(TheSceneLists().groundLights, this); }

void RoomLight::OnEnabled() { TheSceneLists().rooms.push_back(this); }
void RoomLight::OnDisabled() { SceneLists::Remove(TheSceneLists().rooms, this); }

void FaceLight::OnEnabled() { TheSceneLists().faces.push_back(this); }
void FaceLight::OnDisabled() { SceneLists::Remove(TheSceneLists().faces, this); }

void TownLight::OnEnabled() {
  TheSceneLists().lights.push_back(this);
  ++TheSceneLists().lightVersion;
}

void TownLight::OnDisabled() {
  SceneLists::Remove(TheSceneLists().lights, this);
  ++TheSceneLists().lightVersion;
}

}  // namespace engine
