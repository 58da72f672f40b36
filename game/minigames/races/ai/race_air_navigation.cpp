/*
 * Finds the point at which an air opponent aims in each frame. GetTarget first brings the distance
 * along the curve up to date, then looks ahead of it and adds the weave, or lines him up with the
 * gate when the look-ahead reaches that far. ConstrainTarget applies the same corridor and gate
 * rules to points that come from elsewhere. The track, the body and the progress are held by
 * reference and must outlive this object.
 */
#include "game/minigames/races/ai/race_air_navigation.h"

#include "engine/base/rng.h"
#include "engine/physics/rigid_body.h"

namespace minigames {

using engine::Vec3;
using Self = RaceAirNavigation;

namespace {

constexpr float kBeyond = 0.05f;  // metres behind a gate's plane

}  // namespace

// The phase of the weave comes from the seed alone, so equal seeds weave alike.
Self::RaceAirNavigation(const RaceAirTrackData& track, const RacesAirDriverConfig& config,
                        const engine::RigidBody& body, const RaceAirProgress& progress, int seed)
    : _track(track),
      _config(config),
      _spline(track.Spline()),
      _body(body),
      _progress(progress),
      _phase(engine::Rng(uint64_t(seed)).Value() * 2 * engine::kPi) {
  Reset();
}

// Looks the place up afresh, since FollowOnCurve searches only near the last distance and would
// not find him after a jump.
void Self::Reset() { _distance = _progress.DistanceOf(_body.Position()); }

float Self::LookAhead() const {
  return _config.Route.LookAheadDistance + _body.Velocity().Length() * _config.Route.LookAheadTime;
}

Vec3 Self::DirectionAhead(float metres) const {
  return _spline.GetDirection(_spline.GetProgress(_distance + metres));
}

// Only as far as he can have flown, and never out of his leg.
void Self::FollowOnCurve(Vec3 previousPosition) {
  const RaceAirTrackMarker &from = _progress.Previous(), &to = _progress.TargetGate();
  // When a gate has been passed the old distance may still lie in the leg before, so it is brought
  // into the new one first.
  _distance = engine::Clamp(_distance, from.Distance, to.Distance);
  // Having moved 1 m with a margin of 5 m, he is looked for 7 m to either side. This keeps him
  // from jumping to another stretch of the curve that runs close by.
  const float window =
      2 * Vec3::Distance(_body.Position(), previousPosition) + _config.Route.ProjectionMargin;
  _distance = _spline.GetDistance(
      _spline.Project(_body.Position(), std::max(from.Progress, _spline.GetProgress(_distance - window)),
                      std::min(to.Progress, _spline.GetProgress(_distance + window))));
}

Vec3 Self::GetTarget(Vec3 previousPosition) {
  FollowOnCurve(previousPosition);
  const RaceAirTrackMarker& gate = _progress.TargetGate();
  // He is behind the plane and the gate is still his target, so he missed it: he turns back to a
  // point in front of it to try again.
  if (BeyondGate(_body.Position()) > kBeyond) {
    return gate.Pose.Position -
           gate.Pose.Rotation.Forward() * std::max(_config.Route.GateExitDistance, LookAhead());
  }
  const float ahead = std::min(_distance + LookAhead(), _spline.Length());
  const RaceTrackPose aim = _spline.GetPose(_spline.GetProgress(ahead));
  // Short of the gate he weaves. From the gate on he takes the bare curve, and that only if the
  // straight way to it passes through the ring.
  if (ahead < gate.Distance) return aim.Position + GetDeviation(aim, ahead);
  return BeyondGate(aim.Position) > kBeyond && LeadsThroughGate(aim.Position) ? aim.Position : LineUp();
}

float Self::BeyondGate(Vec3 point) const {
  const RaceTrackPose& gate = _progress.TargetGate().Pose;
  return Vec3::Dot(point - gate.Position, gate.Rotation.Forward());
}

bool Self::LeadsThroughGate(Vec3 point) const {
  const Vec3 position = _body.Position();
  // The distance to the plane changes evenly along a straight line, so its zero gives the
  // crossing: from -30 to 10 m it lies at 0.75 of the way.
  const Vec3 crossing =
      Vec3::Lerp(position, point, engine::InverseLerp(BeyondGate(position), BeyondGate(point), 0));
  return Vec3::Distance(crossing, _progress.Target().Position) <= AimRadius();
}

// On the gate's axis behind it; the nearer to it, the further he is off that axis.
Vec3 Self::LineUp() const {
  const RaceTrackPose& gate = _progress.TargetGate().Pose;
  const Vec3 axis = gate.Rotation.Forward(), position = _body.Position();
  const float off = Vec3::ProjectOnPlane(position - gate.Position, axis).Length();
  // Chosen so that the straight way crosses the plane at the aim radius. From 40 m before the gate
  // and 15 m off its axis, with a radius of 5, this gives 40 * 5 / 10 = 20 m behind, and the line
  // crosses at 15 * 20 / 60 = 5 m. The lower bounds keep the point behind the gate and the divisor
  // above zero.
  const float behind =
      std::max(-BeyondGate(position), 0.1f) * AimRadius() / std::max(off - AimRadius(), 1.0f);
  return gate.Position + axis * std::min(LookAhead(), behind);
}

Vec3 Self::GetDeviation(const RaceTrackPose& pose, float distance) const {
  const auto& accuracy = _config.Accuracy;
  // One wave sideways per wavelength; the height swings at 0.7 of that pace, so the two do not run
  // in step.
  const float angle = _phase + distance / accuracy.Wavelength * 2 * engine::kPi;
  const Vec3 offset(accuracy.HorizontalDeviation * std::sin(angle),
                    accuracy.VerticalDeviation * std::sin(_phase + 0.7f * angle), 0);
  // A precision of 1 leaves no weave at all, and neither does the corridor at a gate.
  return pose.Rotation * offset * (GetCorridorScale(distance) * (1 - accuracy.Precision));
}

float Self::GetCorridorScale(float distance) const {
  const int gate = _track.GetGateIndexAt(distance);
  const float share =
      engine::InverseLerp(_track.GetGate(gate - 1).Distance, _track.GetGate(gate).Distance, distance);
  // Zero at both gates and 1 midway: between gates at 100 and 300 m, a place at 150 m has a share
  // of 0.25 and a scale of 0.5.
  return 2 * std::min(share, 1 - share);
}

float Self::ProjectAhead(Vec3 point) const {
  // The search starts at the last gate and ends a little ahead, so that a point is not matched to
  // a distant part of the curve that passes nearby.
  const float farthest = std::max(_progress.TargetGate().Distance, _distance + 2 * LookAhead());
  return _spline.Project(point, _progress.Previous().Progress, _spline.GetProgress(farthest));
}

Vec3 Self::ConstrainTarget(Vec3 point) const {
  const float progress = ProjectAhead(point), scale = GetCorridorScale(_spline.GetDistance(progress));
  const RaceTrackPose middle = _spline.GetPose(progress);
  // In the frame of the curve x is sideways and y is height. Each is clamped by itself and z is
  // dropped: with 12 m of deviation at half scale, 9 m sideways become 6.
  const Vec3 off = middle.Rotation.Inverse() * (point - middle.Position);
  const float wide = scale * _config.Accuracy.HorizontalDeviation,
              high = scale * _config.Accuracy.VerticalDeviation;
  const Vec3 inside = middle.Position + middle.Rotation * Vec3(engine::Clamp(off.x, -wide, wide),
                                                               engine::Clamp(off.y, -high, high), 0);
  // Clamping may give a point behind the gate whose straight way misses the ring; then lining up
  // takes its place.
  const bool crossesGate = BeyondGate(inside) > 0 && BeyondGate(_body.Position()) <= 0;
  return crossesGate && !LeadsThroughGate(inside) ? LineUp() : inside;
}

}  // namespace minigames
