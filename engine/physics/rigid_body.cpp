/*
 * Drives a node by a Bullet rigid body and keeps the two in step. Settings live in the component's
 * fields; setters that go through Changed mark the Solid stale and note the body to the world, so
 * that a later Sync can take the change up. Reads and pushes that depend on such settings call
 * Sync first, while velocities go straight to the Bullet body. In the world the pose comes from
 * the Solid, out of it from the node, and forces and move targets are dropped there.
 */
#include "engine/physics/rigid_body.h"

#include <algorithm>

#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/physics/joint.h"
#include "engine/physics/world/world.h"

namespace engine {
namespace {

Physics::World& TheWorld() { return ThePhysics().GetWorld(); }

btRigidBody::btRigidBodyConstructionInfo Info(float mass, btCollisionShape* shape) {
  btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, shape, {1, 1, 1});
  // Slower than this for two seconds, and it falls asleep.
  info.m_linearSleepingThreshold = 0.15f;
  // Bullet wants both speeds below their thresholds at once, so a body that spins on the spot
  // stays awake.
  info.m_angularSleepingThreshold = 0.2f;
  return info;
}

}  // namespace

RigidBody::RigidBody(float mass) : _solid(std::make_unique<Solid>(Info(mass, nullptr))), _mass(mass) {
  // Written as a negation so that NaN is refused too. Bullet would take a mass of 0 for a static
  // body.
  if (!(mass > 0)) throw ArgumentError("A body needs a mass above 0.");
  // The shape is a member of the Solid, so it can be handed over only now that the Solid exists.
  _solid->body.setCollisionShape(&_solid->nothing);
  // Clears the gyroscopic force that Bullet switches on by default, and leaves world gravity on.
  _solid->body.setFlags(0);
  _solid->body.setUserIndex2(0);  // PairCache counts there
}
RigidBody::~RigidBody() {
  if (!Physics::World::running) return;
  Physics::World::running->Detach(*this);
  // Goes through a copy, because clearing a joint may take it out of the list.
  for (Joint* joint : std::vector<Joint*>(_solid->joints)) joint->Clear();
}

void RigidBody::OnEnabled() { TheWorld().Attach(*this); }
void RigidBody::OnDisabled() { TheWorld().Detach(*this); }
// A move from outside is noted as a teleport. While the world writes this body's own pose to the
// node, the call is only an echo and must not come back as one.
void RigidBody::OnMoved() {
  Physics::World* world = Physics::World::running;
  if (!world || !_solid->isInWorld) return;
  // A body that hangs below a moving one keeps its own way, unless it is carried.
  if (world->writing == this || (world->writing && !_isKinematic)) return;
  _solid->isMoved = true;
  world->Note(*this);
}

void RigidBody::Changed() {
  _solid->isStale = true;
  if (_solid->isInWorld) TheWorld().Note(*this);
}

