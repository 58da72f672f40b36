// What has touched what in a step, and telling the components of it.

#include <algorithm>

#include "engine/base/log.h"
#include "engine/physics/static_set.h"
#include "engine/physics/world/world.h"

namespace engine {
namespace {

// Turns Bullet's contact manifolds into touches between two pieces, and those into enter, stay and
// exit calls on components. GatherTouches raises `steps` and stamps the touches it still finds;
// TellTouches then treats a touch with an older stamp as over. They share `touches`, which lasts
// from step to step, and `points`, which is refilled at each gathering. Gathering twice without
// telling in between would lose an enter, as the second round clears isNew. Touches hold raw
// pointers to pieces, so a piece must be forgotten here before it is destroyed.
const Piece* PieceAt(const btCollisionObject* object, int index) {
  const btCollisionShape* shape = object->getCollisionShape();
  if (!shape->isCompound()) return PieceOf(shape);
  auto* compound = static_cast<const btCompoundShape*>(shape);
  // OnContactAdded stored the piece's index in the point. Clamping keeps the lookup within the
  // compound: with three children, 7 becomes 2.
  return PieceOf(compound->getChildShape(Clamp(index, 0, compound->getNumChildShapes() - 1)));
}

}  // namespace

Found Physics::World::Describe(const Piece& piece) {
  Found found;
  found.layer = piece.Layer();
  found.tag = piece.tag;
  if (piece.collider) {
    found.collider = piece.collider;
    found.body = piece.collider->AttachedBody();
    found.node = found.body ? &found.body->GetNode() : &piece.collider->GetNode();
  } else if (piece.set) {
    // A piece of a set has no collider of its own, so the set supplies one to report.
    found.collider = &piece.set->StandInFor(piece.index);
    found.node = piece.set->node ? piece.set->node.Get() : &found.collider->GetNode();
  }
  return found;
}

void Physics::World::Forget(const Piece& piece) {
  Forget([&](const Piece* side) { return side == &piece; });
}
void Physics::World::Forget(const StaticSet& set) {
  Forget([&](const Piece* side) { return side->set == &set; });
}

// Drops touches without an exit call, since notices are made only from what is still in `touches`.
// The colliders' counters go down here because Keep raised them once for the touch.
template <class Test>
void Physics::World::Forget(Test test) {
  std::erase_if(touches, [&](const Touch& touch) {
    if (!test(touch.a) && !test(touch.b)) return false;
    for (const Piece* side : {touch.a, touch.b}) {
      if (side->collider) --side->collider->_solid->touches;
    }
    return true;
  });
}

// Does anybody on this side want to hear of it?
bool Physics::World::IsHeard(const Piece& piece, bool isTrigger) {
  if (!piece.collider) return false;
  const RigidBody* body = piece.collider->_body;
  // The nodes asked here must match those that TellTrigger and TellContact call. A trigger is
  // heard by the collider's node and its body's; a contact goes to the body's node alone if there
  // is a body.
  const unsigned own = piece.collider->GetNode()._uses, ofBody = body ? body->GetNode()._uses : 0u;
  if (isTrigger) return (own | ofBody) & (Component::kTrigger | Component::kTriggerStay);
  return (body ? ofBody : own) & (Component::kContact | Component::kContactStay);
}

void Physics::World::GatherTouches() {
  ++steps;
  points.clear();
  TouchIndex known;
  // These places stay right during the whole gathering, because Keep only overwrites a touch where
  // it stands or appends one.
  for (size_t i = 0; i < touches.size(); ++i) known.emplace(touches[i].Key(), i);

  for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
    const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
    const btCollisionObject *first = manifold.getBody0(), *second = manifold.getBody1();
    const bool isTrigger = (first->getUserIndex() | second->getUserIndex()) & kIsTrigger;
    unsigned done = 0;  // one bit for each point
    for (int p = 0; p < manifold.getNumContacts(); ++p) {
      // One manifold can mix several pairs of children. If points 0 and 2 belong to the same pair,
      // TakePoints sets `done` to binary 101, so point 2 is skipped here while point 1 starts a
      // touch of its own.
      if (done >> p & 1) continue;
      const btManifoldPoint& point = manifold.getContactPoint(p);
      Touch touch{PieceAt(first, point.m_index0), PieceAt(second, point.m_index1), isTrigger};
      if (!touch.a || !touch.b) continue;
      if (!IsHeard(*touch.a, isTrigger) && !IsHeard(*touch.b, isTrigger)) continue;
      const bool isClose = TakePoints(manifold, touch, done);
      Keep(touch, isClose, known);
    }
  }
}

