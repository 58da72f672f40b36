// How colliders come into the world, move in it and leave it.

#include <algorithm>

#include "engine/physics/character_capsule.h"
#include "engine/physics/world/world.h"

namespace engine {
namespace {

// From a node's space into that of a node above it.
btTransform PlaceWithin(const Node& node, const Node& above) {
  // Applies the local poses from the node upwards and stops short of the upper node's own, whose
  // world scale is multiplied in at the end because the result carries no scale. A child at (1, 0,
  // 0) under a node of scale 2 ends up at (2, 0, 0). The upper node must be the node itself or one
  // of its ancestors, or the walk runs past the root.
  Vec3 position;
  Quat rotation;
  for (const Node* at = &node; at != &above; at = at->Parent()) {
    position = at->LocalPosition() + at->LocalRotation() * (at->LocalScale() * position);
    rotation = at->LocalRotation() * rotation;
  }
  return ToBt(above.Scale() * position, rotation);
}

}  // namespace

// Also one that is about to be switched on with its node.
RigidBody* Physics::World::FindBody(const Collider& collider) {
  const Node& own = collider.GetNode();
  for (const Node* node = &own; node; node = node->Parent()) {
    auto* body = node->GetComponent<RigidBody>();
    // A disabled or inactive body is passed over and the search goes on above it.
    if (body && body->IsEnabled() && node->IsActive()) return body;
  }
  return nullptr;
}

void Physics::World::Build(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  // The scale is built into the shape. Attach and Place compare this copy with the node's scale to
  // see when the shape is out of date.
  solid.scale = collider.GetNode().Scale();
  solid.offset.setIdentity();
  collider.BuildShape(solid, solid.scale);
  solid.piece.collider = &collider;
  solid.shape->setUserPointer(&solid.piece);
}

void Physics::World::Reshape(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  // The old shape must live until the end: the collision object, or the body's compound, points to
  // it until the new one is set. That is also why the body is refreshed at once here and not just
  // noted.
  std::unique_ptr<btCollisionShape> old = std::move(solid.shape);
  Build(collider);
  if (solid.object) {
    solid.object->setCollisionShape(solid.shape.get());
    pairs.cleanProxyFromPairs(solid.object->getBroadphaseHandle(), &dispatcher);
    const Node& node = collider.GetNode();
    solid.object->setWorldTransform(solid.Place(collider._body
                                                    ? collider._body->_solid->NodePlace() * solid.inBody
                                                    : ToBt(node.Position(), node.Rotation())));
    Moved(*solid.object);
  } else {
    Refresh(*collider._body);
  }
}

// A solid collider of a body gets no collision object, since it becomes part of the body's shape.
// Triggers, character capsules and colliders without a body each get one of their own.
void Physics::World::Attach(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  if (!solid.shape || !(solid.scale == collider.GetNode().Scale())) Build(collider);
  bool isCapsule = dynamic_cast<CharacterCapsule*>(&collider) != nullptr;
  collider._body = isCapsule ? nullptr : FindBody(collider);
  solid.isInWorld = true;
  if (RigidBody* body = collider._body) {
    solid.inBody = PlaceWithin(collider.GetNode(), body->GetNode());
    body->_colliders.push_back(&collider);
    if (!collider._isTrigger) {
      body->_solid->isStale = true;
      // A body that isn't in the world yet is refreshed by its own Attach, so it needs no note.
      if (body->_solid->isInWorld) Note(*body);
      return;
    }
  }
  solid.object = std::make_unique<btCollisionObject>();
  btCollisionObject& object = *solid.object;
  object.setCollisionShape(solid.shape.get());
  object.setFriction(collider._material.friction);
  object.setRestitution(collider._material.bounciness);
  int flags = collider._isTrigger ? kIsTrigger : 0;
  if (collider._body || isCapsule) flags |= kIsMover;
  if (isCapsule) flags |= kIsCapsule;
  object.setUserIndex(flags);
  object.setUserPointer(collider._body);
  if (collider._isTrigger) {
    object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_NO_CONTACT_RESPONSE);
  } else if (isCapsule) {
    object.setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
  } else {
    object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT);
    // Bullet skips pairs in which neither object is active, so colliders at rest cost nothing
    // against each other.
    object.forceActivationState(ISLAND_SLEEPING);
  }
  if (collider._body) {
    object.setWorldTransform(solid.Place(collider._body->_solid->NodePlace() * solid.inBody));
  } else {
    object.setWorldTransform(solid.Place(ToBt(collider.GetNode().Position(), collider.GetNode().Rotation())));
  }
  Insert(object);
}

