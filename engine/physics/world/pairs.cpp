// Which objects are worth testing against each other.

#include <algorithm>

#include "engine/physics/static_set.h"
#include "engine/physics/world/world.h"

namespace engine {

// Counts the overlapping pairs of each object and decides which pairs go on to the exact test. The
// count changes only when the hashed cache really gains or loses a pair, so an object with none is
// removed without a walk through the pairs. PairFilter judges a pair by flags, motion and layers
// when the bounds meet; Dispatcher judges it again by pieces before contacts are computed. Both
// can ask the running world, so one must be set by then.
int& PairCache::CountOf(btBroadphaseProxy* proxy) {
  // btCollisionObject has three integers for its user; the second one counts here.
  struct Access : btCollisionObject {
    using btCollisionObject::m_userIndex2;
  };
  // The member pointer belongs to btCollisionObject itself, so it works on objects that are no
  // Access.
  return static_cast<btCollisionObject*>(proxy->m_clientObject)->*&Access::m_userIndex2;
}

btBroadphasePair* PairCache::addOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b) {
  int before = getNumOverlappingPairs();
  btBroadphasePair* pair = btHashedOverlappingPairCache::addOverlappingPair(a, b);
  // Bullet hands back the existing pair for a repeat and null for a refused one; counting either
  // would leave a count that no removal takes away.
  if (getNumOverlappingPairs() > before) ++CountOf(a), ++CountOf(b);
  return pair;
}

void* PairCache::removeOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b, btDispatcher* dispatcher) {
  int before = getNumOverlappingPairs();
  void* data = btHashedOverlappingPairCache::removeOverlappingPair(a, b, dispatcher);
  if (getNumOverlappingPairs() < before) --CountOf(a), --CountOf(b);
  return data;
}

void PairCache::removeOverlappingPairsContainingProxy(btBroadphaseProxy* proxy, btDispatcher* dispatcher) {
  if (CountOf(proxy) == 0) return;
  auto* object = static_cast<btCollisionObject*>(proxy->m_clientObject);
  btBroadphasePairArray& all = getOverlappingPairArray();
  // Backwards, because the cache fills a removed slot with its last pair, which has been looked at
  // by then. An object with 2 pairs among 5000 ends the walk once its second is gone.
  for (int i = all.size(); i-- > 0 && CountOf(proxy) > 0;) {
    if (i >= all.size()) continue;
    btBroadphaseProxy* a = all[i].m_pProxy0;
    btBroadphaseProxy* b = all[i].m_pProxy1;
    if (a != proxy && b != proxy) continue;
    // Whatever rested on a solid object has to wake when it goes; an object without contact
    // response held nothing up.
    if (object->hasContactResponse()) {
      static_cast<btCollisionObject*>((a == proxy ? b : a)->m_clientObject)->activate();
    }
    removeOverlappingPair(a, b, dispatcher);
  }
}

void PairCache::cleanProxyFromPairs(btBroadphaseProxy* proxy, btDispatcher* dispatcher) {
  if (CountOf(proxy) > 0) btHashedOverlappingPairCache::cleanProxyFromPairs(proxy, dispatcher);
}

// None for an object of several pieces.
static const Piece* SolePieceOf(const btCollisionObject& object) {
  const btCollisionShape* shape = object.getCollisionShape();
  if (!shape->isCompound()) return PieceOf(shape);
  auto* compound = static_cast<const btCompoundShape*>(shape);
  return compound->getNumChildShapes() == 1 ? PieceOf(compound->getChildShape(0)) : nullptr;
}

bool PairFilter::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
  auto* first = static_cast<const btCollisionObject*>(a->m_clientObject);
  auto* second = static_cast<const btCollisionObject*>(b->m_clientObject);
  int flags = first->getUserIndex() | second->getUserIndex();
  if (!(flags & kIsTrigger)) {
    if (!first->isStaticOrKinematicObject() || !second->isStaticOrKinematicObject()) return true;
    // Neither can be pushed: the pair needs kIsMover on both and kOnlyReports on at least one.
    if (!(flags & kOnlyReports) || !(first->getUserIndex() & second->getUserIndex() & kIsMover)) return false;
    // The limbs of a crowd overlap each other by the hundred.
    const Piece *one = SolePieceOf(*first), *other = SolePieceOf(*second);
    return !one || !other || Physics::World::running->physics.DoLayersCollide(one->Layer(), other->Layer());
  }
  if ((flags & kIsStaticSet) || !(flags & kIsMover)) return false;
  // Objects sharing a user pointer are kept apart; a null pointer on the first one lets the pair
  // through.
  return !first->getUserPointer() || first->getUserPointer() != second->getUserPointer();
}

static bool AnyPiecesMayTouch(const btCollisionShape* a, const btCollisionShape* b) {
  // Puts a compound, if there is one, in `a`. The recursion then opens the other side too, so the
  // work can reach the product of both child counts.
  if (b->isCompound()) std::swap(a, b);
  if (!a->isCompound()) {
    const Piece *first = PieceOf(a), *second = PieceOf(b);
    return !first || !second || Physics::World::running->MayTouch(*first, *second);
  }
  auto* compound = static_cast<const btCompoundShape*>(a);
  for (int i = 0; i < compound->getNumChildShapes(); ++i) {
    if (AnyPiecesMayTouch(compound->getChildShape(i), b)) return true;
  }
  return false;
}

bool Dispatcher::needsCollision(const btCollisionObject* a, const btCollisionObject* b) {
  if (!btCollisionDispatcher::needsCollision(a, b)) return false;
  if ((a->getUserIndex() | b->getUserIndex()) & kIsPassive) return false;
  // A sweep asks only here, and then meets every piece of the other.
  if (a->getCcdMotionThreshold() > 0 || b->getCcdMotionThreshold() > 0)
    return AnyPiecesMayTouch(a->getCollisionShape(), b->getCollisionShape());
  const Piece* first = PieceOf(a->getCollisionShape());
  const Piece* second = PieceOf(b->getCollisionShape());
  return !first || !second || Physics::World::running->MayTouch(*first, *second);
}

}  // namespace engine
