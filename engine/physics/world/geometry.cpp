/*
 * Measures how far a query shape is from a convex piece, sweeps it along a direction until it
 * touches, and casts rays. A Round, a segment with a radius, has direct formulas against boxes,
 * triangles and other Rounds; other pairings go to Bullet's GJK and EPA. Measure picks the method
 * by the piece's kind, Sweep repeats Measure through Advance, and RayHits solves boxes and
 * triangles directly and sweeps a point or a tiny sphere at the rest. In a Gap the distance is
 * negative on overlap, the normal points from the piece to the query shape, and the point belongs
 * to the piece.
 */
#include "engine/physics/world/geometry.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpaPenetrationDepthSolver.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>

#include <utility>

namespace engine {
namespace {

constexpr float kTouch = 1e-4f;  // closer than this counts as touching, in m

float Component(Vec3 v, int axis) { return axis == 0 ? v.x : axis == 1 ? v.y : v.z; }

// The closest points of two segments; returns the squared distance.
float ClosestOfSegments(Vec3 p1, Vec3 q1, Vec3 p2, Vec3 q2, Vec3* c1, Vec3* c2) {
  Vec3 d1 = q1 - p1, d2 = q2 - p2, r = p1 - p2;
  float a = d1.SqrLength(), e = d2.SqrLength(), f = Vec3::Dot(d2, r);
  float s = 0, t = 0;
  // Both segments are mere points, so s and t stay 0.
  if (a <= 1e-12f && e <= 1e-12f) {
  } else if (a <= 1e-12f) {
    t = Clamp01(f / e);
  } else {
    float c = Vec3::Dot(d1, r);
    if (e <= 1e-12f) {
      s = Clamp01(-c / a);
    } else {
      float b = Vec3::Dot(d1, d2), denominator = a * e - b * b;
      // For parallel segments the denominator vanishes and many pairs are equally close, so s
      // starts at 0.
      s = denominator > 1e-9f * a * e ? Clamp01((b * f - c * e) / denominator) : 0.0f;
      t = (b * s + f) / e;
      // Once t is clamped, s no longer fits and is solved again for that end. From (0, 0, 0)-(2,
      // 0, 0) to (5, 1, 0)-(5, 3, 0), t comes out as -0.5 and becomes 0, s becomes 1, and the
      // squared distance is 10.
      if (t < 0) {
        t = 0, s = Clamp01(-c / a);
      } else if (t > 1) {
        t = 1, s = Clamp01((b - c) / a);
      }
    }
  }
  *c1 = p1 + d1 * s, *c2 = p2 + d2 * t;
  return (*c1 - *c2).SqrLength();
}

Gap FromPoints(Vec3 onRound, Vec3 onPiece, float radius) {
  Vec3 way = onRound - onPiece;
  float length = way.Length();
  // Points that coincide give no direction, so up is used.
  return {length - radius, length > 1e-7f ? way / length : Vec3::Up(), onPiece};
}

// How far the segment a-b lies inside a box around the origin, by the shortest way out.
Gap DepthInBox(Vec3 a, Vec3 b, Vec3 half) {
  float least = 1e30f;
  Vec3 way;
  // Finds the shorter push along an axis that frees the segment: with a reach of 1 and ends at 0.2
  // and 0.6, going up takes 0.8 and going down 1.6. The axis must have length 1.
  auto tryAxis = [&](Vec3 axis, float reach) {
    float pa = Vec3::Dot(a, axis), pb = Vec3::Dot(b, axis);
    float up = reach - std::min(pa, pb), down = reach + std::max(pa, pb);
    if (up < least) least = up, way = axis;
    if (down < least) least = down, way = -axis;
  };
  tryAxis({1, 0, 0}, half.x), tryAxis({0, 1, 0}, half.y), tryAxis({0, 0, 1}, half.z);
  Vec3 d = b - a;
  // The cross products of the segment with the box's axes cover the ways out over an edge. They
  // vanish for a point or a segment along that axis and are then skipped.
  for (Vec3 axis : {Vec3(0, -d.z, d.y), Vec3(d.z, 0, -d.x), Vec3(-d.y, d.x, 0)}) {
    float length = axis.Length();
    if (length < 1e-4f) continue;
    axis = axis / length;
    tryAxis(axis, std::fabs(axis.x) * half.x + std::fabs(axis.y) * half.y + std::fabs(axis.z) * half.z);
  }
  return {-least, way, {}};
}

Gap MeasureBox(const Round& round, const Convex& box) {
  auto toLocal = [&](Vec3 p) {
    Vec3 d = p - box.a;
    return Vec3(Vec3::Dot(d, box.axes[0]), Vec3::Dot(d, box.axes[1]), Vec3::Dot(d, box.axes[2]));
  };
  auto toWorld = [&](Vec3 v) { return box.axes[0] * v.x + box.axes[1] * v.y + box.axes[2] * v.z; };
  Vec3 a = toLocal(round.a), b = toLocal(round.b), d = b - a, half = box.b;
  auto clamped = [&](Vec3 p) {
    return Vec3(Clamp(p.x, -half.x, half.x), Clamp(p.y, -half.y, half.y), Clamp(p.z, -half.z, half.z));
  };
  // The squared distance along the segment is a chain of parabolas: its slope only grows. Find where it passes 0.
  float t = 0;
  if (d.SqrLength() > 1e-12f) {
    // Half the derivative of the squared distance at this place on the segment.
    auto slope = [&](float at) {
      Vec3 p = a + d * at;
      return Vec3::Dot(p - clamped(p), d);
    };
    // Room for both ends and at most two crossings on each of three axes.
    float stops[8];
    int count = 0;
    stops[count++] = 0;
    for (int axis = 0; axis < 3; ++axis) {
      float step = Component(d, axis), start = Component(a, axis), reach = Component(half, axis);
      if (std::fabs(step) < 1e-9f) continue;
      for (float side : {-reach, reach}) {
        float at = (side - start) / step;
        if (at <= 0 || at >= 1) continue;
        int place = count++;
        // Sorts the crossing in; stops[0] stays 0.
        for (; place > 1 && stops[place - 1] > at; --place) stops[place] = stops[place - 1];
        stops[place] = at;
      }
    }
    stops[count++] = 1;
    float low = slope(0);
    // If the distance doesn't shrink at the start, the start is closest. If the slope stays
    // negative up to the end, t = 1 stands.
    if (low < 0) {
      t = 1;
      for (int i = 1; i < count; ++i) {
        float high = slope(stops[i]);
        if (high >= 0) {
          // Between two stops the slope is a straight line, so this is exact: stops 0.2 and 0.6
          // with slopes -1 and 3 give t = 0.3.
          t = high - low > 1e-12f ? stops[i - 1] + (stops[i] - stops[i - 1]) * (-low / (high - low))
                                  : stops[i];
          break;
        }
        low = high;
      }
    }
  }
  Vec3 on = a + d * t, closest = clamped(on), way = on - closest;
  float length = way.Length();
  if (length > 1e-5f) {
    return {length - round.radius, toWorld(way / length), box.a + toWorld(closest)};
  }
  // The segment touches or enters the box, so the distance to it says nothing about depth; the
  // shortest way out is taken instead.
  Gap inside = DepthInBox(a, b, half);
  inside.distance -= round.radius;
  inside.normal = toWorld(inside.normal);
  inside.point = box.a + toWorld(closest);
  return inside;
}

Gap MeasureTriangle(const Round& round, const Convex& triangle) {
  Vec3 corners[3] = {triangle.a, triangle.b, triangle.c};
  Vec3 normal = Vec3::Cross(triangle.b - triangle.a, triangle.c - triangle.a).Normalized();
  float best = 1e30f;
  Vec3 onRound, onPiece;
  auto inside = [&](Vec3 p) {
    for (int i = 0; i < 3; ++i) {
      if (Vec3::Dot(Vec3::Cross(corners[(i + 1) % 3] - corners[i], p - corners[i]), normal) < 0) return false;
    }
    return true;
  };
  float heightA = Vec3::Dot(round.a - triangle.a, normal), heightB = Vec3::Dot(round.b - triangle.a, normal);
  // A triangle without area has no normal and is measured by its edges alone.
  if (normal != Vec3()) {
    if (heightA * heightB < 0) {  // passes the plane
      Vec3 through = round.a + (round.b - round.a) * (heightA / (heightA - heightB));
      // The segment pierces the face and is pushed out to the front: heights of 0.3 and -0.1 with
      // a radius of 0.2 give a distance of -0.3.
      if (inside(through)) return {std::min(heightA, heightB) - round.radius, normal, through};
    }
    // An end that stands over the face may be closer to it than to the edges, which are tried
    // afterwards.
    for (auto [end, height] : {std::pair(round.a, heightA), std::pair(round.b, heightB)}) {
      Vec3 foot = end - normal * height;
      if (height * height < best && inside(foot)) best = height * height, onRound = end, onPiece = foot;
    }
  }
  for (int i = 0; i < 3; ++i) {
    Vec3 c1, c2;
    float square = ClosestOfSegments(round.a, round.b, corners[i], corners[(i + 1) % 3], &c1, &c2);
    if (square < best) best = square, onRound = c1, onPiece = c2;
  }
  Gap gap = FromPoints(onRound, onPiece, round.radius);
  // The segment lies on the triangle, so the line between the closest points has no usable
  // direction.
  if (best < 1e-12f) gap.normal = normal;
  return gap;
}

Gap MeasureShapes(const btConvexShape& shape, const btTransform& place, const btConvexShape& other,
                  const btTransform& otherPlace) {
  btVoronoiSimplexSolver simplex;
  btGjkEpaPenetrationDepthSolver depth;
  btGjkPairDetector detector(&shape, &other, &simplex, &depth);
  btGjkPairDetector::ClosestPointInput input;
  input.m_transformA = place;
  input.m_transformB = otherPlace;
  btPointCollector result;
  detector.getClosestPoints(input, result, nullptr);
  // Without a result the piece counts as very far away, so a sweep passes it.
  if (!result.m_hasResult) return {1e30f, Vec3::Up(), {}};
  return {result.m_distance, FromBt(result.m_normalOnBInWorld), FromBt(result.m_pointInWorld)};
}

// Steps forward to the plane that parts the two: it can never jump over the piece.
template <class MeasureAt>
bool Advance(MeasureAt measureAt, Vec3 direction, float most, float* way, Gap* gap) {
  // At a distance of 2, closing in at 0.5 for each unit of way, it may go 4 on before it reaches
  // that plane. Way and gap are written only on a hit, and running out of the 32 rounds counts as
  // a miss.
  float at = 0;
  for (int i = 0; i < 32; ++i) {
    Gap now = measureAt(at);
    float closing = -Vec3::Dot(now.normal, direction);
    if (now.distance <= kTouch) {
      // On the first round a touch is reported whatever the direction, with a way of 0.
      if (i > 0 && closing < 0.01f) return false;  // only grazes it
      *way = at, *gap = now;
      return true;
    }
    if (closing <= 1e-6f) return false;
    at += now.distance / closing;
    if (at > most) return false;
  }
  return false;
}

}  // namespace

Gap Measure(const Round& round, const Convex& piece) {
  switch (piece.kind) {
    case Convex::Kind::Box:
      return MeasureBox(round, piece);
    case Convex::Kind::Triangle:
      return MeasureTriangle(round, piece);
    case Convex::Kind::Round: {
      Vec3 onRound, onPiece;
      ClosestOfSegments(round.a, round.b, piece.a, piece.b, &onRound, &onPiece);
      Gap gap = FromPoints(onRound, onPiece, round.radius);
      // The segments were measured with the first radius; the piece's own comes off here, and the
      // point moves out to its surface.
      gap.distance -= piece.radius;
      gap.point += gap.normal * piece.radius;
      return gap;
    }
    case Convex::Kind::Other:
      break;
  }
  Vec3 way = round.b - round.a;
  float length = way.Length();
  constexpr float kThin = 0.02f;
  // Bullet measures a thin capsule round the segment, and the missing radius is taken off after:
  // for 0.3 the capsule has 0.02 and the distance drops by 0.28. This leaves more overlaps to the
  // plain distance search. Bullet's capsules stand along y, hence the turn from up.
  btCapsuleShape line(std::min(kThin, round.radius + 1e-3f), length);
  Quat turn = length > 1e-5f ? Quat::FromToRotation(Vec3::Up(), way) : Quat();
  Gap gap = MeasureShapes(line, ToBt((round.a + round.b) * 0.5f, turn), *piece.shape, piece.place);
  gap.distance += line.getRadius() - round.radius;
  return gap;
}

bool Sweep(const Round& round, Vec3 direction, float most, const Convex& piece, float* way, Gap* gap) {
  return Advance([&](float at) { return Measure(round.Moved(direction * at), piece); }, direction, most, way,
                 gap);
}

Gap Measure(const btConvexShape& shape, const btTransform& place, const Convex& piece) {
  switch (piece.kind) {
    case Convex::Kind::Box: {
      btBoxShape box(ToBt(piece.b));
      // The constructor takes rows, so the box's axes are laid in as columns.
      btMatrix3x3 basis(piece.axes[0].x, piece.axes[1].x, piece.axes[2].x, piece.axes[0].y, piece.axes[1].y,
                        piece.axes[2].y, piece.axes[0].z, piece.axes[1].z, piece.axes[2].z);
      return MeasureShapes(shape, place, box, btTransform(basis, ToBt(piece.a)));
    }
    case Convex::Kind::Round: {
      Vec3 way = piece.b - piece.a;
      btCapsuleShape capsule(piece.radius, way.Length());
      Quat turn = way.SqrLength() > 1e-10f ? Quat::FromToRotation(Vec3::Up(), way) : Quat();
      return MeasureShapes(shape, place, capsule, ToBt((piece.a + piece.b) * 0.5f, turn));
    }
    case Convex::Kind::Triangle: {
      btTriangleShape triangle(ToBt(piece.a), ToBt(piece.b), ToBt(piece.c));
      triangle.setMargin(0);
      // The corners are already in world space, so the place is the identity.
      return MeasureShapes(shape, place, triangle, btTransform::getIdentity());
    }
    case Convex::Kind::Other:
      break;
  }
  return MeasureShapes(shape, place, *piece.shape, piece.place);
}

bool Sweep(const btConvexShape& shape, const btTransform& place, Vec3 direction, float most,
           const Convex& piece, float* way, Gap* gap) {
  auto measureAt = [&](float at) {
    btTransform there = place;
    there.getOrigin() += ToBt(direction * at);
    return Measure(shape, there, piece);
  };
  return Advance(measureAt, direction, most, way, gap);
}

bool RayHits(const Convex& piece, Vec3 from, Vec3 direction, float most, float* way, Vec3* normal) {
  switch (piece.kind) {
    case Convex::Kind::Box: {
      Vec3 start = from - piece.a;
      // Narrows the stretch of the ray that lies between each pair of faces. For a box of half
      // size 1 at the origin and a ray from x = -3 along +x, enter is 2 and the normal is -x. A
      // start inside leaves enter negative, which is no hit, as for the other solid pieces.
      float enter = -1, leave = most;
      int side = 0;
      float sign = 0;
      for (int i = 0; i < 3; ++i) {
        float p = Vec3::Dot(start, piece.axes[i]), d = Vec3::Dot(direction, piece.axes[i]),
              half = Component(piece.b, i);
        if (std::fabs(d) < 1e-9f) {
          if (std::fabs(p) > half) return false;
          continue;
        }
        float near = (-half - p) / d, far = (half - p) / d;
        if (near > far) std::swap(near, far);
        if (near > enter) enter = near, side = i, sign = d > 0 ? -1.0f : 1.0f;
        leave = std::min(leave, far);
        if (enter > leave) return false;
      }
      if (enter < 0 || sign == 0) return false;
      *way = enter, *normal = piece.axes[side] * sign;
      return true;
    }
    case Convex::Kind::Round: {
      // The distance to a capsule along a ray is convex too: step on with spheres that cannot pass it.
      Gap gap;
      Round point{from, from, 0};
      if (Measure(point, piece).distance <= 0) return false;
      if (!Sweep(point, direction, most, piece, way, &gap)) return false;
      *normal = gap.normal;
      return true;
    }
    case Convex::Kind::Triangle: {
      Vec3 ab = piece.b - piece.a, ac = piece.c - piece.a, out = Vec3::Cross(ab, ac);
      float facing = -Vec3::Dot(direction, out);
      if (facing <= 1e-12f) return false;  // from behind, or along it
      Vec3 start = from - piece.a;
      float t = Vec3::Dot(start, out);
      // Here t, v and w are still multiplied by facing, so the division waits until a hit is
      // certain. With corners (0, 0, 0), (0, 0, 1), (1, 0, 0) and a ray down from (0.2, 2, 0.3),
      // facing is 1, t is 2, v is 0.3 and w is 0.2.
      if (t < 0 || t > most * facing) return false;
      Vec3 e = Vec3::Cross(start, direction);
      float v = Vec3::Dot(ac, e), w = -Vec3::Dot(ab, e);
      if (v < 0 || w < 0 || v + w > facing) return false;
      *way = t / facing, *normal = out.Normalized();
      return true;
    }
    case Convex::Kind::Other:
      break;
  }
  // Bullet needs a shape to measure with, so a sphere of 1 mm plays the ray's tip, and a head-on
  // hit comes about that much early.
  btSphereShape point(1e-3f);
  Gap gap;
  btTransform place(btQuaternion::getIdentity(), ToBt(from));
  if (Measure(point, place, piece).distance <= 0) return false;
  if (!Sweep(point, place, direction, most, piece, way, &gap)) return false;
  *normal = gap.normal;
  return true;
}

Vec3 ClosestPointOn(const Convex& piece, Vec3 point) {
  Gap gap = Measure(Round{point, point, 0}, piece);
  // A point inside a solid piece is its own closest point. A triangle has no inside, so the point
  // on its surface is returned even on contact.
  return gap.distance <= 0 && piece.kind != Convex::Kind::Triangle ? point : gap.point;
}

}  // namespace engine