// All points at which these two pieces meet. Do they really touch, or are they just about to?
bool Physics::World::TakePoints(const btPersistentManifold& manifold, Touch& touch, unsigned& done) {
  touch.firstPoint = int(points.size());
  bool isClose = false;
  for (int i = 0; i < manifold.getNumContacts(); ++i) {
    const btManifoldPoint& point = manifold.getContactPoint(i);
    if (PieceAt(manifold.getBody0(), point.m_index0) != touch.a) continue;
    if (PieceAt(manifold.getBody1(), point.m_index1) != touch.b) continue;
    done |= 1u << i;
    // Bullet also keeps points that are still slightly apart, so nearness alone is not a touch: it
    // takes overlap or an impulse from the solver.
    isClose |= point.getDistance() <= 0 || point.getAppliedImpulse() > 0;
    if (touch.isTrigger) continue;
    const Vec3 normal = FromBt(point.m_normalWorldOnB);
    points.push_back({FromBt(point.getPositionWorldOnB()), normal, point.getAppliedImpulse()});
    // The normal points towards a, so this sums the push on a: impulses of 3 and 5 along the same
    // upward normal give 8 upwards.
    touch.impulse += normal * point.getAppliedImpulse();
  }
  touch.points = int(points.size()) - touch.firstPoint;
  return isClose;
}

void Physics::World::Keep(Touch touch, bool isClose, TouchIndex& known) {
  Touch* old = nullptr;
  for (auto [at, end] = known.equal_range(touch.Key()); at != end; ++at) {
    Touch& candidate = touches[at->second];
    // The key is only a hash, and different pairs may share it, so the pieces themselves decide.
    if (candidate.a == touch.a && candidate.b == touch.b) old = &candidate;
  }
  // A touch begins only when close but lasts as long as a manifold has points for it: a gap of
  // 0.01 without impulse starts nothing, yet keeps an old touch going. Once stamped in this step,
  // further manifolds of the pair are ignored.
  if (old ? old->seen == steps : !isClose) return;  // a mesh and a body may share several manifolds
  auto velocity = [](const Piece& piece) {
    return piece.collider && piece.collider->_body ? piece.collider->_body->_solid->velocityBefore : Vec3();
  };
  touch.relativeVelocity = velocity(*touch.b) - velocity(*touch.a);
  touch.seen = steps;
  touch.isNew = !old;
  // An old touch is already in the colliders' counters, so it is replaced without counting again.
  if (old) {
    *old = touch;
    return;
  }
  // Must come before the push_back, while the size is still the place the new touch will get.
  known.emplace(touch.Key(), touches.size());
  for (const Piece* side : {touch.a, touch.b}) {
    if (side->collider) ++side->collider->_solid->touches;
  }
  touches.push_back(touch);
}

// What is told of one touch, after which either side may be switched off or destroyed.
struct Physics::World::Notice {
  Ref<Collider> a, b;
  Found foundA, foundB;
  bool isTrigger, isNew, isOver;
  std::vector<ContactPoint> points;  // towards a
  Vec3 relativeVelocity, impulse;
};

void Physics::World::TellTouches() {
  if (touches.empty()) return;
  // An empty reference means a static piece, which has no collider to lose; only one that was set
  // can be gone.
  auto isGone = [](const Ref<Collider>& ref) {
    return !ref.IsEmpty() && !(ref.IsAlive() && ref->IsActive());
  };
  // All notices are copied out before the first handler runs, so handlers may change `touches`
  // without disturbing this loop.
  std::vector<Notice> notices = TakeNotices();
  for (Notice& notice : notices) {
    for (bool isSecond : {false, true}) {
      // Asked again before the second side, as the first side's handlers may have switched off or
      // destroyed either collider.
      if (isGone(notice.a) || isGone(notice.b)) break;
      notice.isTrigger ? TellTrigger(notice, isSecond) : TellContact(notice, isSecond);
    }
  }
}

