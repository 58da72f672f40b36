#pragma once
// The grid in which the world is loaded: sections, each a square block of cells. All of it is flat: only x and z count.

#include <string>
#include <vector>

#include "engine/math/vec.h"

namespace world {

struct BoundsModel {
  bool has = false;  // they are set
  engine::Vec3 max, min;
  void Add(const BoundsModel& other);
};

struct PositionModel {
  engine::Vec3 center;
  BoundsModel bounds;
};

struct CellModel {
  std::string reference;   // the key of its content
  PositionModel position;  // its square
  BoundsModel loadBounds;  // the square, widened to cover all that belongs to the cell
  std::string label;       // for error messages
  const BoundsModel& LoadBounds() const { return loadBounds.has ? loadBounds : position.bounds; }
  void SetLoadBounds(const BoundsModel& bounds) { loadBounds = bounds; }
};

struct SectionModel {
  PositionModel position;
  std::vector<CellModel> cells;  // column by column
};

struct WorldMap {
  int columns = 0, rows = 0;
  std::vector<SectionModel> sections;  // column * rows + row
  bool isSceneMode = false;            // each cell is a scene of its own, else an object
  void SetData(int newColumns, int newRows, std::vector<SectionModel> newSections, bool packToScene);
};

// Limits count as inside.
struct WorldGeometry {
  static bool PointInBounds(const BoundsModel& bounds, engine::Vec3 point);
  static engine::Vec3 ClosestPointInBounds(const BoundsModel& bounds,
                                           engine::Vec3 point);  // at the point's height
  static float SqrDistanceToBounds(const BoundsModel& bounds, engine::Vec3 point);
};

}  // namespace world