void RigidBody::SetMass(float kilograms) {
  if (!(kilograms > 0)) throw ArgumentError("A body needs a mass above 0.");
  // An equal value returns early and spares the world an update.
  if (_mass == kilograms) return;
  _mass = kilograms;
  Changed();
}
void RigidBody::SetDrag(float drag) {
  _drag = drag;
  if (_solid->isInWorld) TheWorld().ApplyDamping(*this);
}
void RigidBody::SetAngularDrag(float drag) {
  _angularDrag = drag;
  if (_solid->isInWorld) TheWorld().ApplyDamping(*this);
}
void RigidBody::SetUsesGravity(bool uses) {
  if (_usesGravity == uses) return;
  _usesGravity = uses;
  // The flag keeps Bullet from handing gravity back when the body is added again; the next line
  // changes the value that acts now. Out of the world it stays zero, since adding the body sets
  // it.
  _solid->body.setFlags(uses ? 0 : BT_DISABLE_WORLD_GRAVITY);
  _solid->body.setGravity(uses && _solid->isInWorld ? ToBt(ThePhysics().Gravity()) : btVector3(0, 0, 0));
  // A sleeping body would otherwise not notice that its gravity has changed.
  WakeUp();
}
void RigidBody::SetKinematic(bool kinematic) {
  if (_isKinematic == kinematic) return;
  _isKinematic = kinematic;
  _solid->isStale = true;
  if (!_solid->isInWorld) return;
  Physics::World& world = TheWorld();
  // Earlier changes are taken in first, while the body is still in its old mode.
  world.Sync();
  // Other pairs are possible now.
  world.dynamics.removeRigidBody(&_solid->body);
  world.Refresh(*this);
  _solid->body.setLinearVelocity({0, 0, 0});
  _solid->body.setAngularVelocity({0, 0, 0});
  _solid->body.clearForces();
  // A target set in the old mode must not pull the body in the new one.
  _solid->hasTarget = _solid->isSmooth = false;
  // With both poses equal, the node has nothing left to blend from an older pose.
  _solid->previous = _solid->current;
  // Bullet works out a kinematic body's velocity from the gap between this transform and the world
  // transform, so a leftover gap would count as motion.
  _solid->body.setInterpolationWorldTransform(_solid->body.getWorldTransform());
  _solid->body.forceActivationState(ACTIVE_TAG);
  _solid->body.setDeactivationTime(0);
  // Group and mask are given because Bullet's defaults would rule out pairs of kinematic and
  // static bodies.
  world.dynamics.addRigidBody(&_solid->body, 1, -1);
}
void RigidBody::SetConstraints(Freeze constraints) {
  if (_constraints == constraints) return;
  _constraints = constraints;
  Changed();
}
void RigidBody::SetDetectsCollisions(bool detects) {
  if (_detectsCollisions == detects) return;
  _detectsCollisions = detects;
  Changed();
}
// Takes the body out and adds it again as SetKinematic does, but keeps its velocity, forces and
// target.
void RigidBody::SetOnlyReportsContacts(bool onlyReports) {
  if (_onlyReportsContacts == onlyReports) return;
  _onlyReportsContacts = onlyReports;
  _solid->isStale = true;
  if (!_solid->isInWorld) return;
  Physics::World& world = TheWorld();
  world.Sync();
  // Other pairs are possible now.
  world.dynamics.removeRigidBody(&_solid->body);
  world.Refresh(*this);
  world.dynamics.addRigidBody(&_solid->body, 1, -1);
  WakeUp();
}
void RigidBody::SetExcludedLayers(LayerMask layers) {
  if (_excludedLayers == layers) return;
  _excludedLayers = layers;
  Changed();  // what it touches now is looked at afresh
  // A body asleep on a floor that it now passes through would otherwise hang in the air.
  WakeUp();
}
void RigidBody::SetContinuous(bool continuous) {
  if (_isContinuous == continuous) return;
  _isContinuous = continuous;
  Changed();
}

Vec3 RigidBody::Velocity() const { return FromBt(_solid->body.getLinearVelocity()); }
void RigidBody::SetVelocity(Vec3 velocity) {
  if (_isKinematic || !velocity.IsFinite()) return;
  _solid->body.setLinearVelocity(ToBt(velocity));
  // A zero velocity does not wake the body, so stopping one that sleeps leaves it asleep.
  if (!(velocity == Vec3())) WakeUp();
}
Vec3 RigidBody::AngularVelocity() const { return FromBt(_solid->body.getAngularVelocity()); }
void RigidBody::SetAngularVelocity(Vec3 velocity) {
  if (_isKinematic || !velocity.IsFinite()) return;
  _solid->body.setAngularVelocity(ToBt(velocity));
  if (!(velocity == Vec3())) WakeUp();
}
// Adds the turning share, spin × arm, to the velocity of the centre: at 2 rad/s, a point 3 m from
// the axis gains 6 m/s.
Vec3 RigidBody::PointVelocity(Vec3 worldPoint) const {
  return Velocity() + Vec3::Cross(AngularVelocity(), worldPoint - WorldCenterOfMass());
}

