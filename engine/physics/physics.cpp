/*
 * Drives the simulation through each frame and keeps the rules about what may collide. BeginSteps
 * puts nodes back to the pose of the last step, Step advances the world once, and Interpolate
 * shows nodes between the previous and the current pose, which Step stores in each body's Solid.
 * At intervals Step also lifts bodies that fell below worldBottom back to free ground.
 */
#include "engine/physics/physics.h"

#include <algorithm>

#include "engine/physics/joint.h"
#include "engine/physics/world/world.h"

namespace engine {

Physics::Physics() {
  std::fill(std::begin(_matrix), std::end(_matrix), kAllLayers);
  _world = std::make_unique<World>(*this);
}
Physics::~Physics() = default;

void Physics::SetLayersCollide(int a, int b, bool collide) {
  for (auto [one, other] : {std::pair(a, b), std::pair(b, a)}) {
    _matrix[one] = collide ? _matrix[one] | MaskOf(other) : _matrix[one] & ~MaskOf(other);
  }
  // What touches now is looked at afresh.
  for (RigidBody* body : _world->bodies) {
    _world->pairs.cleanProxyFromPairs(body->_solid->body.getBroadphaseHandle(), &_world->dispatcher);
  }
}

void Physics::IgnoreCollision(Collider& a, Collider& b, bool ignore) {
  if (&a == &b || IsCollisionIgnored(a, b) == ignore) return;
  // Each collider lists the other, so IsCollisionIgnored need look only into the list of its first
  // one. The early return above keeps duplicates out.
  for (auto [one, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
    auto& list = one->_solid->ignored;
    if (ignore) {
      list.push_back(other);
    } else {
      std::erase(list, other);
    }
    btCollisionObject* object = one->_solid->object.get();
    if (!object && one->_body) object = &one->_body->_solid->body;
    if (!object || !object->getBroadphaseHandle()) continue;
    _world->pairs.cleanProxyFromPairs(object->getBroadphaseHandle(), &_world->dispatcher);
    object->activate();
  }
}

bool Physics::IsCollisionIgnored(const Collider& a, const Collider& b) const {
  auto& list = a._solid->ignored;
  return std::find(list.begin(), list.end(), &b) != list.end();
}

void Physics::SetGravity(Vec3 gravity) {
  _gravity = gravity;
  _world->dynamics.setGravity(ToBt(gravity));
}

// --- the frame ---------------------------------------------------------------------------------------------------

void Physics::BeginSteps() {
  _world->Sync();
  if (!_world->isOrdered) _world->OrderBodies();
  for (size_t i = 0; i < _world->bodies.size(); ++i) {
    RigidBody& body = *_world->bodies[i];
    if (body._solid->isBetween || body._solid->depth > 0) _world->ShowPose(body, body._solid->current, false);
  }
  _world->Sync();
}

void Physics::Step(float seconds) {
  World& w = *_world;
  if (!(seconds > 0)) return;
  w.Sync();
  if (w.step != seconds) {
    w.step = seconds;
    for (RigidBody* body : w.bodies) w.ApplyDamping(*body);
  }
  if (!w.isOrdered) w.OrderBodies();
  // Springs come before the solver, as their impulses go into the velocities with which it moves
  // the bodies.
  w.SolveSprings(seconds);
  for (RigidBody* body : w.bodies) {
    RigidBody::Solid& solid = *body->_solid;
    solid.previous = solid.current;
    solid.velocityBefore = FromBt(solid.body.getLinearVelocity());
    solid.isSmooth = solid.hasTarget || !body->_isKinematic;
    if (!solid.hasTarget) continue;
    solid.hasTarget = false;
    btTransform place = ToBt(solid.target.position, solid.target.rotation);
    // A target names the node's place, but Bullet wants the centre of mass: with center (0, 1, 0)
    // and no turn the body goes 1 m above the target.
    place.setOrigin(place * solid.center);
    solid.body.setWorldTransform(place);
    solid.body.activate(true);
    // Bullet gives a kinematic body its velocity from the way between these two transforms: 0.2 m
    // in 0.02 s make 10 m/s. For a dynamic body both are made equal, so that it jumps without such
    // a speed.
    if (!body->_isKinematic) solid.body.setInterpolationWorldTransform(place);
  }

  // No sub-steps: then forces last exactly one step.
  w.dynamics.stepSimulation(seconds, 0);

  for (size_t i = 0; i < w.bodies.size(); ++i) {
    RigidBody& body = *w.bodies[i];
    RigidBody::Solid& solid = *body._solid;
    bool isAwake = solid.body.isActive();
    if (isAwake) {
      btTransform place = solid.NodePlace();
      solid.current = {FromBt(place.getOrigin()), FromBt(place.getRotation())};
    } else {
      // With both poses equal, Interpolate has nothing to blend for a sleeping body.
      solid.previous = solid.current;
    }
    if ((isAwake && solid.isSmooth) || solid.depth > 0) {
      w.ShowPose(body, solid.current, false);
      w.PlaceTriggers(body);
    }
  }
  if (++w.stepsSinceRescue >= 25) w.RescueFallen();
  w.GatherTouches();
  w.TellTouches();
  w.CheckJoints();
}

void Physics::Interpolate(float fraction) {
  World& w = *_world;
  w.Sync();
  if (!w.isOrdered) w.OrderBodies();
  for (size_t i = 0; i < w.bodies.size(); ++i) {
    RigidBody& body = *w.bodies[i];
    RigidBody::Solid& solid = *body._solid;
    if (solid.isSmooth && body._isInterpolated &&
        !(solid.previous.position == solid.current.position &&
          solid.previous.rotation == solid.current.rotation)) {
      // Fraction 0 is the previous pose and 1 the current one: between x = 2 and 4 a quarter shows
      // 2.5, so the picture lags by up to one step.
      Pose pose{Vec3::Lerp(solid.previous.position, solid.current.position, fraction),
                Quat::Slerp(solid.previous.rotation, solid.current.rotation, fraction)};
      w.ShowPose(body, pose, true);
    } else if (solid.isBetween || solid.depth > 0) {
      // Puts a body that has come to rest back from a blended pose to its true one.
      w.ShowPose(body, solid.current, false);
    }
  }
}

// Looks down a vertical line for the lowest ground with room for the box, and leaves found
// untouched when there is none. Nodes of self, bodies and points below worldBottom do not count as
// ground.
bool Physics::World::FindFreeGround(Vec3 at, Vec3 halfSize, const Node& self, Vec3* found) {
  constexpr float kTop = 1000, kGap = 0.05f;
  std::vector<Hit> hits(256);
  hits.resize(size_t(physics.RaycastAll({at.x, kTop, at.z}, {0, -1, 0}, 2 * kTop, kAllLayers, hits)));
  for (size_t i = hits.size(); i-- > 0;) {  // the lowest first
    if (hits[i].node && hits[i].node->IsBelow(self)) continue;
    if (hits[i].point.y < physics.worldBottom || hits[i].body) continue;
    // Ground at y = 2 and a half height of 0.5 give a centre at 2.55; the gap keeps the box from
    // overlapping the ground it stands on.
    Vec3 center = hits[i].point + Vec3(0, halfSize.y + kGap, 0);
    Found around[16];
    int count = physics.OverlapBox(center, halfSize, Quat(), kAllLayers, around);
    bool isFree = true;
    for (int j = 0; j < count; ++j) isFree &= around[j].node && around[j].node->IsBelow(self);
    if (!isFree) continue;
    *found = center;
    return true;
  }
  return false;
}

void Physics::World::RescueFallen() {
  stepsSinceRescue = 0;
  // Refs, since an OnRescued handler may remove bodies that are still waiting in this list.
  std::vector<Ref<RigidBody>> fallen;
  for (RigidBody* body : bodies) {
    if (!body->_isKinematic && body->_solid->current.position.y < physics.worldBottom) fallen.push_back(body);
  }
  for (Ref<RigidBody>& body : fallen) {
    if (!body || !body->IsActive()) continue;
    Bounds bounds;
    for (Collider* collider : body->_colliders) bounds.Add(collider->GetBounds());
    if (bounds.IsEmpty()) continue;
    Node& node = body->GetNode();
    Vec3 center;
    if (!FindFreeGround(bounds.Center(), bounds.Extents(), node, &center)) continue;
    // The node moves by the way between the two centres, as its origin need not be the middle of
    // its colliders.
    node.SetPosition(node.Position() + center - bounds.Center());
    body->SetVelocity({});
    body->SetAngularVelocity({});
    Guard("a rescue", [&] { physics.OnRescued(node); });
  }
}

}  // namespace engine
