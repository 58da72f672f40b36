#pragma once

namespace engine {
class Node;
}

namespace scene {

// Says who stands behind a weapon.
class IAttackerProvider {
 public:
  virtual ~IAttackerProvider() = default;
  virtual engine::Node* GetAttacker() const = 0;                // is credited with the damage
  virtual bool IsAttacker(const engine::Node* node) const = 0;  // belongs to him, and so is spared
};

}  // namespace scene
