#include "game/wanted/police/police_ring.h"

#include <algorithm>
#include <array>
#include <limits>

#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/nav/navigation.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/spawn_volume.h"

namespace wanted {

using engine::Vec3;

namespace {

constexpr int kPlaces = 8;  // clockwise from right before its bonnet
// m farther out than a place: there it keeps others away, and there a car that has stopped stands well. From there its
// driver can arrest.
constexpr float kHeld = 6, kArrived = 2.3f;

// Places in the quarry's own space. Beside its doors nobody stops: there they only drive past.
class Ring {
 public:
  explicit Ring(const engine::Node& quarry) : _quarry(quarry) {
    constexpr float kGap = 3.9f, kAside = 3.4f;  // m from its ends and sides to the middle of the next car
    const auto volume = core::SpawnVolume::TryCreate(&quarry, {}, {}, 0);
    const Vec3 half = volume ? volume->Extents : Vec3(1, 1, 2.3f);
    const float x = half.x + kAside, z = half.z + kGap;
    _places = {Vec3(0, 0, z), {x, 0, z - 1},  {x, 0, 0},  {x, 0, 1 - z},
               {0, 0, -z},    {-x, 0, 1 - z}, {-x, 0, 0}, {-x, 0, z - 1}};
  }

  static int Next(int place, int way) { return (place + way + kPlaces) % kPlaces; }
  static bool IsBesideDoors(int place) { return place % 4 == 2; }
  Vec3 At(int place) const { return _quarry.ToWorld(_places[size_t(place)]); }
  Vec3 ToLocal(Vec3 point) const { return _quarry.ToLocal(point).Flat(); }

  int Nearest(Vec3 point) const {
    const Vec3 seen = ToLocal(point);
    auto angle = [&](const Vec3& place) { return Vec3::Angle(place, seen); };
    return int(std::ranges::min_element(_places, {}, angle) - _places.begin());
  }
  bool IsAt(int place, Vec3 point, float tolerance) const {
    return ToLocal(point).Length() < _places[size_t(place)].Length() + tolerance;
  }

 private:
  const engine::Node& _quarry;
  std::array<Vec3, kPlaces> _places;
};

bool CanDrive(Vec3 from, Vec3 to) {
  const engine::Navigation& ways = engine::TheNavigation();
  const int agent = ways.FindAgentType("Vehicle");
  return ways.FindNearest(to, 1, agent, engine::kAllAreas) &&
         !ways.Raycast(from, to, agent, engine::kAllAreas);
}

constexpr float kWidth = 2.4f;  // m between the middles of two cars that pass each other

// The first colleague in the way.
const Vec3* FindBlocker(Vec3 from, Vec3 to, const std::vector<Vec3>& colleagues) {
  const Vec3 way = (to - from).Flat();
  const Vec3* first = nullptr;
  for (const Vec3& other : colleagues) {
    const float share = Vec3::Dot(other - from, way) / std::max(way.SqrLength(), 1e-3f);
    if (share > 0 && engine::FlatDistance(other, from + way * std::min(share, 1.0f)) < kWidth &&
        (!first || Vec3::Distance(from, other) < Vec3::Distance(from, *first))) {
      first = &other;
    }
  }
  return first;
}

// Straight there, or past one colleague; empty when neither works.
std::vector<Vec3> FindLeg(Vec3 from, Vec3 to, const std::vector<Vec3>& colleagues) {
  constexpr float kAside = 3.5f;  // m
  const Vec3* blocker = FindBlocker(from, to, colleagues);
  if (!blocker) return CanDrive(from, to) ? std::vector{to} : std::vector<Vec3>();
  const Vec3 right = Vec3::Cross(Vec3::Up(), *blocker - from).Flat().Normalized();
  for (float side : {1.0f, -1.0f}) {
    const Vec3 beside = *blocker + right * (Vec3::Dot(to - *blocker, right) < 0 ? -side : side) * kAside;
    if (!FindBlocker(from, beside, colleagues) && !FindBlocker(beside, to, colleagues) &&
        CanDrive(from, beside) && CanDrive(beside, to)) {
      return {beside, to};
    }
  }
  return {};
}

// Round the quarry either way, to a place with some room beside it.
std::optional<std::vector<Vec3>> FindPlace(const Ring& ring, Vec3 from, int nearest,
                                           const std::array<bool, kPlaces>& taken,
                                           const std::vector<Vec3>& colleagues) {
  constexpr int kCrowded = 3;  // so many places it drives on rather than stop beside a colleague
  std::optional<std::vector<Vec3>> best;
  int least = std::numeric_limits<int>::max();
  for (int way : {1, -1}) {
    std::vector<Vec3> path;
    for (int step = taken[size_t(nearest)] ? 1 : 0; step < kPlaces; ++step) {
      const int place = Ring::Next(nearest, way * step);
      if (taken[size_t(place)]) break;
      const std::vector<Vec3> leg = FindLeg(path.empty() ? from : path.back(), ring.At(place), colleagues);
      if (leg.empty()) break;
      path.insert(path.end(), leg.begin(), leg.end());
      const int beside = taken[size_t(Ring::Next(place, 1))] + taken[size_t(Ring::Next(place, -1))];
      const int cost = step + kCrowded * beside;
      if (!Ring::IsBesideDoors(place) && cost < least) best = path, least = cost;
    }
  }
  return best;
}

}  // namespace

std::optional<std::vector<Vec3>> FindWayAround(const engine::Node& quarry, Vec3 from, bool hasStopped,
                                               const std::vector<Vec3>& colleagues) {
  const Ring ring(quarry);
  const int mine = ring.Nearest(from);
  const float away = ring.ToLocal(from).Length();
  std::array<bool, kPlaces> taken{};
  std::vector<Vec3> before;  // him
  for (const Vec3& other : colleagues) {
    if (ring.ToLocal(other).Length() < away) before.push_back(other);
    const int place = ring.Nearest(other);
    // Whoever is nearer keeps it.
    if (ring.IsAt(place, other, kHeld) && (place != mine || ring.ToLocal(other).Length() < away))
      taken[size_t(place)] = true;
  }
  const bool isMineFree = !taken[size_t(mine)];
  if (hasStopped && isMineFree && !Ring::IsBesideDoors(mine) && ring.IsAt(mine, from, kArrived))
    return std::vector<Vec3>();

  if (auto way = FindPlace(ring, from, mine, taken, before)) return way;
  if (auto way = FindPlace(ring, from, mine, taken, {})) return way;  // he waits until they have moved on
  return hasStopped ? std::optional(std::vector<Vec3>()) : std::nullopt;
}

}  // namespace wanted