void Physics::World::Detach(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  if (!solid.isInWorld) return;
  solid.isInWorld = false;
  // The list holds bare pointers, so a collider that leaves must not stay in it.
  if (solid.isMoved) std::erase(movedColliders, &collider), solid.isMoved = false;
  if (solid.touches > 0) Forget(solid.piece);
  if (solid.object) Remove(*solid.object), solid.object.reset();
  if (RigidBody* body = collider._body) {
    // Taken off the list before Refresh, which would otherwise build the leaving shape in again.
    std::erase(body->_colliders, &collider);
    if (!collider._isTrigger) {
      body->_solid->isStale = true;
      // The shape may be deleted before the next step.
      if (body->_solid->isInWorld) Refresh(*body);
    }
    collider._body = nullptr;
  }
}

// The flag keeps a collider from being listed twice, however often its node moves before SyncNow.
void Physics::World::Note(Collider& collider) {
  if (collider._solid->isMoved || !collider._solid->isInWorld) return;
  collider._solid->isMoved = true;
  movedColliders.push_back(&collider);
}

void Physics::World::Note(RigidBody& body) {
  if (body._solid->isListed || !body._solid->isInWorld) return;
  body._solid->isListed = true;
  changedBodies.push_back(&body);
}

// Its node has moved.
void Physics::World::Place(Collider& collider) {
  Collider::Solid& solid = *collider._solid;
  const Node& node = collider.GetNode();
  bool isCapsule = solid.object && (solid.object->getUserIndex() & kIsCapsule);
  // The node may have moved under another body, or its body may have been switched on or off;
  // attaching again sorts out who owns it.
  if (!isCapsule && FindBody(collider) != collider._body) {
    Detach(collider);
    Attach(collider);
    return;
  }
  // Compares squares, so the scale has to change by more than about 1e-4 of its length. Smaller
  // rounding noise doesn't rebuild the shape.
  if ((node.Scale() - solid.scale).SqrLength() > 1e-8f * solid.scale.SqrLength()) {
    Reshape(collider);
    return;
  }
  if (RigidBody* body = collider._body) {
    btTransform inBody = PlaceWithin(node, body->GetNode());
    // When the whole body moved, its colliders kept their place within it and nothing is left to
    // do.
    if (inBody == solid.inBody) return;
    solid.inBody = inBody;
    if (!collider._isTrigger) {
      if (MoveWithinBody(collider)) return;
      body->_solid->isStale = true;
      Note(*body);
      return;
    }
    solid.object->setWorldTransform(solid.Place(body->_solid->NodePlace() * inBody));
  } else {
    solid.object->setWorldTransform(solid.Place(ToBt(node.Position(), node.Rotation())));
  }
  Moved(*solid.object);
}

// Shifts one child of the compound instead of rebuilding the body. This holds when the centre
// doesn't follow from the parts, or the body is kinematic and has no mass in the simulation. The
// stored index is trusted only after checking that the child there is this collider's shape; on
// false the caller falls back to a full Refresh.
bool Physics::World::MoveWithinBody(Collider& collider) {
  RigidBody::Solid& body = *collider._body->_solid;
  Collider::Solid& solid = *collider._solid;
  bool keepsItsCenter = body.hasCenter || collider._body->_isKinematic;
  if (!keepsItsCenter || body.isStale || !body.isInWorld || !body.compound) return false;
  int index = solid.piece.index;
  if (index >= body.compound->getNumChildShapes() || body.compound->getChildShape(index) != solid.shape.get())
    return false;
  btTransform toCenter(btQuaternion::getIdentity(), -body.center);
  body.compound->updateChildTransform(index, toCenter * solid.Place(solid.inBody));
  dynamics.updateSingleAabb(&body.body);
  return true;
}

void Physics::World::SyncNow() {
  // A collider may add its body to the list and the other way round.
  while (!movedColliders.empty() || !changedBodies.empty()) {
    // Bodies go first, so that colliders are placed against bodies that are up to date. Each flag
    // is cleared before the work, which lets the same entry be listed again meanwhile.
    while (!changedBodies.empty()) {
      RigidBody* body = changedBodies.back();
      changedBodies.pop_back();
      RigidBody::Solid& solid = *body->_solid;
      solid.isListed = false;
      // Teleport comes before Refresh, which builds the body round the place it finds it at.
      if (solid.isMoved) Teleport(*body);
      if (solid.isStale) Refresh(*body);
    }
    while (!movedColliders.empty()) {
      Collider* collider = movedColliders.back();
      movedColliders.pop_back();
      collider->_solid->isMoved = false;
      Place(*collider);
    }
  }
}

}  // namespace engine
