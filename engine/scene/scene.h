#pragma once
// A scene holds nodes; Scenes holds the scenes: one active, one kept across loads, others beside them.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/scene/ticker.h"

namespace engine {

class Node;

class Scene : public Tracked {
 public:
  explicit Scene(std::string name);
  ~Scene();
  const std::string& Name() const { return _name; }
  const std::vector<std::unique_ptr<Node>>& Roots() const { return _roots; }
  Node* Find(std::string_view path) const;  // also inactive ones
  // Nodes made in it sleep until it is activated.
  bool IsActivated() const { return _activated; }
  void Activate();

  template <class T>
  T* FindComponent(bool alsoInactive = true) const;

 private:
  friend class Node;
  friend class Scenes;
  std::string _name;
  std::vector<std::unique_ptr<Node>> _roots;
  bool _activated = false;
};

class Scenes {
 public:
  Scenes();
  ~Scenes();
  // Of the running engine.
  static Scenes& Current();

  Scene& Active() const { return *_active; }
  Scene& Kept() const { return *_kept; }
  const std::vector<std::unique_ptr<Scene>>& All() const { return _all; }
  // A scene that sleeps; fill it, then Replace or Show it.
  Scene& Create(std::string name);
  // Takes down all other scenes but the kept one, then wakes this one.
  void Replace(Scene& next);
  // Wakes it beside the others.
  void Show(Scene& scene);
  void SetActive(Scene& scene);
  void TakeDownAll();  // the end of the run: everybody is told, then deleted
  // Its objects are told at once and deleted at the end of the frame.
  void Unload(Scene& scene);

  Event<Scene&> OnActiveChanged;
  Event<const std::string&> OnUnloaded;

  // For the frame loop: deletes what was destroyed in this frame.
  void Sweep();
  void Destroy(Node& node);
  void Destroy(Component& component);
  Ticker& GetTicker() { return _ticker; }

 private:
  void TakeDown(Scene& scene);
  Ticker _ticker;
  std::vector<std::unique_ptr<Scene>> _all;
  Scene* _active = nullptr;
  Scene* _kept = nullptr;
  std::vector<std::unique_ptr<Scene>> _unloaded;
  std::vector<Ref<Node>> _destroyedNodes;
  std::vector<Ref<Component>> _destroyedComponents;
};

}  // namespace engine

#include "engine/scene/node.h"

namespace engine {
template <class T>
T* Scene::FindComponent(bool alsoInactive) const {
  for (auto& root : _roots) {
    if (T* found = root->GetFirstBelow<T>(alsoInactive)) return found;
  }
  return nullptr;
}
}  // namespace engine
