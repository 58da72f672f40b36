/*
 * Keeps count of who needs each cell's colliders, makes them on a worker when the first holder
 * comes and removes them when the last one goes. A hold is the receipt for that count: it can be
 * moved but not copied, and gives its cells back when it dies.
 */
#include "game/world/city/pieces/city_solids.h"

#include <set>

#include "engine/physics/static_set.h"
#include "engine/scene/node.h"

namespace world {

using engine::Node;
using engine::Ref;
using engine::Task;

// The old cells end up in the other hold and are let go when that one dies.
SolidsHold& SolidsHold::operator=(SolidsHold&& other) noexcept {
  std::swap(_solids, other._solids);
  std::swap(_cells, other._cells);
  return *this;
}

SolidsHold::~SolidsHold() {
  if (!_solids) return;
  for (size_t index : _cells) _solids->LetGo(index);
}

Task<> SolidsHold::Ready() const {
  std::vector<Task<>> work;
  for (size_t index : _cells) work.push_back(_solids->_cells[index].making);
  return engine::WhenAll(std::move(work));
}

CitySolids::CitySolids(std::shared_ptr<const City> city, std::shared_ptr<ShapeStore> shapes)
    : _city(std::move(city)), _shapes(std::move(shapes)), _grid(_city->Bounds()), _cells(_grid.Count()) {}

SolidsHold CitySolids::Hold(const Area& area) { return HoldCells(_grid.CellsIn(area)); }

// Samples the route every 10 metres and adds that step to the reach, so no gap is left between
// samples. The last point is paired with itself and so still gets one sample.
SolidsHold CitySolids::HoldAlong(std::span<const Vec3> route, float reach) {
  constexpr float step = 10;  // metres
  // A set, since neighbouring samples find the same cells and each may be counted only once per
  // hold.
  std::set<size_t> cells;
  for (size_t i = 0; i < route.size(); ++i) {
    Vec3 from = route[i], to = route[std::min(i + 1, route.size() - 1)];
    for (float along = 0; along <= Vec3::Distance(from, to); along += step) {
      Vec3 at = Vec3::MoveTowards(from, to, along);
      for (size_t index : _grid.CellsIn(Area::Around({at.x, at.z}, {}).Grown(reach + step)))
        cells.insert(index);
    }
  }
  return HoldCells({cells.begin(), cells.end()});
}

SolidsHold CitySolids::HoldCells(std::vector<size_t> cells) {
  for (size_t index : cells) {
    Cell& cell = _cells[index];
    ++cell.holds;
    // A cell let go and held again while it is being made uses the work already under way.
    bool isUnderWay = !cell.making.IsEmpty() && !cell.making.IsDone();
    if (!cell.node && !isUnderWay) cell.making = Make(Ref<CitySolids>(this), index);
  }
  SolidsHold hold;
  hold._solids = this;
  hold._cells = std::move(cells);
  return hold;
}

Task<> CitySolids::Make(Ref<CitySolids> solids, size_t index) {
  auto work =
      engine::OnWorker([city = solids->_city, shapes = solids->_shapes, area = solids->_grid.AreaOf(index)] {
        return MakeSolids(*city, *shapes, area);
      });
  CellSolids made = co_await work;
  // Everything may have changed during the wait: the component can be gone, or nobody holds the
  // cell any more.
  if (!solids || solids->_cells[index].holds == 0) co_return;
  Cell& cell = solids->_cells[index];
  cell.made = std::move(made);
  cell.node = Node::Create("Block", &solids->GetNode());
  cell.node->SetPosition(MiddleOf(solids->_grid.AreaOf(index)));
  cell.node->layer = LayerOf(PartLayer::Ground);
  cell.made.colliders->node = cell.node;
  cell.made.colliders->Show();
}

void CitySolids::LetGo(size_t index) {
  Cell& cell = _cells[index];
  // Without colliders the cell is still being made; Make then finds no holders and drops its
  // result.
  if (--cell.holds > 0 || !cell.made.colliders) return;
  cell.made.colliders->Hide();
  if (cell.node) cell.node->Destroy();
  cell = {};
}

bool CitySolids::IsSolidAt(Vec3 at) const {
  std::vector<size_t> cells = _grid.CellsIn(Area::Around({at.x, at.z}, {0.1f, 0.1f}));
  // Also true when no cell overlaps the spot.
  return std::ranges::all_of(cells, [&](size_t index) { return _cells[index].node.IsAlive(); });
}

std::vector<const PlacedProp*> CitySolids::LoosePropsIn(const Area& area) const {
  std::vector<const PlacedProp*> props;
  for (size_t index : _grid.CellsIn(area)) {
    for (const PlacedProp* prop : _cells[index].made.loose) {
      // A cell can reach beyond the area, so each prop is tested by its own position.
      if (area.Contains({prop->position.x, prop->position.z})) props.push_back(prop);
    }
  }
  return props;
}

void CitySolids::OnDestroyed() {
  for (Cell& cell : _cells) cell.made = {};
}

}  // namespace world
