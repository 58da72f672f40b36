#pragma once
// What one stands on and bumps into. The solids of a cell are in the scene for as long as somebody holds them; they are
// made on worker threads.

#include <memory>
#include <span>
#include <vector>

#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "game/world/city/pieces/city_cell.h"

namespace world {

class CitySolids;

// Keeps some cells solid until it is gone.
class SolidsHold {
 public:
  SolidsHold() = default;
  SolidsHold(SolidsHold&& other) noexcept { *this = std::move(other); }
  SolidsHold& operator=(SolidsHold&& other) noexcept;
  ~SolidsHold();
  engine::Task<> Ready() const;  // ends when all of them stand

 private:
  friend class CitySolids;
  engine::Ref<CitySolids> _solids;
  std::vector<size_t> _cells;
};

class CitySolids : public engine::Component {
 public:
  CitySolids(std::shared_ptr<const City> city, std::shared_ptr<ShapeStore> shapes);

  [[nodiscard]] SolidsHold Hold(const Area& area);
  // All ground within this reach of a route, for those who drive far from the player.
  [[nodiscard]] SolidsHold HoldAlong(std::span<const Vec3> route, float reach);
  bool IsSolidAt(Vec3 at) const;
  // Of an area that is held and ready: the props that are not among the solids, because they can be moved.
  std::vector<const PlacedProp*> LoosePropsIn(const Area& area) const;

  void OnDestroyed() override;

 private:
  friend class SolidsHold;
  struct Cell {
    int holds = 0;
    engine::Task<> making;
    CellSolids made;
    engine::Ref<engine::Node> node;  // while it stands
  };
  SolidsHold HoldCells(std::vector<size_t> cells);
  void LetGo(size_t index);
  static engine::Task<> Make(engine::Ref<CitySolids> solids, size_t index);

  std::shared_ptr<const City> _city;
  std::shared_ptr<ShapeStore> _shapes;
  CellGrid _grid;
  std::vector<Cell> _cells;
};

}  // namespace world
