#pragma once

#include <algorithm>
#include <vector>

namespace engine {
class Collider;
}

namespace core {

class Filtering {
 public:
  // One collider for each body, in their order, and every one without a body: what an explosion hits once.
  static std::vector<engine::Collider*> UniqueRigidbodies(const std::vector<engine::Collider*>& colliders);

  // Takes out one equal element for each of `unwanted`.
  template <class T, class Range>
  static void RemoveRange(std::vector<T>& collection, const Range& unwanted) {
    for (const auto& element : unwanted) {
      auto found = std::find(collection.begin(), collection.end(), element);
      if (found != collection.end()) collection.erase(found);
    }
  }
};

}  // namespace core
