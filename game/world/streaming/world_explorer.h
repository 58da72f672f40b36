#pragma once
// Owns the grid and decides what of it is loaded. One operation runs at a time: the pass of each frame gives up while
// another runs, the others wait their turn. Make it with std::make_shared; its tasks keep it alive.

#include <deque>
#include <list>
#include <memory>

#include "game/world/streaming/world_processor.h"

namespace world {

class WorldExplorer : public std::enable_shared_from_this<WorldExplorer> {
 public:
  WorldExplorer(std::shared_ptr<const WorldTraverse> traverse, const WorldMap& map,
                const CellContent& content, float preloadExpireTime);

  // Begins a pass if it is time for one. The time is game time.
  void ActivateCells(engine::Vec3 position, engine::Vec3 direction, float time);
  engine::Task<> ActivateCellsNow(engine::Vec3 position, engine::Vec3 direction, float time,
                                  engine::CancellationToken token);
  // Loads the sections next to a place, and keeps them for a while.
  engine::Task<> Preload(engine::Vec3 position);
  engine::Task<> CleanupWhileCovered(engine::Vec3 position, std::function<bool()> isCovered);

  bool IsBusy() const { return _isTaken || IsPreloading() || _processor.IsProcessing(); }
  bool IsPreloading() const;
  void Stop();  // for good
  void SetOptimization(bool optimized) { _processor.SetOptimization(optimized); }
  const WorldCells& LoadedCells() const { return _worldCells; }
  const std::vector<WorldSection>& Sections() const { return _sections; }

 private:
  // Waits for its turn, then runs the operation unless the explorer has been stopped.
  engine::Task<> InTurn(std::function<engine::Task<>()> operation, engine::CancellationToken token = {});
  void EndTurn();
  WorldProcessor& FreePreloader();

  std::vector<WorldSection> _sections;  // column * rows + row
  std::shared_ptr<const WorldTraverse> _traverse;
  WorldCells _worldCells;
  int _columns, _rows;
  WorldProcessor _processor;
  std::list<WorldProcessor> _preloaders;
  float _preloadExpireTime, _lastUpdateTime = 0;
  bool _stopped = false, _isTaken = false;
  std::deque<engine::TaskSource<>> _waiting;
};

}  // namespace world
