#pragma once
// The city where it is not shown in full. Up to a kilometre from the focus each cell has a simple picture, made by
// sections in the background, nearest first. Beyond that stands a coarse model of coasts, hills and the tallest houses.

#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "game/world/city/pieces/city_cell.h"

namespace world {

class FarPicture : public engine::Component {
 public:
  FarPicture(std::shared_ptr<const City> city, std::shared_ptr<ShapeStore> shapes);

  // Ends when the coarse model stands, and the picture of what lies next to this place.
  engine::Task<> Prepare(Vec3 at);
  // Both count: where he is, and where he is expected.
  void SetFocus(Vec3 first, Vec3 second) { _first = first, _second = second; }
  void SetDetailed(size_t cell, bool isDetailed);  // its picture makes way
  bool IsComplete() const;

  void OnUpdate() override;

 private:
  struct Section {
    Area area;
    engine::Task<> making;  // empty while it is not wanted
    engine::Ref<engine::Node> picture, coarse;
  };
  struct Cell {
    engine::Ref<engine::Node> picture;
    bool isDetailed = false;
  };
  float DistanceTo(const Section& section) const;
  static engine::Task<> MakeCoarse(engine::Ref<FarPicture> self);
  static engine::Task<> MakeSection(engine::Ref<FarPicture> self, size_t index, bool isAwaited);

  std::shared_ptr<const City> _city;
  std::shared_ptr<ShapeStore> _shapes;
  CellGrid _grid;
  std::vector<Section> _sections;
  std::vector<Cell> _cells;
  engine::Task<> _coarse;
  Vec3 _first, _second;
};

}  // namespace world
