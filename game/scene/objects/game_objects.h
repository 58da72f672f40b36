#pragma once
// Switches whole lists of scene objects, and finds objects of a type in the loaded scenes.

#include <vector>

#include "engine/base/object.h"
#include "engine/scene/node.h"
#include "engine/scene/scene.h"

namespace scene {

struct GameObjects {
  // Whoever is gone is skipped.
  static void SetState(const std::vector<engine::Ref<engine::Node>>& objects, bool active) {
    for (auto& object : objects) {
      if (object) object->SetActive(active);
    }
  }
  template <class T>
  static void SetState(const std::vector<engine::Ref<T>>& behaviours, bool enabled) {
    for (auto& behaviour : behaviours) {
      if (behaviour) behaviour->SetEnabled(enabled);
    }
  }
  template <class T>
  static void SetStateGo(const std::vector<engine::Ref<T>>& behaviours, bool active) {
    for (auto& behaviour : behaviours) {
      if (behaviour) behaviour->GetNode().SetActive(active);
    }
  }
  static void DeleteChildren(engine::Node& node) {
    for (auto& child : node.Children()) child->Destroy();
  }
  // The objects that carry a T, the node's own too; inactive ones stay.
  template <class T>
  static void DeleteChildren(engine::Node& node) {
    for (T* component : node.GetBelow<T>()) component->GetNode().Destroy();
  }
  // Inactive ones are found too.
  template <class T>
  static T* GetSceneObject() {
    for (auto& scene : engine::Scenes::Current().All()) {
      if (T* found = scene->template FindComponent<T>()) return found;
    }
    return nullptr;
  }
  template <class T>
  static std::vector<T*> GetSceneObjects() {
    std::vector<T*> all;
    for (auto& scene : engine::Scenes::Current().All()) {
      for (auto& root : scene->Roots()) {
        auto found = root->template GetBelow<T>(true);
        all.insert(all.end(), found.begin(), found.end());
      }
    }
    return all;
  }
};

}  // namespace scene
