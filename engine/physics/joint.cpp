/*
 * Ties bodies together on top of Bullet, either with one of its constraints or with an impulse
 * worked out here before each step. Rebuild undoes the old tie through Clear, enters the joint in
 * the lists of its bodies, measures both frames and lets the subclass make the tie in Build. In a
 * step, SolveSprings runs before Bullet's solver and CheckJoints after it, to remove the joints
 * that tore. Clearing and building need World::running.
 */
#include "engine/physics/joint.h"

#include <BulletDynamics/ConstraintSolver/btConeTwistConstraint.h>
#include <BulletDynamics/ConstraintSolver/btFixedConstraint.h>
#include <BulletDynamics/ConstraintSolver/btHingeConstraint.h>

#include <algorithm>

#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/physics/world/world.h"

namespace engine {

// What a joint holds while it is tied. The bodies are not owned; they are set while the joint is
// in their joints lists, as isSpring is while it is in World::springs. Clear relies on both.
struct Joint::Solid {
  RigidBody* body = nullptr;
  RigidBody* other = nullptr;
  std::unique_ptr<btTypedConstraint> constraint;
  bool isSpring = false;
  // Both anchors in the bodies' own frames (about the centre of mass); without another body in the world.
  btTransform frame, otherFrame;
  btRigidBody& First() { return body->_solid->body; }
  btRigidBody& Second() { return other ? other->_solid->body : btTypedConstraint::getFixedBody(); }
};

namespace {
// A frame whose axis `column` (0 to 2) points along `axis`.
btTransform FrameAlong(Vec3 axis, int column, const btVector3& origin) {
  // Without a direction the axis falls back to up. The other two columns follow in a circle, which
  // keeps the frame right-handed: for column 2, side becomes x and the cross product y.
  btVector3 main = ToBt(axis.Normalized() == Vec3() ? Vec3::Up() : axis.Normalized()), side, third;
  btPlaneSpace1(main, side, third);
  btVector3 columns[3];
  columns[column] = main, columns[(column + 1) % 3] = side, columns[(column + 2) % 3] = main.cross(side);
  btMatrix3x3 basis(columns[0].x(), columns[1].x(), columns[2].x(), columns[0].y(), columns[1].y(),
                    columns[2].y(), columns[0].z(), columns[1].z(), columns[2].z());
  return btTransform(basis, origin);
}
}  // namespace

Joint::Joint() : _solid(std::make_unique<Solid>()) {}
Joint::~Joint() {
  // Clear reaches into the running world, which may already be gone when the last joints die.
  if (Physics::World::running) Clear();
}

void Joint::OnEnabled() {
  if (!GetNode().GetComponent<RigidBody>()) {
    throw InvalidOperation("The joint on \"" + GetNode().name + "\" needs a body on the same node.");
  }
  Rebuild();
}
void Joint::OnDisabled() { Clear(); }

// Works on a joint that is fully, partly or not at all tied. The constraint leaves the world
// before it is deleted, since Bullet keeps a plain pointer to it. The bodies wake because what
// held them may be gone.
void Joint::Clear() {
  Physics::World& world = *Physics::World::running;
  if (_solid->constraint) {
    world.dynamics.removeConstraint(_solid->constraint.get());
    _solid->constraint.reset();
  }
  if (_solid->isSpring) std::erase(world.springs, this), _solid->isSpring = false;
  if (_solid->body && _solid->other) _solid->First().setIgnoreCollisionCheck(&_solid->Second(), false);
  for (RigidBody* end : {_solid->body, _solid->other}) {
    if (!end) continue;
    std::erase(end->_solid->joints, this);
    end->WakeUp();
  }
  _solid->body = _solid->other = nullptr;
}

void Joint::Rebuild() {
  Clear();
  auto* body = IsActive() ? GetNode().GetComponent<RigidBody>() : nullptr;
  // A connected body that was set but has died leaves the joint idle; without this check the own
  // body would be tied to the world instead.
  if (!body || (!_connected.IsEmpty() && !_connected)) return;
  RigidBody* other = _connected.Get();
  // Both ends call again when they come into the world.
  body->_solid->joints.push_back(this);
  if (other && other != body) other->_solid->joints.push_back(this);
  _solid->body = body, _solid->other = other;
  if (!body->_solid->isInWorld || (other && !other->_solid->isInWorld)) return;

  btVector3 anchor = ToBt(_anchor * body->GetNode().Scale());
  const Vec3 otherScale = other ? other->GetNode().Scale() : Vec3::One();
  // The own anchor's present place becomes the matching point, divided by the other's scale
  // because it is multiplied by it again below. It is kept for later rebuilds, which would
  // otherwise accept a stretched joint as the new rest.
  if (!_hasConnectedAnchor) {
    btVector3 place = body->_solid->NodePlace() * anchor;
    const Vec3 there = FromBt(other ? other->_solid->NodePlace().inverse() * place : place);
    _connectedAnchor = {there.x / otherScale.x, there.y / otherScale.y, there.z / otherScale.z};
    _hasConnectedAnchor = true;
  }
  btQuaternion same = btQuaternion::getIdentity();
  // Bullet's bodies have their origin at the centre of mass while the anchors count from the node,
  // hence the subtraction.
  _solid->frame = btTransform(same, anchor - body->_solid->center);
  btTransform otherPlace = other ? other->_solid->body.getWorldTransform() : btTransform::getIdentity();
  btVector3 otherAnchor =
      ToBt(_connectedAnchor * otherScale) - (other ? other->_solid->center : btVector3(0, 0, 0));
  // Turned as the own frame is now: this is the pose from which angles count.
  btQuaternion turn =
      otherPlace.getRotation().inverse() * body->_solid->body.getWorldTransform().getRotation();
  // Measured once: a door that stands open at 30 degrees when its limits change still counts from
  // the pose it was made in.
  if (!_hasTurn) _turn = FromBt(turn), _hasTurn = true;
  _solid->otherFrame = btTransform(ToBt(_turn), otherAnchor);
  Build(*_solid);
  Physics::World& world = *Physics::World::running;
  if (_solid->constraint) {
    // Bullet compares an impulse, so the force is multiplied by the step: 1000 N at 0.02 s tear at
    // 20 N s.
    _solid->constraint->setBreakingImpulseThreshold(_breakForce < 1e29f ? _breakForce * world.step : 1e30f);
    int iterations = std::max(body->_solverIterations, other ? other->_solverIterations : 0);
    if (iterations > 0) _solid->constraint->setOverrideNumSolverIterations(iterations);
    world.dynamics.addConstraint(_solid->constraint.get(), /*disableCollisionsBetweenLinkedBodies=*/true);
  }
  body->WakeUp();
  if (other) other->WakeUp();
}

// A rest turn set before this call is lost, as it belonged to the former partner. The matching
// point is measured again unless SetConnectedAnchor has fixed it.
void Joint::SetConnectedBody(RigidBody* body) {
  _connected = body;
  _hasTurn = false;
  if (_isAutomatic) _hasConnectedAnchor = false;
  if (IsActive()) Rebuild();
}
void Joint::SetAnchor(Vec3 anchor) {
  _anchor = anchor;
  if (_isAutomatic) _hasConnectedAnchor = false;
  if (IsActive()) Rebuild();
}
void Joint::SetConnectedAnchor(Vec3 anchor) {
  _connectedAnchor = anchor;
  _hasConnectedAnchor = true, _isAutomatic = false;
  if (IsActive()) Rebuild();
}
void Joint::SetRestTurn(const Quat& turn) {
  _turn = turn, _hasTurn = true;
  if (IsActive()) Rebuild();
}
void Joint::SetBreakForce(float force) {
  _breakForce = force;
  if (IsActive()) Rebuild();
}

// Bullet switches a constraint off when its impulse passes the threshold, and that is the sign of
// tearing. A SpringJoint has no constraint and so never tears.
void Joint::CheckBroken() {
  if (!_solid->constraint || _solid->constraint->isEnabled()) return;
  // A handler may remove this joint itself; the Ref is then empty and nothing is removed twice.
  Ref<Joint> self = this;
  Guard(GetNode().name, [&] { OnBroken(); });
  if (self) GetNode().RemoveComponent(*this);
}

// --- spring ------------------------------------------------------------------------------------------------------

void SpringJoint::Build(Solid& solid) {
  solid.isSpring = true;
  // No Bullet constraint is made for a spring, so collisions between the two must be turned off
  // here; Clear turns them on again.
  if (solid.other) solid.First().setIgnoreCollisionCheck(&solid.Second(), true);
  Physics::World::running->springs.push_back(this);
}

// Takes the spring's force at the end of the step, so that the stiffest spring stays calm.
void SpringJoint::Pull(float seconds) {
  Solid& solid = GetSolid();
  btRigidBody &a = solid.First(), &b = solid.Second();
  btVector3 pointA = a.getWorldTransform() * solid.frame.getOrigin();
  btVector3 pointB =
      solid.other ? b.getWorldTransform() * solid.otherFrame.getOrigin() : solid.otherFrame.getOrigin();
  btVector3 armA = pointA - a.getWorldTransform().getOrigin(),
            armB = pointB - b.getWorldTransform().getOrigin();
  btVector3 way = pointB - pointA;
  float length = way.length();
  // With 1 to 3 m allowed, a length of 3.5 gives 0.5 and one of 0.4 gives -0.6. In between there
  // is neither force nor damping.
  float stretch = length > maxDistance   ? length - maxDistance
                  : length < minDistance ? length - minDistance
                                         : 0;
  if (stretch == 0 || length < 1e-6f) return;
  btVector3 along = way / length;
  // The speed that an impulse of 1 N s along the spring gives the anchor, from the push itself and
  // from turning about the centre of mass.
  auto ease = [&](const btRigidBody& body, const btVector3& arm) {
    btVector3 turn = arm.cross(along);
    return body.getInvMass() + turn.dot(turn * body.getInvInertiaTensorWorld());
  };
  float answer = ease(a, armA) / std::max(massScale, 1e-3f) + (solid.other ? ease(b, armB) : 0);
  if (answer <= 0) return;
  // As fast as they will part without the spring.
  auto speed = [&](const btRigidBody& body, const btVector3& arm) {
    // Bullet adds gravity and forces to the velocities only in the step that follows, so their
    // gain is counted in advance.
    btVector3 gain = (body.getGravity() + body.getTotalForce() * body.getInvMass()) * seconds;
    return (body.getVelocityInLocalPoint(arm) + (body.getInvMass() > 0 ? gain : btVector3(0, 0, 0)))
        .dot(along);
  };
  float parting = (solid.other ? speed(b, armB) : 0) - speed(a, armA);
  float stiffness = damper + seconds * spring;
  if (stiffness <= 0) return;
  float softness = 1 / (seconds * stiffness);
  // Solves for the impulse with the stretch and speed that will hold after it. With a step of 0.02
  // s, spring 2000, damper 500, stretch 0.5, answer 1 and no speed, stiffness is 540 and softness
  // 0.093, so the pull is 1.85 / 1.093 = 1.7 N s; spring times stretch times step would give 20.
  float pull = (parting + stretch * spring / stiffness) / (answer + softness);
  a.activate();
  // Divided by massScale just as in answer: at 0.5 the own body gets twice the impulse that the
  // other one does.
  a.applyImpulse(along * (pull / std::max(massScale, 1e-3f)), armA);
  if (solid.other && !b.isStaticOrKinematicObject()) {
    b.activate();
    b.applyImpulse(along * -pull, armB);
  }
}

void Physics::World::SolveSprings(float seconds) {
  for (Joint* joint : springs) joint->Pull(seconds);
}

void Physics::World::CheckJoints() {
  // Gathered first, because removing a joint takes its constraint out of the list that is being
  // walked.
  std::vector<Joint*> broken;
  for (int i = 0; i < dynamics.getNumConstraints(); ++i) {
    btTypedConstraint* constraint = dynamics.getConstraint(i);
    // Relies on each Build that makes a constraint storing the joint as its user pointer.
    if (!constraint->isEnabled()) broken.push_back(static_cast<Joint*>(constraint->getUserConstraintPtr()));
  }
  for (Joint* joint : broken) joint->CheckBroken();
}

// --- the others --------------------------------------------------------------------------------------------------

void HingeJoint::SetLimits(float least, float most) {
  _least = least, _most = most;
  if (IsActive()) Rebuild();
}
void HingeJoint::SetSpring(float spring, float damper, float targetAngle) {
  _spring = spring, _damper = damper, _target = targetAngle;
  if (IsActive()) Rebuild();
}

void HingeJoint::Build(Solid& solid) {
  // Bullet turns a hinge about the z axis of its frames.
  btTransform along = FrameAlong(_axis, 2, {0, 0, 0});
  auto hinge = std::make_unique<btHingeConstraint>(solid.First(), solid.Second(), solid.frame * along,
                                                   solid.otherFrame * along, true);
  hinge->setUserConstraintPtr(this);
  if (_least <= _most) {
    // Limits of -10 to 90 degrees are thus handed over as -90 to 10.
    hinge->setLimit(-_most * kDegToRad, -_least * kDegToRad, 0.9f, 0.3f, 0);  // it counts the other way round
  } else {
    hinge->setLimit(1, -1);
  }
  solid.constraint = std::move(hinge);
  if (_spring <= 0 && _damper <= 0) return;
  solid.isSpring = true;
  Physics::World::running->springs.push_back(this);
}

// Does for an angle what SpringJoint does for a length, with turning impulses. Spring and damper
// count per radian, although the target is given in degrees.
void HingeJoint::Pull(float seconds) {
  Solid& solid = GetSolid();
  btRigidBody &a = solid.First(), &b = solid.Second();
  btVector3 axis = a.getWorldTransform().getBasis() * ToBt(_axis.Normalized());
  btVector3 answerB = solid.other ? axis * b.getInvInertiaTensorWorld() : btVector3(0, 0, 0);
  float answer = axis.dot(axis * a.getInvInertiaTensorWorld()) + axis.dot(answerB);
  float stiffness = _damper + seconds * _spring;
  if (answer <= 0 || stiffness <= 0) return;
  float speed =
      (a.getAngularVelocity() - (solid.other ? b.getAngularVelocity() : btVector3(0, 0, 0))).dot(axis);
  float away = (Angle() - _target) * kDegToRad;
  float turn = -(speed + away * _spring / stiffness) / (answer + 1 / (seconds * stiffness));
  a.applyTorqueImpulse(axis * turn);
  if (solid.other) b.applyTorqueImpulse(axis * -turn);
}

float HingeJoint::Angle() const {
  auto* hinge = static_cast<btHingeConstraint*>(GetSolid().constraint.get());
  return hinge ? -hinge->getHingeAngle() * kRadToDeg : 0.0f;
}

void ConeTwistJoint::Build(Solid& solid) {
  // Bullet's cone opens along x.
  btTransform along = FrameAlong(_axis, 0, {0, 0, 0});
  auto cone = std::make_unique<btConeTwistConstraint>(solid.First(), solid.Second(), solid.frame * along,
                                                      solid.otherFrame * along);
  cone->setUserConstraintPtr(this);
  // Each limit counts from the axis to one side, so 40 lets the bone swing 40 degrees either way.
  cone->setLimit(_swing * kDegToRad, _swing2 * kDegToRad, _twist * kDegToRad, 0.9f, 0.3f, 1);
  solid.constraint = std::move(cone);
}

void FixedJoint::Build(Solid& solid) {
  solid.constraint =
      std::make_unique<btFixedConstraint>(solid.First(), solid.Second(), solid.frame, solid.otherFrame);
  solid.constraint->setUserConstraintPtr(this);
}

}  // namespace engine
