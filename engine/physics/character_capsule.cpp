/*
 * Moves an upright capsule through the physics world, sliding along walls, climbing steps and
 * following ground that drops away. Move first gathers the pieces around the whole way, then
 * changes a local position in a fixed order: up, sideways, down, and out of whatever overlaps.
 * Only then does it set the node and tell OnHit what the Mover noted. Cast is the sweep under all
 * these steps, and IsFloor decides what counts as ground. SetHeight uses the same Mover to see
 * whether a taller capsule has room.
 */
#include "engine/physics/character_capsule.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/physics/world/world.h"

namespace engine {
namespace {
constexpr float kLeastMove = 1e-5f;     // m
constexpr float kFollow = 1.8f;         // metres down for each metre forward
constexpr float kUnderCeiling = 0.01f;  // m
constexpr float kEdge = 0.02f;          // how far beside an edge its upper surface is felt, in m
}  // namespace

// One move. The capsule is swept with its skin, so it always stops that far from everything.
struct CharacterCapsule::Mover {
  struct Stop {
    const Convex* piece = nullptr;  // none: the way was free
    float way = 0;
    Gap gap;
  };
  struct Slid {
    Vec3 position;
    bool isBlocked = false;
  };

  explicit Mover(CharacterCapsule& capsule, const Node* carrier = nullptr)
      : capsule(capsule),
        carrier(carrier),
        physics(ThePhysics()),
        halfLine(std::max(capsule._height * 0.5f - capsule._radius, 0.0f)),
        reach(capsule._radius + capsule.skinWidth),
        steepest(std::cos(capsule.slopeLimit * kDegToRad)) {}

  Round At(Vec3 center) const {
    Vec3 half(0, halfLine, 0);
    return {center - half, center + half, reach};
  }

  // Must run before the first Cast, and pieces must not grow afterwards: every Stop holds a
  // pointer into it.
  void Gather(const Bounds& around) {
    const Node& own = capsule.GetNode();
    auto& ignored = capsule._solid->ignored;
    physics.GetWorld().VisitPieces(around, physics.CollidingLayers(own.layer), Triggers::Ignore,
                                   [&](const Convex& piece) {
                                     // A piece without a collider passes none of these tests and
                                     // stays solid.
                                     if (const Collider* other = piece.piece->collider) {
                                       if (other == &capsule || other->GetNode().IsBelow(own)) return;
                                       if (carrier && other->GetNode().IsBelow(*carrier)) return;
                                       if (std::find(ignored.begin(), ignored.end(), other) != ignored.end())
                                         return;
                                       if (piece.object->getUserIndex() & kIsPassive) return;
                                     }
                                     pieces.push_back(piece);
                                   });
  }

  // What already touches stops only a move into it.
  Stop Cast(Vec3 from, Vec3 move) const {
    Stop stop;
    // A free way keeps the full length and no piece, so callers can use way in either case.
    stop.way = move.Length();
    if (stop.way < 1e-7f) return stop;
    Vec3 direction = move / stop.way;
    Round round = At(from);
    Bounds swept = round.GetBounds();
    swept.Add(round.Moved(move).GetBounds());
    float deepest = 0.01f;
    for (const Convex& piece : pieces) {
      if (!piece.bounds.Intersects(swept)) continue;
      float way;
      Gap gap;
      if (!Sweep(round, direction, stop.way, piece, &way, &gap)) continue;
      // A way of 0 means that the capsule touches already. closing is the share of the move that
      // goes into the piece; up to 0.01 it is let pass, so a capsule at a wall can slide along it.
      // Of several touching pieces, the one most opposed to the move wins.
      if (way == 0) {
        float closing = -Vec3::Dot(gap.normal, direction);
        if (closing <= deepest) continue;
        deepest = closing;
      } else if (way >= stop.way && stop.piece) {
        continue;
      }
      stop = {&piece, way, gap};
    }
    return stop;
  }

  // Ground to stand on: flat enough, or the edge of something flat that is low enough to step on.
  // `feet` is the height that counts for that.
  bool IsFloor(const Stop& stop, float feet) const {
    if (!stop.piece) return false;
    Vec3 normal = stop.gap.normal, point = stop.gap.point;
    if (normal.y >= steepest) return true;
    if (normal.y < 0.05f || point.y - feet > capsule.stepHeight) return false;
    // At an edge the normal slants although the surface above may be flat. The ray starts 2 cm
    // behind the edge and 4 cm above the contact and looks 8 cm down for a surface that is flat
    // enough.
    Vec3 beside = point - normal.Flat().Normalized() * kEdge + Vec3(0, kEdge * 2, 0);
    for (const Convex& piece : pieces) {
      float way;
      Vec3 facing;
      if (RayHits(piece, beside, {0, -1, 0}, kEdge * 4, &way, &facing) && facing.y >= steepest) return true;
    }
    return false;
  }

