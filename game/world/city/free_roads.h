#pragma once
// Roads that run along points with heights, from one street to another: the pass and the bridges.

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/world/city/grid_index.h"

namespace world {

class Streets;

// A place on a road's centre line.
struct Station {
  Vec3 at;
  Vec2 way;         // level, of length 1
  float along = 0;  // metres from the road's beginning
  float halfWidth = 0;
  Vec2 Flat() const { return {at.x, at.z}; }
  // So far to the right, and above the deck.
  Vec3 Beside(float right, float up = 0) const { return at + Vec3(way.y * right, up, -way.x * right); }
};

class FreeRoad {
 public:
  using Report = std::function<void(std::string)>;
  FreeRoad(const RoadData& data, const Streets& streets, const Report& report);

  static constexpr float kSteepest = 0.07f;  // what traffic can climb
  static constexpr float kAboveLand = 0.3f;  // metres that the deck lies higher than the land under it
  static constexpr float kMouth =
      14;  // metres from a street's middle in which the road widens and has no rails

  const std::string& Name() const { return _name; }
  bool IsBridge() const { return _isBridge; }
  float Length() const { return _lengths.back(); }
  Station At(float along) const;
  // Where its deck is cut into pieces, about 3 m apart.
  const std::vector<Station>& Deck() const { return _deck; }
  float FromEnds(const Station& station) const { return std::min(station.along, Length() - station.along); }

 private:
  void LayLine(const RoadData& data, const Report& report);
  Vec2 PointAt(float along) const;
  float HeightAt(float along) const;

  std::string _name;
  bool _isBridge;
  float _halfWidth;
  std::vector<Vec2> _line;
  std::vector<float> _lengths;  // up to each point of the line
  std::vector<Vec2> _heights;   // metres along, and the height there
  std::vector<Station> _deck;
};

class FreeRoads {
 public:
  // From one station of a road's deck to the next.
  struct Piece {
    const FreeRoad* road;
    const Station *from, *to;
    Vec2 Middle() const { return (from->Flat() + to->Flat()) / 2; }
  };

  void Add(FreeRoad road);
  const std::vector<FreeRoad>& All() const { return _roads; }
  // Those whose middle lies in the area, so that each belongs to one cell.
  std::vector<Piece> PiecesIn(const Area& area) const;
  // The deck comes nearer to the area than the margin.
  bool Touches(const Area& area, float margin) const;
  std::optional<float> DeckHeight(Vec2 p) const;

 private:
  Piece PieceOf(int index) const;
  std::vector<FreeRoad> _roads;
  std::vector<std::pair<size_t, size_t>> _pieces;  // road and station
  GridIndex _grid{50};
};

}  // namespace world
