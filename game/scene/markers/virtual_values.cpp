#include "game/scene/markers/virtual_values.h"

#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/markers/virtual_mass.h"
#include "game/scene/markers/virtual_parent.h"
#include "game/scene/markers/virtual_velocity.h"

namespace scene {

engine::Node* VirtualValues::GetTransform(engine::Ref<engine::Node> node) {
  auto* parent = node ? node->GetComponent<VirtualParent>() : nullptr;
  return parent ? &parent->GetParent() : node.Get();
}

float VirtualValues::GetMass(engine::Ref<engine::RigidBody> body) {
  if (!body) return 0;
  auto* mass = body->GetNode().GetComponent<VirtualMass>();
  return mass ? mass->mass : body->Mass();
}

engine::Vec3 VirtualValues::GetRelativeVelocity(engine::Ref<engine::Node> body,
                                                const engine::Contact& collision) {
  const engine::Node* speaker = GetTransform(body);
  auto* velocity = speaker ? speaker->GetComponent<IVirtualVelocity>() : nullptr;
  return velocity ? velocity->Velocity() : collision.relativeVelocity;
}

}  // namespace scene