// Of all touches; those that are over are forgotten.
std::vector<Physics::World::Notice> Physics::World::TakeNotices() {
  std::vector<Notice> notices;
  for (Touch& touch : touches) {
    bool isOver = touch.seen != steps;
    notices.push_back({touch.a->collider,
                       touch.b->collider,
                       Describe(*touch.a),
                       Describe(*touch.b),
                       touch.isTrigger,
                       touch.isNew,
                       isOver,
                       {},
                       touch.relativeVelocity,
                       touch.impulse});
    // Only a touch seen in this step has a valid range in `points`. One that is over gets none,
    // but keeps the velocity and impulse of when it was last seen.
    if (!isOver) {
      notices.back().points.assign(points.begin() + touch.firstPoint,
                                   points.begin() + touch.firstPoint + touch.points);
      continue;
    }
    for (const Piece* side : {touch.a, touch.b}) {
      if (side->collider) --side->collider->_solid->touches;
    }
  }
  std::erase_if(touches, [&](const Touch& touch) { return touch.seen != steps; });
  return notices;
}

template <class Call>
void Physics::World::TellComponents(Node& node, unsigned use, Call call) {
  auto& components = node.Components();
  // Goes by index and asks for the size each time, so a handler that adds components does not
  // invalidate the loop.
  for (size_t i = 0; i < components.size(); ++i) {
    Component& component = *components[i];
    if ((component._uses & use) && component._active) Guard(node.name, [&] { call(component); });
  }
}

void Physics::World::TellTrigger(const Notice& notice, bool isSecond) {
  Collider* own = (isSecond ? notice.b : notice.a).Get();
  Collider* other = (isSecond ? notice.a : notice.b).Get();
  // A static piece has no collider here, so a trigger that meets one tells neither side.
  if (!own || !other) return;
  unsigned use = notice.isNew || notice.isOver ? Component::kTrigger : Component::kTriggerStay;
  auto call = [&](Component& component) {
    // Must be asked before isNew, which is still set if the touch lasted one step: new in step 5
    // and missing in step 6, it has both flags and needs the exit.
    if (notice.isOver) {
      component.OnTriggerExit(*other);
    } else if (notice.isNew) {
      component.OnTriggerEnter(*other);
    } else {
      component.OnTriggerStay(*other);
    }
  };
  Node& node = own->GetNode();
  RigidBody* body = own->AttachedBody();
  TellComponents(node, use, call);
  // The body's node is told too, but not twice when the collider sits on that same node.
  if (body && &body->GetNode() != &node) TellComponents(body->GetNode(), use, call);
}

void Physics::World::TellContact(Notice& notice, bool isSecond) {
  Collider* own = (isSecond ? notice.b : notice.a).Get();
  if (!own) return;
  Contact contact;
  contact.collider = own;
  contact.other = isSecond ? notice.foundA : notice.foundB;
  // Values are stored as a sees them, so b gets them reversed: an impulse of (0, 8, 0) on a is (0,
  // -8, 0) on b.
  contact.relativeVelocity = isSecond ? -notice.relativeVelocity : notice.relativeVelocity;
  contact.impulse = isSecond ? -notice.impulse : notice.impulse;
  if (isSecond) {
    // Turns the notice's own points round in place, which works because a has been told before b.
    for (ContactPoint& point : notice.points) point.normal = -point.normal;
  }
  contact.points = notice.points;
  unsigned use = notice.isNew || notice.isOver ? Component::kContact : Component::kContactStay;
  RigidBody* body = own->AttachedBody();
  TellComponents(body ? body->GetNode() : own->GetNode(), use, [&](Component& component) {
    if (notice.isOver) {
      component.OnContactExit(contact);
    } else if (notice.isNew) {
      component.OnContactEnter(contact);
    } else {
      component.OnContactStay(contact);
    }
  });
}

}  // namespace engine
