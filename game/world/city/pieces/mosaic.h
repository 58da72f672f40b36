#pragma once
// A level surface made of rectangles in different paints. Painting cuts what lies below, so nothing overlaps and
// nothing can flicker; every rectangle takes in the corners of its neighbours, so there are no cracks either.

#include <functional>
#include <vector>

#include "engine/model/mesh_builder.h"
#include "game/world/city/city_data.h"

namespace world {

class Mosaic {
 public:
  static constexpr int kHole = -1;
  struct Tile {
    Area area;
    int paint;
  };

  Mosaic(Area area, int paint) : _area(area), _tiles{{area, paint}} {}
  // What lies outside is left out.
  void Paint(Area area, int paint);
  // Changes only what has the paint `onto`.
  void PaintOnto(Area area, int paint, int onto);
  // Cuts the tiles of this paint along the lines of a grid.
  void Divide(int paint, float step, const std::function<bool(const Area&)>& which);
  const std::vector<Tile>& Tiles() const { return _tiles; }

  // How a tile looks and lies; colour and surface go to the builder.
  struct Look {
    float height = 0;      // kUneven: its corners are asked for one by one
    Vec2 textureOrigin{};  // uv counts metres along x and z from here, or the other way round
    bool textureAlongX = false;
    bool hasTexture = false;
  };
  static constexpr float kUneven = -1e9f;
  using PaintTile = std::function<Look(engine::MeshBuilder&, const Tile&)>;
  using HeightAt = std::function<float(Vec2)>;
  // A line that runs across the uneven tiles of one paint: beyond it they have another one.
  struct Seam {
    int paint, beyond;
    std::function<float(Vec2)> distance;  // in metres, about; negative beyond it
  };
  void Build(engine::MeshBuilder& builder, const PaintTile& paint, const HeightAt& height = nullptr,
             const Seam* seam = nullptr) const;

 private:
  void Cut(Area area, int paint, const int* onto);
  Area _area;
  std::vector<Tile> _tiles;
};

}  // namespace world
