#pragma once

#include "engine/scene/node.h"

namespace core {

// For objects that may be gone. Pointers and Refs both serve.
class ComponentExtensions {
 public:
  using AnyComponent = engine::Ref<engine::Component>;
  using AnyNode = engine::Ref<engine::Node>;

  static bool IsAlive(const AnyComponent& component) { return component.IsAlive(); }
  static bool IsAlive(const AnyNode& node) { return node.IsAlive(); }
  static bool IsNullOrDestroyed(const AnyComponent& component) { return !component.IsAlive(); }
  static bool IsNullOrDestroyed(const AnyNode& node) { return !node.IsAlive(); }
  // Of the component's object.
  static void SetGameObjectState(const AnyComponent& component, bool state) {
    if (component) component->GetNode().SetActive(state);
  }
  static void DestroySafe(const AnyComponent& component) {
    if (component) component->GetNode().Destroy();
  }
};

}  // namespace core
