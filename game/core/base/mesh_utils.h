#pragma once

#include "engine/math/vec.h"

namespace engine {
class Component;
class Node;
}  // namespace engine

namespace core {

class MeshUtils {
 public:
  static bool IsValidRenderer(const engine::Component* renderer);  // shows a model
  // The middle of all models below the root, in its own space; `fallback` when it has none.
  static engine::Vec3 GetModelLocalCenter(const engine::Node& root, engine::Vec3 fallback);
};

}  // namespace core
