// How bodies come into the world, get their mass from their colliders, and show where they are.

#include <algorithm>

#include "engine/base/log.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/joint.h"
#include "engine/physics/world/world.h"

namespace engine {
namespace {

// How many bodies stand above it.
int DepthOf(const RigidBody& body) {
  int depth = 0;
  for (const Node* node = body.GetNode().Parent(); node; node = node->Parent()) {
    // A body that is switched off counts too, since the test is just for the component.
    depth += node->GetComponent<RigidBody>() != nullptr;
  }
  return depth;
}

float VolumeOf(const btCollisionShape& shape) {
  btVector3 low, high;
  shape.getAabb(btTransform::getIdentity(), low, high);
  btVector3 size = high - low;
  return std::max(size.x() * size.y() * size.z(), 1e-9f);
}

}  // namespace

// The pose is taken first, then the colliders are gathered, Refresh turns them into shape and
// mass, and after that the body enters the simulation. isInWorld is raised late so that the
// colliders don't put the body on changedBodies and Refresh doesn't rebuild the joints, which
// happens once at the end.
void Physics::World::Attach(RigidBody& body) {
  RigidBody::Solid& solid = *body._solid;
  Node& node = body.GetNode();
  solid.current = solid.previous = solid.shown = {node.Position(), node.Rotation()};
  solid.isMoved = solid.isBetween = solid.isSmooth = solid.hasTarget = false;
  btTransform place = ToBt(solid.current.position, solid.current.rotation);
  place.setOrigin(place * solid.center);
  solid.body.setWorldTransform(place);
  solid.body.setInterpolationWorldTransform(place);
  solid.body.clearForces();
  solid.body.setLinearVelocity({0, 0, 0});
  solid.body.setAngularVelocity({0, 0, 0});
  bodies.push_back(&body);
  isOrdered = false;
  // Colliders that stood alone until now, or belonged to a body above.
  node.Visit([&](const Node& below) {
    if (!below.IsActive()) return false;
    if (&below != &node) {
      auto* other = below.GetComponent<RigidBody>();
      if (other && other->IsEnabled()) return false;
    }
    for (auto& component : below.Components()) {
      auto* collider = dynamic_cast<Collider*>(component.get());
      if (!collider || !collider->_solid->isInWorld || collider->_body == &body) continue;
      if (collider->_solid->object && (collider->_solid->object->getUserIndex() & kIsCapsule)) continue;
      Detach(*collider);
      Attach(*collider);
    }
    return true;
  });
  solid.isStale = true;
  Refresh(body);
  PlaceTriggers(body);
  solid.body.forceActivationState(ACTIVE_TAG);
  solid.body.setDeactivationTime(0);
  dynamics.addRigidBody(&solid.body, 1, -1);
  solid.isInWorld = true;
  ApplyDamping(body);
  // Loops over a copy, so that Rebuild may change solid.joints meanwhile.
  for (Joint* joint : std::vector<Joint*>(solid.joints)) joint->Rebuild();
}

void Physics::World::Detach(RigidBody& body) {
  RigidBody::Solid& solid = *body._solid;
  if (!solid.isInWorld) return;
  // Cleared before the colliders go, so that each Detach below marks the body stale without
  // running Refresh on it.
  solid.isInWorld = false;
  if (solid.isListed) std::erase(changedBodies, &body), solid.isListed = false;
  for (Joint* joint : std::vector<Joint*>(solid.joints)) joint->Rebuild();
  dynamics.removeRigidBody(&solid.body);
  std::erase(bodies, &body);
  // Detach takes each collider out of body._colliders, hence the copy. Attached again, they go to
  // an enabled body above or stand alone. That needs this body to count as disabled by now, or
  // FindBody would return it again.
  std::vector<Collider*> colliders = body._colliders;
  for (Collider* collider : colliders) {
    Detach(*collider);
    if (body.GetNode().IsActive()) Attach(*collider);
  }
}

// Its shape and mass come from its colliders; its node stays where it is.
void Physics::World::Refresh(RigidBody& body) {
  RigidBody::Solid& solid = *body._solid;
  solid.isStale = false;
  // Taken before the centre changes, and the body is then set round it again. With the node at (0,
  // 1, 0), not turned, and a centre of (0, 0.5, 0), the body goes to (0, 1.5, 0).
  const btTransform node = solid.NodePlace();
  const std::vector<Collider*> parts = SolidParts(body);
  // The centre comes first: InertiaOf and SetShape both measure from it, and SetResponse hands the
  // inertia on to Bullet.
  if (!solid.hasCenter) solid.center = CenterOf(parts);
  solid.inertia = solid.hasInertia ? solid.ownInertia : InertiaOf(body, parts);
  SetShape(body, parts);
  SetResponse(body, parts);

  btRigidBody& object = solid.body;
  btTransform place(node.getBasis(), node * solid.center);
  if (!(place == object.getWorldTransform())) {
    object.setWorldTransform(place);
    object.setInterpolationWorldTransform(place);
    if (solid.isInWorld) {
      for (Joint* joint : std::vector<Joint*>(solid.joints)) joint->Rebuild();
    }
  }
  object.updateInertiaTensor();
  if (object.getBroadphaseHandle()) dynamics.updateSingleAabb(&object);
}

std::vector<Collider*> Physics::World::SolidParts(const RigidBody& body) {
  std::vector<Collider*> parts;
  for (Collider* collider : body._colliders) {
    if (collider->_isTrigger) continue;
    if (collider->_solid->shape->isConcave() && !body._isKinematic) {
      log::Warning("\"{}\" moves freely, so its mesh collider is left out: give it convex ones.",
                   body.GetNode().name);
      continue;
    }
    parts.push_back(collider);
  }
  return parts;
}

// The mean of the parts' origins, weighted by their box volumes, in the node's space: volume 1 at
// x = 0 and 3 at x = 4 give x = 3. Without parts it is the node's own origin.
btVector3 Physics::World::CenterOf(const std::vector<Collider*>& parts) {
  btVector3 sum(0, 0, 0);
  float volume = 0;
  for (Collider* part : parts) {
    float own = VolumeOf(*part->_solid->shape);
    sum += part->_solid->Place(part->_solid->inBody).getOrigin() * own;
    volume += own;
  }
  return volume > 0 ? sum / volume : btVector3(0, 0, 0);
}

// The sum of the parts, each by its share of the volume.
btVector3 Physics::World::InertiaOf(const RigidBody& body, const std::vector<Collider*>& parts) {
  const btTransform toCenter(btQuaternion::getIdentity(), -body._solid->center);
  btVector3 inertia(0, 0, 0);
  float volume = 0;
  for (Collider* part : parts) volume += VolumeOf(*part->_solid->shape);
  for (Collider* part : parts) {
    float mass = body._mass * VolumeOf(*part->_solid->shape) / volume;
    btVector3 own(0, 0, 0);
    if (part->_solid->shape->isConcave()) continue;
    part->_solid->shape->calculateLocalInertia(mass, own);
    btTransform place = toCenter * part->_solid->Place(part->_solid->inBody);
    const btMatrix3x3& turn = place.getBasis();
    btVector3 at = place.getOrigin();
    // Turns the part's inertia into the body's axes and adds its mass times the squared distance
    // from each axis: 2 kg at (3, 0, 0) add nothing about x and 18 about y and z. Just the
    // diagonal is kept, as Bullet takes one value per axis.
    for (int axis = 0; axis < 3; ++axis) {
      btVector3 row = turn.getRow(axis);
      inertia[axis] +=
          row.x() * row.x() * own.x() + row.y() * row.y() * own.y() + row.z() * row.z() * own.z();
      inertia[axis] += mass * (at.length2() - at[axis] * at[axis]);
    }
  }
  for (int axis = 0; axis < 3; ++axis) {
    // Bullet reads an inertia of 0 as an axis that cannot be turned about, so tiny values are
    // raised. The negated test catches NaN too.
    if (!(inertia[axis] > 1e-9f)) inertia[axis] = parts.empty() ? 1.0f : 1e-6f;
  }
  return inertia;
}

// A single part that lies on the centre serves as it is; others are joined.
void Physics::World::SetShape(RigidBody& body, const std::vector<Collider*>& parts) {
  RigidBody::Solid& solid = *body._solid;
  const btTransform toCenter(btQuaternion::getIdentity(), -solid.center);
  btCollisionShape* shape = &solid.nothing;
  std::unique_ptr<btCompoundShape> compound;
  if (parts.size() == 1) {
    btTransform place = toCenter * parts[0]->_solid->Place(parts[0]->_solid->inBody);
    if (place.getOrigin().length2() < 1e-10f && std::fabs(place.getRotation().w()) > 1 - 1e-7f) {
      shape = parts[0]->_solid->shape.get();
    }
  }
  if (!parts.empty() && shape == &solid.nothing) {
    compound = std::make_unique<btCompoundShape>(true, int(parts.size()));
    for (Collider* part : parts) {
      part->_solid->piece.index = compound->getNumChildShapes();
      compound->addChildShape(toCenter * part->_solid->Place(part->_solid->inBody),
                              part->_solid->shape.get());
    }
    shape = compound.get();
  }
  btRigidBody& object = solid.body;
  // Cached pairs hold algorithms picked for the old shape, so they are dropped before it changes.
  if (object.getBroadphaseHandle()) pairs.cleanProxyFromPairs(object.getBroadphaseHandle(), &dispatcher);
  object.setCollisionShape(shape);
  // Frees the previous compound, which the body may have used until it got its new shape.
  solid.compound = std::move(compound);
}

// How it slides, who feels it, and where it may go.
void Physics::World::SetResponse(RigidBody& body, const std::vector<Collider*>& parts) {
  btRigidBody& object = body._solid->body;
  // The first solid part decides for the whole body; without parts the earlier values stay.
  if (!parts.empty()) {
    object.setFriction(parts[0]->_material.friction);
    object.setRestitution(parts[0]->_material.bounciness);
  }
  object.setMassProps(body._isKinematic ? 0 : body._mass,
                      body._isKinematic ? btVector3(0, 0, 0) : body._solid->inertia);
  // Read after setMassProps, which marks a body of mass 0 as static; that mark is cleared again
  // here.
  int flags = object.getCollisionFlags() &
              ~(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_KINEMATIC_OBJECT |
                btCollisionObject::CF_NO_CONTACT_RESPONSE);
  if (body._isKinematic) flags |= btCollisionObject::CF_KINEMATIC_OBJECT;
  if (parts.empty() || body._onlyReportsContacts) flags |= btCollisionObject::CF_NO_CONTACT_RESPONSE;
  object.setCollisionFlags(flags | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
  object.setUserIndex(kIsMover | (body._detectsCollisions ? 0 : kIsPassive) |
                      (body._onlyReportsContacts ? kOnlyReports : 0));
  object.setUserPointer(&body);
  // Three bits freeze x, y and z: the lowest three for moving, the next three for turning, which
  // dividing by 8 shifts down. With 42, free(1) gives (1, 0, 1), and free(8) sees 5 and gives (0,
  // 1, 0).
  auto free = [&](int first) {
    int frozen = int(body._constraints) / first;
    return btVector3(frozen & 1 ? 0.0f : 1.0f, frozen & 2 ? 0.0f : 1.0f, frozen & 4 ? 0.0f : 1.0f);
  };
  object.setLinearFactor(free(1));
  object.setAngularFactor(free(8));
  if (body._isContinuous && !parts.empty()) {
    btVector3 low, high;
    object.getCollisionShape()->getAabb(btTransform::getIdentity(), low, high);
    btVector3 size = high - low;
    // A box of 1 x 0.2 x 2 gets a threshold of 0.1 and a sphere of radius 0.06, so Bullet sweeps
    // it once a step moves it further than half its thinnest side. A threshold of 0 turns this
    // off.
    float least = size[size.minAxis()] * 0.5f;
    object.setCcdMotionThreshold(least);
    object.setCcdSweptSphereRadius(least * 0.6f);
  } else {
    object.setCcdMotionThreshold(0);
  }
}

// With a step of 0.02 and a drag of 1, a step keeps 0.98 of the speed, so the share is 1 -
// 0.98^50, about 0.64. A drag of 1 / step or more stops the body at once.
void Physics::World::ApplyDamping(RigidBody& body) {
  // Bullet takes the share lost in a second, and the square root of it for half a second; ours is a rate.
  auto share = [&](float drag) { return 1 - std::pow(std::max(0.0f, 1 - drag * step), 1 / step); };
  body._solid->body.setDamping(share(body._drag), share(body._angularDrag));
}

// The node was moved by somebody else.
void Physics::World::Teleport(RigidBody& body) {
  RigidBody::Solid& solid = *body._solid;
  solid.isMoved = false;
  Node& node = body.GetNode();
  Pose pose{node.Position(), node.Rotation()};
  // If the last step ended at x = 2 and the node shows 1.6, setting just the rotation still reads
  // 1.6; the position goes back to 2, so the body doesn't lose 0.4.
  if (solid.isBetween) {
    // Only half of the pose may have been set: the other half still shows the moment between two steps.
    if ((pose.position - solid.shown.position).SqrLength() < 1e-10f) pose.position = solid.current.position;
    if (std::fabs(Quat::Dot(pose.rotation, solid.shown.rotation)) > 1 - 1e-7f)
      pose.rotation = solid.current.rotation;
  }
  float jump = (pose.position - solid.current.position).Length();
  solid.current = solid.previous = pose;
  solid.hasTarget = solid.isBetween = solid.isSmooth = false;
  btTransform place = ToBt(pose.position, pose.rotation);
  place.setOrigin(place * solid.center);
  solid.body.setWorldTransform(place);
  // A kinematic body that is carried on by its node takes along what it touches; a far jump pushes nothing.
  if (!body._isKinematic || jump > 2) solid.body.setInterpolationWorldTransform(place);
  solid.body.activate(true);
  dynamics.updateSingleAabb(&solid.body);
  PlaceTriggers(body);
  if (DepthOf(body) != solid.depth) isOrdered = false;
}

// Triggers are objects of their own that Bullet doesn't carry along with the body. Their inBody is
// relative to the node, not to the centre of mass.
void Physics::World::PlaceTriggers(RigidBody& body) {
  for (Collider* collider : body._colliders) {
    if (!collider->_isTrigger) continue;
    Collider::Solid& solid = *collider->_solid;
    solid.object->setWorldTransform(solid.Place(body._solid->NodePlace() * solid.inBody));
    Moved(*solid.object);
  }
}

void Physics::World::ShowPose(RigidBody& body, const Pose& pose, bool isBetween) {
  RigidBody::Solid& solid = *body._solid;
  Node& node = body.GetNode();
  writing = &body;
  node.SetPose(pose.position, pose.rotation);
  // Reading makes sure that the next move of a node is noticed.
  solid.shown = {node.Position(), node.Rotation()};
  for (Collider* collider : body._colliders) collider->GetNode().Position();
  writing = nullptr;
  solid.isBetween = isBetween;
}

// Bodies nearer the root come first, and equal depths keep their order. Teleport compares the
// stored depth with the present one to see when this must run again.
void Physics::World::OrderBodies() {
  isOrdered = true;
  for (RigidBody* body : bodies) body->_solid->depth = DepthOf(*body);
  std::stable_sort(bodies.begin(), bodies.end(),
                   [](RigidBody* a, RigidBody* b) { return a->_solid->depth < b->_solid->depth; });
}

}  // namespace engine
