// The components that are drawn enter the lists of the scene and leave them.

#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/light_map.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/scene_lists.h"
#include "engine/render/static_batch.h"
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
  _rest.clear();
  for (const Ref<Node>& bone : _bones) {
    Quat turn = GetNode().Rotation().Inverse();
    _rest.push_back({GetNode().ToLocal(bone->Position()), turn * bone->Rotation()});
  }
}

void StaticBatch::Add(ModelRef model, const ModelCopy& copy, bool castsShadow) {
  Add(std::move(model), std::vector<ModelCopy>{copy}, castsShadow);
}

void StaticBatch::Add(ModelRef model, const std::vector<ModelCopy>& copies, bool castsShadow) {
  if (!model || copies.empty()) return;
  for (Group& group : _groups) {
    if (group.model != model || group.castsShadow != castsShadow) continue;
    group.copies.insert(group.copies.end(), copies.begin(), copies.end());
    return;
  }
  _groups.push_back({std::move(model), castsShadow, copies});
}

void StaticBatch::OnEnabled() {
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
void GlowSprite::OnEnabled() { TheSceneLists().glows.push_back(this); }
void GlowSprite::OnDisabled() { SceneLists::Remove(TheSceneLists().glows, this); }

void TownLight::OnEnabled() {
  TheSceneLists().lights.push_back(this);
  ++TheSceneLists().lightVersion;
}

void TownLight::OnDisabled() {
  SceneLists::Remove(TheSceneLists().lights, this);
  ++TheSceneLists().lightVersion;
}

}  // namespace engine
