#pragma once
// The net of streets: where they meet, where their kerbs run, and what a point on the ground belongs to.

#include <functional>
#include <string>
#include <vector>

#include "game/world/city/grid_index.h"

namespace world {

struct Street {
  std::string name;
  bool alongX = false;  // else along z
  float line = 0;       // the other coordinate
  float from = 0, to = 0;
  float halfWidth = 8, pavement = 4;
  // The ground between the kerbs, or with so much more on each side.
  Area Road(float more = 0) const {
    float w = halfWidth + more;
    return alongX ? Area{from - w, line - w, to + w, line + w} : Area{line - w, from - w, line + w, to + w};
  }
};

enum Arm : uint8_t { kEast = 1, kNorth = 2, kWest = 4, kSouth = 8 };

// Where streets meet or turn.
struct Junction {
  Vec2 at;
  uint8_t arms = 0;  // which ways streets leave
  Vec2 half{8, 8};   // half the width of the street along z, and of the one along x
  int Count() const { return (arms & 1) + (arms >> 1 & 1) + (arms >> 2 & 1) + (arms >> 3 & 1); }
};

// A street between two junctions.
struct Stretch {
  int street = 0, from = 0, to = 0;  // indices; `from` is the western or southern junction
};

// A straight kerb stone; the road lies to the left of the way from `from` to `to`, seen from above.
struct Kerb {
  Vec2 from, to;
};

// A round street corner: the kerb turns about this centre, which lies on the pavement.
struct KerbCorner {
  Vec2 center;
  int quarter =
      0;  // the road lies towards: 0 south-west, 1 south-east, 2 north-east, 3 north-west of the centre
};

class Streets {
 public:
  using Report = std::function<void(std::string)>;
  Streets() = default;
  Streets(const std::vector<StreetData>& data, const Report& report);

  static constexpr float kCornerRadius = 4;  // metres
  static constexpr float kKerbWidth = 0.3f;
  static constexpr float kKerbHeight = 0.15f;

  // Where cars may park along both sides of a street.
  struct Bays {
    float first = 0;  // metres from the western or southern junction
    int count = 0;
    static constexpr float kLength = 6.2f,
                           kMiddle = 6.55f;  // metres; the middle lies so far from the centre line
  };
  Bays BaysOf(const Stretch& stretch) const;

  const std::vector<Street>& All() const { return _streets; }
  const std::vector<Junction>& Junctions() const { return _junctions; }
  const std::vector<Stretch>& Stretches() const { return _stretches; }
  const std::vector<Kerb>& Kerbs() const { return _kerbs; }
  const std::vector<KerbCorner>& Corners() const { return _corners; }

  // The street whose kerbs the point lies between (or with its pavements); null when there is none.
  const Street* Find(Vec2 p, bool withPavement = false) const;
  // Asphalt outside of the straight street, where a round kerb gives way.
  bool IsCutCorner(Vec2 p) const;
  bool Touches(Area area) const;  // the ground between kerbs
  // The ground between the house fronts around a point; sides without a street within `reach` end there.
  Area BlockAround(Vec2 p, float reach = 420) const;

 private:
  void FindJunctions(const Report& report);
  void PlaceKerbs();
  std::vector<Street> _streets;
  std::vector<Junction> _junctions;
  std::vector<Stretch> _stretches;
  std::vector<Kerb> _kerbs;
  std::vector<KerbCorner> _corners;
  GridIndex _streetGrid{100}, _cornerGrid{50};
};

}  // namespace world