namespace {
void Sync(const RigidBody::Solid& solid) {
  if (solid.isInWorld) TheWorld().Sync();
}
}  // namespace

Vec3 RigidBody::Position() const {
  Sync(*_solid);
  return _solid->isInWorld ? _solid->current.position : GetNode().Position();
}
Quat RigidBody::Rotation() const {
  Sync(*_solid);
  return _solid->isInWorld ? _solid->current.rotation : GetNode().Rotation();
}
// Only stores the target and wakes the body. The rotation is normalized, so a quaternion that has
// drifted in length does no harm.
void RigidBody::MoveTo(Vec3 position, const Quat& rotation) {
  if (!_solid->isInWorld || !position.IsFinite()) return;
  Sync(*_solid);
  _solid->target = {position, rotation.Normalized()};
  _solid->hasTarget = true;
  _solid->body.activate(true);
}
void RigidBody::MovePosition(Vec3 position) {
  // Keeps the rotation of a target that is already waiting, so MovePosition and MoveRotation
  // before the same step add up instead of the second undoing the first.
  MoveTo(position, _solid->hasTarget ? _solid->target.rotation : Rotation());
}
void RigidBody::MoveRotation(const Quat& rotation) {
  MoveTo(_solid->hasTarget ? _solid->target.position : Position(), rotation);
}

Vec3 RigidBody::CenterOfMass() const {
  Sync(*_solid);
  return FromBt(_solid->center);
}
void RigidBody::SetCenterOfMass(Vec3 local) {
  // Bullet's body has its origin at the centre of mass. The node's place is read before the centre
  // changes, so that the node stays put and only that origin shifts: node at (10, 0, 0), unturned,
  // centre (0, -0.5, 0) gives (10, -0.5, 0).
  btTransform node = _solid->NodePlace();
  _solid->center = ToBt(local);
  _solid->hasCenter = true;
  node.setOrigin(node * _solid->center);
  _solid->body.setWorldTransform(node);
  _solid->body.setInterpolationWorldTransform(node);
  Changed();
}
Vec3 RigidBody::WorldCenterOfMass() const {
  Sync(*_solid);
  if (!_solid->isInWorld) return GetNode().Position() + GetNode().Rotation() * CenterOfMass();
  return FromBt(_solid->body.getWorldTransform().getOrigin());
}
Vec3 RigidBody::InertiaTensor() const {
  Sync(*_solid);
  return FromBt(_solid->inertia);
}
void RigidBody::SetInertiaTensor(Vec3 tensor) {
  _solid->ownInertia = ToBt(tensor);
  _solid->hasInertia = true;
  Changed();
}

void RigidBody::AddForce(Vec3 force, ForceMode mode) {
  // A zero force ends here as well, so that it does not wake a sleeping body.
  if (_isKinematic || !_solid->isInWorld || !force.IsFinite() || force == Vec3()) return;
  Sync(*_solid);
  WakeUp();
  // Forces pile up until the step, impulses change the velocity at once. Bullet divides both by
  // the mass, so the modes that ignore mass multiply by it first: 3 m/s on 2 kg becomes 6 N s.
  switch (mode) {
    case ForceMode::Force:
      _solid->body.applyCentralForce(ToBt(force));
      break;
    case ForceMode::Acceleration:
      _solid->body.applyCentralForce(ToBt(force * _mass));
      break;
    case ForceMode::Impulse:
      _solid->body.applyCentralImpulse(ToBt(force));
      break;
    case ForceMode::VelocityChange:
      _solid->body.applyCentralImpulse(ToBt(force * _mass));
      break;
  }
}
void RigidBody::AddRelativeForce(Vec3 force, ForceMode mode) { AddForce(Rotation() * force, mode); }

