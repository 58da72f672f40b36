/*
 * Moves cells of the city in and out of the scene as the focus moves. Every frame picks the
 * nearest missing cell and loads it on a worker; the results are then put into the scene as
 * detail, light, breakable props and held solids. Cells wait to be removed until they are well out
 * of reach. A place that is being prepared counts as a second centre beside the focus. The set of
 * broken props is shared by all of this: it keeps them from coming back and is copied into each
 * light that is made.
 */
#include "game/world/city/pieces/city_view.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/nav/nav_surface.h"
#include "engine/render/renderer.h"
#include "engine/render/scenery/sea.h"
#include "engine/render/scenery/static_batch.h"
#include "game/world/city/landmarks/turning_parts.h"
#include "game/world/city/pieces/breakable_props.h"
#include "game/world/city/pieces/city_navigation.h"
#include "game/world/city/pieces/far_picture.h"
#include "game/world/models/gulls.h"

namespace world {

using engine::Node;
using engine::Ref;
using engine::Surface;
using engine::Task;

namespace {

// Pieces closer than kShow are shown in full; they go again beyond kHide. Metres from their edge.
constexpr float kShow = 170, kHide = 240;
// Counted from the end of the preparation, so that the focus has time to arrive.
constexpr float kKeepPrepared = 20;  // seconds
// Prepare does not keep to this limit, but what it has begun counts towards it.
constexpr int kAtOnce = 3;           // pieces made at the same time while somebody plays

constexpr float kWaysAwaited = 30;  // metres of navigation mesh around a prepared place

// Hills and towers beyond the map, in pieces: only a few are in view at a time.
std::vector<engine::ModelRef> MakeHorizon(const LandData& land) {
  constexpr float kSeenUpTo = 9000;  // metres
  constexpr int kHillsInAPiece = 3;
  std::vector<engine::ModelRef> pieces;
  // A fixed seed, so the horizon comes out the same each time.
  engine::MeshBuilder b(11);
  // Nothing is added when the builder is empty, as after a hill count that three divides without
  // towers to follow.
  auto finishPiece = [&] {
    if (!b.Get().indices.empty()) pieces.push_back(engine::Model::Make({{b.Take(), kSeenUpTo}}));
  };
  const uint32_t walls[] = {0xF2E3C6, 0xE8C9A0, 0xA9C4DA, 0xE6B8B0, 0xCFC7E0};
  for (const HorizonData& far : land.horizon) {
    Vec3 size = far.size;
    bool alongX = size.x > size.z;
    float length = std::max(size.x, size.z);
    // One hill for each 120 metres, but at least two: a length of 600 gives five, one of 200 gives
    // two.
    int lumps = std::max(2, int(length / 120));
    for (int i = 0; i < lumps; ++i) {
      // t runs along the ridge from about -0.5 to 0.5, and rise makes its ends lower. With five
      // hills the outer ones are at t = -0.4 and 0.4 and get 1 - 2.4 * 0.16 = 0.62 of the height,
      // the middle one all of it.
      float t = (float(i) + 0.5f) / float(lumps) - 0.5f, rise = 1 - 2.4f * t * t;
      Vec3 at(far.at.x + (alongX ? t * length : 0), -10, far.at.y + (alongX ? 0 : t * length));
      b.Paint(i % 3 == 1 ? 0x7FAF62 : 0x6FA868, Surface::Leaf);
      b.Blob(
          at,
          {length / float(lumps) * 1.1f, size.y * rise * b.random.Range(0.7f, 1.1f), length / float(lumps)},
          2, 0.12f, 0.6f);
      if ((i + 1) % kHillsInAPiece == 0) finishPiece();
    }
    // The fourth of every seven towers is 50 metres taller than the dice say.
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
    // Takes the hills left over from the last full three, together with the towers.
    finishPiece();
  }
  return pieces;
}

}  // namespace

// All that is in the scene for one square of the grid. A default one means that the square is not
// loaded, and Hide goes back to that.
struct CityView::Cell {
  Task<> loading;  // empty while it is far
  SolidsHold ground;
  Ref<Node> detail, light, breakables;
  size_t litFor = 0;  // how many props were broken when its newest light was begun
  std::vector<ShapeRef> shapes;
};

CityView::CityView(std::shared_ptr<const City> city)
    : _city(std::move(city)),
      _shapes(std::make_shared<ShapeStore>()),
      _grid(_city->Bounds()),
      _cells(_grid.Count()) {}
// Defined here because the header only declares Cell, and destroying the vector needs the whole
// type.
CityView::~CityView() = default;

CitySolids& CityView::Solids() {
  if (!_solids) _solids = GetNode().AddComponent<CitySolids>(_city, _shapes);
  return *_solids;
}

// The first call also starts what is needed only once: navigation, far picture, horizon and sea.
// Later calls wait for the same task.
Task<> CityView::Prepare(Vec3 at) {
  Ref<CityView> self(this);
  if (_surroundings.IsEmpty()) {
    _ways = AddNavigation(GetNode(), _city, _shapes);
    if (engine::TheRenderer().IsDrawing()) _far = GetNode().AddComponent<FarPicture>(_city, _shapes);
    _surroundings = LoadSurroundings(self);
    _middle = at;
  }
  // With a focus, OnUpdate sets the middle instead.
  if (!_focus) _middle = at;
  _prepared = at;
  std::vector<Task<>> work{_surroundings};
  for (size_t index : _grid.CellsIn(Area::Around({at.x, at.z}, {}).Grown(kShow))) {
    // CellsIn searches a square, whose corners are up to 240 metres away; those cells are not
    // needed.
    if (_grid.AreaOf(index).DistanceTo({at.x, at.z}) >= kShow) continue;
    // A cell that is loading or loaded is not begun again, only waited for.
    if (_cells[index].loading.IsEmpty()) _cells[index].loading = LoadNear(self, index);
    work.push_back(_cells[index].loading);
  }
  work.push_back(_ways->Prepare(at, kWaysAwaited));
  if (_far) work.push_back(_far->Prepare(at));

  // The place stays wanted for as long as somebody waits for it, however slow the machine is.
  ++_preparing;
  Task<> all = engine::WhenAll(std::move(work));
  all.Then([self] {
    if (!self) return;
    --self->_preparing;
    // The place is still wanted for this long after the last wait has ended; Expected reads both
    // values.
    self->_preparedUntil = engine::TheClock().UnscaledTime() + kKeepPrepared;
  });
  return all;
}

bool CityView::IsReadyAt(Vec3 at) const {
  // Less than kShow, so one can be ready here while cells further out are still loading.
  constexpr float reach = 60;  // metres
  return std::ranges::all_of(_grid.CellsIn(Area::Around({at.x, at.z}, {}).Grown(reach)),
                             [&](size_t index) { return _cells[index].loading.IsSucceeded(); });
}

bool CityView::IsComplete() const { return IsReadyAt(_middle) && (!_far || _far->IsComplete()); }

// The sea and what lies beyond the map.
Task<> CityView::LoadSurroundings(Ref<CityView> view) {
  struct Made {
    std::vector<engine::ModelRef> horizon;
    engine::CoastMap coast;
  };
  const LandData& land = view->_city->Plan().terrain.Land();
  // The land belongs to the city, and the captured share of the city keeps that reference valid on
  // the worker.
  auto work = engine::OnWorker([city = view->_city, &land] {
    std::vector<std::vector<Vec2>> islands;
    for (const IslandData& island : land.islands) {
      auto& outline = islands.emplace_back();
      for (const CoastCorner& corner : island.coast) outline.push_back(corner.at);
    }
    const Area& a = land.bounds;
    return Made{MakeHorizon(land),
                engine::CoastMap::FromIslands(islands, {a.x0, a.z0, a.Width(), a.Depth()})};
  });
  Made made = co_await work;
  if (!view) co_return;
  Node& horizon = Node::Create("Horizon", &view->GetNode());
  // Switched on only when all pieces are in the batch.
  horizon.SetActive(false);
  auto& batch = horizon.AddComponent<engine::StaticBatch>();
  for (const engine::ModelRef& piece : made.horizon) batch.Add(piece, engine::ModelCopy(), false);
  horizon.SetActive(true);
  for (const PlacedBuilding& building : view->_city->Plan().buildings)
    AddTurningPart(view->GetNode(), building);
  for (const PlacedProp& prop : view->_city->Plan().props) {
    if (IsAfloat(prop)) AddAfloat(view->GetNode(), prop);
  }
  for (const PromenadeData& promenade : view->_city->Plan().promenades) {
    const Area& a = promenade.area;
    constexpr float metresEach = 28;
    // They fly 20 metres beside the promenade's x0 edge, one for each 28 metres of its depth: five
    // along 140 metres.
    Node::Create("Gulls", &view->GetNode())
        .AddComponent<Gulls>(Vec3(a.x0 - 20, 13, a.z0), Vec3(a.x0 - 20, 13, a.z1),
                             int(a.Depth() / metresEach));
  }
  Node& sea = Node::Create("Sea", &view->GetNode());
  sea.SetPosition({0, land.seaSurface, 0});
  sea.AddComponent<engine::Sea>(std::move(made.coast));
}

Task<> CityView::LoadNear(Ref<CityView> view, size_t index) {
  Area area = view->_grid.AreaOf(index);
  // Asked for before the other work, so both run at the same time; the wait for it comes at the
  // end.
  view->_cells[index].ground = view->Solids().Hold(area);
  Task<> ground = view->_cells[index].ground.Ready();
  struct Made {
    std::vector<Breakable> breakables;
    CellDetail detail;
    engine::LightTile light;
  };
  // The worker gets its own copy of the broken props, since the set here can change while it runs.
  auto work = engine::OnWorker([city = view->_city, shapes = view->_shapes, area, broken = view->_broken,
                                isSeen = view->_far.IsAlive()] {
    auto made = std::make_shared<Made>();
    made->breakables = FindBreakables(*city, *shapes, area);
    // Without a far picture nothing is drawn, so only the breakable props are made.
    if (isSeen) {
      made->detail = MakeDetail(*city, *shapes, area);
      made->light = MakeLight(*city, *shapes, area, broken);
    }
    return made;
  });
  std::shared_ptr<Made> made = co_await work;
  if (view) {
    // Show must come before AddBreakables: it replaces the cell's list of shapes, which the other
    // one adds to.
    if (view->_far) view->Show(index, std::move(made->detail), std::move(made->light));
    view->AddBreakables(index, made->breakables);
  }
  // The cell counts as loaded only when its solids stand as well.
  co_await ground;
}

void CityView::Show(size_t index, CellDetail detail, engine::LightTile light) {
  Node& node = Node::Create("Detail", &GetNode());
  node.SetActive(false);
  node.SetPosition(MiddleOf(_grid.AreaOf(index)));
  auto& batch = node.AddComponent<engine::StaticBatch>();
  for (auto& group : detail.groups) batch.Add(group.model, group.copies, group.castsShadow);
  for (auto& glow : detail.glows) batch.Add(glow);
  for (auto& walls : detail.walls) batch.Add(walls);
  // A child of the detail node, but remembered apart, so that Relight can replace it alone.
  _cells[index].light = Node::Create("Light", &node);
  _cells[index].light->AddComponent<engine::TownLight>(std::move(light));
  node.SetActive(true);
  _cells[index].detail = node;
  _cells[index].shapes = std::move(detail.shapes);
  // Tells the far picture that this cell is now shown in full; Hide takes that back.
  _far->SetDetailed(index, true);
}

// What breaks stands in the way, whether it is drawn or not, and to the last digit at the same place, or the first
// crash into it would go otherwise in a run with pictures.
void CityView::AddBreakables(size_t index, const std::vector<Breakable>& breakables) {
  Node& node = Node::Create("Breakables", &GetNode());
  _cells[index].breakables = node;
  for (const auto& [prop, shape] : breakables) {
    AddBreakable(*prop, *shape, node);
    _cells[index].shapes.push_back(shape);
  }
}

void CityView::AddBreakable(const PlacedProp& prop, const Shape& shape, Node& parent) {
  // When a cell is loaded again, its broken props stay away.
  if (_broken.contains(&prop)) return;
  // Overwrites the entry from an earlier visit, whose node went with the cell.
  _breakables[&prop] = MakeBreakable(
      prop, shape, parent, [view = Ref<CityView>(this), &prop, isLamp = !shape.part.lights.empty()] {
        if (view) view->OnBroken(prop, isLamp);
      });
}

std::vector<CityView::StandingProp> CityView::FindStanding(const std::string& kind) const {
  std::vector<StandingProp> standing;
  for (const PlacedProp& prop : _city->Plan().props) {
    // Matches the end of the name, so an empty kind finds every prop that still stands.
    if (!prop.order.kind.ends_with(kind) || _broken.contains(&prop)) continue;
    auto shown = _breakables.find(&prop);
    standing.push_back({prop.position, shown != _breakables.end() ? shown->second.Get() : nullptr});
  }
  return standing;
}

void CityView::OnBroken(const PlacedProp& prop, bool isLamp) {
  // Must come before the relighting, which copies this set.
  _broken.insert(&prop);
  if (!isLamp) return;
  // Light and shade reach over the edges of cells, so a lamp near a border concerns its neighbours
  // too.
  for (size_t index :
       _grid.CellsIn(Area::Around({prop.position.x, prop.position.z}, {}).Grown(kLightReach))) {
    if (_cells[index].light) Relight(Ref<CityView>(this), index).Forget();
  }
}

// A broken lamp takes its pool of light with it.
Task<> CityView::Relight(Ref<CityView> view, size_t index) {
  // Marks this as the newest light of the cell. If a seventh and an eighth prop break shortly
  // after each other, the result for seven finds 8 here and is dropped, whichever is finished
  // first.
  const size_t litFor = view->_cells[index].litFor = view->_broken.size();
  auto work = engine::OnWorker([city = view->_city, shapes = view->_shapes, area = view->_grid.AreaOf(index),
                                broken = view->_broken] { return MakeLight(*city, *shapes, area, broken); });
  engine::LightTile tile = co_await work;
  // Also stops a light begun before the cell was hidden and shown again, as the new cell starts at
  // 0.
  if (!view || !view->_cells[index].light || view->_cells[index].litFor != litFor) co_return;
  Cell& cell = view->_cells[index];
  cell.light->Destroy();
  cell.light = Node::Create("Light", cell.detail.Get());
  cell.light->AddComponent<engine::TownLight>(std::move(tile));
}

void CityView::Hide(size_t index) {
  if (_far) _far->SetDetailed(index, false);
  for (const Ref<Node>& node : {_cells[index].detail, _cells[index].breakables}) {
    if (node) node->Destroy();
  }
  // Lets go of the solids through the old hold, and empties the loading task so that Want can
  // begin the cell anew.
  _cells[index] = {};
}

void CityView::OnUpdate() {
  // When the focus is gone, the last middle stays.
  if (_focus) _middle = _focus->Position();
  // Before the first Prepare there is no navigation surface to steer.
  if (_surroundings.IsEmpty()) return;
  _ways->SetFocus(_middle);
  if (_far) _far->SetFocus(_middle, Expected());
  Want();
}

Vec3 CityView::Expected() const {
  // While a preparation runs or has just ended, its place; after that the same as the middle.
  return _preparing > 0 || engine::TheClock().UnscaledTime() < _preparedUntil ? _prepared : _middle;
}

// One piece goes and one is begun in a frame, the nearest first.
void CityView::Want() {
  const Vec3 expected = Expected();
  size_t nearest = _cells.size();
  // Only cells closer than this can be picked. One at 200 metres is neither begun nor hidden, so
  // walking to and fro at the edge does not load it again and again.
  float least = kShow;
  int underWay = 0;
  bool hasHidden = false;
  for (size_t i = 0; i < _cells.size(); ++i) {
    Area area = _grid.AreaOf(i);
    // The nearer of the two centres counts, so cells around a prepared place are not hidden while
    // the focus is far off.
    float distance =
        std::min(area.DistanceTo({_middle.x, _middle.z}), area.DistanceTo({expected.x, expected.z}));
    const Task<>& loading = _cells[i].loading;
    if (loading.IsEmpty()) {
      if (distance < least) least = distance, nearest = i;
    } else if (!loading.IsDone()) {
      ++underWay;
    } else if (distance > kHide && !std::exchange(hasHidden, true)) {
      // The exchange gives the old value, so only the first cell found too far away gets here in a
      // frame. Cells still loading are left until they are done.
      Hide(i);
    }
  }
  if (nearest < _cells.size() && underWay < kAtOnce)
    _cells[nearest].loading = LoadNear(Ref<CityView>(this), nearest);
}

}  // namespace world