  bool IsFloor(const Stop& stop, Vec3 position) const { return IsFloor(stop, FeetAt(position)); }
  float FeetAt(Vec3 position) const { return position.y - halfLine - reach; }

  void Note(const Stop& stop, Vec3 direction) {
    if (capsule.OnHit.IsEmpty()) return;
    // One hit for each piece in a move, and the first one stays.
    for (auto& [known, hit] : hits) {
      if (known == stop.piece->piece) return;
    }
    CapsuleHit hit;
    hit.point = stop.gap.point, hit.normal = stop.gap.normal, hit.distance = stop.way,
    hit.direction = direction;
    hits.emplace_back(stop.piece->piece, hit);
  }

  // Sideways along the ground, around walls.
  Slid Slide(Vec3 position, Vec3 side, Vec3 ground) {
    Slid slid{position};
    Vec3 walls[8];
    int count = 0;
    for (int i = 0; i < 8 && side.Length() > kLeastMove; ++i) {
      // Tilts the way into the plane of the ground without changing its horizontal part. On a
      // slope with the normal (-0.6, 0.8, 0), 1 m along x gives 0.6 / 0.8 = 0.75 m up. It divides
      // by ground.y, so callers pass only Up or a normal that is flat enough.
      Vec3 move = side + Vec3(0, -(ground.x * side.x + ground.z * side.z) / ground.y, 0);
      Stop stop = Cast(slid.position, move);
      float length = move.Length(), share = stop.way / length;
      slid.position += move * share;
      if (!stop.piece) break;
      // Only the part not yet gone is turned: after 0.3 of the move, 0.7 of side is left.
      side = side * (1 - share);
      Note(stop, move / length);
      // A slope that can be walked on is no wall: the rest of the way just follows its plane.
      if (stop.gap.normal.y >= steepest) {
        ground = stop.gap.normal;
        continue;
      }
      Vec3 wall = stop.gap.normal.Flat().Normalized();
      slid.isBlocked = true;
      if (wall == Vec3()) break;  // the way up the slope ends at a ceiling
      // Takes away only what goes into the wall: (1, 0, 1) against the wall (-1, 0, 0) becomes (0,
      // 0, 1). A way that leads off the wall stays as it is.
      side = side - wall * std::min(Vec3::Dot(side, wall), 0.0f);
      for (int j = 0; j < count; ++j) {
        // If the turned way leads into an earlier wall, this is a corner, and the capsule stops
        // there instead of going back and forth. Each round adds at most one wall, so eight places
        // are enough.
        if (Vec3::Dot(side, walls[j]) < -1e-6f) side = {};
      }
      walls[count++] = wall;
    }
    return slid;
  }

  // Down by `fall`, and a little more to stay on ground that drops away.
  bool Drop(Vec3& position, float fall, float follow) {
    if (fall + follow <= 0) return false;
    Stop stop = Cast(position, {0, -(fall + follow), 0});
    if (!stop.piece) {
      position.y -= fall;
      return false;
    }
    Vec3 before = position;
    position.y -= stop.way;
    if (IsFloor(stop, position)) {
      Note(stop, {0, -1, 0});
      return true;
    }
    // Something steep that only the follow has reached must not pull the capsule down. With a fall
    // of 0.1, a follow of 0.3 and a stop at 0.25, it goes down by 0.1.
    if (stop.way >= fall) {
      position.y = before.y - fall;
      return false;
    }
    // Too steep to stand on.
    Vec3 planes[4];
    int count = 0;
    float left = fall - stop.way;
    while (stop.piece && count < 4 && left > kLeastMove) {
      Note(stop, {0, -1, 0});
      Vec3 normal = stop.gap.normal, down(0, -left, 0);
      Vec3 move = Vec3::ProjectOnPlane(down, normal);
      for (int i = 0; i < count; ++i) {
        // When sliding down this plane would lead into an earlier one, the way goes along the line
        // in which the two meet.
        if (Vec3::Dot(move, planes[i]) < -1e-6f) move = Vec3::Project(down, Vec3::Cross(normal, planes[i]));
      }
      for (int i = 0; i < count; ++i) {
        // If that line runs into yet another plane, no way is left.
        if (Vec3::Dot(move, planes[i]) < -1e-4f * left) move = {};
      }
      planes[count++] = normal;
      float length = move.Length();
      // This also keeps length above 0 for the divisions that follow.
      if (length < 0.05f * left) return true;  // wedged in: as good as ground
      stop = Cast(position, move);
      position += move * (stop.way / length);
      left *= 1 - stop.way / length;
      if (stop.piece && IsFloor(stop, position)) return true;
    }
    return false;
  }

