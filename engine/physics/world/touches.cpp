// What has touched what in a step, and telling the components of it.

#include <algorithm>

#include "engine/base/log.h"
#include "engine/physics/static_set.h"
#include "engine/physics/world/world.h"

namespace engine {
namespace {

const Piece* PieceAt(const btCollisionObject* object, int index) {
  const btCollisionShape* shape = object->getCollisionShape();
  if (!shape->isCompound()) return PieceOf(shape);
  auto* compound = static_cast<const btCompoundShape*>(shape);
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

void Physics::World::GatherTouches() {
  ++steps;
  points.clear();
  // Where the touch of two pieces stands in the list.
  auto key = [](const Piece* a, const Piece* b) {
    return uint64_t(reinterpret_cast<uintptr_t>(a)) * 0x9E3779B97F4A7C15u ^
           uint64_t(reinterpret_cast<uintptr_t>(b));
  };
  std::unordered_multimap<uint64_t, size_t> known;
  for (size_t i = 0; i < touches.size(); ++i) known.emplace(key(touches[i].a, touches[i].b), i);

  constexpr unsigned kContacts = Component::kContact | Component::kContactStay;
  constexpr unsigned kTriggers = Component::kTrigger | Component::kTriggerStay;
  auto uses = [](const Piece& piece, bool isTrigger) {
    if (!piece.collider) return 0u;
    RigidBody* body = piece.collider->_body;
    unsigned own = piece.collider->GetNode()._uses, ofBody = body ? body->GetNode()._uses : 0u;
    return isTrigger ? own | ofBody : body ? ofBody : own;
  };

  for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
    btPersistentManifold* manifold = dispatcher.getManifoldByIndexInternal(i);
    int count = manifold->getNumContacts();
    if (count == 0) continue;
    const btCollisionObject* first = manifold->getBody0();
    const btCollisionObject* second = manifold->getBody1();
    bool isTrigger = (first->getUserIndex() | second->getUserIndex()) & kIsTrigger;
    unsigned done = 0;
    for (int p = 0; p < count; ++p) {
      if (done >> p & 1) continue;
      const btManifoldPoint& point = manifold->getContactPoint(p);
      const Piece* a = PieceAt(first, point.m_index0);
      const Piece* b = PieceAt(second, point.m_index1);
      if (!a || !b) continue;
      if (!((uses(*a, isTrigger) | uses(*b, isTrigger)) & (isTrigger ? kTriggers : kContacts))) continue;

      Touch touch{};
      touch.a = a, touch.b = b, touch.isTrigger = isTrigger;
      touch.firstPoint = int(points.size());
      bool isClose = false;
      for (int q = p; q < count; ++q) {
        const btManifoldPoint& other = manifold->getContactPoint(q);
        if (PieceAt(first, other.m_index0) != a || PieceAt(second, other.m_index1) != b) continue;
        done |= 1u << q;
        isClose |= other.getDistance() <= 0 || other.getAppliedImpulse() > 0;
        if (isTrigger) continue;
        Vec3 normal = FromBt(other.m_normalWorldOnB);
        points.push_back({FromBt(other.getPositionWorldOnB()), normal, other.getAppliedImpulse()});
        touch.impulse += normal * other.getAppliedImpulse();
      }
      touch.points = int(points.size()) - touch.firstPoint;
      touch.seen = steps;

      Touch* old = nullptr;
      for (auto [at, end] = known.equal_range(key(a, b)); at != end; ++at) {
        Touch& candidate = touches[at->second];
        if (candidate.a == a && candidate.b == b) old = &candidate;
      }
      if (!old && !isClose) continue;
      auto velocity = [](const Piece& piece) {
        return piece.collider && piece.collider->_body ? piece.collider->_body->_solid->velocityBefore
                                                       : Vec3();
      };
      touch.relativeVelocity = velocity(*b) - velocity(*a);
      if (old) {
        touch.isNew =
            old->seen == steps ? old->isNew : false;  // a mesh and a body may share several manifolds
        if (old->seen == steps) continue;
        *old = touch;
      } else {
        known.emplace(key(a, b), touches.size());
        for (const Piece* side : {a, b}) {
          if (side->collider) ++side->collider->_solid->touches;
        }
        touches.push_back(touch);
      }
    }
  }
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
  auto isGone = [](const Ref<Collider>& ref) {
    return !ref.IsEmpty() && !(ref.IsAlive() && ref->IsActive());
  };
  std::vector<Notice> notices = TakeNotices();
  for (Notice& notice : notices) {
    for (bool isSecond : {false, true}) {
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
  for (size_t i = 0; i < components.size(); ++i) {
    Component& component = *components[i];
    if ((component._uses & use) && component._active) Guard(node.name, [&] { call(component); });
  }
}

void Physics::World::TellTrigger(const Notice& notice, bool isSecond) {
  Collider* own = (isSecond ? notice.b : notice.a).Get();
  Collider* other = (isSecond ? notice.a : notice.b).Get();
  if (!own || !other) return;
  unsigned use = notice.isNew || notice.isOver ? Component::kTrigger : Component::kTriggerStay;
  auto call = [&](Component& component) {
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
  if (body && &body->GetNode() != &node) TellComponents(body->GetNode(), use, call);
}

void Physics::World::TellContact(Notice& notice, bool isSecond) {
  Collider* own = (isSecond ? notice.b : notice.a).Get();
  if (!own) return;
  Contact contact;
  contact.collider = own;
  contact.other = isSecond ? notice.foundA : notice.foundB;
  contact.relativeVelocity = isSecond ? -notice.relativeVelocity : notice.relativeVelocity;
  contact.impulse = isSecond ? -notice.impulse : notice.impulse;
  if (isSecond) {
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
