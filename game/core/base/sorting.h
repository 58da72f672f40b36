#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/scene/node.h"

namespace engine {
class Collider;
class MeshRenderer;
}  // namespace engine

namespace core {

// The nearest first.
class Sorting {
 public:
  // By the nearest point of their surface; meshes by the place of their object.
  static void SortCollidersByDistance(engine::Vec3 point, std::vector<engine::Collider*>& colliders);
  static void SortMeshRenderersByDistance(engine::Vec3 point, std::vector<engine::MeshRenderer*>& renderers);
  static void SortGameObjectsByDistance(engine::Vec3 point, std::vector<engine::Node*>& objects) {
    SortBy(objects, [&](const engine::Node& node) { return engine::Vec3::Distance(point, node.Position()); });
  }
  template <class T>
  static void SortComponentsByDistance(engine::Vec3 point, std::vector<T*>& components) {
    SortBy(components, [&](const T& one) { return engine::Vec3::Distance(point, one.GetNode().Position()); });
  }

  // Anything with an index.
  template <class List>
  static void Shuffle(List& list) {
    for (int count = int(std::size(list)); count > 1; --count) {
      std::swap(list[size_t(engine::TheRandom().Range(0, count))], list[size_t(count - 1)]);
    }
  }

 private:
  // Asks for each distance once.
  template <class T, class Distance>
  static void SortBy(std::vector<T*>& all, Distance distanceOf) {
    std::vector<std::pair<float, T*>> sorted;
    for (T* one : all) sorted.emplace_back(distanceOf(*one), one);
    std::ranges::sort(sorted, {}, &std::pair<float, T*>::first);
    std::ranges::transform(sorted, all.begin(), &std::pair<float, T*>::second);
  }
};

}  // namespace core