  // Out of what has moved into the capsule, but never through anything else. Free bodies only lift it: from the side
  // they bounce off.
  bool Escape(Vec3& position) {
    bool isLifted = false;
    const Convex* stuck[8];
    int stuckCount = 0;
    for (int i = 0; i < 8; ++i) {
      Round round = At(position);
      Bounds bounds = round.GetBounds();
      Gap deepest;
      // Overlaps of up to 2 mm, measured with the skin, are left alone.
      deepest.distance = -0.002f;
      const Convex* inside = nullptr;
      for (const Convex& piece : pieces) {
        if (!piece.bounds.Intersects(bounds)) continue;
        if (std::find(stuck, stuck + stuckCount, &piece) != stuck + stuckCount) continue;
        Gap gap = Measure(round, piece);
        if (gap.normal.y < steepest && piece.object && !piece.object->isStaticOrKinematicObject()) continue;
        if (gap.distance < deepest.distance) deepest = gap, inside = &piece;
      }
      if (!inside) break;
      float depth = std::min(-deepest.distance, capsule._radius);
      // Swept rather than set, so the push ends at the next obstacle.
      Stop stop = Cast(position, deepest.normal * depth);
      position += deepest.normal * stop.way;
      isLifted |= deepest.normal.y >= steepest;
      // The push was cut short, so this piece is passed over from now on; otherwise it could take
      // up all the rounds as the deepest one.
      if (stop.piece) stuck[stuckCount++] = inside;
    }
    return isLifted;
  }

  bool IsFree(Vec3 position, float tolerance) const {
    Round round = At(position);
    // Without the skin and a little thinner, so that mere contact doesn't count: a radius of 0.3
    // and a tolerance of 0.01 test with 0.29.
    round.radius = capsule._radius - tolerance;
    for (const Convex& piece : pieces) {
      if (piece.bounds.Intersects(round.GetBounds()) && Measure(round, piece).distance < 0) return false;
    }
    return true;
  }

