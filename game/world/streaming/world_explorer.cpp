/*
 * Builds the sections and cells from the map and sends the streaming operations through one queue.
 * InTurn runs an operation at once or parks it in _waiting, and EndTurn hands the turn on. The
 * work is done by one processor for the player and a growing set of preloaders for other places,
 * which share the list of loaded cells. After Stop, operations that still wait get their turn but
 * do nothing.
 */
#include "game/world/streaming/world_explorer.h"

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace world {

using engine::Task;
using engine::Vec3;

WorldExplorer::WorldExplorer(std::shared_ptr<const WorldTraverse> traverse, const WorldMap& map,
                             const CellContent& content, float preloadExpireTime)
    : _traverse(std::move(traverse)),
      _columns(map.columns),
      _rows(map.rows),
      _processor(_sections, _worldCells, *_traverse, _columns, _rows, true),
      _preloadExpireTime(preloadExpireTime) {
  // The processors keep pointers to sections and cells, so neither vector may grow after the
  // constructor.
  _sections.reserve(map.sections.size());
  for (const SectionModel& model : map.sections) {
    WorldSection& section = _sections.emplace_back();
    section.Position = model.position;
    section.Cells.reserve(model.cells.size());
    for (const CellModel& cell : model.cells) section.Cells.emplace_back(cell, map.isSceneMode, content);
  }
}

Task<> WorldExplorer::InTurn(std::function<Task<>()> operation, engine::CancellationToken token) {
  std::shared_ptr<WorldExplorer> alive = shared_from_this();
  token.ThrowIfCancelled();
  if (_isTaken) {
    engine::TaskSource<> turn = _waiting.emplace_back();
    // A cancelled wait throws before the turn is taken, so it does not reach EndTurn.
    token.Register([turn]() mutable { turn.TryCancel(); });
    co_await turn.Task();
  }
  _isTaken = true;
  try {
    if (!_stopped) co_await operation();
  } catch (...) {
    EndTurn();
    throw;
  }
  EndTurn();
}

// Straight to the next who still waits, so that no pass slips in between.
void WorldExplorer::EndTurn() {
  while (!_waiting.empty()) {
    engine::TaskSource<> next = _waiting.front();
    _waiting.pop_front();
    // A cancelled one refuses, and the loop goes on to the one behind it. On success _isTaken
    // stays true for the new owner.
    if (next.TryFinish()) return;
  }
  _isTaken = false;
}

void WorldExplorer::ActivateCells(Vec3 position, Vec3 direction, float time) {
  // With a rate of 0.5 and the last pass at 10, the next begins at 10.5 at the earliest.
  if (_stopped || IsBusy() || _lastUpdateTime + _traverse->Rate() > time) return;
  ActivateCellsNow(position, direction, time, {}).Forget();
}

Task<> WorldExplorer::ActivateCellsNow(Vec3 position, Vec3 direction, float time,
                                       engine::CancellationToken token) {
  auto pass = [=, this] {
    _lastUpdateTime = time;
    return _processor.ActivateCells(position, direction, time);
  };
  return InTurn(pass, token);
}

Task<> WorldExplorer::Preload(Vec3 position) {
  return InTurn([=, this] {
    // The end of the keeping time is passed as the time of the pass, and the cells in reach are
    // touched with it: at 100 with 30 to keep, they count as wanted until 130.
    return FreePreloader().ActivateCells(position, {}, engine::TheClock().Time() + _preloadExpireTime);
  });
}

WorldProcessor& WorldExplorer::FreePreloader() {
  for (WorldProcessor& preloader : _preloaders) {
    if (!preloader.IsProcessing()) return preloader;
  }
  WorldProcessor& added =
      _preloaders.emplace_back(_sections, _worldCells, *_traverse, _columns, _rows, false);
  added.SetOptimization(true);
  return added;
}

Task<> WorldExplorer::CleanupWhileCovered(Vec3 position, std::function<bool()> isCovered) {
  return InTurn([=, this] {
    // Asked only when the turn comes, because the cover may have gone during the wait.
    return isCovered() ? _processor.CleanupWhileCovered(position, isCovered) : Task<>::Done();
  });
}

bool WorldExplorer::IsPreloading() const {
  return std::ranges::any_of(_preloaders, &WorldProcessor::IsProcessing);
}

void WorldExplorer::Stop() {
  _stopped = true;
  _processor.Stop();
  for (WorldProcessor& preloader : _preloaders) preloader.Stop();
}

}  // namespace world
