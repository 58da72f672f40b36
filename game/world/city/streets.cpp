/*
 * Builds a connected net from straight street descriptions in the constructor and then answers
 * questions about points and areas from it. The build order is fixed: streets, then junctions and
 * the stretches between them, then kerbs and corners, which read both. The parts refer to each
 * other by index into the member vectors, so these must not be reordered afterwards. The y of a
 * Vec2 holds the world's z here.
 */
#include "game/world/city/streets.h"

#include <fmt/core.h>

namespace world {

Streets::Streets(const std::vector<StreetData>& data, const Report& report) {
  for (const StreetData& d : data) {
    Street street{d.name, d.from.y == d.to.y, 0, 0, 0, d.halfWidth, d.pavement};
    if (d.from == d.to || (d.from.x != d.to.x && d.from.y != d.to.y)) {
      report(fmt::format("street \"{}\": it must run straight along x or z", d.name));
      continue;
    }
    float a = street.alongX ? d.from.x : d.from.y, b = street.alongX ? d.to.x : d.to.y;
    street.line = street.alongX ? d.from.y : d.from.x;
    street.from = std::min(a, b), street.to = std::max(a, b);
    // The index is the place the street is about to take, so this comes before the push. The area
    // includes the pavement, so that one grid serves Find with and without it.
    _streetGrid.Add(int(_streets.size()), street.Road(street.pavement));
    _streets.push_back(street);
  }
  FindJunctions(report);
  PlaceKerbs();
  for (size_t i = 0; i < _corners.size(); ++i) {
    _cornerGrid.Add(int(i), Area::Around(_corners[i].center, {}).Grown(kCornerRadius));
  }
}

void Streets::FindJunctions(const Report& report) {
  std::vector<std::vector<int>> on(_streets.size());  // junctions of each street
  for (size_t i = 0; i < _streets.size(); ++i) {
    for (size_t k = 0; k < _streets.size(); ++k) {
      const Street &x = _streets[i], &z = _streets[k];
      if (!x.alongX || z.alongX) continue;
      if (z.line < x.from || z.line > x.to || x.line < z.from || x.line > z.to) continue;
      Junction junction{{z.line, x.line}, 0, {z.halfWidth, x.halfWidth}};
      // An arm exists where a street goes on past the meeting point. If a street along x runs from
      // 0 to 100 and one along z starts at its east end and leads north, the arms are west and
      // north: a bend.
      if (z.line < x.to) junction.arms |= kEast;
      if (z.line > x.from) junction.arms |= kWest;
      if (x.line < z.to) junction.arms |= kNorth;
      if (x.line > z.from) junction.arms |= kSouth;
      // Two streets that follow one another on a line meet in one junction.
      auto same =
          std::find_if(_junctions.begin(), _junctions.end(), [&](auto& j) { return j.at == junction.at; });
      if (same == _junctions.end()) {
        same = _junctions.insert(_junctions.end(), junction);
      } else {
        same->arms |= junction.arms;
      }
      int index = int(same - _junctions.begin());
      on[i].push_back(index), on[k].push_back(index);
    }
  }
  for (size_t i = 0; i < _streets.size(); ++i) {
    const Street& street = _streets[i];
    auto place = [&](int j) {
      return street.alongX ? _junctions[size_t(j)].at.x : _junctions[size_t(j)].at.y;
    };
    // A cross street lists a junction twice when two streets in line share it. Sorting makes the
    // equal indices neighbours, which unique needs.
    std::sort(on[i].begin(), on[i].end(), [&](int a, int b) { return place(a) < place(b); });
    on[i].erase(std::unique(on[i].begin(), on[i].end()), on[i].end());
    if (on[i].empty() || place(on[i].front()) != street.from || place(on[i].back()) != street.to) {
      report(fmt::format("street \"{}\": an end joins no other street", street.name));
    }
    for (size_t k = 1; k < on[i].size(); ++k) _stretches.push_back({int(i), on[i][k - 1], on[i][k]});
  }
}

void Streets::PlaceKerbs() {
  constexpr float r = kCornerRadius;
  for (const Junction& j : _junctions) {
    bool e = j.arms & kEast, n = j.arms & kNorth, w = j.arms & kWest, s = j.arms & kSouth;
    Vec2 c = j.at, h = j.half;
    // A round corner fills the gap between two neighbouring arms. With half widths of 8 and radius
    // 4, the north-east centre lies 12 east and 12 north of the junction.
    if (n && e) _corners.push_back({c + Vec2(h.x + r, h.y + r), 0});
    if (n && w) _corners.push_back({c + Vec2(-h.x - r, h.y + r), 1});
    if (s && w) _corners.push_back({c + Vec2(-h.x - r, -h.y - r), 2});
    if (s && e) _corners.push_back({c + Vec2(h.x + r, -h.y - r), 3});
    // The closed sides.
    if (!e) _kerbs.push_back({c + Vec2(h.x, -h.y), c + h});
    if (!n) _kerbs.push_back({c + h, c + Vec2(-h.x, h.y)});
    if (!w) _kerbs.push_back({c + Vec2(-h.x, h.y), c - h});
    if (!s) _kerbs.push_back({c - h, c + Vec2(h.x, -h.y)});
  }
  for (const Stretch& stretch : _stretches) {
    const Street& street = _streets[size_t(stretch.street)];
    const Junction &a = _junctions[size_t(stretch.from)], &b = _junctions[size_t(stretch.to)];
    float half = street.halfWidth;
    // Where the straight kerb begins depends on whether the corner there is round.
    if (street.alongX) {
      // The straight kerb gives up one radius where a side street leaves. With junctions at x = 0
      // and 100, half widths of 8 and arms to the north at both, the north kerb runs from 88 back
      // to 12.
      auto end = [&](const Junction& j, Arm side) { return j.half.x + (j.arms & side ? r : 0); };
      float z = street.line;
      _kerbs.push_back({{b.at.x - end(b, kNorth), z + half}, {a.at.x + end(a, kNorth), z + half}});
      _kerbs.push_back({{a.at.x + end(a, kSouth), z - half}, {b.at.x - end(b, kSouth), z - half}});
    } else {
      auto end = [&](const Junction& j, Arm side) { return j.half.y + (j.arms & side ? r : 0); };
      float x = street.line;
      _kerbs.push_back({{x + half, a.at.y + end(a, kEast)}, {x + half, b.at.y - end(b, kEast)}});
      _kerbs.push_back({{x - half, b.at.y - end(b, kWest)}, {x - half, a.at.y + end(a, kWest)}});
    }
  }
}

Streets::Bays Streets::BaysOf(const Stretch& stretch) const {
  const Street& street = _streets[size_t(stretch.street)];
  const Junction &a = _junctions[size_t(stretch.from)], &b = _junctions[size_t(stretch.to)];
  // Crossings and stop lines stay clear.
  auto reach = [&](const Junction& j) {
    return (street.alongX ? j.half.x : j.half.y) + (j.Count() > 2 ? 11.0f : 5.0f);
  };
  float from = reach(a), to = Vec2::Distance(a.at, b.at) - reach(b);
  // Only whole bays count, and the rest is shared between both ends. For 100 m between a crossing
  // and a bend, each with half width 8, the free part is 19 to 87: ten bays, the first starting at
  // 22. A stretch that is too short gets none.
  int count = std::max(0, int((to - from) / Bays::kLength));
  return {(from + to - float(count) * Bays::kLength) / 2, count};
}

const Street* Streets::Find(Vec2 p, bool withPavement) const {
  const Street* found = nullptr;
  _streetGrid.Any(Area::Around(p, {}), [&](int index) {
    const Street& street = _streets[size_t(index)];
    // The grid only proposes candidates, so the exact area is tested here. The result points into
    // _streets and lives no longer than this object.
    if (street.Road(withPavement ? street.pavement : 0).Contains(p)) found = &street;
    return found != nullptr;
  });
  return found;
}

bool Streets::IsCutCorner(Vec2 p) const {
  return _cornerGrid.Any(Area::Around(p, {}), [&](int index) {
    const KerbCorner& corner = _corners[size_t(index)];
    Vec2 off = p - corner.center;
    // Points from the centre towards the road, so that x and z below are positive in the corner's
    // own quarter. With quarter 0 and an offset of (-3.5, -3.5), both are 3.5 and the length is
    // about 4.95, beyond the radius of 4: asphalt. An offset of (-2, -2) is still pavement.
    Vec2 out =
        Vec2(corner.quarter == 0 || corner.quarter == 3 ? -1.0f : 1.0f, corner.quarter < 2 ? -1.0f : 1.0f);
    float x = off.x * out.x, z = off.y * out.y;
    return x >= 0 && x <= kCornerRadius && z >= 0 && z <= kCornerRadius && off.Length() > kCornerRadius;
  });
}

bool Streets::Touches(Area area) const {
  for (const Street& street : _streets) {
    if (street.Road().Overlaps(area)) return true;
  }
  return false;
}

Area Streets::BlockAround(Vec2 p, float reach) const {
  Area block{p.x - reach, p.y - reach, p.x + reach, p.y + reach};
  for (const Street& street : _streets) {
    float front = street.halfWidth + street.pavement;
    float along = street.alongX ? p.x : p.y;
    // A street that does not pass beside the point cannot bound its block. The others pull in the
    // side they lie on: with p.y = 0, a street along x at 50 with half width 8 and pavement 4 puts
    // z1 at 38.
    if (along < street.from || along > street.to) continue;
    if (street.alongX) {
      if (street.line > p.y) {
        block.z1 = std::min(block.z1, street.line - front);
      } else {
        block.z0 = std::max(block.z0, street.line + front);
      }
    } else if (street.line > p.x) {
      block.x1 = std::min(block.x1, street.line - front);
    } else {
      block.x0 = std::max(block.x0, street.line + front);
    }
  }
  return block;
}

}  // namespace world
