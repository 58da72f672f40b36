#include "game/core/base/filtering.h"

#include <unordered_set>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

namespace core {

std::vector<engine::Collider*> Filtering::UniqueRigidbodies(const std::vector<engine::Collider*>& colliders) {
  std::vector<engine::Collider*> unique;
  std::unordered_set<const void*> known;  // bodies, and colliders that have none
  for (engine::Collider* collider : colliders) {
    const void* body = collider->AttachedBody();
    if (known.insert(body ? body : collider).second) unique.push_back(collider);
  }
  return unique;
}

}  // namespace core
