// Rays, sweeps and overlaps.

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>

#include <algorithm>

#include "engine/physics/world/world.h"

namespace engine {

// Answers rays, sweeps, overlaps and penetration tests against the pieces of the world. A query
// checks its input, has the world visit the leaf shapes in its bounds or along its way, and tests
// each leaf as one or more Convex pieces; rays take shortcuts for meshes and boxes. Queries for
// the nearest hit shorten their reach with each hit, those for all hits gather them in a HitList,
// and overlaps fill a buffer or a list. Casts describe a piece only once it has made the final
// result, overlaps as soon as it is found.
Convex MakeConvex(const btCollisionObject* object, const btCollisionShape& leaf, const btTransform& place,
                  const Piece& piece) {
  Convex convex;
  convex.piece = &piece, convex.object = object;
  const btMatrix3x3& turn = place.getBasis();
  Vec3 center = FromBt(place.getOrigin());
  switch (leaf.getShapeType()) {
    case BOX_SHAPE_PROXYTYPE: {
      auto& box = static_cast<const btBoxShape&>(leaf);
      convex.kind = Convex::Kind::Box;
      convex.a = center;
      convex.b = FromBt(box.getHalfExtentsWithMargin());
      for (int i = 0; i < 3; ++i) convex.axes[i] = FromBt(turn.getColumn(i));
      Vec3 reach;
      for (int i = 0; i < 3; ++i) {
        Vec3 axis = convex.axes[i];
        // The world bounds of a turned box: each axis adds its absolute parts times its half size.
        // Half sizes 2, 1, 1 turned by 45 degrees about z reach 2 * 0.707 + 1 * 0.707 = 2.12 along
        // x.
        reach += Vec3(std::fabs(axis.x), std::fabs(axis.y), std::fabs(axis.z)) * (i == 0   ? convex.b.x
                                                                                  : i == 1 ? convex.b.y
                                                                                           : convex.b.z);
      }
      convex.bounds = {center - reach, center + reach};
      return convex;
    }
    case SPHERE_SHAPE_PROXYTYPE:
    case CAPSULE_SHAPE_PROXYTYPE: {
      convex.kind = Convex::Kind::Round;
      // Stays zero for a sphere, so both ends fall on the centre.
      Vec3 half;
      if (leaf.getShapeType() == SPHERE_SHAPE_PROXYTYPE) {
        convex.radius = static_cast<const btSphereShape&>(leaf).getRadius();
      } else {
        auto& capsule = static_cast<const btCapsuleShape&>(leaf);
        convex.radius = capsule.getRadius();
        // Bullet's half height leaves out the caps: with 0.5 and a radius of 0.3 the capsule is
        // 1.6 long.
        half = FromBt(turn.getColumn(capsule.getUpAxis())) * capsule.getHalfHeight();
      }
      convex.a = center - half, convex.b = center + half;
      convex.bounds = Round{convex.a, convex.b, convex.radius}.GetBounds();
      return convex;
    }
    default:
      break;
  }
  convex.kind = Convex::Kind::Other;
  // The leaf must be convex here and must outlive the result, which keeps only a pointer to it.
  convex.shape = static_cast<const btConvexShape*>(&leaf);
  convex.place = place;
  btVector3 low, high;
  leaf.getAabb(place, low, high);
  convex.bounds = BoundsOf(low, high);
  return convex;
}

namespace {

bool RayHitsMesh(const btCollisionShape& leaf, const btTransform& place, Vec3 from, Vec3 direction,
                 float most, float* way, Vec3* normal) {
  struct Nearest final : btTriangleCallback {
    void processTriangle(btVector3* corners, int, int) override {
      Convex triangle;
      triangle.kind = Convex::Kind::Triangle;
      triangle.a = FromBt(corners[0] * scale), triangle.b = FromBt(corners[1] * scale);
      triangle.c = FromBt(corners[2] * scale);
      float at;
      Vec3 facing;
      // Each hit shortens the ray for the triangles that follow, so the last one accepted is the
      // nearest, in whatever order the tree delivers them.
      if (RayHits(triangle, from, direction, most, &at, &facing)) most = at, normal = facing, isHit = true;
    }
    Vec3 from, direction, normal;
    btVector3 scale;
    float most = 0;
    bool isHit = false;
  } nearest;
  // The cast holds only for scaled triangle meshes, so no other concave shape may get this far.
  auto& mesh = static_cast<const btScaledBvhTriangleMeshShape&>(leaf);
  btTransform inverse = place.inverse();
  // The ray moves into the mesh's space by turning and shifting alone, which keeps lengths, so the
  // distance found there is also the distance in the world.
  nearest.from = FromBt(inverse * ToBt(from));
  nearest.direction = FromBt(inverse.getBasis() * ToBt(direction));
  nearest.scale = mesh.getLocalScaling();
  nearest.most = most;
  // The inner mesh knows nothing of the scale. With a scale of 2, a ray from 0 to 10 searches its
  // tree from 0 to 5, and the corners are doubled again before the exact test.
  btVector3 start = ToBt(nearest.from) / nearest.scale;
  btVector3 end = ToBt(nearest.from + nearest.direction * most) / nearest.scale;
  const_cast<btBvhTriangleMeshShape*>(mesh.getChildShape())->performRaycast(&nearest, start, end);
  // A miss leaves `way` and `normal` untouched; Raycast relies on it.
  if (!nearest.isHit) return false;
  *way = nearest.most;
  *normal = FromBt(place.getBasis() * ToBt(nearest.normal));
  return true;
}

bool RayHitsLeaf(const btCollisionObject& object, const btCollisionShape& leaf, const btTransform& place,
                 const Piece& piece, Vec3 from, Vec3 direction, float most, float* way, Vec3* normal) {
  if (leaf.isConcave()) return RayHitsMesh(leaf, place, from, direction, most, way, normal);
  if (leaf.getShapeType() == BOX_SHAPE_PROXYTYPE) {  // most of a city
    btVector3 half = static_cast<const btBoxShape&>(leaf).getHalfExtentsWithMargin();
    const btMatrix3x3& turn = place.getBasis();
    // A vector times the matrix is turned by its inverse, which gives the ray in the box's own
    // axes.
    btVector3 start = (ToBt(from) - place.getOrigin()) * turn, step = ToBt(direction) * turn;
    // `enter` is the last entry into the three pairs of sides, `leave` the first exit, capped by
    // the ray's length. From inside the box every entry lies behind the start, so `enter` stays
    // negative and the ray misses.
    float enter = -1, leave = most;
    int side = -1;
    for (int i = 0; i < 3; ++i) {
      // Parallel to this pair of sides: the ray either runs between them all the way or misses the
      // box. Skipping it also avoids the division by almost zero.
      if (std::fabs(step[i]) < 1e-9f) {
        if (std::fabs(start[i]) > half[i]) return false;
        continue;
      }
      // With the sign of the step, `-reach` is the side met first. Half size 1, start -5 and step
      // 1 give an entry at (-1 + 5) = 4 and an exit at (1 + 5) = 6.
      float speed = 1 / step[i], reach = std::copysign(half[i], step[i]);
      float near = (-reach - start[i]) * speed;
      if (near > enter) enter = near, side = i;
      leave = std::min(leave, (reach - start[i]) * speed);
    }
    if (side < 0 || enter < 0 || enter > leave) return false;
    *way = enter;
    *normal = FromBt(turn.getColumn(side)) * (step[side] > 0 ? -1.0f : 1.0f);
    return true;
  }
  return RayHits(MakeConvex(&object, leaf, place, piece), from, direction, most, way, normal);
}

// Keeps the nearest hits, in order, one for each collider or static piece.
class HitList {
 public:
  // `_pieces` runs parallel to the caller's hits: the same index means the same hit, so both must
  // be shifted together.
  explicit HitList(std::span<Hit> hits) : _hits(hits), _pieces(hits.size()) {}
  void Add(const Piece* piece, Vec3 point, Vec3 normal, float distance) {
    // A piece can report several times, for example once for each convex part it is split into.
    // Only its nearest hit counts: a farther one is ignored, a nearer one first takes the old
    // entry out and is then sorted in anew.
    for (size_t i = 0; i < _count; ++i) {
      if (_pieces[i] != piece) continue;
      if (_hits[i].distance <= distance) return;
      std::move(_hits.begin() + long(i) + 1, _hits.begin() + long(_count), _hits.begin() + long(i));
      std::move(_pieces.begin() + long(i) + 1, _pieces.begin() + long(_count), _pieces.begin() + long(i));
      --_count;
      break;
    }
    size_t place = _count;
    while (place > 0 && _hits[place - 1].distance > distance) --place;
    // Farther than everything in a full list. An empty span ends here as well.
    if (place >= _hits.size()) return;
    // In a full list the count stays and the shift overwrites the farthest hit. With room for
    // three and distances 2, 5, 9, adding 4 leaves 2, 4, 5.
    if (_count < _hits.size()) ++_count;
    std::move_backward(_hits.begin() + long(place), _hits.begin() + long(_count) - 1,
                       _hits.begin() + long(_count));
    std::move_backward(_pieces.begin() + long(place), _pieces.begin() + long(_count) - 1,
                       _pieces.begin() + long(_count));
    Hit& hit = _hits[place];
    hit.point = point, hit.normal = normal, hit.distance = distance;
    _pieces[place] = piece;
  }
  int Finish() {
    // Adds what describes the piece, once and only for the hits that stayed; point, normal and
    // distance are already in place.
    for (size_t i = 0; i < _count; ++i) static_cast<Found&>(_hits[i]) = Physics::World::Describe(*_pieces[i]);
    return int(_count);
  }

