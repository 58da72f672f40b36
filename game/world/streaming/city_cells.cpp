#include "game/world/streaming/city_cells.h"

#include <fmt/core.h>

#include "game/world/city/pieces/city_view.h"
#include "game/world/city/pieces/prop_node.h"
#include "game/world/culling/culling_entity.h"
#include "game/world/streaming/world_builder.h"

namespace world {

using engine::Node;
using engine::Ref;

namespace {

WorldItem ItemOf(const Area& area) {
  return {MiddleOf(area), {true, {area.x1, 0, area.z1}, {area.x0, 0, area.z0}}};
}

// Keeps the ground for as long as the cell's node lives.
class CellGround : public engine::Component {
 public:
  explicit CellGround(SolidsHold hold) : hold(std::move(hold)) {}
  const SolidsHold hold;
};

engine::Task<> BuildCell(Ref<CityView> view, Area square, Ref<Node> root) {
  if (!view) throw engine::Cancelled();
  co_await root->AddComponent<CellGround>(view->Solids().Hold(square)).hold.Ready();
  if (!view || !root) throw engine::Cancelled();
  for (const PlacedProp* prop : view->Solids().LoosePropsIn(square)) {
    Pose pose{prop->position + Vec3(0, 0.01f, 0), Quat::Yaw(prop->yaw)};
    Node& loose = MakeProp(prop->order.kind, root.Get(), pose, {prop->order.variant, prop->order.color});
    CullingEntity::AddTo(loose, "culling/loose_props");
  }
}

}  // namespace

WorldMap MapOf(const City& city, const WorldSettings& settings) {
  // The ground is an item too. It fixes the grid's origin, whatever is built later.
  std::vector<WorldItem> items;
  const CellGrid grid(city.Bounds());
  for (size_t i = 0; i < grid.Count(); ++i) items.push_back(ItemOf(grid.AreaOf(i)));
  for (const PlacedBuilding& building : city.Plan().buildings)
    items.push_back(ItemOf(building.area.Clipped(city.Bounds())));

  WorldBuildResult built = WorldBuilder(settings.worldSize).Build(items);
  for (SectionModel& section : built.sections) {
    for (CellModel& cell : section.cells) {
      cell.label = fmt::format("{:.0f} {:.0f}", cell.position.center.x, cell.position.center.z);
      cell.reference = "Cell " + cell.label;
    }
  }
  WorldMap map;
  map.SetData(built.columns, built.rows, std::move(built.sections), settings.packToScene);
  return map;
}

CellContent CityCellContent(CityView& view) {
  return [view = Ref<CityView>(view)](const CellModel& cell, Ref<Node> root) {
    const BoundsModel& square = cell.position.bounds;
    return BuildCell(view, {square.min.x, square.min.z, square.max.x, square.max.z}, root);
  };
}

}  // namespace world
