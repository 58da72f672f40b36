#include "game/wanted/police/police_ring.h"

#include <algorithm>
#include <array>
#include <limits>

#include "engine/engine.h"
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

}  // namespace

std::optional<std::vector<Vec3>> FindWayAround(const engine::Node& quarry, Vec3 from, bool hasStopped,
                                               const std::vector<Vec3>& colleagues) {
  const Ring ring(quarry);
  const int mine = ring.Nearest(from);
  const float away = ring.ToLocal(from).Length();
  std::array<bool, kPlaces> taken{};
  for (const Vec3& other : colleagues) {
    const int place = ring.Nearest(other);
    // Whoever is nearer keeps it.
    if (ring.IsAt(place, other, kHeld) && (place != mine || ring.ToLocal(other).Length() < away))
      taken[size_t(place)] = true;
  }
  const bool isMineFree = !taken[size_t(mine)];
  if (hasStopped && isMineFree && !Ring::IsBesideDoors(mine) && ring.IsAt(mine, from, kArrived))
    return std::vector<Vec3>();

  constexpr int kCrowded = 3;  // so many places it drives on rather than stop beside a colleague
  std::optional<std::vector<Vec3>> best;
  int least = std::numeric_limits<int>::max();
  for (int way : {1, -1}) {
    std::vector<Vec3> path;
    Vec3 last = from;
    for (int step = isMineFree ? 0 : 1; step < kPlaces; ++step) {
      const int place = Ring::Next(mine, way * step);
      if (taken[size_t(place)] || !CanDrive(last, ring.At(place))) break;
      path.push_back(last = ring.At(place));
      const int beside = taken[size_t(Ring::Next(place, 1))] + taken[size_t(Ring::Next(place, -1))];
      const int cost = step + kCrowded * beside;
      if (!Ring::IsBesideDoors(place) && cost < least) best = path, least = cost;
    }
  }
  return best;
}

}  // namespace wanted
