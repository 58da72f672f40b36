#pragma once

#include "engine/scene/node.h"

namespace engine {
class RigidBody;
struct Contact;
}  // namespace engine

namespace scene {

// What counts in an impact, where another object speaks for the one that was hit: a car for its loose door.
class VirtualValues {
 public:
  static engine::Node* GetTransform(engine::Ref<engine::Node> node);
  static float GetMass(engine::Ref<engine::RigidBody> body);  // kg; 0 when it is gone
  static engine::Vec3 GetRelativeVelocity(engine::Ref<engine::Node> body, const engine::Contact& collision);
};

}  // namespace scene
