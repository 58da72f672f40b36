/*
 * Takes parts off a vehicle and puts them back, and breaks and mends single renderers. OnCreated
 * of both classes records the whole state, which Reattach and Mend restore, so it must run before
 * any damage. The detached and shattered flags make repeated calls harmless. A detachable part has
 * a rigid body of its own only while it is off, and its mass moves between that body and the
 * vehicle's.
 */
#include "game/vehicles/physics/dynamics/damage/breakable_parts.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "game/core/base/tags_layers.h"
#include "game/vehicles/physics/dynamics/f.h"

namespace vehicles {

using engine::Node;

void DetachablePart::OnCreated() {
  Node& node = GetNode();
  _initialParent = node.Parent();
  _initialLocal = {node.LocalPosition(), node.LocalRotation()};
  // Found while the part still hangs in the vehicle's tree; after Detach it has no parent to
  // search.
  _parentBody = F::GetTopmostParentComponent<engine::RigidBody>(node);
}

void DetachablePart::Detach(bool makeJoint) {
  if (detached) return;
  detached = true;
  Node& node = GetNode();
  node.SetParent(nullptr);
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerDetachablePart);
  // The rim of a car that he is sent to is not the part's own.
  if (auto* shown = node.GetComponent<engine::MeshRenderer>()) shown->outline.a = 0;
  _rb = &node.AddComponent<engine::RigidBody>(mass);
  _rb->SetDrag(drag);
  _rb->SetAngularDrag(angularDrag);
  if (looseCollider) looseCollider->SetEnabled(true);
  if (!_parentBody) return;
  // A part of 10 kg leaves a vehicle of 1000 kg with 990, and Reattach adds the same mass again,
  // so mass must not change in between.
  _parentBody->SetMass(_parentBody->Mass() - mass);
  // The velocity at the part's own place includes the vehicle's spin, so it flies on as it was
  // moving.
  _rb->SetVelocity(_parentBody->PointVelocity(node.Position()));
  _rb->SetAngularVelocity(_parentBody->AngularVelocity());
  if (makeJoint && !joints.empty()) Hang(joints[size_t(engine::TheRandom().Range(0, int(joints.size())))]);
}

void DetachablePart::Hang(const PartJoint& joint) {
  _initialAnchor = displacedAnchor = joint.hingeAnchor;
  _hinge = &GetNode().AddComponent<engine::HingeJoint>(joint.hingeAxis);
  _hinge->SetAnchor(joint.hingeAnchor);
  _hinge->SetConnectedBody(_parentBody.Get());
  // The same point in the vehicle's space, so the hinge starts without strain.
  _hinge->SetConnectedAnchor(_parentBody->GetNode().ToLocal(GetNode().ToWorld(joint.hingeAnchor)));
  if (joint.useLimits) _hinge->SetLimits(joint.minLimit, joint.maxLimit);
  if (joint.useSpring) _hinge->SetSpring(joint.springForce, joint.springDamper, joint.springTargetPosition);
  _hinge->SetBreakForce(breakForce);
}

void DetachablePart::Unhinge() {
  if (_hinge) GetNode().RemoveComponent(*_hinge);
  _hinge.Clear();
}

void DetachablePart::OnUpdate() {
  // The length is squared: the hinge gives way once blows have shifted its anchor by about 0.32 m.
  if (_hinge && (_initialAnchor - displacedAnchor).SqrLength() > 0.1f) Unhinge();
}

void DetachablePart::Reattach() {
  if (!detached || !_initialParent) return;
  detached = false;
  Node& node = GetNode();
  // Undone in reverse: the hinge goes before the body it holds.
  Unhinge();
  if (looseCollider) looseCollider->SetEnabled(false);
  node.RemoveComponent(*_rb);
  node.SetParent(_initialParent.Get(), false);
  node.SetLocalPose(_initialLocal.position, _initialLocal.rotation);
  node.layer = _initialParent->layer;
  // VehicleDamage switches loose parts off along with their vehicle.
  node.SetActive(true);
  if (_parentBody) _parentBody->SetMass(_parentBody->Mass() + mass);
}

void ShatterPart::OnCreated() {
  _rend = &GetNode().Require<engine::MeshRenderer>();
  _initialMat = _rend->material;
}

bool ShatterPart::IsSpared(engine::Vec3 blow) const {
  constexpr float kCrashTime = 1;  // seconds: a car that bounces off strikes more than once
  if (!twin) return false;
  // A twin that broke over a second ago no longer protects this one, so a later crash can take
  // both.
  if (twin->shattered) return engine::TheClock().Time() < twin->_shatterTime + kCrashTime;
  // At equal distances neither is spared at first; the one asked first breaks, and that spares the
  // other if each names the other as its twin.
  return engine::Vec3::Distance(twin->GetNode().Position(), blow) <
         engine::Vec3::Distance(GetNode().Position(), blow);
}

void ShatterPart::Shatter() {
  if (shattered) return;
  shattered = true;
  _shatterTime = engine::TheClock().Time();
  if (shatterParticles) shatterParticles->Play();
  if (shatterSnd) shatterSnd->Play();
  if (brokenMaterial) {
    _rend->material = brokenMaterial;
  } else {
    _rend->SetEnabled(false);
  }
}

void ShatterPart::Mend() {
  if (!shattered) return;
  shattered = false;
  if (brokenMaterial) _rend->material = _initialMat;
  _rend->SetEnabled(true);
}

}  // namespace vehicles
