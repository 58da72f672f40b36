/*
 * Lays roads through given points and answers where their decks lie. A FreeRoad is complete once
 * constructed: LayLine has to run first, as the checks and At read the line, lengths and heights
 * it fills. The checks only report, and the deck is cut all the same. FreeRoads then enters the
 * deck's pieces in a grid, and its queries work on those pieces, not on the line.
 */
#include "game/world/city/free_roads.h"

#include <fmt/core.h>

#include "game/world/city/streets.h"
#include "game/world/city/terrain.h"

namespace world {

namespace {

// A road leaves its street by a short ramp over the kerb; metres from the street's middle.
constexpr float kRampFoot = 5, kRampTop = 7.9f, kLevelFrom = 26;
constexpr float kOverKerb = 0.19f, kOnLand = Terrain::kLevel + FreeRoad::kAboveLand;
constexpr float kFlare = 3, kPieceLength = 3;  // metres

}  // namespace

FreeRoad::FreeRoad(const RoadData& data, const Streets& streets, const Report& report)
    : _name(data.name), _isBridge(data.isBridge), _halfWidth(data.halfWidth) {
  auto complain = [&](std::string what) { report(fmt::format("road \"{}\": {}", _name, what)); };
  LayLine(data, complain);
  for (Vec2 end : {_line.front(), _line.back()}) {
    const Street* street = streets.Find(end);
    if (!street) complain("an end joins no street");
  }
  // Over 40 m, up to 2.8 m of height pass. A negative distance is reported even without a climb,
  // as on a road under 52 m, whose level ends overlap.
  for (size_t i = 1; i < _heights.size(); ++i) {
    Vec2 step = _heights[i] - _heights[i - 1];
    if (std::fabs(step.y) > step.x * kSteepest) {
      complain(fmt::format("{:.0f} m are too short for {:.1f} m of height", step.x, std::fabs(step.y)));
    }
  }
  float middle = Length() - 2 * kRampTop;
  // Rounded down, so that pieces are not cut shorter than needed: a road of 100 m has 84.2 m
  // between its ramp tops, hence 28 pieces of 3.007 m.
  int pieces = std::max(1, int(middle / kPieceLength));
  _deck.push_back(At(kRampFoot));
  for (int i = 0; i <= pieces; ++i) _deck.push_back(At(kRampTop + middle * float(i) / float(pieces)));
  _deck.push_back(At(Length() - kRampFoot));
}

// Straight from point to point, with an arc in every corner.
void FreeRoad::LayLine(const RoadData& data, const Report& report) {
  auto add = [this](Vec2 p) {
    _lengths.push_back(_line.empty() ? 0 : _lengths.back() + Vec2::Distance(_line.back(), p));
    _line.push_back(p);
  };
  const auto& points = data.points;
  add(points.front().at);
  _heights.push_back({kLevelFrom, kOnLand});
  for (size_t i = 1; i + 1 < points.size(); ++i) {
    Vec2 corner = points[i].at, in = (corner - points[i - 1].at).Normalized(),
         out = (points[i + 1].at - corner).Normalized();
    float turn = std::atan2(in.x * out.y - in.y * out.x, Vec2::Dot(in, out)), radius = points[i].radius;
    // The arc touches both straights this far from the corner: 20 m for a right angle with a
    // radius of 20.
    Vec2 start = corner - in * (radius * std::tan(std::fabs(turn) / 2));
    if (Vec2::Dot(start - _line.back(), in) < 0) report(fmt::format("the bend at point {} has no room", i));
    Vec2 spoke = Vec2(in.y, -in.x) * std::copysign(radius, turn);  // from the arc's centre to its start
    add(start);
    float begins = _lengths.back();
    // Steps of at most 1 m. A turn or radius of 0 gives none, so only the start is added and
    // nothing is divided by 0.
    int steps = int(std::ceil(std::fabs(turn) * radius));
    for (int k = 1; k <= steps; ++k) {
      float angle = turn * float(k) / float(steps), c = std::cos(angle), s = std::sin(angle);
      add(start - spoke + Vec2(spoke.x * c - spoke.y * s, spoke.x * s + spoke.y * c));
    }
    // The height holds halfway round the arc, since the line cuts the corner itself.
    if (points[i].height != kOnTheGround)
      _heights.push_back({(begins + _lengths.back()) / 2, points[i].height});
  }
  add(points.back().at);
  _heights.push_back({Length() - kLevelFrom, kOnLand});
}

Vec2 FreeRoad::PointAt(float along) const {
  // Leaving out the first and last length keeps next - 1 and next valid even for an along beyond
  // the road's ends.
  size_t next = size_t(std::upper_bound(_lengths.begin() + 1, _lengths.end() - 1, along) - _lengths.begin());
  return Vec2::Lerp(_line[next - 1], _line[next],
                    engine::InverseLerp(_lengths[next - 1], _lengths[next], along));
}

float FreeRoad::HeightAt(float along) const {
  auto given = [this](float at) {
    size_t next = 1;
    while (next + 1 < _heights.size() && _heights[next].x < at) ++next;
    Vec2 a = _heights[next - 1], b = _heights[next];
    return engine::Lerp(a.y, b.y, engine::InverseLerp(a.x, b.x, at));
  };
  constexpr int rounding = 10;  // metres to both sides over which a change of slope is spread
  float end = std::min(along, Length() - along), sum = 0;
  if (end <= kRampTop) return engine::Lerp(0, kOverKerb, engine::InverseLerp(kRampFoot, kRampTop, end));
  // Ends at 16 m, because from there the average below reaches past the first height at 26 m.
  if (end < kLevelFrom - rounding)
    return engine::Lerp(kOverKerb, kOnLand, engine::InverseLerp(kRampTop, kLevelFrom - rounding, end));
  // Averages 21 samples, a metre apart. Where level road meets a 7% climb, this lifts the deck by
  // 0.07 * 55 / 21 = 0.18 m.
  for (int i = -rounding; i <= rounding; ++i) sum += given(along + float(i));
  return sum / (2 * rounding + 1);
}

Station FreeRoad::At(float along) const {
  Vec2 p = PointAt(along);
  // Squared, so that the road widens gently at first: 9.5 m from an end, 0.5 adds 0.75 m to each
  // side.
  float flare = engine::InverseLerp(kMouth, kRampFoot, std::min(along, Length() - along));
  return {.at = {p.x, HeightAt(along), p.y},
          .way = (PointAt(along + 1) - PointAt(along - 1)).Normalized(),
          .along = along,
          .halfWidth = _halfWidth + kFlare * flare * flare};
}

void FreeRoads::Add(FreeRoad road) {
  _roads.push_back(std::move(road));
  for (size_t i = 0; i + 1 < _roads.back().Deck().size(); ++i) {
    // Indices, because _roads may move its roads as it grows. A Piece's pointers therefore hold
    // only until the next Add.
    _pieces.emplace_back(_roads.size() - 1, i);
    int index = int(_pieces.size()) - 1;
    Piece piece = PieceOf(index);
    // Grown to cover the deck around the middle, as DeckHeight looks only in the cell of its
    // point.
    _grid.Add(index, Area::Around(piece.Middle(), {}).Grown(piece.from->halfWidth + kPieceLength));
  }
}

FreeRoads::Piece FreeRoads::PieceOf(int index) const {
  auto [road, station] = _pieces[size_t(index)];
  return {&_roads[road], &_roads[road].Deck()[station], &_roads[road].Deck()[station + 1]};
}

std::vector<FreeRoads::Piece> FreeRoads::PiecesIn(const Area& area) const {
  std::vector<Piece> pieces;
  for (int index : _grid.Near(area)) {
    if (Piece piece = PieceOf(index); area.Contains(piece.Middle())) pieces.push_back(piece);
  }
  return pieces;
}

bool FreeRoads::Touches(const Area& area, float margin) const {
  return _grid.Any(area.Grown(margin), [&](int index) {
    Piece piece = PieceOf(index);
    return area.DistanceTo(piece.Middle()) < piece.from->halfWidth + margin;
  });
}

std::optional<float> FreeRoads::DeckHeight(Vec2 p) const {
  std::optional<float> height;
  _grid.Any(Area::Around(p, {}), [&](int index) {
    const Station &from = *PieceOf(index).from, &to = *PieceOf(index).to;
    // Neighbouring pieces share a station's cross-line, so they meet in bends without a gap. 1 m
    // past one and 2 m before the next gives t = 1/3.
    float past = Vec2::Dot(p - from.Flat(), from.way), before = Vec2::Dot(to.Flat() - p, to.way);
    if (past < 0 || before < 0) return false;
    float t = past / (past + before);
    if (Vec2::Distance(p, Vec2::Lerp(from.Flat(), to.Flat(), t)) > from.halfWidth) return false;
    height = engine::Lerp(from.at.y, to.at.y, t);
    return true;
  });
  return height;
}

}  // namespace world
