/*
 * Builds a smooth curve of cubic Bézier segments through the nodes and measures it once, at
 * construction. SampleSpan cuts it into short, nearly straight stretches, after which
 * OrientSamples gives each sample a rotation. Positions and directions are then computed from the
 * exact curve, while conversions between progress and distance, projection and the up direction of
 * a pose use the samples. With fewer than two nodes there are no samples, and the queries return
 * fixed fallbacks.
 */
#include "game/minigames/races/tracks/race_air_spline.h"

namespace minigames {

using engine::Clamp01;
using engine::Quat;
using engine::Vec3;

namespace {

// Mostly compared with squared lengths, where it stands for a millimetre; Project also uses it as
// the smallest window of progress.
constexpr float kTiny = 1e-6f;

}  // namespace

RaceAirSpline::RaceAirSpline(std::vector<RaceAirSplineNode> nodes) : _nodes(std::move(nodes)) {
  if (_nodes.size() < 2) return;
  // SampleSpan continues from the last sample, so the first must be there before it runs.
  _samples.push_back({0, 0, GetPosition(0), {}});
  const auto segments = float(_nodes.size() - 1);
  for (size_t i = 1; i < _nodes.size(); ++i) SampleSpan(float(i - 1) / segments, float(i) / segments, 0);
  OrientSamples();
}

// The tangent at a node follows the mean of the directions to and from its neighbours, and each
// side reaches a third of the way. For points at 0, 30 and 90 m on a line, the middle node gets
// tangents of -10 and 20 m.
RaceAirSpline RaceAirSpline::Through(std::span<const Vec3> points) {
  std::vector<RaceAirSplineNode> nodes;
  for (size_t i = 0; i < points.size(); ++i) {
    const Vec3 in = i > 0 ? points[i] - points[i - 1] : Vec3();
    const Vec3 out = i + 1 < points.size() ? points[i + 1] - points[i] : Vec3();
    const Vec3 direction = (in.Normalized() + out.Normalized()).Normalized();
    nodes.push_back({points[i], direction * (-in.Length() / 3), direction * (out.Length() / 3)});
  }
  return RaceAirSpline(std::move(nodes));
}

// Expects the last sample to lie at from. Halving the left part first keeps the samples in order
// and makes this true for the right part. An evenly run straight of 12 m is halved to 6 and then 3
// m, giving four stretches; MaxDepth ends the halving in any case.
void RaceAirSpline::SampleSpan(float from, float to, int depth) {
  const Sample start = _samples.back();
  const Vec3 end = GetPosition(to);
  float length = 0;
  Vec3 corner = start.Position;
  // Quarters are needed because the middle of an S-shaped span can lie right on its chord and make
  // it look straight.
  for (float quarter : {0.25f, 0.5f, 0.75f, 1.0f}) {
    const Vec3 next = GetPosition(engine::Lerp(from, to, quarter));
    length += Vec3::Distance(std::exchange(corner, next), next);
  }
  const float chord = Vec3::Distance(start.Position, end);
  if (depth < MaxDepth && (length > MaxSampleLength || length - chord > FlatnessTolerance)) {
    SampleSpan(from, (from + to) / 2, depth + 1);
    SampleSpan((from + to) / 2, to, depth + 1);
  } else {
    _samples.push_back({to, start.Distance + chord, end, {}});
  }
}

void RaceAirSpline::OrientSamples() {
  Vec3 before = GetDirection(0);
  // Near the vertical, world up is almost parallel to the direction and could not fix a rotation,
  // so another axis starts the chain.
  Vec3 up = std::fabs(before.y) > 0.99f ? Vec3::Forward() : Vec3::Up();
  for (Sample& sample : _samples) {
    const Vec3 direction = GetDirection(sample.Progress);
    up = Quat::FromToRotation(std::exchange(before, direction), direction) * up;
    sample.Rotation = Quat::LookRotation(direction, up);
  }
}

// Needs two nodes, which the callers check. With five nodes, progress 0.6 gives 2.4: segment 2 at
// t 0.4. Progress 1 is held in the last segment at t 1.
RaceAirSpline::Segment RaceAirSpline::GetSegment(float progress) const {
  const float along = Clamp01(progress) * float(_nodes.size() - 1);
  const size_t index = std::min(size_t(along), _nodes.size() - 2);
  const RaceAirSplineNode &from = _nodes[index], &to = _nodes[index + 1];
  return {from.Position, from.Position + from.OutTangent, to.Position + to.InTangent, to.Position,
          along - float(index)};
}

Vec3 RaceAirSpline::GetPosition(float progress) const {
  if (_nodes.size() < 2) return _nodes.empty() ? Vec3() : _nodes[0].Position;
  const auto [p0, p1, p2, p3, t] = GetSegment(progress);
  const float u = 1 - t;
  return p0 * (u * u * u) + p1 * (3 * t * u * u) + p2 * (3 * t * t * u) + p3 * (t * t * t);
}

Vec3 RaceAirSpline::GetDirection(float progress) const {
  if (_nodes.size() < 2) return Vec3::Forward();
  const auto [p0, p1, p2, p3, t] = GetSegment(progress);
  const float u = 1 - t;
  Vec3 direction = (p1 - p0) * (3 * u * u) + (p2 - p1) * (6 * t * u) + (p3 - p2) * (3 * t * t);
  if (direction.SqrLength() >= kTiny) return direction.Normalized();
  // At a node without a tangent the curve stands still. It leaves towards the next control point that differs.
  direction = t < 0.5f ? p2 - p0 : p3 - p1;
  if (direction.SqrLength() <= kTiny) direction = p3 - p0;
  return direction.SqrLength() > kTiny ? direction.Normalized() : Vec3::Forward();
}

// The first and last samples are left out of the search, so the result runs from 1 to the last
// index and the sample before it exists too. With five samples that is 1 to 4, even for values
// beyond either end.
size_t RaceAirSpline::FindSample(float value, Key key, bool upperBound) const {
  const auto inner = Samples().subspan(1, _samples.size() - 2);
  const auto found = upperBound ? std::ranges::upper_bound(inner, value, {}, key)
                                : std::ranges::lower_bound(inner, value, {}, key);
  return size_t(found - inner.begin()) + 1;
}

float RaceAirSpline::ShareOf(size_t stretch, float value, Key key) const {
  return engine::InverseLerp(_samples[stretch - 1].*key, _samples[stretch].*key, value);
}

float RaceAirSpline::Convert(float value, Key from, Key to) const {
  if (_samples.size() < 2) return 0;
  const size_t i = FindSample(value, from);
  return engine::Lerp(_samples[i - 1].*to, _samples[i].*to, ShareOf(i, value, from));
}

RaceTrackPose RaceAirSpline::GetPose(float progress) const {
  Vec3 up = Vec3::Up();
  if (_samples.size() >= 2) {
    const size_t i = FindSample(progress, &Sample::Progress);
    up = Quat::Slerp(_samples[i - 1].Rotation, _samples[i].Rotation, ShareOf(i, progress, &Sample::Progress))
             .Up();
  }
  return {GetPosition(progress), Quat::LookRotation(GetDirection(progress), up)};
}

float RaceAirSpline::Project(Vec3 position, float minimum, float maximum) const {
  // The upper end is never below the lower, so a reversed window shrinks to a point and returns
  // low.
  const float low = Clamp01(minimum), high = std::clamp(maximum, low, 1.0f);
  if (high - low < kTiny) return low;
  if (_samples.size() < 2) return 0;
  float best = 0, bestSquare = INFINITY;
  const size_t last = FindSample(high, &Sample::Progress, true);
  for (size_t i = FindSample(low, &Sample::Progress); i <= last; ++i) {
    const Sample &from = _samples[i - 1], &to = _samples[i];
    const Vec3 stretch = to.Position - from.Position, offset = position - from.Position;
    const float free = stretch.SqrLength() > kTiny ? Vec3::Dot(offset, stretch) / stretch.SqrLength() : 0;
    // Holds the nearest point inside the window: with low at 0.25, a stretch from 0.2 to 0.3 may
    // be used from its middle onwards.
    const float share =
        std::clamp(free, ShareOf(i, low, &Sample::Progress), ShareOf(i, high, &Sample::Progress));
    if (const float square = (offset - stretch * share).SqrLength(); square < bestSquare)
      best = engine::Lerp(from.Progress, to.Progress, share), bestSquare = square;
  }
  return best;
}

std::vector<Vec3> RaceAirSpline::GetPath(float from, float to) const {
  std::vector<Vec3> path{GetPosition(from)};
  for (const Sample& sample : _samples) {
    // Both ends are excluded, as they are added from the exact curve and would otherwise appear
    // twice.
    if (sample.Progress > from && sample.Progress < to) path.push_back(sample.Position);
  }
  path.push_back(GetPosition(to));
  return path;
}

}  // namespace minigames
