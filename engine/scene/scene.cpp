/*
 * Wakes, replaces and unloads scenes and deletes what was destroyed during a frame. Taking a scene
 * down tells its nodes at once but leaves them in memory, as the caller may be one of them; Sweep
 * deletes them later. Callbacks may create, destroy or unload in the middle of these steps, so
 * loops go by index or over a list taken aside, and iterators are looked up again.
 */
#include "engine/scene/scene.h"

#include <algorithm>

#include "engine/base/errors.h"

namespace engine {
namespace {
Scenes* current = nullptr;
}

Scene::Scene(std::string name) : _name(std::move(name)) {}
Scene::~Scene() {
  while (!_roots.empty()) _roots.pop_back();
}

Node* Scene::Find(std::string_view path) const {
  size_t slash = path.find('/');
  for (auto& root : _roots) {
    if (root->name != path.substr(0, slash)) continue;
    if (slash == std::string_view::npos) return root.get();
    if (Node* found = root->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

void Scene::Activate() {
  if (_activated) return;
  // Set before the loop, because the roots read it in RefreshActive.
  _activated = true;
  for (size_t i = 0; i < _roots.size(); ++i) _roots[i]->RefreshActive();
}

Scenes::Scenes() {
  current = this;
  _kept = &Create("Kept");
  _kept->Activate();
  _active = &Create("Empty");
  _active->Activate();
}

void Scenes::TakeDownAll() {
  // Backwards, so that the kept scene, which was made first, goes last.
  for (size_t i = _all.size(); i-- > 0;) TakeDown(*_all[i]);
  Sweep();
  // All roots go while every scene still exists.
  for (size_t i = _all.size(); i-- > 0;) _all[i]->_roots.clear();
}

Scenes::~Scenes() {
  TakeDownAll();
  while (!_all.empty()) _all.pop_back();
  if (current == this) current = nullptr;
}

Scenes& Scenes::Current() {
  if (!current) throw InvalidOperation("No engine is running.");
  return *current;
}

Scene& Scenes::Create(std::string name) {
  _all.push_back(std::make_unique<Scene>(std::move(name)));
  return *_all.back();
}

void Scenes::Replace(Scene& next) {
  std::vector<Scene*> old;
  for (auto& scene : _all) {
    // Collected first, since Unload changes _all. Scenes that still sleep are left alone.
    if (scene.get() != &next && scene.get() != _kept && scene->_activated) old.push_back(scene.get());
  }
  // The next one counts as active while the old ones go, so that what they still create lands in it.
  Scene* before = _active;
  _active = &next;
  for (Scene* scene : old) Unload(*scene);
  next.Activate();
  if (before != &next) OnActiveChanged(next);
}

void Scenes::Show(Scene& scene) { scene.Activate(); }

void Scenes::SetActive(Scene& scene) {
  if (_active == &scene) return;
  _active = &scene;
  OnActiveChanged(scene);
}

void Scenes::Unload(Scene& scene) {
  if (&scene == _kept) throw ArgumentError("The kept scene cannot be unloaded.");
  auto find = [&] {
    return std::find_if(_all.begin(), _all.end(), [&](auto& other) { return other.get() == &scene; });
  };
  if (find() == _all.end()) return;  // unloaded already, and waiting to be deleted
  bool wasActivated = scene.IsActivated();
  TakeDown(scene);
  std::string name = scene.Name();
  // Looked up again, since callbacks in TakeDown may have changed _all.
  auto found = find();
  if (found == _all.end()) return;  // somebody in it has asked for the same as it went
  // Whoever asked for it may well stand in this scene.
  _unloaded.push_back(std::move(*found));
  _all.erase(found);
  if (_active == &scene) {
    // Falls back to the last activated scene in the list, or to the kept one if there is no other.
    _active = _kept;
    for (auto& other : _all) {
      if (other->_activated) _active = other.get();
    }
  }
  if (wasActivated) OnUnloaded(name);
}

// Everybody hears of the end before anything is deleted.
void Scenes::TakeDown(Scene& scene) {
  scene._activated = false;  // what is still made in it never wakes
  for (size_t i = 0; i < scene._roots.size(); ++i) {
    // Set directly instead of through Destroy, since these nodes are not queued but go with their
    // scene. Their children fall asleep through them.
    scene._roots[i]->_destroying = true;
    scene._roots[i]->RefreshActive();
  }
  for (size_t i = 0; i < scene._roots.size(); ++i) scene._roots[i]->NotifyDestroyed();
}

void Scenes::Destroy(Node& node) { _destroyedNodes.push_back(&node); }
void Scenes::Destroy(Component& component) { _destroyedComponents.push_back(&component); }

void Scenes::Sweep() {
  // OnDestroyed may destroy more, so this repeats until both queues are empty. Each batch is taken
  // out first, so that new entries do not disturb the loop over it.
  while (!_destroyedNodes.empty() || !_destroyedComponents.empty()) {
    for (Ref<Component> ref : std::exchange(_destroyedComponents, {})) {
      Component* component = ref.Get();
      // Already deleted, for instance along with its node.
      if (!component) continue;
      if (component->_created) Guard(component->GetNode().name, [&] { component->OnDestroyed(); });
      auto& place = component->GetNode()._components;
      auto found =
          std::find_if(place.begin(), place.end(), [&](auto& other) { return other.get() == component; });
      std::unique_ptr<Component> gone = std::move(*found);
      place.erase(found);
      gone->EndLife();
    }
    for (Ref<Node> ref : std::exchange(_destroyedNodes, {})) {
      Node* node = ref.Get();
      if (!node) continue;
      node->NotifyDestroyed();
      // The returned owner is dropped, which deletes the node and all below it.
      node->Detach();
    }
  }
  for (auto& scene : std::exchange(_unloaded, {})) scene.reset();
}

}  // namespace engine
