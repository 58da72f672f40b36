/*
 * Grab hangs a body by a spring joint from a kinematic grip below this component's node, and Throw
 * takes it all back: the mode listener, the joint, the vehicle interaction, the drag and the
 * ownership. AutoUnGrab is Throw(0), called when the body is gone or inactive, on disabling, on
 * entering the selfie state and when a held vehicle's mode turns Inactive. A real throw adds its
 * force in Push, one step later.
 */
#include "game/player/grabbing/grabber.h"

#include <utility>

#include "engine/physics/joint.h"
#include "engine/physics/rigid_body.h"
#include "game/npc/puppet/puppet.h"
#include "game/player/player_handler.h"
#include "game/scene/markers/markers.h"
#include "game/state/modes/player_machine.h"

namespace player {

using engine::Node;
using engine::RigidBody;
using engine::Vec3;
using vehicles::VehiclePhysicsBridge;
using vehicles::VehicleSimulationMode;

void Grabber::Init(PlayerHandler& playerHandler, state::PlayerMachine& playerMachine) {
  _playerHandler = playerHandler;
  _playerMachine = playerMachine;
  // On a node of its own, lest the colliders of what he has in his hands become part of it.
  _localRigidbody = Node::Create("Grip", &GetNode()).AddComponent<RigidBody>();
  // Kinematic, so the load's pull can't move the grip; it follows its parent node.
  _localRigidbody->SetKinematic(true);
}

void Grabber::AddListeners() {
  _playerMachine->WalkingSelfieState.OnEnterStateEvent.Add(this, &Grabber::AutoUnGrab);
}
void Grabber::RemoveListeners() {
  if (_playerMachine) _playerMachine->WalkingSelfieState.OnEnterStateEvent.Remove(this, &Grabber::AutoUnGrab);
}

bool Grabber::HasGrabbed(const Node& node) const { return IsGrabbed() && &_rigidbody->GetNode() == &node; }

bool Grabber::Allow(RigidBody* body) {
  // The marker is looked for on the body as passed in; the puppet and kinematic tests below use
  // the body it resolves to.
  if (!body || !body->GetNode().IsActive() || body->GetNode().GetComponent<scene::NotGrabbable>())
    return false;
  body = VehiclePhysicsBridge::ResolveBody(body);
  if (!body) return false;
  const auto* puppet = body->GetNode().GetInParents<npc::Puppet>();
  if (puppet && puppet->State() == npc::PuppetState::Alive) return false;
  return !body->IsKinematic() || VehiclePhysicsBridge::IsTrafficBody(body);
}

void Grabber::Grab(RigidBody* source, const engine::Hit& hit) {
  if (_isGrabbed || !Allow(source) || !_localRigidbody || !_playerHandler || !IsActive()) return;
  RigidBody* body = nullptr;
  if (!VehiclePhysicsBridge::TryBeginInteraction(source, body, _physicsInteraction)) return;
  _rigidbody = body;

  // Lighter bodies are held nearer. With the defaults, 1 kg scales both limits below 1.5 m, so it
  // is held at 1.5; from 15 kg up the limits are 2 and 2.8, and a body hit 2.4 m away is held at
  // 2.4.
  float heaviness = engine::Clamp01(body->Mass() / maxMass);
  auto limit = [&](float distance) {
    return engine::Clamp(distance * heaviness, HardMinDistance, HardMaxDistance);
  };
  float hold =
      engine::Clamp(Vec3::Distance(GetNode().Position(), hit.point), limit(minDistance), limit(maxDistance));
  _localRigidbody->SetMass(body->Mass() * 2);
  // Saved before being overwritten, for Throw to restore.
  _originalDrag = body->Drag();
  _originalAngularDrag = body->AngularDrag();
  body->SetDrag(drag);
  body->SetAngularDrag(angularDrag);

  _joint = body->GetNode().AddComponent<engine::SpringJoint>();
  _joint->spring = springForce;
  _joint->damper = damperForce;
  _joint->maxDistance = springMaxDistance;
  _joint->massScale = springMassScale;
  _joint->SetConnectedBody(_localRigidbody.Get());
  _joint->SetConnectedAnchor({0, 0, hold});
  _isGrabbed = true;
  if (auto* vehicle = VehiclePhysicsBridge::ResolveSimulation(&body->GetNode()))
    vehicle->ModeChanged.Add(this, &Grabber::OnVehicleModeChanged);
  _playerHandler->OwnItem(body->GetNode());
}

void Grabber::Throw(float fraction) {
  // Cleared first, so a nested or second call returns at once.
  if (!std::exchange(_isGrabbed, false)) return;
  RigidBody* body = std::exchange(_rigidbody, {}).Get();
  if (auto* vehicle = body ? VehiclePhysicsBridge::ResolveSimulation(&body->GetNode()) : nullptr)
    vehicle->ModeChanged.Remove(this, &Grabber::OnVehicleModeChanged);
  vehicles::VehiclePhysicsTarget target = VehiclePhysicsBridge::Capture(body);
  if (auto* joint = std::exchange(_joint, {}).Get()) {
    joint->SetEnabled(false);
    joint->GetNode().RemoveComponent(*joint);
  }
  std::exchange(_physicsInteraction, {}).Dispose();
  // The body was destroyed while held: there is no drag to restore and no node to disown, so just
  // the flag is cleared.
  if (!body) {
    if (_playerHandler) _playerHandler->IsGrab = false;
    return;
  }
  body->SetDrag(_originalDrag);
  body->SetAngularDrag(_originalAngularDrag);
  if (_playerHandler) _playerHandler->UnOwnItem(body->GetNode());
  if (fraction <= 0 || !IsActive()) return;
  // Mass is part of the force so that it cancels out in the speed: one step of 0.02 s at the
  // default 600 gives 12 m/s, whatever the weight.
  StartCoroutine(Push(body, target, GetNode().Forward() * (body->Mass() * totalThrowForce * fraction)));
}

// A step later, when the spring has let go.
engine::Routine Grabber::Push(engine::Ref<RigidBody> body, vehicles::VehiclePhysicsTarget target,
                              Vec3 force) {
  co_yield engine::Wait::Step();
  // During the wait the body may have been destroyed, switched off or grabbed again.
  if (!body || !body->GetNode().IsActive() || HasGrabbed(body->GetNode())) co_return;
  if (target.IsVehicle() && !(target.IsCurrent() && VehiclePhysicsBridge::Prepare(target, false))) co_return;
  body->AddForce(force);
  if (onEffectEvent) onEffectEvent->OnRaised({throwEffectName, body->Position(), {}});
}

// What breaks in his hands, or goes back to its pool, leaves them free.
void Grabber::OnUpdate() {
  // Tests the raw flag, as IsGrabbed() is already false once the body is destroyed.
  if (_isGrabbed && !(_rigidbody && _rigidbody->GetNode().IsActive())) AutoUnGrab();
}

void Grabber::OnVehicleModeChanged(VehicleSimulationMode, VehicleSimulationMode mode) {
  if (mode == VehicleSimulationMode::Inactive) AutoUnGrab();
}

}  // namespace player