  CharacterCapsule& capsule;
  const Node* carrier;
  Physics& physics;
  float halfLine, reach, steepest;
  std::vector<Convex> pieces;
  std::vector<std::pair<const Piece*, CapsuleHit>> hits;
};

unsigned CharacterCapsule::Move(Vec3 displacement, const Node* carrier) {
  if (!IsActive() || !displacement.IsFinite()) return kNothing;
  Node& node = GetNode();
  Mover mover(*this, carrier);
  Vec3 start = node.Position(), position = start;
  Bounds around = mover.At(start).GetBounds();
  around.Add(mover.At(start + displacement).GetBounds());
  // A wall may turn the way in any direction, and what moves may push it out by its radius.
  Vec3 side = displacement.Flat();
  float sideLength = side.Length(), margin = sideLength + _radius;
  // What isn't gathered doesn't exist for this move, so the height has to cover a step, a push
  // outwards and ground followed downhill. A step height and radius of 0.3 with 0.1 m sideways
  // give 0.3 + 0.1 + 0.18 = 0.58.
  float height = std::max(stepHeight, _radius) + 0.1f + sideLength * kFollow;
  around = {around.min - Vec3(margin, height, margin), around.max + Vec3(margin, height, margin)};
  mover.Gather(around);
  _touches = kNothing;

  // Asked before anything moves: whether the capsule stands now decides below about stepping up
  // and following the ground.
  Mover::Stop below = mover.Cast(position, {0, -(skinWidth + 0.01f), 0});
  bool isStanding = mover.IsFloor(below, position);
  // On an edge IsFloor accepts a slanted normal that is no slope to walk along, so the way begins
  // level.
  Vec3 ground = isStanding && below.gap.normal.y >= mover.steepest ? below.gap.normal : Vec3::Up();

  if (displacement.y > 0) {
    Mover::Stop stop = mover.Cast(position, {0, displacement.y, 0});
    position.y += stop.way;
    if (stop.piece) {
      _touches |= kAbove;
      mover.Note(stop, {0, 1, 0});
      // Pressed against a ceiling, a swimmer would catch on each joint in it.
      if (!isStanding) position.y -= mover.Cast(position, {0, -kUnderCeiling, 0}).way;
    }
    ground = Vec3::Up();
  }

  if (sideLength > kLeastMove) {
    Mover::Slid plain = mover.Slide(position, side, ground);
    Vec3 reached = plain.position;
    if (plain.isBlocked && isStanding && stepHeight > 0) {
      // The second try: up as far as there is room, the same way sideways, and down again to the
      // starting height at most. It counts only if it gets more than 5% of the wanted way further
      // and ends on a floor, judged from the feet before the step. For 0.1 m sideways it must gain
      // more than 0.005.
      float lift = mover.Cast(position, {0, stepHeight, 0}).way;
      Vec3 over = mover.Slide(position + Vec3(0, lift, 0), side, Vec3::Up()).position;
      Mover::Stop stop = mover.Cast(over, {0, -(over.y - position.y), 0});
      Vec3 landed = over - Vec3(0, stop.way, 0);
      float gained = (over - position).Flat().Length() - (plain.position - position).Flat().Length();
      if (gained > 0.05f * sideLength && mover.IsFloor(stop, mover.FeetAt(position))) {
        reached = landed;
        plain.isBlocked = false;
      }
    }
    position = reached;
    if (plain.isBlocked) _touches |= kSides;
  }

  // Ground that drops away is followed, as fast as a foot comes down.
  float follow =
      isStanding && displacement.y <= 0 ? std::min(stepHeight, sideLength * kFollow + 0.01f) : 0.0f;
  // Standing and moving 0.1 m sideways gives a follow of 0.19, or stepHeight if that is less. In
  // the air or on the way up it is 0, so a jump isn't pulled back.
  if (mover.Drop(position, std::max(-displacement.y, 0.0f), follow)) _touches |= kBelow;
  if (mover.Escape(position)) _touches |= kBelow;

  bool isFallen = position.y < mover.physics.worldBottom;
  if (isFallen) {
    Vec3 half(_radius, _height * 0.5f, _radius);
    // isFallen takes over the answer of the search, so OnRescued is called only when it returned
    // true.
    isFallen = mover.physics.GetWorld().FindFreeGround(position, half, node, &position);
  }
  if (!(position == start)) node.SetPosition(position);
  // Described before the first listener runs, while the pieces are still there.
  for (auto& [piece, hit] : mover.hits) static_cast<Found&>(hit) = Physics::World::Describe(*piece);
  // From here on anything may be taken out of the world.
  if (isFallen) mover.physics.OnRescued(node);
  for (auto& [piece, hit] : mover.hits) OnHit(hit);
  return _touches;
}

bool CharacterCapsule::SetHeight(float height) {
  height = std::max(height, 2 * _radius);
  float growth = height - _height, before = _height;
  if (growth == 0) return true;
  // Set before the Mover is made, which reads it for its measures; put back when there is no room.
  _height = height;
  if (growth > 0 && IsActive()) {
    Mover mover(*this);
    Vec3 position = GetNode().Position(), shift(0, growth * 0.5f, 0);
    Bounds around = mover.At(position + shift).GetBounds();
    around.Add(mover.At(position - shift).GetBounds());
    mover.Gather(around);
    constexpr float kTolerance = 0.01f;
    // Two places will do: the centre raised by half the growth, so that the feet stay, or the
    // centre as it is, growing both ways. From 1.0 to 1.8 the first lies 0.4 higher. The node
    // isn't moved here.
    if (!mover.IsFree(position + shift, kTolerance) && !mover.IsFree(position, kTolerance)) {
      _height = before;
      return false;
    }
  }
  RebuildShape();
  return true;
}

void CharacterCapsule::BuildShape(Solid& solid, Vec3) {
  // Bullet wants the distance between the centres of the two round ends, not the full height: 1.8
  // with a radius of 0.3 gives 1.2.
  solid.shape = std::make_unique<btCapsuleShape>(_radius, std::max(_height - 2 * _radius, 0.0f));
}

}  // namespace engine
