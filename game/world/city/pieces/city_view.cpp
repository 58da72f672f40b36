#include "game/world/city/pieces/city_view.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/nav/nav_surface.h"
#include "engine/physics/static_set.h"
#include "engine/render/sea.h"
#include "engine/render/static_batch.h"
#include "game/core/base/tags_layers.h"
#include "game/world/city/pieces/city_navigation.h"
#include "game/world/city/pieces/ferris_wheel.h"
#include "game/world/city/pieces/prop_node.h"
#include "game/world/models/gulls.h"

namespace world {

using engine::Node;
using engine::Ref;
using engine::Surface;
using engine::Task;

namespace {

// Pieces closer than kShow are shown in full; they go again beyond kHide. Metres from their edge.
constexpr float kShow = 170, kHide = 240;
constexpr float kKeepPrepared = 20;  // seconds
constexpr int kAtOnce = 3;           // pieces made at the same time while somebody plays

float DistanceTo(const Area& area, Vec3 p) {
  Vec2 off(std::max({area.x0 - p.x, 0.0f, p.x - area.x1}), std::max({area.z0 - p.z, 0.0f, p.z - area.z1}));
  return off.Length();
}

// Hills and towers beyond the map.
Mesh MakeHorizon(const LandData& land) {
  engine::MeshBuilder b(11);
  const uint32_t walls[] = {0xF2E3C6, 0xE8C9A0, 0xA9C4DA, 0xE6B8B0, 0xCFC7E0};
  for (const HorizonData& far : land.horizon) {
    Vec3 size = far.size;
    bool alongX = size.x > size.z;
    float length = std::max(size.x, size.z);
    int lumps = std::max(2, int(length / 120));
    for (int i = 0; i < lumps; ++i) {
      float t = (float(i) + 0.5f) / float(lumps) - 0.5f, rise = 1 - 2.4f * t * t;
      Vec3 at(far.at.x + (alongX ? t * length : 0), -10, far.at.y + (alongX ? 0 : t * length));
      b.Paint(i % 3 == 1 ? 0x7FAF62 : 0x6FA868, Surface::Leaf);
      b.Blob(
          at,
          {length / float(lumps) * 1.1f, size.y * rise * b.random.Range(0.7f, 1.1f), length / float(lumps)},
          2, 0.12f, 0.6f);
    }
    for (int i = 0; i < far.towers; ++i) {
      float t = b.random.Range(-0.42f, 0.42f),
            height = b.random.Range(20.0f, 60.0f) + (i % 7 == 3 ? 50.0f : 0.0f);
      // On the side that faces the map.
      Vec2 in = (Vec2(300, -700) - far.at).Normalized() * (length / float(lumps) * 0.8f);
      b.Paint(walls[i % 5], Surface::FarWindows, b.random.Range(0, 255));
      b.Box({far.at.x + in.x + (alongX ? t * length : 0), height / 2 - 2,
             far.at.y + in.y + (alongX ? 0 : t * length)},
            {b.random.Range(16.0f, 30.0f), height, 20}, 0);
    }
  }
  return b.Take();
}

}  // namespace

struct CityView::Cell {
  enum class State { Far, Loading, Near };
  Area area;
  State state = State::Far;
  bool wanted = false;
  Ref<Node> far, near;
  std::shared_ptr<engine::StaticSet> colliders, waterWalls;
  std::vector<ShapeRef> shapes;
};

CityView::CityView(std::shared_ptr<const City> city)
    : _city(std::move(city)), _shapes(std::make_shared<ShapeStore>()) {
  MakeSlots();
}
CityView::~CityView() = default;

void CityView::MakeSlots() {
  const Area& bounds = _city->Bounds();
  for (float z = bounds.z0; z < bounds.z1; z += CityCell::kSize) {
    for (float x = bounds.x0; x < bounds.x1; x += CityCell::kSize) {
      auto cell = std::make_unique<Cell>();
      cell->area = {x, z, x + CityCell::kSize, z + CityCell::kSize};
      _cells.push_back(std::move(cell));
    }
  }
}

Task<> CityView::Prepare(Vec3 at, City::Progress progress) {
  Ref<CityView> self(this);
  std::vector<Task<>> work;
  if (!_hasSurroundings) {
    _hasSurroundings = true;
    _ways = AddNavigation(GetNode(), _city, _shapes);
    work.push_back(LoadSurroundings(self));
    constexpr size_t share = 45;
    for (size_t i = 0; i < _cells.size(); i += share)
      work.push_back(LoadFar(self, i, std::min(_cells.size(), i + share)));
  }
  work.push_back(_ways->Prepare(at, 30));
  if (!_focus) _middle = at;
  _hasPlace = true;
  _prepared = at;
  _preparedUntil = engine::TheClock().UnscaledTime() + kKeepPrepared;
  for (size_t i = 0; i < _cells.size(); ++i) {
    Cell& cell = *_cells[i];
    cell.wanted = DistanceTo(cell) < kShow;
    if (cell.wanted && cell.state == Cell::State::Far) work.push_back(LoadNear(self, i));
  }
  for (size_t i = 0; i < work.size(); ++i) {
    co_await work[i];
    if (progress) progress(float(i + 1) / float(work.size()));
  }
  // Pieces that were under way before; a later call may have taken over.
  // The place stays wanted for as long as somebody waits for it, however slow the machine is.
  while (self && self->_prepared == at && !self->IsReadyAt(at)) {
    self->_preparedUntil = engine::TheClock().UnscaledTime() + kKeepPrepared;
    co_await engine::NextFrame();
  }
}

bool CityView::IsReadyAt(Vec3 at) const {
  for (const auto& cell : _cells) {
    if (cell->state != Cell::State::Near && world::DistanceTo(cell->area, at) < 60) return false;
  }
  return true;
}

// The sea and what lies beyond the map.
Task<> CityView::LoadSurroundings(Ref<CityView> view) {
  struct Made {
    engine::ModelRef horizon;
    engine::CoastMap coast;
  };
  const LandData& land = view->_city->Plan().terrain.Land();
  auto work = engine::OnWorker([city = view->_city, &land] {
    std::vector<std::vector<Vec2>> islands;
    for (const IslandData& island : land.islands) {
      auto& outline = islands.emplace_back();
      for (const CoastCorner& corner : island.coast) outline.push_back(corner.at);
    }
    const Area& a = land.bounds;
    return Made{engine::Model::Make({{MakeHorizon(land), 9000}}),
                engine::CoastMap::FromIslands(islands, {a.x0, a.z0, a.Width(), a.Depth()})};
  });
  Made made = co_await work;
  if (!view) co_return;
  Node& horizon = Node::Create("Horizon", &view->GetNode());
  horizon.SetActive(false);
  horizon.AddComponent<engine::StaticBatch>().Add(made.horizon, engine::ModelCopy(), false);
  horizon.SetActive(true);
  for (const PlacedBuilding& building : view->_city->Plan().buildings) {
    if (building.order.kind != "FerrisWheel") continue;
    Node& wheel = Node::Create("Ferris wheel", &view->GetNode());
    wheel.SetPose(building.position, Quat::Yaw(building.yaw));
    wheel.AddComponent<FerrisWheel>();
  }
  for (const PromenadeData& promenade : view->_city->Plan().promenades) {
    const Area& a = promenade.area;
    constexpr float metresEach = 28;
    Node::Create("Gulls", &view->GetNode())
        .AddComponent<Gulls>(Vec3(a.x0 - 20, 13, a.z0), Vec3(a.x0 - 20, 13, a.z1),
                             int(a.Depth() / metresEach));
  }
  Node& sea = Node::Create("Sea", &view->GetNode());
  sea.SetPosition({0, land.seaSurface, 0});
  sea.AddComponent<engine::Sea>(std::move(made.coast));
}

Task<> CityView::LoadFar(Ref<CityView> view, size_t from, size_t to) {
  std::vector<Area> areas;
  for (size_t i = from; i < to; ++i) areas.push_back(view->_cells[i]->area);
  auto city = view->_city;
  auto shapes = view->_shapes;
  auto work = engine::OnWorker([city, shapes, areas] {
    std::vector<FarCell> made;
    for (const Area& area : areas) made.push_back(MakeFarCell(*city, *shapes, area));
    return made;
  });
  std::vector<FarCell> made = co_await work;
  if (!view) co_return;
  for (size_t i = 0; i < made.size(); ++i) {
    if (!made[i].model) continue;
    Cell& cell = *view->_cells[from + i];
    Node& node = Node::Create("Far", &view->GetNode());
    node.SetActive(false);
    node.SetPosition(MiddleOf(cell.area));
    auto& batch = node.AddComponent<engine::StaticBatch>();
    batch.Add(made[i].model, engine::ModelCopy(), false);
    for (const engine::LampGlow& glow : made[i].glows) batch.Add(glow);
    node.SetActive(cell.state != Cell::State::Near);
    cell.far = node;
  }
}

Task<> CityView::LoadNear(Ref<CityView> view, size_t index) {
  Cell& cell = *view->_cells[index];
  cell.state = Cell::State::Loading;
  ++view->_loading;
  auto city = view->_city;
  auto shapes = view->_shapes;
  Area area = cell.area;
  auto work = engine::OnWorker(
      [city, shapes, area] { return std::make_shared<CityCell>(MakeCell(*city, *shapes, area)); });
  std::shared_ptr<CityCell> made = co_await work;
  if (!view) co_return;
  --view->_loading;
  if (cell.wanted) {
    view->Show(cell, std::move(*made));
  } else {
    cell.state = Cell::State::Far;
  }
}

void CityView::Show(Cell& cell, CityCell made) {
  Node& node = Node::Create("Block", &GetNode());
  node.SetActive(false);
  node.SetPosition(MiddleOf(cell.area));
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerGround);
  auto& batch = node.AddComponent<engine::StaticBatch>();
  for (auto& group : made.groups) batch.Add(group.model, group.copies, group.castsShadow);
  for (auto& glow : made.glows) batch.Add(glow);
  node.AddComponent<engine::TownLight>(std::move(made.light));
  for (const CityCell::Loose& loose : made.loose) {
    MakeProp(loose.order.kind, &node, {loose.position, Quat::Yaw(loose.yaw)},
             {loose.order.variant, loose.order.color});
  }
  cell.near = node;
  cell.shapes = std::move(made.shapes);
  cell.colliders = std::move(made.colliders);
  cell.waterWalls = std::move(made.waterWalls);
  cell.colliders->node = node;
  cell.colliders->Show();
  if (_waterWalls) cell.waterWalls->Show();
  node.SetActive(true);
  if (cell.far) cell.far->SetActive(false);
  cell.state = Cell::State::Near;
}

