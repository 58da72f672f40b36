/*
 * Decides from a position which cells to load, show and let go. A pass predicts the position,
 * picks the sections around it, sorts their missing cells in reach and loads them one after
 * another; the processor that manages rendering then unloads a few distant cells from time to time
 * and updates visibility. The steps leave their results in members that later ones read, so their
 * order matters. _processing keeps a second pass out while one is suspended; CleanupWhileCovered
 * uses the same members without setting it, and the explorer's turns keep the two apart.
 */
#include "game/world/streaming/world_processor.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/scene/markers/markers.h"
#include "game/scene/objects/runtime_pool_cleanup.h"
#include "game/world/streaming/sector_dynamics_guard.h"

namespace world {

using core::ConfigProvider;
using core::TagsLayers;
using engine::Task;
using engine::TheClock;
using engine::Vec3;

namespace {

constexpr size_t kMostOccupants = 1024, kMostChecksPerPass = 8;
constexpr float kPoolCleanupInterval = 60;  // seconds, unscaled

// Without a config nothing is unloaded.
bool MayUnload() { return ConfigProvider::Config && ConfigProvider::Config->WorldCellUnload; }

bool IsBeyond(const WorldCell& cell, Vec3 point, float radius) {
  return WorldGeometry::SqrDistanceToBounds(cell.Model.LoadBounds(), point) > radius * radius;
}

}  // namespace

WorldProcessor::WorldProcessor(std::vector<WorldSection>& sections, WorldCells& worldCells,
                               const WorldTraverse& traverse, int columns, int rows, bool manageRendering)
    : _sections(sections),
      _worldCells(worldCells),
      _traverse(traverse),
      _columns(columns),
      _rows(rows),
      _manageRendering(manageRendering) {}

Task<> WorldProcessor::ActivateCells(Vec3 position, Vec3 direction, float time) {
  if (_stopped || _processing) co_return;
  _processing = true;
  // Clears the flag on every way out, also when a load throws; otherwise no later pass would
  // start.
  struct End {
    bool& processing;
    ~End() { processing = false; }
  } end{_processing};

  Predict(position, direction, time);
  RefreshRadii();
  RefreshActiveSections();
  RefreshActiveCells();
  co_await LoadActiveCells();
  if (!_manageRendering) co_return;
  if (TheClock().UnscaledTime() >= _nextCleanupTime) {
    _nextCleanupTime = TheClock().UnscaledTime() + CleanupInterval;
    co_await UnloadDistantCells(MaxUnloadsPerPass, nullptr);
  }
  if (!_stopped) RefreshRendering();
}

void WorldProcessor::Predict(Vec3 position, Vec3 direction, float time) {
  _position = position;
  // The first pass has nothing to compare with, and a time that has not moved on would divide by
  // zero.
  if (_manageRendering && _previousTime > 0 && time > _previousTime) {
    Vec3 motion = position - _previousPosition;
    // At 20 m/s the guess lies 24 m ahead. A jump of 40 m in one second is cut to 30 m/s, so it
    // lies 36 m ahead at most.
    float speed = std::min(motion.Length() / (time - _previousTime), MaxPlayerSpeed);
    _position += motion.Normalized() * (speed * MaxPredictionTime);
  }
  _direction = direction, _previousPosition = position, _previousTime = time;
}

void WorldProcessor::RefreshRadii() {
  _maxTraverseRadius = _traverse.Radius();
  _unloadRadius = _traverse.UnloadRadius();
  float configured = ConfigProvider::Config ? ConfigProvider::Config->WorldCellUnloadRadius : 0;
  // The config can only widen the radius of the traverse, not narrow it.
  if (configured > 0 && std::isfinite(configured)) _unloadRadius = std::max(_unloadRadius, configured);
}

// --- loading -----------------------------------------------------------------------------------------------------

void WorldProcessor::RefreshActiveSections() {
  _activeSections.clear();
  if (_sections.empty()) return;
  auto own = std::ranges::find_if(_sections, [&](const WorldSection& section) {
    return WorldGeometry::PointInBounds(section.Position.bounds, _position);
  });
  // Outside the grid the section with the nearest centre stands in.
  if (own == _sections.end()) {
    own = std::ranges::min_element(_sections, {}, [&](const WorldSection& section) {
      return (section.Position.center - _position).SqrLength();
    });
  }
  _activeSections.push_back(&*own);
  // With 4 rows, index 9 is column 2, row 1.
  int index = int(own - _sections.begin()), ownColumn = index / _rows, ownRow = index % _rows;
  int siblings = _optimized ? 1 : _traverse.Siblings();
  for (int column = std::max(0, ownColumn - siblings); column <= std::min(_columns - 1, ownColumn + siblings);
       ++column) {
    for (int row = std::max(0, ownRow - siblings); row <= std::min(_rows - 1, ownRow + siblings); ++row) {
      if (column != ownColumn || row != ownRow)
        _activeSections.push_back(&_sections[size_t(column * _rows + row)]);
    }
  }
}

// The missing cells in reach: the nearest first, and of those about as near, first what lies ahead.
void WorldProcessor::RefreshActiveCells() {
  _activeCells.clear();
  Vec3 ahead = _direction.Flat().Normalized();
  bool looks = _direction.SqrLength() >= 1e-10f;
  for (WorldSection* section : _activeSections) {
    for (WorldCell& cell : section->Cells) {
      Vec3 way = WorldGeometry::ClosestPointInBounds(cell.Model.LoadBounds(), _position) - _position;
      float distance = way.Length();
      if (distance > _maxTraverseRadius) continue;
      // For a preloader _previousTime is the end of its keeping time. Cells already loaded are
      // touched too, before they are skipped below.
      if (!_manageRendering) cell.Touch(_previousTime);
      if (cell.IsLoadFinished() && _worldCells.Contains(cell)) continue;
      // 1 straight ahead, 0.5 to the side, 0 behind. Without a direction all are equal.
      float viewDot = looks ? (Vec3::Dot(ahead, way.Normalized()) + 1) / 2 : 1;
      _activeCells.push_back({&cell, engine::InverseLerp(0, _maxTraverseRadius, distance), viewDot});
    }
  }
  // With a radius of 200 a group is 10 m deep: cells at 52 and 58 m both fall in group 5, and the
  // one more ahead goes first.
  std::ranges::stable_sort(_activeCells, {}, [](const WorldActiveCell& active) {
    return std::pair(int(active.Distance * DistanceGroups), -active.ViewDot);
  });
}

Task<> WorldProcessor::LoadActiveCells() {
  size_t count = _activeCells.size();
  // At least one cell, so that a budget of zero cannot halt streaming.
  if (_manageRendering) count = std::min(count, size_t(std::max(1, _traverse.MaxCellsPerIteration())));
  for (size_t i = 0; i < count && !_stopped; ++i) {
    WorldCell& cell = *_activeCells[i].Cell;
    co_await cell.Load();
    // Stopped during the load: the cell is not in the list of loaded ones yet, so it is let go
    // here.
    if (_stopped) {
      cell.Unload();
      break;
    }
    _worldCells.AddCell(cell);
    // One a frame keeps the game smooth. Behind the loader nobody sees that, and everybody waits for it.
    if (i + 1 < count && !engine::TheRenderer().isCovered) co_await engine::NextFrame();
  }
}

void WorldProcessor::RefreshRendering() {
  for (WorldCell* cell : _worldCells.Items()) {
    // Measured from the real position, not the predicted one, since it is about what is seen now.
    if (cell->IsLoadFinished())
      cell->SetRenderingVisible(!IsBeyond(*cell, _previousPosition, _maxTraverseRadius));
  }
}

// --- unloading ---------------------------------------------------------------------------------------------------

void WorldProcessor::CollectDistantCells() {
  // Cells of the active sections stay, however far off they are.
  auto isProtected = [&](const WorldCell* cell) {
    return std::ranges::any_of(_activeSections, [&](const WorldSection* section) {
      return std::ranges::any_of(section->Cells, [&](const WorldCell& other) { return &other == cell; });
    });
  };
  _unloadBuffer.clear();
  for (WorldCell* cell : _worldCells.Items()) {
    bool isWanted = TheClock().UnscaledTime() - cell->GetLoadFinishTime() < UnloadGraceTime ||
                    cell->GetTouchTime() > TheClock().Time();
    // Far from both the predicted and the real place, so that a wrong guess does not drop what is
    // near the player.
    bool isFar =
        IsBeyond(*cell, _position, _unloadRadius) && IsBeyond(*cell, _previousPosition, _unloadRadius);
    if (cell->IsLoadFinished() && !isWanted && isFar && !isProtected(cell)) _unloadBuffer.push_back(cell);
  }
}

Task<> WorldProcessor::UnloadDistantCells(int limit, std::function<bool()> isCovered) {
  if (_stopped || !MayUnload()) co_return;
  CollectDistantCells();
  // In turns, so that a cell which cannot go does not keep the others.
  size_t count = _unloadBuffer.size(), checks = isCovered ? count : std::min(count, kMostChecksPerPass);
  // The cursor outlives the pass. With 20 candidates that all have to stay, passes check 0 to 7,
  // then 8 to 15, then 16 to 19 and 0 to 3. The max avoids a division by zero when there are none.
  size_t start = _cleanupCursor % std::max<size_t>(count, 1);
  for (size_t i = 0; i < checks; ++i) {
    size_t index = (start + i) % count;
    _cleanupCursor = index + 1;
    WorldCell& cell = *_unloadBuffer[index];
    // Asked anew for each cell, because much can change in the frames awaited below.
    if (_stopped || !MayUnload() || (isCovered && !isCovered())) break;
    if (!CanSuspend(cell)) continue;
    // Comes before the unload, while the ground is still there; if the cell does not go, the same
    // bounds are resumed.
    SectorDynamicsGuard::Suspend(cell.Model.LoadBounds());
    bool isGone = false;
    engine::Guard("unloading a cell", [&] { isGone = cell.Unload(); });
    if (!isGone) {
      SectorDynamicsGuard::Resume(cell.Model.LoadBounds());
      continue;
    }
    _worldCells.RemoveCell(cell);
    ++_unloadedCellsCount;
    if (--limit < 1) break;
    // After a long drive there are hundreds, and nobody likes to look at a black screen for ten seconds.
    constexpr int kCoveredPerFrame = 12;
    // The count runs on between calls: with 5 already unloaded, the first wait under cover comes
    // after 7 more.
    if (!isCovered || _unloadedCellsCount % kCoveredPerFrame == 0) co_await engine::NextFrame();
  }
  _unloadBuffer.clear();
}

// Nobody and nothing stands in the cell that would fall without it.
bool WorldProcessor::CanSuspend(const WorldCell& cell) {
  constexpr float sky = 10000;  // metres
  const BoundsModel& bounds = cell.Model.LoadBounds();
  Vec3 half = (bounds.max - bounds.min) / 2;
  auto layers = engine::LayerMask(TagsLayers::GetTrafficObservationLayers() |
                                  TagsLayers::MaskOf({TagsLayers::LayerDefault}));
  _occupants.resize(kMostOccupants);
  size_t count = size_t(engine::ThePhysics().OverlapBox(bounds.min + half, {half.x, sky, half.z}, {}, layers,
                                                        _occupants, engine::Triggers::Include));
  // A full buffer may have left some out, so the cell stays.
  if (count >= kMostOccupants) return false;
  const int people = TagsLayers::LayerIndex("AICharacter");
  return std::ranges::all_of(std::span(_occupants).first(count), [&](const engine::Found& found) {
    const engine::Node& node = found.collider->GetNode();
    if (cell.OwnsObject(node) || node.GetInParents<scene::NeedsNoGround>()) return true;
    // A body the guard does not manage keeps the cell. What has no body, or a managed one, does so
    // only as a character.
    if (found.body && !SectorDynamicsGuard::IsManaged(*found.body)) return false;
    return !found.collider->GetNode().GetComponent<engine::CharacterCapsule>() && found.layer != people;
  });
}

Task<> WorldProcessor::CleanupWhileCovered(Vec3 position, std::function<bool()> isCovered) {
  // Both places are set to one, so that no old prediction takes part in the distance tests.
  _position = _previousPosition = position;
  _previousTime = TheClock().Time();
  RefreshRadii();
  RefreshActiveSections();
  co_await UnloadDistantCells(std::numeric_limits<int>::max(), isCovered);
  if (_stopped || !isCovered()) co_return;

  int trimmed = scene::RuntimePoolCleanup::TrimUnused();
  _trimmedPoolObjectsCount += trimmed;
  for (int frame = TheClock().FrameCount(); trimmed > 0 && !_stopped && TheClock().FrameCount() == frame;) {
    co_await engine::NextFrame();  // until they are deleted
  }
  const core::Config* config = ConfigProvider::Config;
  if (!config || _stopped || !config->WorldUnloadUnused || !isCovered()) co_return;
  // A configured minimum of zero still asks for one unloaded cell.
  bool forCells =
      config->WorldCellUnload && _unloadedCellsCount >= std::max(config->WorldUnloadUnusedMinCells, 1);
  // The last time starts at minus infinity, so the first cleanup need not wait out the interval.
  bool forPools = _trimmedPoolObjectsCount > 0 &&
                  TheClock().UnscaledTime() - _lastAssetCleanupTime >= kPoolCleanupInterval;
  if (!forCells && !forPools) co_return;
  co_await engine::TheContent().UnloadUnused();
  // Reset only after the assets are let go; a cleanup that ends early leaves the counts to the
  // next one.
  _unloadedCellsCount = _trimmedPoolObjectsCount = 0;
  _lastAssetCleanupTime = TheClock().UnscaledTime();
}

}  // namespace world
