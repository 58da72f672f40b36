/*
 * Measures places along the line of a race. A section keeps its points beside the running distance
 * to each, and lookup, projection and copying find their stretch through that pair of lists. The
 * route makes one section of each leg, joins their points into one shared list, and is inside its
 * corridor as soon as one section says so.
 */
#include "game/minigames/races/tracks/race_route.h"

namespace minigames {

using engine::Clamp01;
using engine::Vec3;

namespace {

constexpr float kSamePoint = 0.01f, kNoLength = 0.0001f;

}  // namespace

// The distances start with 0, so that entry i belongs to point i. The direction comes from the
// last stretch longer than a centimetre, so a doubled final point does not spoil it.
RaceRoute::Section::Section(Path points) : _points(std::move(points)), _distances{0} {
  for (size_t i = 1; i < _points.size(); ++i) {
    const Vec3 stretch = _points[i] - _points[i - 1];
    _distances.push_back(_distances.back() + stretch.Length());
    if (stretch.Length() > kSamePoint) _approachDirection = stretch.Normalized();
  }
}

// The search leaves out the first and last entries, so the answer lies between 1 and the last
// index even for a distance off either end. With distances 0, 10 and 30, a distance of 10 gives 1,
// and both 12 and 50 give 2.
size_t RaceRoute::Section::GetPointIndex(float distance) const {
  return size_t(std::lower_bound(_distances.begin() + 1, _distances.end() - 1, distance) -
                _distances.begin());
}

Vec3 RaceRoute::Section::GetPosition(float distance) const {
  const size_t i = GetPointIndex(distance);
  const float length = _distances[i] - _distances[i - 1];
  return Vec3::Lerp(_points[i - 1], _points[i],
                    length > kNoLength ? (distance - _distances[i - 1]) / length : 0);
}

float RaceRoute::Section::Project(Vec3 position, float minimum, float maximum, float previous) const {
  const float low = std::clamp(minimum, 0.0f, Length()), high = std::clamp(maximum, low, Length());
  float best = low, bestSquare = INFINITY;
  for (size_t i = GetPointIndex(low); i < _points.size() && _distances[i - 1] <= high; ++i) {
    const float start = _distances[i - 1], length = _distances[i] - start;
    if (length <= kNoLength) continue;
    const Vec3 stretch = _points[i] - _points[i - 1], offset = position - _points[i - 1];
    // The share is held inside the window as well as the stretch: one that starts at 10 and is 20
    // long, with a window from 15 to 25, allows shares from 0.25 to 0.75.
    const float share = std::clamp(Vec3::Dot(offset, stretch) / (length * length),
                                   Clamp01((low - start) / length), Clamp01((high - start) / length));
    const float along = start + length * share, square = (offset - stretch * share).SqrLength();
    const bool isTie = std::fabs(square - bestSquare) <= ProjectionTolerance;
    if (isTie ? std::fabs(along - previous) < std::fabs(best - previous) : square < bestSquare)
      best = along, bestSquare = square;
  }
  // Still the lower bound if the window held nothing but stretches of almost no length.
  return best;
}

void RaceRoute::Section::AppendTo(Path& points, float start, float end) const {
  // Skips a point that repeats the last one in the list, so the gate shared by two sections
  // appears once.
  auto add = [&](Vec3 point) {
    if (points.empty() || Vec3::Distance(points.back(), point) > kSamePoint) points.push_back(point);
  };
  start = std::clamp(start, 0.0f, Length()), end = std::clamp(end, start, Length());
  add(GetPosition(start));
  for (size_t i = GetPointIndex(start); i < _points.size() && _distances[i] < end; ++i) add(_points[i]);
  add(GetPosition(end));
}

// Nothing on the section is further from its first point than its length, which is what the early
// exit relies on.
bool RaceRoute::Section::IsInsideCorridor(Vec3 position, float halfWidth, bool useAltitude) const {
  auto measured = [=](Vec3 way) { return useAltitude ? way : way.Flat(); };
  // Most sections of a route lie far away.
  if (measured(position - _points.front()).Length() > Length() + halfWidth) return false;
  for (size_t i = 1; i < _points.size(); ++i) {
    const Vec3 stretch = measured(_points[i] - _points[i - 1]), offset = measured(position - _points[i - 1]);
    const float square = stretch.SqrLength();
    // A stretch without measurable length, such as a vertical one when altitude is left out,
    // counts as its first point.
    const float share = square > ProjectionTolerance ? Clamp01(Vec3::Dot(offset, stretch) / square) : 0;
    if ((offset - stretch * share).SqrLength() <= halfWidth * halfWidth) return true;
  }
  return false;
}

RaceRoute::RaceRoute(const RaceTrackData& track, std::vector<Path> legs) : Track(track) {
  Path points;
  for (Path& leg : legs) {
    // The reference is used up before the next section is added, which may move the stored ones.
    const Section& section = Sections.emplace_back(std::move(leg));
    section.AppendTo(points, 0, section.Length());
  }
  Points = std::make_shared<const Path>(std::move(points));
}

bool RaceRoute::IsInsideCorridor(Vec3 position, float halfWidth, bool useAltitude) const {
  return std::ranges::any_of(Sections, [&](const Section& section) {
    return section.IsInsideCorridor(position, halfWidth, useAltitude);
  });
}

}  // namespace minigames