 private:
  std::span<Hit> _hits;
  std::vector<const Piece*> _pieces;
  size_t _count = 0;
};

// `sweep(convex, most, way, gap)` moves the shape towards one piece.
template <class SweepPiece>
bool CastNearest(Physics::World& world, const Bounds& shape, Vec3 direction, float distance, LayerMask mask,
                 Hit* hit, Triggers triggers, SweepPiece sweep) {
  const Piece* nearest = nullptr;
  Gap where;
  float most = distance;
  world.VisitAlong(shape.Center(), direction, most, shape.Extents(), mask, triggers,
                   [&](const btCollisionObject& object, const btCollisionShape& leaf,
                       const btTransform& place, const Piece& piece) {
                     // Taken anew for each leaf, because `most` shrinks with each hit. After a hit
                     // at 3 on a way of 10, large meshes are split only within the first 3.
                     Vec3 travel = direction * most;
                     Bounds swept = shape;
                     swept.Add(Bounds{shape.min + travel, shape.max + travel});
                     Physics::World::SplitLeaf(&object, leaf, place, piece, swept, [&](const Convex& convex) {
                       float way;
                       Gap gap;
                       // A way of 0 means the shape overlapped the piece at the start. Such pieces
                       // are passed over, so a cast that begins in contact still finds what lies
                       // ahead.
                       if (sweep(convex, most, &way, &gap) && way > 0)
                         most = way, where = gap, nearest = &piece;
                     });
                   });
  if (!nearest) return false;
  if (hit) {
    static_cast<Found&>(*hit) = Physics::World::Describe(*nearest);
    hit->point = where.point, hit->normal = where.normal, hit->distance = most;
  }
  return true;
}

// Unlike CastNearest this keeps the full distance throughout, since a nearer hit must not hide the
// farther ones. The swept bounds therefore need working out only once.
template <class SweepPiece>
int CastAll(Physics::World& world, const Bounds& shape, Vec3 direction, float distance, LayerMask mask,
            std::span<Hit> hits, Triggers triggers, SweepPiece sweep) {
  Bounds swept = shape;
  swept.Add(Bounds{shape.min + direction * distance, shape.max + direction * distance});
  HitList list(hits);
  world.VisitAlong(shape.Center(), direction, distance, shape.Extents(), mask, triggers,
                   [&](const btCollisionObject& object, const btCollisionShape& leaf,
                       const btTransform& place, const Piece& piece) {
                     Physics::World::SplitLeaf(&object, leaf, place, piece, swept, [&](const Convex& convex) {
                       float way;
                       Gap gap;
                       if (sweep(convex, &way, &gap) && way > 0) list.Add(&piece, gap.point, gap.normal, way);
                     });
                   });
  return list.Finish();
}

// Where an overlap puts what it finds: into the caller's buffer while that has room, or into a list.
struct IntoBuffer {
  std::span<Found> found;
  size_t count = 0;
  bool IsFull() const { return count == found.size(); }
  // Writes without a check; Overlap asks IsFull first.
  void Add(const Found& one) { found[count++] = one; }
};
struct IntoList {
  std::vector<Found> found;
  bool IsFull() const { return false; }
  void Add(const Found& one) { found.push_back(one); }
};

// Adds each visited leaf for which `reach` accepts at least one convex part. `into` is a copy that
// the visitor fills, so the result exists only in the return value.
template <class Into, class Reach>
Into Overlap(Physics::World& world, const Bounds& bounds, LayerMask mask, Into into, Triggers triggers,
             Reach reach) {
  world.VisitLeaves(bounds, mask, triggers,
                    [&](const btCollisionObject& object, const btCollisionShape& leaf,
                        const btTransform& place, const Piece& piece) {
                      // The visit itself goes on, but without measuring. Which pieces fill a short
                      // buffer depends on the order of the visit, not on distance.
                      if (into.IsFull()) return;
                      bool isInside = false;
                      Physics::World::SplitLeaf(&object, leaf, place, piece, bounds,
                                                [&](const Convex& convex) {
                                                  // One part within reach is enough; the others are
                                                  // not measured.
                                                  if (!isInside) isInside = reach(convex);
                                                });
                      if (isInside) into.Add(Physics::World::Describe(piece));
                    });
  return into;
}

template <class Into>
Into OverlapRound(Physics::World& world, const Round& round, LayerMask mask, Into into, Triggers triggers) {
  // A distance of exactly 0 counts, so shapes that just touch overlap.
  return Overlap(world, round.GetBounds(), mask, std::move(into), triggers,
                 [&](const Convex& convex) { return Measure(round, convex).distance <= 0; });
}

// A box as Bullet wants it, a shape with a separate place, for the Measure and Sweep that take any
// convex shape.
struct PlacedBox {
  PlacedBox(Vec3 center, Vec3 halfSize, const Quat& rotation)
      : shape(ToBt(halfSize)), place(ToBt(center, rotation)) {}
  Bounds GetBounds() const {
    btVector3 low, high;
    shape.getAabb(place, low, high);
    return BoundsOf(low, high);
  }
  btBoxShape shape;
  btTransform place;
};

template <class Into>
Into OverlapPlaced(Physics::World& world, const PlacedBox& box, LayerMask mask, Into into,
                   Triggers triggers) {
  return Overlap(world, box.GetBounds(), mask, std::move(into), triggers,
                 [&](const Convex& convex) { return Measure(box.shape, box.place, convex).distance <= 0; });
}

}  // namespace

bool Physics::Raycast(Vec3 origin, Vec3 direction, float distance, LayerMask mask, Hit* hit,
                      Triggers triggers) {
  direction = direction.Normalized();
  // Written as a negation so that a distance that is not a number is refused too. The direction
  // may have any length, as it is normalized first and `distance` stays in world units.
  if (!(distance > 0) || direction == Vec3() || !origin.IsFinite()) return false;
  const Piece* nearest = nullptr;
  Vec3 normal;
  float most = distance;
  _world->VisitAlong(origin, direction, most, {}, mask, triggers,
                     [&](const btCollisionObject& object, const btCollisionShape& leaf,
                         const btTransform& place, const Piece& piece) {
                       // `most` goes in by value as the limit and comes back as the new one, so
                       // each later leaf must be hit nearer. This works only because a miss writes
                       // nothing.
                       if (RayHitsLeaf(object, leaf, place, piece, origin, direction, most, &most, &normal)) {
                         nearest = &piece;
                       }
                     });
  if (!nearest) return false;
  if (hit) {
    static_cast<Found&>(*hit) = World::Describe(*nearest);
    hit->point = origin + direction * most, hit->normal = normal, hit->distance = most;
  }
  return true;
}

bool Physics::Linecast(Vec3 from, Vec3 to, LayerMask mask, Hit* hit, Triggers triggers) {
  // From (0, 0, 0) to (3, 0, 4) the ray is 5 long. Two equal points give a length of 0, which
  // Raycast answers with false.
  return Raycast(from, to - from, (to - from).Length(), mask, hit, triggers);
}

// Returns how many hits were written, nearest first and one for each piece. When there are more
// than fit, the farthest are dropped.
int Physics::RaycastAll(Vec3 origin, Vec3 direction, float distance, LayerMask mask, std::span<Hit> hits,
                        Triggers triggers) {
  direction = direction.Normalized();
  if (!(distance > 0) || direction == Vec3() || !origin.IsFinite()) return 0;
  HitList list(hits);
  _world->VisitAlong(
      origin, direction, distance, {}, mask, triggers,
      [&](const btCollisionObject& object, const btCollisionShape& leaf, const btTransform& place,
          const Piece& piece) {
        float way;
        Vec3 normal;
        // The limit stays the full distance here; HitList does the sorting out.
        if (RayHitsLeaf(object, leaf, place, piece, origin, direction, distance, &way, &normal)) {
          list.Add(&piece, origin + direction * way, normal, way);
        }
      });
  return list.Finish();
}

// Sweeps the capsule between `from` and `to` and reports the first piece ahead. Pieces it already
// overlaps at the start are not reported.
bool Physics::CapsuleCast(Vec3 from, Vec3 to, float radius, Vec3 direction, float distance, LayerMask mask,
                          Hit* hit, Triggers triggers) {
  direction = direction.Normalized();
  if (!(distance > 0) || direction == Vec3() || !from.IsFinite()) return false;
  Round round{from, to, radius};
  return CastNearest(*_world, round.GetBounds(), direction, distance, mask, hit, triggers,
                     [&](const Convex& convex, float most, float* way, Gap* gap) {
                       return Sweep(round, direction, most, convex, way, gap);
                     });
}

bool Physics::SphereCast(Vec3 center, float radius, Vec3 direction, float distance, LayerMask mask, Hit* hit,
                         Triggers triggers) {
  // A sphere is a capsule with both ends in one point.
  return CapsuleCast(center, center, radius, direction, distance, mask, hit, triggers);
}

int Physics::SphereCastAll(Vec3 center, float radius, Vec3 direction, float distance, LayerMask mask,
                           std::span<Hit> hits, Triggers triggers) {
  direction = direction.Normalized();
  if (!(distance > 0) || direction == Vec3() || !center.IsFinite()) return 0;
  Round round{center, center, radius};
  return CastAll(*_world, round.GetBounds(), direction, distance, mask, hits, triggers,
                 [&](const Convex& convex, float* way, Gap* gap) {
                   return Sweep(round, direction, distance, convex, way, gap);
                 });
}

// Works like SphereCastAll, but goes through the sweep for any convex shape, as a turned box is no
// Round.
int Physics::BoxCastAll(Vec3 center, Vec3 halfSize, const Quat& rotation, Vec3 direction, float distance,
                        LayerMask mask, std::span<Hit> hits, Triggers triggers) {
  direction = direction.Normalized();
  if (!(distance > 0) || direction == Vec3() || !center.IsFinite()) return 0;
  PlacedBox box(center, halfSize, rotation);
  return CastAll(*_world, box.GetBounds(), direction, distance, mask, hits, triggers,
                 [&](const Convex& convex, float* way, Gap* gap) {
                   return Sweep(box.shape, box.place, direction, distance, convex, way, gap);
                 });
}

std::vector<Found> Physics::OverlapCapsule(Vec3 from, Vec3 to, float radius, LayerMask mask,
                                           Triggers triggers) {
  return OverlapRound(*_world, {from, to, radius}, mask, IntoList(), triggers).found;
}
int Physics::OverlapCapsule(Vec3 from, Vec3 to, float radius, LayerMask mask, std::span<Found> found,
                            Triggers triggers) {
  // The count never exceeds the buffer, so a full buffer may mean that there was more to find.
  return int(OverlapRound(*_world, {from, to, radius}, mask, IntoBuffer{found}, triggers).count);
}

std::vector<Found> Physics::OverlapSphere(Vec3 center, float radius, LayerMask mask, Triggers triggers) {
  return OverlapCapsule(center, center, radius, mask, triggers);
}
int Physics::OverlapSphere(Vec3 center, float radius, LayerMask mask, std::span<Found> found,
                           Triggers triggers) {
  return OverlapCapsule(center, center, radius, mask, found, triggers);
}

std::vector<Found> Physics::OverlapBox(Vec3 center, Vec3 halfSize, const Quat& rotation, LayerMask mask,
                                       Triggers triggers) {
  return OverlapPlaced(*_world, {center, halfSize, rotation}, mask, IntoList(), triggers).found;
}
int Physics::OverlapBox(Vec3 center, Vec3 halfSize, const Quat& rotation, LayerMask mask,
                        std::span<Found> found, Triggers triggers) {
  return int(OverlapPlaced(*_world, {center, halfSize, rotation}, mask, IntoBuffer{found}, triggers).count);
}

// Tests two colliders at the given poses, without asking a world. `push` is the way to move `a`
// out of the deepest overlap; it is written only on true and may be null.
bool Physics::Penetrates(const Collider& a, const Pose& aPose, const Collider& b, const Pose& bPose,
                         Vec3* push) {
  const Collider::Solid &first = *a._solid, &second = *b._solid;
  if (!first.shape || !second.shape) return false;
  // The first shape has to be convex to be measured, so a mesh in first place swaps roles, one
  // level deep at most. The push found then moves `b`, hence the change of sign. Two meshes cannot
  // be tested and count as apart.
  if (first.shape->isConcave()) {
    if (second.shape->isConcave() || !Penetrates(b, bPose, a, aPose, push)) return false;
    if (push) *push = -*push;
    return true;
  }
  btTransform place = first.Place(ToBt(aPose.position, aPose.rotation));
  btTransform other = second.Place(ToBt(bPose.position, bPose.rotation));
  btVector3 low, high;
  first.shape->getAabb(place, low, high);
  // Starts at a distance of 0, so only real overlaps replace it; mere touching is no penetration,
  // unlike in the overlap queries.
  Gap deepest;
  // Only the parts of `b` within the bounds of `a` are looked at, which keeps a large mesh
  // affordable.
  World::SplitLeaf(nullptr, *second.shape, other, second.piece, BoundsOf(low, high),
                   [&](const Convex& convex) {
                     Gap gap = Measure(static_cast<const btConvexShape&>(*first.shape), place, convex);
                     if (gap.distance < deepest.distance) deepest = gap;
                   });
  if (deepest.distance >= 0) return false;
  // The normal points from `b` to `a`. A distance of -0.2 with the normal (0, 1, 0) gives a push
  // of (0, 0.2, 0). Other parts of `b` may still overlap after it, since only the deepest one is
  // considered.
  if (push) *push = deepest.normal * -deepest.distance;
  return true;
}

}  // namespace engine
