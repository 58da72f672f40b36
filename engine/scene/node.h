#pragma once
// An object of a scene: a place in the world, children, and components that give it something to do.
// A node is owned by its parent or its scene; hold it by Ref.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/errors.h"
#include "engine/scene/component.h"

namespace engine {

class Scene;

class Node : public Tracked {
 public:
  using Builder = std::function<void(Node&)>;

  // Under a parent, or at the top of the active scene. Its components come to life as they are added.
  static Node& Create(std::string name, Node* parent = nullptr);
  static Node& Create(std::string name, Scene& scene);
  // The same, but nothing in it comes to life before the builder has returned.
  static Node& Build(std::string name, Node* parent, const Builder& builder);
  ~Node();

  std::string name;
  std::string tag;
  int layer = 0;
  // The layer of this node and all below it.
  void SetLayerOfAll(int value);

  // --- life ---
  // Switched off at once, deleted at the end of the frame.
  void Destroy();
  bool IsBeingDestroyed() const { return _destroying; }
  void SetActive(bool active);
  bool IsActiveSelf() const { return _activeSelf; }
  bool IsActive() const { return _active; }  // with all above it
  CancellationToken DestroyToken();
  // Survives scene loads from now on (it moves to the top).
  void KeepAcrossScenes();

  // --- tree ---
  Node* Parent() const { return _parent; }
  void SetParent(Node* parent, bool keepWorldPose = true);
  int ChildCount() const { return int(_children.size()); }
  Node& Child(int index) const;
  const std::vector<std::unique_ptr<Node>>& Children() const { return _children; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  Node* Find(std::string_view path) const;       // "Body/Head", below this node
  Node* FindBelow(std::string_view name) const;  // the first of this name at any depth
  bool IsBelow(const Node& other) const;         // also true for itself
  Scene& GetScene() const { return *_scene; }

  // --- pose ---
  Vec3 LocalPosition() const { return _localPosition; }
  Quat LocalRotation() const { return _localRotation; }
  Vec3 LocalScale() const { return _localScale; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(const Quat& rotation);
  void SetLocalScale(Vec3 scale);
  void SetLocalPose(Vec3 position, const Quat& rotation);
  Vec3 Position() const { return World().position; }
  Quat Rotation() const { return World().rotation; }
  Vec3 Scale() const { return World().scale; }
  void SetPosition(Vec3 position);
  void SetRotation(const Quat& rotation);
  void SetPose(Vec3 position, const Quat& rotation);
  Vec3 Forward() const { return Rotation().Forward(); }
  Vec3 Right() const { return Rotation().Right(); }
  Vec3 Up() const { return Rotation().Up(); }
  Vec3 ToWorld(Vec3 localPoint) const;
  Vec3 ToLocal(Vec3 worldPoint) const;
  void LookAt(Vec3 point, Vec3 up = Vec3::Up());

  // --- components ---
  template <class T, class... Args>
  T& AddComponent(Args&&... args) {
    auto component = std::make_unique<T>(std::forward<Args>(args)...);
    T& added = *component;
    Attach(std::move(component), Component::UsesOf<T>());
    return added;
  }
  void RemoveComponent(Component& component);  // deleted at the end of the frame
  // T may be an interface. Null when there is none.
  template <class T>
  T* GetComponent() const {
    for (auto& component : _components) {
      if (auto* found = dynamic_cast<T*>(component.get()); found && !component->_removed) return found;
    }
    return nullptr;
  }
  template <class T>
  T& Require() const {
    if (T* found = GetComponent<T>()) return *found;
    throw NullReference("\"" + name + "\" has no such component.");
  }
  template <class T>
  T* GetInParents() const {  // this node first
    for (const Node* node = this; node; node = node->_parent) {
      if (T* found = node->GetComponent<T>()) return found;
    }
    return nullptr;
  }
  // This node and all below it, in the order of the tree.
  template <class T>
  std::vector<T*> GetBelow(bool alsoInactive = false) const {
    std::vector<T*> found;
    Visit([&](const Node& node) {
      if (!alsoInactive && !node._active) return false;
      for (auto& component : node._components) {
        if (auto* typed = dynamic_cast<T*>(component.get()); typed && !component->_removed)
          found.push_back(typed);
      }
      return true;
    });
    return found;
  }
  template <class T>
  T* GetFirstBelow(bool alsoInactive = false) const {
    auto all = GetBelow<T>(alsoInactive);
    return all.empty() ? nullptr : all.front();
  }
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

  // Visits this node and those below it; a visitor that returns false keeps out of the node's children.
  void Visit(const std::function<bool(const Node&)>& visitor) const;

 private:
  friend class Component;
  friend class Physics;
  friend class Scene;
  friend class Scenes;
  struct WorldPose {
    Vec3 position;
    Quat rotation;
    Vec3 scale{1, 1, 1};
  };

  Node(std::string name, Scene& scene, Node* parent);
  void Attach(std::unique_ptr<Component> component, unsigned uses);
  void RefreshActive();
  void RefreshComponent(Component& component);
  void Moved();
  void TreeChanged();
  const WorldPose& World() const;
  void SetScene(Scene& scene);
  void NotifyDestroyed();
  std::unique_ptr<Node> Detach();

  Scene* _scene;
  Node* _parent;
  std::vector<std::unique_ptr<Node>> _children;
  std::vector<std::unique_ptr<Component>> _components;
  Vec3 _localPosition, _localScale{1, 1, 1};
  Quat _localRotation;
  mutable WorldPose _world;
  mutable bool _stale = true;
  unsigned _uses = 0;  // of all its components together
  // _held keeps a node asleep while it is built or while its scene waits for its activation.
  bool _activeSelf = true, _active = false, _held = false, _destroying = false;
  std::unique_ptr<CancellationSource> _destroyed;
};

}  // namespace engine