void CityView::Hide(Cell& cell) {
  if (cell.far) cell.far->SetActive(true);
  if (cell.near) cell.near->Destroy();
  cell.near.Clear();
  cell.colliders.reset();
  cell.waterWalls.reset();
  cell.shapes.clear();
  cell.state = Cell::State::Far;
}

void CityView::SetWaterWalls(bool on) {
  _waterWalls = on;
  for (auto& cell : _cells) {
    if (!cell->waterWalls) continue;
    if (on) {
      cell->waterWalls->Show();
    } else {
      cell->waterWalls->Hide();
    }
  }
}

void CityView::OnUpdate() {
  if (_focus) _middle = _focus->Position();
  if (_ways) _ways->SetFocus(_middle);
  if (_hasPlace) Want();
}

float CityView::DistanceTo(const Cell& cell) const {
  float distance = world::DistanceTo(cell.area, _middle);
  if (engine::TheClock().UnscaledTime() > _preparedUntil) return distance;
  return std::min(distance, world::DistanceTo(cell.area, _prepared));
}

// One piece goes and a few are begun in a frame, the nearest first.
void CityView::Want() {
  size_t nearest = _cells.size();
  float least = kShow;
  bool hidden = false;
  for (size_t i = 0; i < _cells.size(); ++i) {
    Cell& cell = *_cells[i];
    float distance = DistanceTo(cell);
    cell.wanted = distance < (cell.state == Cell::State::Far ? kShow : kHide);
    if (cell.state == Cell::State::Near && !cell.wanted && !hidden) {
      Hide(cell);
      hidden = true;
    }
    if (cell.state == Cell::State::Far && distance < least) least = distance, nearest = i;
  }
  if (nearest < _cells.size() && _loading < kAtOnce) LoadNear(Ref<CityView>(this), nearest).Forget();
}

void CityView::OnDestroyed() {
  for (auto& cell : _cells) {
    cell->colliders.reset();
    cell->waterWalls.reset();
  }
}

}  // namespace world
