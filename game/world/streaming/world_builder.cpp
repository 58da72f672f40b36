#include "game/world/streaming/world_builder.h"

namespace world {

using engine::Vec3;

namespace {

PositionModel Square(Vec3 corner, float size) {
  return {corner + Vec3(size / 2, 0, size / 2), {true, corner + Vec3(size, 0, size), corner}};
}

// Which of so many steps an offset lies in; -1 for none.
int StepOf(float offset, float step, int count) {
  int index = std::max(0, int(std::ceil(offset / step)) - 1);
  return offset < 0 || index >= count ? -1 : index;
}

}  // namespace

WorldBuildResult WorldBuilder::Build(const std::vector<WorldItem>& items) const {
  const float sectionSize = _sizes.sectionSize, cellSize = _sizes.cellSize;
  BoundsModel all;
  for (const WorldItem& item : items) all.Add(item.bounds);
  WorldBuildResult result;
  result.columns = int(std::ceil((all.max.x - all.min.x) / sectionSize));
  result.rows = int(std::ceil((all.max.z - all.min.z) / sectionSize));

  const int side = int(std::ceil(sectionSize / cellSize));
  for (int i = 0; i < result.columns * result.rows; ++i) {
    Vec3 corner = all.min + Vec3(float(i / result.rows), 0, float(i % result.rows)) * sectionSize;
    SectionModel& section = result.sections.emplace_back();
    section.position = Square(corner, sectionSize);
    for (int k = 0; k < side * side; ++k) {
      CellModel& cell = section.cells.emplace_back();
      cell.position = Square(corner + Vec3(float(k / side), 0, float(k % side)) * cellSize, cellSize);
      cell.SetLoadBounds(cell.position.bounds);
    }
    result.items.emplace_back(section.cells.size());
  }

  for (size_t i = 0; i < items.size(); ++i) {
    Vec3 off = items[i].center - all.min;
    int column = StepOf(off.x, sectionSize, result.columns), row = StepOf(off.z, sectionSize, result.rows);
    if (column < 0 || row < 0) continue;
    size_t section = size_t(column * result.rows + row);
    off = items[i].center - result.sections[section].position.bounds.min;
    int x = StepOf(off.x, cellSize, side), z = StepOf(off.z, cellSize, side);
    if (x < 0 || z < 0) continue;
    result.items[section][size_t(x * side + z)].push_back(int(i));
    result.sections[section].cells[size_t(x * side + z)].loadBounds.Add(items[i].bounds);
  }
  return result;
}

}  // namespace world
