#include "game/world/city/pieces/far_picture.h"

#include "engine/async/background.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/renderer.h"
#include "engine/scene/node.h"
#include "game/world/city/pieces/ground.h"
#include "game/world/models/colors.h"

namespace world {

using engine::MeshBuilder;
using engine::ModelRef;
using engine::Node;
using engine::Ref;
using engine::Task;

namespace {

constexpr float kSectionSize = 2 * CellGrid::kSize;
constexpr float kAwaited = 260, kShow = 900, kDrop = 1050;  // metres from a section's edge
constexpr int kAtOnce = 2;
constexpr size_t kCoarseTriangles = 30000;

void AddCoarseHouse(MeshBuilder& b, const PlacedBuilding& house) {
  const Area& a = house.area;
  float height = 1 + 3.2f * float(house.order.floors);
  Vec3 foot(a.x0, house.position.y, a.z0), east(a.Width(), 0, 0), north(0, 0, a.Depth()), up(0, height, 0);
  b.Paint(Rgb(house.order.wall), engine::Surface::FarWindows, int(house.order.seed & 127));
  b.Panel(foot, east, up, {0, 0, -1}), b.Panel(foot + north, east, up, {0, 0, 1});
  b.Panel(foot, north, up, {-1, 0, 0}), b.Panel(foot + east, north, up, {1, 0, 0});
  b.Paint(house.order.floors > 5 ? kRoofFlat : Rgb(house.order.roof));
  b.Panel(foot + up, east, north, Vec3::Up());
}

// One model for each area, in world places. The land comes first; the tallest houses get what triangles are left.
std::vector<ModelRef> MakeCoarseModels(const CityPlan& plan, const std::vector<Area>& areas) {
  std::vector<MeshBuilder> builders(areas.size());
  size_t triangles = 0;
  for (size_t i = 0; i < areas.size(); ++i) {
    AddCoarseGround(builders[i], plan, areas[i]);
    triangles += builders[i].Get().indices.size() / 3;
  }
  std::vector<const PlacedBuilding*> houses;
  for (const PlacedBuilding& building : plan.buildings) {
    if (building.order.floors > 1 && building.position.y < 5) houses.push_back(&building);
  }
  std::ranges::stable_sort(houses, {}, [](const PlacedBuilding* house) { return -house->order.floors; });
  constexpr size_t perHouse = 10;
  houses.resize(
      std::min(houses.size(), (kCoarseTriangles - std::min(triangles, kCoarseTriangles)) / perHouse));
  for (const PlacedBuilding* house : houses) {
    auto area = std::ranges::find_if(areas, [&](const Area& a) { return a.Contains(house->area.Center()); });
    if (area != areas.end()) AddCoarseHouse(builders[size_t(area - areas.begin())], *house);
  }
  std::vector<ModelRef> models;
  for (MeshBuilder& b : builders)
    models.push_back(b.Get().indices.empty() ? nullptr : engine::Model::Make({{b.Take(), 9000}}));
  return models;
}

Node& AddBatch(const char* name, Node& parent, Vec3 at, const FarCell& shapes, bool isShown) {
  Node& node = Node::Create(name, &parent);
  node.SetActive(false);
  node.SetPosition(at);
  auto& batch = node.AddComponent<engine::StaticBatch>();
  batch.Add(shapes.model, engine::ModelCopy(), false);
  for (const engine::LampGlow& glow : shapes.glows) batch.Add(glow);
  node.SetActive(isShown);
  return node;
}

}  // namespace

FarPicture::FarPicture(std::shared_ptr<const City> city, std::shared_ptr<ShapeStore> shapes)
    : _city(std::move(city)), _shapes(std::move(shapes)), _grid(_city->Bounds()), _cells(_grid.Count()) {
  const Area& map = _city->Bounds();
  for (float z = map.z0; z < map.z1; z += kSectionSize) {
    for (float x = map.x0; x < map.x1; x += kSectionSize)
      _sections.push_back({{x, z, x + kSectionSize, z + kSectionSize}});
  }
}

Task<> FarPicture::Prepare(Vec3 at) {
  _second = at;
  if (_coarse.IsEmpty()) _first = at, _coarse = MakeCoarse(Ref<FarPicture>(this));
  std::vector<Task<>> work{_coarse};
  for (size_t i = 0; i < _sections.size(); ++i) {
    Section& section = _sections[i];
    if (section.area.DistanceTo({at.x, at.z}) > kAwaited) continue;
    if (section.making.IsEmpty()) section.making = MakeSection(Ref<FarPicture>(this), i, true);
    work.push_back(section.making);
  }
  return engine::WhenAll(std::move(work));
}

Task<> FarPicture::MakeCoarse(Ref<FarPicture> self) {
  std::vector<Area> areas;
  for (const Section& section : self->_sections) areas.push_back(section.area);
  auto work = engine::OnWorker([city = self->_city, areas] { return MakeCoarseModels(city->Plan(), areas); });
  std::vector<ModelRef> models = co_await work;
  for (size_t i = 0; self && i < models.size(); ++i) {
    Section& section = self->_sections[i];
    if (models[i])
      section.coarse = AddBatch("Coarse", self->GetNode(), {}, {models[i], {}}, !section.picture);
  }
}

Task<> FarPicture::MakeSection(Ref<FarPicture> self, size_t index, bool isAwaited) {
  std::vector<size_t> cells = self->_grid.CellsIn(self->_sections[index].area);
  auto make = [city = self->_city, shapes = self->_shapes, grid = self->_grid, cells] {
    std::vector<FarCell> made;
    for (size_t cell : cells) made.push_back(MakeFarCell(*city, *shapes, grid.AreaOf(cell)));
    return made;
  };
  auto work = isAwaited ? engine::OnWorker(make) : engine::InBackground(make);
  std::vector<FarCell> made = co_await work;
  if (!self) co_return;
  Section& section = self->_sections[index];
  section.picture = Node::Create("Far", &self->GetNode());
  if (section.coarse) section.coarse->SetActive(false);
  for (size_t i = 0; i < cells.size(); ++i) {
    if (!made[i].model) continue;
    Cell& cell = self->_cells[cells[i]];
    cell.picture =
        AddBatch("Cell", *section.picture, MiddleOf(self->_grid.AreaOf(cells[i])), made[i], !cell.isDetailed);
  }
}

void FarPicture::SetDetailed(size_t index, bool isDetailed) {
  Cell& cell = _cells[index];
  cell.isDetailed = isDetailed;
  if (cell.picture) cell.picture->SetActive(!isDetailed);
}

float FarPicture::DistanceTo(const Section& section) const {
  return std::min(section.area.DistanceTo({_first.x, _first.z}),
                  section.area.DistanceTo({_second.x, _second.z}));
}

bool FarPicture::IsComplete() const {
  return std::ranges::all_of(_sections,
                             [&](const Section& s) { return s.making.IsDone() || DistanceTo(s) >= kShow; });
}

void FarPicture::OnUpdate() {
  if (_coarse.IsEmpty()) return;
  size_t nearest = _sections.size();
  float least = kShow;
  int underWay = 0;
  for (size_t i = 0; i < _sections.size(); ++i) {
    Section& section = _sections[i];
    float distance = DistanceTo(section);
    if (section.making.IsEmpty()) {
      if (distance < least) least = distance, nearest = i;
    } else if (!section.making.IsDone()) {
      ++underWay;
    } else if (distance > kDrop) {
      if (section.picture) section.picture->Destroy();
      if (section.coarse) section.coarse->SetActive(true);
      section.picture.Clear(), section.making = {};
    }
  }
  // Behind the loader the workers have time while the first picture is drawn, and no frame needs to be smooth.
  if (nearest < _sections.size() && (underWay < kAtOnce || engine::TheRenderer().isCovered)) {
    _sections[nearest].making = MakeSection(Ref<FarPicture>(this), nearest, false);
  }
}

}  // namespace world
