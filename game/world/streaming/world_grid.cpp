/*
 * Does the flat box arithmetic behind the grid: growing a box, testing a point and measuring how
 * far it lies from a box.
 */
#include "game/world/streaming/world_grid.h"

namespace world {

using engine::Vec3;

void BoundsModel::Add(const BoundsModel& other) {
  if (!other.has) return;
  // Copying first keeps the zeros of an unset box from pulling the limits to the origin.
  if (!has) *this = other;
  min = {std::min(min.x, other.min.x), 0, std::min(min.z, other.min.z)};
  max = {std::max(max.x, other.max.x), 0, std::max(max.z, other.max.z)};
}

void WorldMap::SetData(int newColumns, int newRows, std::vector<SectionModel> newSections, bool packToScene) {
  columns = newColumns, rows = newRows;
  sections = std::move(newSections);
  isSceneMode = packToScene;
}

bool WorldGeometry::PointInBounds(const BoundsModel& bounds, Vec3 point) {
  return point.x >= bounds.min.x && point.x <= bounds.max.x && point.z >= bounds.min.z &&
         point.z <= bounds.max.z;
}

Vec3 WorldGeometry::ClosestPointInBounds(const BoundsModel& bounds, Vec3 point) {
  return {engine::Clamp(point.x, bounds.min.x, bounds.max.x), point.y,
          engine::Clamp(point.z, bounds.min.z, bounds.max.z)};
}

float WorldGeometry::SqrDistanceToBounds(const BoundsModel& bounds, Vec3 point) {
  // Zero inside the box. With x from 0 to 10, a point at x 13 and within the z range gives 9.
  return (ClosestPointInBounds(bounds, point) - point).SqrLength();
}

}  // namespace world
