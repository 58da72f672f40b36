/*
 * Carries one cell through loading, showing, hiding and unloading, and keeps the flags by which
 * others judge its state. Load hands out one shared task. LoadInternal makes a scene or a sleeping
 * node, lets the content function fill it, wakes it, marks the load finished and gathers its
 * renderers. Unload does nothing before that mark is set. DropContent is the common way out for a
 * failed load and for an unload.
 */
#include "game/world/streaming/world_cell.h"

#include <unordered_set>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "game/world/culling/culling_entity.h"
#include "game/world/culling/culling_settings.h"
#include "game/world/streaming/sector_dynamics_guard.h"

namespace world {

using engine::Node;
using engine::Task;

Task<> WorldCell::Load() {
  // A running or successful task is handed out again, a failed one is replaced, so that a later
  // call can try once more.
  if (_loadTask.IsEmpty() || (_loadTask.IsDone() && !_loadTask.IsSucceeded())) _loadTask = LoadInternal();
  return _loadTask;
}

Task<> WorldCell::LoadInternal() {
  _isLoadStarted = true;
  _isUnloadFinished = _isActive = false;
  if (_isSceneMode) {
    _scene = engine::TheScenes().Create(Model.reference);
    _root = Node::Create(Model.reference, *_scene);
  } else {
    _root = Node::Create(Model.reference);
    _root->SetActive(false);
  }
  try {
    co_await _content(Model, _root);
    if (!_root) throw engine::Cancelled();  // the scene has ended
  } catch (...) {
    // What was built so far goes too, and the started flag falls back, before the error reaches
    // those who wait.
    DropContent();
    throw;
  }
  if (_isSceneMode) {
    Activate();
  } else {
    _root->SetActive(true);
    _isActive = true;
  }
  _loadFinishTime = engine::TheClock().UnscaledTime();
  _isLoadFinished = true;
  _renderRoot.Initialize(*_root);
  SectorDynamicsGuard::Release(Model.position.bounds);
  SectorDynamicsGuard::Resume(Model.LoadBounds());
}

void WorldCell::Activate() {
  if (_isActive) return;
  Touch(engine::TheClock().Time());
  if (_scene) engine::TheScenes().Show(*_scene);
  _isActive = true;
}

bool WorldCell::Unload() {
  if (!_isLoadFinished) return false;
  DropContent();
  // Without this the next Load would return the old successful task and build nothing.
  _loadTask = {};
  _isUnloadFinished = true;
  return true;
}

void WorldCell::DropContent() {
  if (_scene) {
    engine::TheScenes().Unload(*_scene);
  } else if (_root) {
    _root->Destroy();
  }
  _scene.Clear(), _root.Clear();
  _renderRoot.Clear();
  _isLoadStarted = _isLoadFinished = _isActive = false;
}

bool WorldCell::OwnsObject(const Node& node) const {
  return _isSceneMode ? _scene == &node.GetScene() : _root && node.IsBelow(*_root);
}

void WorldCell::RenderRoot::Initialize(const Node& root) {
  Clear();
  // Those that the culling switches are left to it.
  std::unordered_set<const engine::MeshRenderer*> culled;
  for (const CullingEntity* entity : root.GetBelow<CullingEntity>(true)) {
    if (!entity->settings || !Has(entity->settings->cullerType, core::CullerType::Renderers)) continue;
    for (auto& renderer : entity->renderers) culled.insert(renderer.Get());
  }
  for (auto* renderer : root.GetBelow<engine::MeshRenderer>(true)) {
    if (!culled.contains(renderer)) _renderers.emplace_back(renderer);
  }
  _rendererStates.resize(_renderers.size());
}

void WorldCell::RenderRoot::SetVisible(bool visible) {
  // A cell without renderers stays marked visible, whatever is asked.
  if (visible == _visible || _renderers.empty()) return;
  _visible = visible;
  for (size_t i = 0; i < _renderers.size(); ++i) {
    if (!_renderers[i]) continue;
    // The state is noted only on hiding, so a renderer that was off before stays off when the cell
    // is shown again.
    if (!visible) _rendererStates[i] = _renderers[i]->IsEnabled();
    _renderers[i]->SetEnabled(visible && _rendererStates[i]);
  }
}

}  // namespace world
