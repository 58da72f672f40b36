/*
 * Looks up places on a sampled curve by their distance along it, and finds the distance nearest to
 * a position. Sample lookups first bring the distance into the route's range, then find the two
 * samples round it and blend between them. Projections walk the pieces between samples and measure
 * seen from above, so height plays no part. PrepareHeadings is the one step that changes samples,
 * and it needs all of them in place.
 */
#include "game/vehicles/physics/traffic/traffic_route.h"

#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"

namespace vehicles {

using engine::Vec3;

namespace {

constexpr float kEntryLength = 15;  // m

struct Foot {
  float fraction, squaredDistance;
};
// The nearest place of a line's piece, seen from above.
Foot FootOn(Vec3 from, Vec3 to, Vec3 position) {
  Vec3 way = (to - from).Flat(), offset = (position - from).Flat();
  // The floor keeps a piece of no length from dividing by zero; its foot is then `from`.
  float fraction = engine::Clamp01(Vec3::Dot(offset, way) / std::max(way.SqrLength(), 0.0001f));
  return {fraction, (offset - way * fraction).SqrLength()};
}

}  // namespace

float TrafficRoute::NormalizeDistance(float distance) const {
  return _looped ? engine::Repeat(distance, Length()) : engine::Clamp(distance, 0.0f, Length());
}

int TrafficRoute::FindIndex(float distance) const {
  // The search leaves out the first and the last sample, so the index runs from 0 to Count() - 2
  // and index + 1 exists even at the very end. With samples at 0, 0.5 and 1 m, both 0.5 and 1 give
  // index 1.
  auto after =
      std::upper_bound(_samples.begin() + 1, _samples.end() - 1, NormalizeDistance(distance),
                       [](float at, const TrafficRouteSample& sample) { return at < sample.Distance; });
  return int(after - _samples.begin()) - 1;
}

TrafficRoute::Between TrafficRoute::Locate(float distance) const {
  int i = FindIndex(distance);
  return {i, engine::InverseLerp((*this)[i].Distance, (*this)[i + 1].Distance, NormalizeDistance(distance))};
}

Vec3 TrafficRoute::PositionAt(float distance) const {
  auto [i, t] = Locate(distance);
  return Vec3::Lerp((*this)[i].Position, (*this)[i + 1].Position, t);
}

// Neighbouring headings differ by a few degrees, where the chord is as good as the arc.
TrafficRouteSample TrafficRoute::Evaluate(float distance) const {
  auto [i, t] = Locate(distance);
  const TrafficRouteSample &a = (*this)[i], &b = (*this)[i + 1];
  return {Vec3::Lerp(a.Position, b.Position, t), Vec3::Lerp(a.Forward, b.Forward, t).Normalized(),
          NormalizeDistance(distance), engine::Lerp(a.Curvature, b.Curvature, t)};
}

void TrafficRoute::PrepareHeadings(float wheelbase) {
  for (TrafficRouteSample& sample : _samples) {
    // Each axle is half a wheelbase away along the curve. At an open end the clamp shortens the
    // chord; under 1 cm the tangent stays.
    Vec3 chord = PositionAt(sample.Distance + wheelbase / 2) - PositionAt(sample.Distance - wheelbase / 2);
    if (chord.SqrLength() > 0.0001f) sample.Forward = chord.Normalized();
  }
}

bool TrafficRoute::TryProjectWindow(Vec3 position, float minimum, float maximum, float maximumDistance,
                                    float& distance) const {
  distance = 0;
  if (!position.IsFinite() || !std::isfinite(minimum) || !std::isfinite(maximum) || minimum > maximum ||
      !TrafficVehicleSettings::Positive(maximumDistance)) {
    return false;
  }
  float from = _looped ? minimum : NormalizeDistance(minimum);
  // At most one lap, so that no stretch is walked twice. On a 100 m loop a window from -10 to 10
  // covers 90 to 100 and then 0 to 10.
  const float end = _looped ? std::min(maximum, Length() + minimum) : NormalizeDistance(maximum);

  float best = maximumDistance * maximumDistance;
  bool found = false;
  Vec3 start = PositionAt(from);
  for (int steps = 0; steps <= Count(); ++steps) {
    float toNextSample = (*this)[FindIndex(from) + 1].Distance - NormalizeDistance(from);
    // The small step carries the walk over a sample when rounding leaves nothing up to it.
    float to = std::min(end, from + std::max(toNextSample, 0.0001f));
    const Vec3 stop = PositionAt(to);
    Foot foot = FootOn(start, stop, position);
    if (found ? foot.squaredDistance < best : foot.squaredDistance <= best) {
      distance = NormalizeDistance(engine::Lerp(from, to, foot.fraction));
      best = foot.squaredDistance;
      found = true;
    }
    if (to >= end) break;
    from = to, start = stop;
  }
  return found;
}

bool TrafficRoute::TryProjectEntry(Vec3 position, float maximumDistance, float& distance) const {
  distance = 0;
  float best = maximumDistance * maximumDistance;
  bool found = false;
  // A piece that begins within the entry length counts whole, so the result may lie slightly
  // beyond it.
  for (int i = 0; i < Count() - 1 && (*this)[i].Distance <= kEntryLength; ++i) {
    Foot foot = FootOn((*this)[i].Position, (*this)[i + 1].Position, position);
    if (foot.squaredDistance > best) continue;
    distance = engine::Lerp((*this)[i].Distance, (*this)[i + 1].Distance, foot.fraction);
    best = foot.squaredDistance;
    found = true;
  }
  return found;
}

int TrafficRoute::FindNextPointIndex(float distance) const {
  int last = int(_points.size()) - 1;
  for (int i = 1; i < last; ++i) {
    if (distance < _pointDistances[size_t(i)]) return i;
  }
  return last;
}

std::vector<Vec3> TrafficRoute::GetRemainingPoints(float distance) const {
  return {_points.begin() + std::max(FindNextPointIndex(distance) - kPointsBefore, 0), _points.end()};
}

}  // namespace vehicles
