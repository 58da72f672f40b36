#include "game/testing/traps.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/physics/physics.h"

namespace game::test {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float kRadius = 0.34f, kCrouched = 1.1f;  // metres: his body, a little slimmer than it is
constexpr float kReach = 1.2f;                      // metres that a jump lifts him
constexpr float kSteep = 0.7f;                      // the normal's y of ground that he slides down
constexpr float kTop = 40;                          // metres: nothing above is looked at

struct Spot {
  float y = 0;
  int column = 0;
  bool reached = false, leaves = false;
};

class Ground {
 public:
  Ground(world::Area area, float sea, float step)
      : _area(area),
        _sea(sea),
        _step(step),
        _columns(int(area.Width() / step)),
        _rows(int(area.Depth() / step)) {
    _first.reserve(size_t(_columns * _rows) + 1);
    for (int i = 0; i < _columns * _rows; ++i) {
      _first.push_back(int(spots.size()));
      Stand(i);
    }
    _first.push_back(int(spots.size()));
  }

  Vec3 PlaceOf(const Spot& spot) const {
    return {_area.x0 + (float(spot.column % _columns) + 0.5f) * _step, spot.y,
            _area.z0 + (float(spot.column / _columns) + 0.5f) * _step};
  }
  int Nearest(Vec3 at) const {
    int column = int((at.z - _area.z0) / _step) * _columns + int((at.x - _area.x0) / _step);
    return _first[size_t(column)];
  }

  // Calls back for each spot beside this one.
  template <class Use>
  void ForNeighbours(int index, Use use) const {
    int x = spots[size_t(index)].column % _columns, z = spots[size_t(index)].column / _columns;
    const int sides[][2] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    for (auto& side : sides) {
      int u = x + side[0], v = z + side[1];
      if (u < 0 || v < 0 || u >= _columns || v >= _rows) continue;
      size_t column = size_t(v * _columns + u);
      for (int i = _first[column]; i < _first[column + 1]; ++i) use(i);
    }
  }

  bool CanGo(int from, int to) const {
    Vec3 a = PlaceOf(spots[size_t(from)]), b = PlaceOf(spots[size_t(to)]);
    if (b.y - a.y > kReach) return false;
    constexpr float kStep = 0.35f;
    if (std::fabs(b.y - a.y) < kStep) {
      Vec3 knee(0, kStep + kRadius, 0);
      if (IsFree(a + knee, b + knee)) return true;
    }
    // Over what lies between: by a step, or at the top of a jump.
    for (float lift : {0.35f, 0.8f, kReach}) {
      float y = std::max(a.y + lift, b.y + 0.05f) + kRadius;
      if (y > a.y + kReach + kRadius + 0.05f) return false;
      Vec3 start(a.x, y, a.z), end(b.x, y, b.z), low(0, kRadius, 0);
      if (IsFree(a + low, start) && IsFree(start, end) && IsFree(end, b + low)) return true;
    }
    return false;
  }

  std::vector<Spot> spots;

 private:
  static bool IsFree(Vec3 from, Vec3 to) {
    Vec3 way = to - from;
    return !engine::ThePhysics().SphereCast(from, kRadius * 0.8f, way.Normalized(), way.Length());
  }

  void Stand(int column) {
    engine::Physics& physics = engine::ThePhysics();
    Spot spot;
    spot.column = column;
    engine::Hit hit;
    Vec3 from = PlaceOf(spot) + Vec3::Up() * kTop;
    while (physics.Raycast(from, {0, -1, 0}, from.y - _sea, engine::kAllLayers, &hit)) {
      spot.y = hit.point.y;
      Vec3 foot = hit.point + Vec3::Up() * (kRadius + 0.3f),
           head = hit.point + Vec3::Up() * (kCrouched - kRadius);
      engine::Found found[1];
      if (hit.normal.y > kSteep &&
          physics.OverlapCapsule(foot, head, kRadius, engine::kAllLayers, found) == 0) {
        spots.push_back(spot);
      }
      from = hit.point - Vec3::Up() * 0.05f;
    }
  }

  world::Area _area;
  float _sea, _step;
  int _columns, _rows;
  std::vector<int> _first;  // spots of each column
};

}  // namespace

std::vector<Trap> FindTraps(world::Area area, Vec3 home, float sea, float step) {
  Ground ground(area, sea, step);
  auto& spots = ground.spots;
  int start = ground.Nearest(home);
  std::vector<int> open{start}, came(spots.size(), -1);
  spots[size_t(start)].reached = spots[size_t(start)].leaves = true;
  while (!open.empty()) {
    int at = open.back();
    open.pop_back();
    ground.ForNeighbours(at, [&](int next) {
      if (spots[size_t(next)].reached || !ground.CanGo(at, next)) return;
      spots[size_t(next)].reached = true;
      came[size_t(next)] = at;
      open.push_back(next);
    });
  }
  open = {start};
  while (!open.empty()) {
    int at = open.back();
    open.pop_back();
    ground.ForNeighbours(at, [&](int next) {
      if (spots[size_t(next)].leaves || !ground.CanGo(next, at)) return;
      spots[size_t(next)].leaves = true;
      open.push_back(next);
    });
  }
  std::vector<Trap> traps;
  for (size_t i = 0; i < spots.size(); ++i) {
    if (!spots[i].reached || spots[i].leaves) continue;
    Trap trap{ground.PlaceOf(spots[i]), 0, {}};
    open = {int(i)};
    spots[i].leaves = true;
    while (!open.empty()) {
      int at = open.back();
      open.pop_back();
      trap.size += step * step;
      int before = came[size_t(at)];
      if (before >= 0 && spots[size_t(before)].y > spots[size_t(at)].y + 0.3f)
        trap.from = ground.PlaceOf(spots[size_t(before)]);
      ground.ForNeighbours(at, [&](int next) {
        if (!spots[size_t(next)].reached || spots[size_t(next)].leaves) return;
        spots[size_t(next)].leaves = true;
        open.push_back(next);
      });
    }
    traps.push_back(trap);
  }
  std::sort(traps.begin(), traps.end(), [](const Trap& a, const Trap& b) { return a.size > b.size; });
  return traps;
}

}  // namespace game::test
