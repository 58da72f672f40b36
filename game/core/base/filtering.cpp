#include "game/core/base/filtering.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

namespace core {

std::vector<engine::Collider*> Filtering::UniqueRigidbodies(const std::vector<engine::Collider*>& colliders) {
  std::vector<engine::Collider*> unique;
  for (engine::Collider* collider : colliders) {
    const engine::RigidBody* body = collider->AttachedBody();
    bool isKnown = std::ranges::any_of(unique, [&](const engine::Collider* other) {
      return body ? other->AttachedBody() == body : other == collider;
    });
    if (!isKnown) unique.push_back(collider);
  }
  return unique;
}

}  // namespace core
