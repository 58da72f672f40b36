#include "game/scene/damage/destructible.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/damage/destruction_settings.h"
#include "game/scene/damage/physics_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/virtual_values.h"

namespace scene {

using engine::Vec3;

bool Destructible::Destruct(float force, Vec3 position, engine::Node* actor) {
  if (_destroyed) return true;
  if (force < destructibleMaterial.breakingForce) return false;
  _destroyed = true;
  _blow = position;
  if (auto* channel = destructibleMaterial.effectEvent)
    channel->OnRaised({destructibleMaterial.effectName, position});
  GetNode().SetActive(false);
  auto* game = GamePlayHandler::Instance;
  if (game && game->PhysicsHandler) game->PhysicsHandler->RegisterDestructObject(actor, *this);
  return true;
}

void Destructible::OnContactEnter(const engine::Contact& contact) {
  engine::RigidBody* other = contact.other.body;
  if (!other) return;
  const engine::ContactPoint& first = contact.points.front();
  Vec3 velocity = VirtualValues::GetRelativeVelocity(contact.other.node, contact);
  float force = VirtualValues::GetMass(other) * Vec3::Dot(velocity, first.normal);
  if (!Destruct(force, first.point + Vec3::Up() * HeightOffset, contact.other.node)) return;
  if (auto* destructor = other->GetNode().GetComponent<IDestructor>()) destructor->Restore();
}

void Destructor::OnCreated() { _rigidbody = GetNode().Require<engine::RigidBody>(); }

void Destructor::OnFixedUpdate() {
  _velocity = _rigidbody->Velocity();
  _angularVelocity = _rigidbody->AngularVelocity();
  _rotation = _rigidbody->Rotation();
  _position = _rigidbody->Position();
}

void Destructor::Restore() {
  if (_rigidbody->IsKinematic()) return;
  float step = engine::TheClock().FixedDeltaTime();
  _rigidbody->MoveTo(_position + _velocity * step,
                     _rotation * engine::Quat::FromEuler(_angularVelocity * step));
  _rigidbody->SetVelocity(_velocity);
  _rigidbody->SetAngularVelocity(_angularVelocity);
}

}  // namespace scene
