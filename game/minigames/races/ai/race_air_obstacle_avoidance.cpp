/*
 * Steers an aircraft around walls and other vehicles by replacing its target for a while. At
 * intervals GetTarget has SelectDirection survey the surroundings, score a fan of directions and
 * commit to the best; in between that choice is held. The world is probed with physics casts,
 * vehicles by predicting where both will be. What is already too near adds a push away, and
 * touching the world switches to an escape. Candidates pass through the caller's constraint before
 * they are scored, and so does the resulting point.
 */
#include "game/minigames/races/ai/race_air_obstacle_avoidance.h"

#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/markers/virtual_values.h"

namespace minigames {

using core::TagsLayers;
using engine::Collider;
using engine::Found;
using engine::Quat;
using engine::RigidBody;
using engine::ThePhysics;
using engine::Vec3;
using Self = RaceAirObstacleAvoidance;

namespace {

// Keeps rounding from making a free way look blocked, or a bare contact look like an overlap.
constexpr float kSlack = 0.01f;  // metres

struct Candidate {
  // The yaw is in degrees from the course; the climb is a factor on the vertical detour.
  float yaw, climb = 0;
};
// From the smallest turn to the largest, then the climbs and dives. A later one must score
// strictly higher, so equals go to the earlier one.
constexpr Candidate kFan[] = {{0},   {10}, {-10}, {20},    {-20},    {35},     {-35},    {55},
                              {-55}, {80}, {-80}, {30, 1}, {-30, 1}, {30, -1}, {-30, -1}};
// More than a right angle, to get back from a wall; tried only while he touches the world.
constexpr float kEscapeYaw = 110;

Vec3 RightOf(Vec3 direction) { return Vec3::Cross(Vec3::Up(), direction).Normalized(); }
engine::Pose PoseOf(const Collider& collider) {
  return {collider.GetNode().Position(), collider.GetNode().Rotation()};
}

void FindAll(Vec3 center, float radius, engine::LayerMask layers, std::vector<Found>& found) {
  // A full buffer may mean that some were left out, so the search is repeated with twice the room,
  // 64, 128 and so on. Starting from the capacity spares later calls the growing.
  for (size_t room = std::max<size_t>(found.capacity(), 64);; room *= 2) {
    found.resize(room);
    found.resize(size_t(ThePhysics().OverlapSphere(center, radius, layers, found)));
    if (found.size() < room) return;
  }
}

// A loose door speaks for its car.
RigidBody* OwnerBody(const Found& found) {
  engine::Node& node = found.collider->GetNode();
  engine::Node* owner = scene::VirtualValues::GetTransform(node);
  RigidBody* body = owner && owner != &node ? owner->GetComponent<RigidBody>() : nullptr;
  // Null when neither the marker nor the hit has a body, as with fixed parts of the world.
  return body ? body : found.body;
}

}  // namespace

Self::RaceAirObstacleAvoidance(RigidBody& body, const RaceAirAvoidanceSettings& settings,
                               Constraint constrainTarget)
    : _body(body),
      _settings(settings),
      _constrainTarget(std::move(constrainTarget)),
      _obstacleLayers(engine::LayerMask(settings.ObstacleLayers.mask)),
      _vehicleLayers(_obstacleLayers & engine::LayerMask(TagsLayers::MaskOf(
                                           {TagsLayers::Vehicles, TagsLayers::VehiclesRagdollDamage}))) {
  Measure();
}

// Takes the size once, in the body's own frame, from the world-aligned bounds of its solid shapes.
// For a body yawed by 90 degrees, extents of 5, 1, 2 in the world become 2, 1, 5. At a slant the
// box comes out larger than the craft.
void Self::Measure() {
  engine::Bounds box;
  // The centre of mass gives the box a point even when there is no solid shape.
  box.Add(_body.WorldCenterOfMass());
  for (const Collider* shape : _body.Colliders()) {
    if (!shape->IsTrigger()) box.Add(shape->GetBounds());
  }
  const Quat toLocal = _body.Rotation().Inverse();
  const Vec3 half = box.Extents();
  _center = toLocal * (box.Center() - _body.Position());
  _extents = Abs(toLocal.Right()) * half.x + Abs(toLocal.Up()) * half.y + Abs(toLocal.Forward()) * half.z;
  _radius = std::max(half.Length(), 0.5f);
}

void Self::Reset() {
  // With the timer at zero the next GetTarget surveys at once.
  _timer = _sideTime = 0;
  _avoiding = _isSeparating = false;
}

// The speed goes both ways: it comes in as the wish and is lowered while he avoids something, or
// replaced by the escape speed while he separates.
Vec3 Self::GetTarget(float& speed, Vec3 target, float ceiling, float deltaTime) {
  if (!_settings.Enabled) return Reset(), target;
  _sideTime = std::max(_sideTime - deltaTime, 0.0f);
  if ((_timer -= deltaTime) <= 0) {
    _timer = _settings.DetectionInterval;
    _course = (target - _body.Position()).Normalized();
    // The faster of wish and reality sets how far he looks: 40 m/s with 2 s gives 80 m, unless the
    // minimum is larger.
    const float fastest = std::max(speed, _body.Velocity().Length());
    SelectDirection(speed, std::max(_settings.MinimumLookAhead, fastest * _settings.LookAheadTime), ceiling);
  }
  if (!_avoiding) return target;
  speed = _isSeparating ? _settings.EscapeSpeed : std::min(speed, _speed);
  // The direction is held, but the point moves along with the body from frame to frame.
  return _constrainTarget(_body.Position() + _direction * _targetDistance);
}

// --- the choice ---

void Self::SelectDirection(float speed, float lookAhead, float ceiling) {
  Survey survey;
  survey.Center = _body.Position() + _body.Rotation() * _center;
  // A nearly upright course has no usable right side, so the nose gives it instead.
  survey.Right = RightOf(_course.Flat().SqrLength() < 0.01f ? _body.Rotation().Forward() : _course);
  survey.Speed = std::max(speed, _body.Velocity().Length());
  survey.LookAhead = lookAhead, survey.Ceiling = ceiling;
  // Twice the look-ahead, since another vehicle may be coming towards him and cover as much ground
  // as he does.
  FindAll(survey.Center, 2 * lookAhead + _radius, _vehicleLayers, _neighbours);
  FindAll(survey.Center, _radius + _settings.Clearance, _obstacleLayers, _overlaps);
  for (auto* found : {&_neighbours, &_overlaps})
    std::erase_if(*found, [&](const Found& each) { return !IsObstacle(each); });
  // This also sets _isSeparating, which the lines below and Choose read, so it has to come first.
  survey.Separation = GetSeparation(survey);

  const Clearance ahead = GetClearance(survey, _course);
  // Nothing pushes and the course is free for its whole length, so he goes back to the target
  // itself.
  if (survey.Separation.SqrLength() < 0.01f && ahead.Distance >= lookAhead - kSlack) {
    _avoiding = false;
    return;
  }
  survey.OnlyVehicles = !ahead.WorldBlocked && !_isSeparating;
  const Choice best = Choose(survey);
  // For vehicles alone he leaves the course only if some direction is clear. Before a wall, or
  // touching one, he takes the best there is, even if it is blocked further on.
  _avoiding = best.IsClear || !survey.OnlyVehicles;
  if (_avoiding) Commit(survey, best, speed);
}

Self::Choice Self::Choose(const Survey& survey) {
  // Without a course, when the target is where he is, the level direction square to the right side
  // serves as the middle of the fan.
  const Vec3 base = _course.SqrLength() > 0.01f ? _course : Vec3::Cross(survey.Right, Vec3::Up());
  Choice best{_course, survey.LookAhead};
  // The present direction runs first and with a bonus, so a rival has to be clearly better before
  // he changes his mind.
  if (_avoiding) Consider(survey, _direction, _settings.DirectionSwitchThreshold, best);
  for (auto [yaw, climb] : kFan) {
    // A climb is measured against the minimum look-ahead: with 40 m and a detour of 20 m the slope
    // is 1 in 2, about 27 degrees.
    const Vec3 step = Quat::Yaw(yaw) * base * _settings.MinimumLookAhead;
    Consider(survey, (step + Vec3::Up() * (climb * _settings.VerticalDetour)).Normalized(), 0, best);
  }
  if (_isSeparating) {
    for (float yaw : {kEscapeYaw, -kEscapeYaw}) Consider(survey, Quat::Yaw(yaw) * base, 0, best);
  }
  return best;
}

void Self::Consider(const Survey& survey, Vec3 direction, float bonus, Choice& best) {
  // The ceiling and the constraint may bend the direction, so the bent one is scored: it is what
  // he would really fly.
  Vec3 probe = _body.Position() + direction * _settings.MinimumLookAhead;
  probe.y = std::min(probe.y, survey.Ceiling);
  const Vec3 way = _constrainTarget(probe) - _body.Position();
  direction = way.Normalized();
  if (survey.OnlyVehicles && Vec3::Angle(direction, _course) > _settings.VehicleAvoidanceAngle) return;

  constexpr float kCourseWeight = 2, kFreeWeight = 5;
  const float toTheRight = Vec3::Dot(survey.Right, direction);
  // The tiny share for the right settles ties, so between mirrored ways he takes the right one.
  float score = bonus + kCourseWeight * Vec3::Dot(_course, direction) + 0.01f * toTheRight +
                _settings.SeparationWeight * Vec3::Dot(survey.Separation, direction);
  // While a side is held, a way that leads clearly to the other one costs a point.
  if (_sideTime > 0 && toTheRight * _side < -0.1f) score -= 1;
  if (_avoiding) score += 0.5f * Vec3::Dot(direction, _direction);
  // Probing is the costly part, and no use for one that would lose even if it were free.
  if (best.IsClear && score + kFreeWeight <= best.Score) return;

  const float free = GetClearance(survey, direction).Distance;
  const bool isClear = free >= survey.LookAhead - kSlack;
  // A way that is free for half the look-ahead earns 2.5 of the 5 points.
  score += kFreeWeight * free / survey.LookAhead;
  // A clear way beats a blocked one whatever their scores; the score decides between two of a
  // kind.
  if (isClear == best.IsClear ? score > best.Score : isClear)
    best = {direction, std::max(way.Length(), 0.1f), free, score, isClear};
}

void Self::Commit(const Survey& survey, const Choice& best, float speed) {
  _direction = best.Direction;
  _targetDistance = best.TargetDistance;
  // He must not reach the obstacle within the look-ahead time: 30 m free and 2 s allow 15 m/s.
  _speed = best.IsClear ? speed : std::min(speed, best.Free / _settings.LookAheadTime);
  if (_isSeparating) {
    Vec3 away = survey.Separation.Normalized();
    // A push that would lead above the ceiling is made level.
    if (survey.Center.y + away.y * survey.LookAhead > survey.Ceiling) away = away.Flat().Normalized();
    _direction = (_direction + away).Normalized();
  }
  const float toTheRight = Vec3::Dot(survey.Right, _direction);
  // A side is chosen anew only when the last commitment has run out, and a nearly straight way
  // commits to none.
  if (_sideTime > 0 || std::fabs(toTheRight) <= 0.1f) return;
  _side = std::copysign(1.0f, toTheRight);
  _sideTime = _settings.SideCommitTime;
}

// --- what lies ahead ---

Self::Clearance Self::GetClearance(const Survey& survey, Vec3 direction) {
  // The cast covers what stands still. Vehicles are left out of it and judged further down by
  // their movement.
  const int count =
      _settings.UseBoxCast
          ? ThePhysics().BoxCastAll(survey.Center, _extents + Vec3::One() * _settings.Clearance,
                                    _body.Rotation(), direction, survey.LookAhead, _obstacleLayers, _hits)
          : ThePhysics().SphereCastAll(survey.Center, _radius + _settings.Clearance, direction,
                                       survey.LookAhead, _obstacleLayers, _hits);
  Clearance clearance{survey.LookAhead};
  for (const engine::Hit& hit : std::span(_hits).first(size_t(count))) {
    // Something on a vehicle layer without a body does not move by itself, so it counts as world.
    const bool isVehicle = (_vehicleLayers >> hit.layer & 1) && OwnerBody(hit);
    if (!isVehicle && IsObstacle(hit)) clearance = {std::min(clearance.Distance, hit.distance), true};
  }
  // Yields notes whom it has let through, so the list has to start empty for each direction.
  _checkedBodies.clear();
  for (const Found& neighbour : _neighbours) {
    const RigidBody* owner = OwnerBody(neighbour);
    if (!owner || !Yields(*owner)) continue;
    clearance.Distance =
        std::min(clearance.Distance, GetFreeDistance(survey, direction, *neighbour.collider, *owner));
  }
  return clearance;
}

// Until he would come too near to the other, if both went on as they do.
float Self::GetFreeDistance(const Survey& survey, Vec3 direction, const Collider& other,
                            const RigidBody& owner) const {
  const engine::Bounds box = other.GetBounds();
  // The velocity relative to the other. Below, the projection of the gap onto it gives the time of
  // the closest approach.
  const Vec3 apart = box.Center() - survey.Center, closing = direction * survey.Speed - owner.Velocity();
  if (closing.SqrLength() <= 0.001f) return INFINITY;
  // Head-on at 100 m, each at 25 m/s, closes 50 m/s and meets after 2 s. With a reach of 6 m the
  // free way is 2 * 25 - 6 = 44 m. A meeting beyond the look-ahead time is judged by where both
  // are when that time ends.
  const float time = std::min(Vec3::Dot(apart, closing) / closing.SqrLength(), _settings.LookAheadTime);
  // They are already drawing apart.
  if (time <= 0) return INFINITY;
  const Vec3 gap = apart - closing * time;
  // On a direct hit the gap has no direction, so the widths are measured sideways.
  const Vec3 across = gap.SqrLength() > 0.01f ? gap.Normalized() : RightOf(direction);
  // Half of his own box and half of the other's along the gap, plus the clearance.
  const float reach = GetExtent(across) + Vec3::Dot(Abs(across), box.Extents()) + _settings.VehicleClearance;
  return gap.Length() < reach ? std::max(time * survey.Speed - reach, 0.0f) : INFINITY;
}

// --- what is too near already ---

Vec3 Self::GetSeparation(const Survey& survey) {
  _isSeparating = false;
  _checkedBodies.clear();
  Vec3 sum, strongest;
  for (const Found& overlap : _overlaps) {
    const Vec3 nearest = overlap.collider->ClosestPointOnBounds(survey.Center);
    // The search may find shapes whose bounds are still out of reach; those exert no push.
    if (Vec3::Distance(nearest, survey.Center) > _radius + _settings.Clearance) continue;
    const RigidBody* owner = OwnerBody(overlap);
    if (owner && !Yields(*owner)) continue;
    const Vec3 push = GetPush(survey, *overlap.collider, owner);
    sum += push;
    if (push.SqrLength() > strongest.SqrLength()) strongest = push;
  }
  return sum.SqrLength() > 0.01f ? sum : strongest;  // between two walls they cancel out
}

Vec3 Self::GetPush(const Survey& survey, const Collider& other, const RigidBody* owner) {
  Vec3 away = survey.Center - other.ClosestPoint(survey.Center);
  const float distance = away.Length();
  // Vehicles are measured with the box, the world with the same shape that the cast uses.
  const float reach = (owner || _settings.UseBoxCast ? GetExtent(away) : _radius) +
                      (owner ? _settings.VehicleClearance : _settings.Clearance);
  if (distance >= reach) return {};
  // Only contact with the world starts an escape; vehicles just push.
  if (!owner && Touches(other)) _isSeparating = true;

  // Inside the other the nearest point is his own centre and gives no direction, so the middle of
  // its bounds does.
  if (distance < 0.001f) away = survey.Center - other.GetBounds().Center();
  if (distance < 0.001f && away.SqrLength() < 0.001f) {
    const int otherId = owner ? owner->GetNode().ObjectId() : other.GetNode().ObjectId();
    // With both centres in one place the ids decide, so that two flying the same way are pushed to
    // opposite sides.
    away = _body.GetNode().ObjectId() < otherId ? -survey.Right : survey.Right;
  }
  if (owner) {
    // Another vehicle pushes him across his course, not back along it.
    away = Vec3::ProjectOnPlane(away, _course);
    if (away.SqrLength() <= 0.01f) away = survey.Right;
  }
  // The push grows from 0 at the reach to 1 at the centre: 2 m away with a reach of 8 gives 0.75.
  return away.Normalized() * (1 - distance / reach);
}

// Tests the real shapes, since the bounds and the sphere are wider than the craft.
bool Self::Touches(const Collider& other) const {
  return std::ranges::any_of(_body.Colliders(), [&](const Collider* own) {
    Vec3 push;
    return !own->IsTrigger() && ThePhysics().Penetrates(*own, PoseOf(*own), other, PoseOf(other), &push) &&
           push.Length() > kSlack;
  });
}

// --- who counts ---

bool Self::IsObstacle(const Found& found) const {
  const engine::Node& own = _body.GetNode();
  engine::Node& node = found.collider->GetNode();
  // His own shapes do not count, nor do those that lie on layers he passes through.
  if (found.body == &_body || node.IsBelow(own) || !ThePhysics().DoLayersCollide(own.layer, found.layer))
    return false;
  // A part that hangs elsewhere in the scene but belongs to him is found through its marker.
  const engine::Node* owner = scene::VirtualValues::GetTransform(node);
  return !owner || !owner->IsBelow(own);
}

// Lets each body through once until the list is cleared, so a vehicle of many shapes does not
// count several times.
bool Self::Yields(const RigidBody& other) {
  if (HasPriority(other) || std::ranges::count(_checkedBodies, &other) > 0) return false;
  _checkedBodies.push_back(&other);
  return true;
}

// Over who flies his way behind him. Of two side by side, exactly one gives way.
bool Self::HasPriority(const RigidBody& other) const {
  // With more than 60 degrees between their headings neither has priority, and both give way.
  if (Vec3::Dot(_body.Rotation().Forward(), other.Rotation().Forward()) < 0.5f) return false;
  const float ahead = Vec3::Dot(other.Position() - _body.Position(), _course);
  // Within half a metre along the course they count as side by side, and the lower id goes first.
  return std::fabs(ahead) > 0.5f ? ahead < 0 : _body.GetNode().ObjectId() < other.GetNode().ObjectId();
}

float Self::GetExtent(Vec3 direction) const {
  if (direction.SqrLength() < 0.001f) return _radius;
  // Half the width of the box as seen along the direction: with extents of 2, 1, 5 it is 5
  // straight ahead and about 4.95 at 45 degrees to the side.
  return Vec3::Dot(Abs(_body.Rotation().Inverse() * direction.Normalized()), _extents);
}

}  // namespace minigames