void RigidBody::AddTorque(Vec3 torque, ForceMode mode) {
  if (_isKinematic || !_solid->isInWorld || !torque.IsFinite() || torque == Vec3()) return;
  Sync(*_solid);
  WakeUp();
  btVector3 own = ToBt(torque);
  if (mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange) {
    const btMatrix3x3& turn = _solid->body.getWorldTransform().getBasis();
    // Inertia is known about the body's own axes, so the vector is turned into them, scaled and
    // turned back. With inertia (2, 5, 5) and the body's x along world y, (0, 4, 0) becomes (4, 0,
    // 0), then (8, 0, 0), then (0, 8, 0).
    own = turn * ((own * turn) * _solid->inertia);
  }
  if (mode == ForceMode::Force || mode == ForceMode::Acceleration) {
    _solid->body.applyTorque(own);
  } else {
    _solid->body.applyTorqueImpulse(own);
  }
}
void RigidBody::AddRelativeTorque(Vec3 torque, ForceMode mode) { AddTorque(Rotation() * torque, mode); }

void RigidBody::AddForceAtPosition(Vec3 force, Vec3 worldPoint, ForceMode mode) {
  if (!worldPoint.IsFinite()) return;
  // Mass is multiplied in here and a plain mode passed on, because AddTorque would scale by
  // inertia instead. An acceleration of 2 on 5 kg is 10 N, and on an arm of 3 m also 30 N m.
  float scale = mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange ? _mass : 1.0f;
  bool isLasting = mode == ForceMode::Force || mode == ForceMode::Acceleration;
  ForceMode plain = isLasting ? ForceMode::Force : ForceMode::Impulse;
  AddForce(force * scale, plain);
  AddTorque(Vec3::Cross(worldPoint - WorldCenterOfMass(), force * scale), plain);
}

void RigidBody::AddExplosionForce(float force, Vec3 source, float radius, float upwards, ForceMode mode) {
  if (_colliders.empty() || !source.IsFinite()) return;
  // The nearest point of the body feels it.
  auto nearest = [&](Vec3 from) {
    // Stays the answer when all colliders are triggers.
    Vec3 best = WorldCenterOfMass();
    float least = 1e30f;
    for (const Collider* collider : _colliders) {
      if (collider->IsTrigger()) continue;
      Vec3 point = collider->ClosestPoint(from);
      float square = (point - from).SqrLength();
      if (square < least) least = square, best = point;
    }
    return best;
  };
  float distance = (nearest(source) - source).Length();
  if (radius > 0 && distance >= radius) return;
  // Falls off evenly: force 100, radius 10 and distance 4 give 60. A radius of 0 or less means no
  // falloff and no limit.
  float strength = radius > 0 ? force * (1 - distance / radius) : force;
  // Strength was measured from the true source; direction and point of attack come from the
  // lowered one.
  Vec3 from = source - Vec3(0, upwards, 0), point = nearest(from), way = point - from;
  // With the source in or on the body there is no direction, so it pushes towards the centre of
  // mass, and straight up if that coincides too.
  if (way.SqrLength() < 1e-8f) way = WorldCenterOfMass() - from;
  if (way.SqrLength() < 1e-8f) way = Vec3::Up();
  AddForceAtPosition(way.Normalized() * strength, point, mode);
}

Vec3 RigidBody::PendingForce() const { return FromBt(_solid->body.getTotalForce()); }
Vec3 RigidBody::PendingTorque() const { return FromBt(_solid->body.getTotalTorque()); }

bool RigidBody::IsSleeping() const { return !_solid->isInWorld || !_solid->body.isActive(); }
void RigidBody::Sleep() {
  Sync(*_solid);
  // Speeds and forces are cleared, so that the body does not resume its old motion when it wakes.
  _solid->body.setLinearVelocity({0, 0, 0});
  _solid->body.setAngularVelocity({0, 0, 0});
  _solid->body.clearForces();
  _solid->body.forceActivationState(ISLAND_SLEEPING);
}
// Bullet ignores the call for kinematic bodies unless it is forced.
void RigidBody::WakeUp() { _solid->body.activate(true); }

void RigidBody::SetSolverIterations(int iterations) {
  _solverIterations = iterations;
  for (Joint* joint : _solid->joints) joint->Rebuild();
}

}  // namespace engine
