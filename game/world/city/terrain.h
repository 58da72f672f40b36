#pragma once
// The height of the natural ground anywhere on the map: land, beaches, hills and the sea bed.

#include <vector>

#include "game/world/city/grid_index.h"

namespace world {

class Terrain {
 public:
  explicit Terrain(const LandData& land);

  // Hills keep away from these.
  void KeepFlat(Area area) { _flat.push_back(area); }

  // The land is cut and filled so that it lies level with this line for `verge` metres to both sides.
  void Follow(const std::vector<Vec3>& line, float verge);

  // For a grid of points so many metres apart the cuts are wider, or the land would poke through the roads.
  float Height(Vec2 p, float coarseness = 0) const { return Height(p, Find(p), coarseness); }
  Cover CoverAt(Vec2 p) const { return CoverAt(Find(p)); }
  // How much bare rock shows through it, 0 to 1; the slope is height over distance.
  static float RockShare(float height, float slope);
  // Too steep to stand on: who slides down there would be caught behind whatever grew on it.
  bool IsSteep(Vec2 p) const;
  // No hill reaches so near.
  bool IsLevelAround(Vec2 p, float reach) const;
  // Metres inland from the nearest coast; negative at sea.
  float Inland(Vec2 p) const { return Find(p).inland; }
  const LandData& Land() const { return _land; }

  // Land that is not built on lies here.
  static constexpr float kLevel = 0.15f;

  // Finding the shore is the dear part of every question: who has several about one point finds it once.
  struct Shore {
    float inland = -1e9f;
    float beach = 14, top = kLevel;  // of the shore nearby
    int island = 0;

    float BeyondBeach() const { return inland - beach - 1; }  // metres; negative on the sand
  };
  Shore Find(Vec2 p) const;
  float Height(Vec2 p, const Shore& shore, float coarseness = 0) const;
  Cover CoverAt(const Shore& shore) const;
  Cover GroundAt(const Shore& shore) const;  // of the land behind the beach

 private:
  struct Edge {
    Vec2 from, to;
    float beach, top;
  };
  struct Coast {  // of one island
    Area box;
    std::vector<Edge> edges;
  };
  struct Bed {  // of a road
    Vec3 from, to;
    float verge;
  };
  float NaturalHeight(Vec2 p, const Shore& shore) const;

  LandData _land;
  std::vector<Coast> _coasts;
  std::vector<Area> _flat;
  std::vector<Bed> _beds;
  GridIndex _bedGrid{25};
};

}  // namespace world
