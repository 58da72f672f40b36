#include "game/vehicles/physics/cars/vehicle_npc_damage_collider.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/markers/virtual_mass.h"
#include "game/scene/markers/virtual_parent.h"
#include "game/vehicles/physics/dynamics/step_order.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

namespace vehicles {

using core::TagsLayers;
using engine::Collider;
using engine::Node;
using engine::RigidBody;

namespace {

int DamagerLayer() { return TagsLayers::LayerIndex(TagsLayers::VehiclesRagdollDamage); }

Collider* CloneShape(const Collider& source, Node& onto) {
  if (auto* box = dynamic_cast<const engine::BoxCollider*>(&source)) {
    return &onto.AddComponent<engine::BoxCollider>(box->Size(), box->Center());
  }
  if (auto* ball = dynamic_cast<const engine::SphereCollider*>(&source)) {
    return &onto.AddComponent<engine::SphereCollider>(ball->Radius(), ball->Center());
  }
  if (auto* capsule = dynamic_cast<const engine::CapsuleCollider*>(&source)) {
    return &onto.AddComponent<engine::CapsuleCollider>(capsule->Radius(), capsule->Height(),
                                                       capsule->Center(), capsule->Direction());
  }
  if (auto* hull = dynamic_cast<const engine::ConvexCollider*>(&source)) {
    return &onto.AddComponent<engine::ConvexCollider>(hull->Points());
  }
  engine::log::Error("Unsupported vehicle collision geometry: {} ({})", engine::TypeNameOf(typeid(source)),
                     source.GetNode().name);
  return nullptr;
}

}  // namespace

int VehicleNpcDamageCollider::UpdateOrder() const { return kStepEffects; }

void VehicleNpcDamageCollider::OnCreated() {
  BuildKinematic();
  _passive = &Node::Create("Physical NPC Colliders", &GetNode());
  _passive->SetActive(false);
  _passive->layer = DamagerLayer();
  _poses[&GetNode()] = _passive;
  CopyColliders(_poses);
  RefreshColliders();
  ApplyPhysicsState();
}

void VehicleNpcDamageCollider::OnEnabled() {
  SynchronizeScene();
  ApplyPhysicsState();
}

void VehicleNpcDamageCollider::OnDestroyed() {
  if (_kinematic) _kinematic->Destroy();
}

void VehicleNpcDamageCollider::BuildKinematic() {
  Node& copy = Node::Create(GetNode().name + "'s NPC Colliders", GetNode().GetScene());
  _kinematic = &copy;
  copy.SetActive(false);
  copy.layer = DamagerLayer();
  copy.SetPose(_target.Position(), _target.Rotation());
  _body = &copy.AddComponent<RigidBody>(GetNode().Require<scene::VirtualMass>().mass);
  _body->SetUsesGravity(false);
  _body->SetKinematic(true);
  _body->SetDetectsCollisions(false);
  _body->SetExcludedLayers(engine::LayerMask(TagsLayers::MaskOf({TagsLayers::LayerBullet})));
  copy.AddComponent<scene::VirtualParent>().SetParent(&GetNode());
  copy.AddComponent<VehiclePhysicsContactRelay>().Init(&GetNode().Require<RigidBody>());
  Poses poses{{&_target, &copy}};
  CopyColliders(poses);
}

void VehicleNpcDamageCollider::CopyColliders(Poses& poses) const {
  for (const Collider* source : _target.GetBelow<Collider>(true)) {
    Collider* clone = CloneShape(*source, ClonePose(source->GetNode(), poses));
    if (!clone) continue;
    clone->SetMaterial(source->Material());
    clone->SetTrigger(source->IsTrigger());
    clone->SetEnabled(source->IsEnabled());
  }
}

Node& VehicleNpcDamageCollider::ClonePose(const Node& source, Poses& poses) const {
  if (auto known = poses.find(&source); known != poses.end()) return *known->second;
  Node& copy = Node::Create(source.name, &ClonePose(*source.Parent(), poses));
  CopyPose(source, copy);
  return *(poses[&source] = &copy);
}

void VehicleNpcDamageCollider::CopyPose(const Node& source, Node& copy) const {
  copy.SetLocalPose(source.LocalPosition(), source.LocalRotation());
  copy.SetLocalScale(source.LocalScale());
  copy.SetActive(&source == &_target || !source.IsBelow(_target) || source.IsActiveSelf());
}

void VehicleNpcDamageCollider::SynchronizeScene() {
  if (_kinematic && &_kinematic->GetScene() == &GetNode().GetScene()) return;
  if (_kinematic) _kinematic->Destroy();
  BuildKinematic();
  RefreshColliders();
  ApplyPhysicsState();
}

void VehicleNpcDamageCollider::RefreshColliders() {
  _colliders.clear();
  for (const Node* set : {_kinematic.Get(), _passive}) {
    for (Collider* collider : set->GetBelow<Collider>(true)) _colliders.push_back(collider);
  }
}

void VehicleNpcDamageCollider::SetPassivePhysics(bool passive) {
  if (passive == _isPassive) return;
  _isPassive = passive;
  ApplyPhysicsState();
}

void VehicleNpcDamageCollider::ApplyPhysicsState() {
  if (!_kinematic) return;
  // Until the next step has put it in its place it must not sweep through the town.
  _body->SetDetectsCollisions(false);
  _teleported = false;
  if (IsActive()) _kinematic->SetPose(_target.Position(), _target.Rotation());
  _kinematic->SetActive(IsActive() && !_isPassive);
  if (IsActive() && _isPassive) {
    for (auto [source, copy] : _poses) {
      if (copy != _passive) CopyPose(*source, *copy);
    }
  }
  _passive->SetActive(IsActive() && _isPassive);
}

void VehicleNpcDamageCollider::OnFixedUpdate() {
  SynchronizeScene();
  if (_isPassive) return;
  // A vehicle that was carried off in one go is followed in one go.
  constexpr float kFastest = 150;  // m/s
  float way = engine::Vec3::Distance(_target.Position(), _body->Position());
  if (_teleported && way <= kFastest * engine::TheClock().FixedDeltaTime()) {
    return _body->MoveTo(_target.Position(), _target.Rotation());
  }
  _kinematic->SetPose(_target.Position(), _target.Rotation());
  _teleported = true;
  _body->SetDetectsCollisions(true);
}

}  // namespace vehicles
