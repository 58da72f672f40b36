#pragma once
// One pass of streaming: it guesses where the player will be, loads the nearest missing cells one a frame, lets a few
// far ones go, and hides what is loaded but out of sight.

#include <functional>
#include <limits>
#include <vector>

#include "engine/physics/physics.h"
#include "game/world/streaming/world_cell.h"
#include "game/world/streaming/world_traverse.h"

namespace world {

struct WorldSection {
  PositionModel Position;
  std::vector<WorldCell> Cells;
};

// The cells that are loaded, in the order in which they came.
class WorldCells {
 public:
  const std::vector<WorldCell*>& Items() const { return _items; }
  bool Contains(const WorldCell& cell) const { return std::ranges::find(_items, &cell) != _items.end(); }
  void AddCell(WorldCell& cell) {
    if (!Contains(cell)) _items.push_back(&cell);
  }
  void RemoveCell(WorldCell& cell) { std::erase(_items, &cell); }

 private:
  std::vector<WorldCell*> _items;
};

class WorldProcessor {
 public:
  static constexpr float MaxPlayerSpeed = 30;       // m/s
  static constexpr float MaxPredictionTime = 1.2f;  // seconds
  static constexpr int DistanceGroups = 20;
  static constexpr float CleanupInterval = 2, UnloadGraceTime = 10;  // seconds, unscaled
  static constexpr int MaxUnloadsPerPass = 2;

  // The one that manages rendering follows the camera; the others load a place ahead of the player, without a budget.
  WorldProcessor(std::vector<WorldSection>& sections, WorldCells& worldCells, const WorldTraverse& traverse,
                 int columns, int rows, bool manageRendering);

  engine::Task<> ActivateCells(engine::Vec3 position, engine::Vec3 direction, float time);
  // Unloads all that may go, and frees memory, for as long as nobody sees it.
  engine::Task<> CleanupWhileCovered(engine::Vec3 position, std::function<bool()> isCovered);
  void SetOptimization(bool optimized) {
    _optimized = optimized;
  }  // only the neighbouring sections are active
  bool IsProcessing() const { return _processing; }
  void Stop() { _stopped = true; }

 private:
  struct WorldActiveCell {
    WorldCell* Cell;
    float Distance, ViewDot;  // 0 to 1
  };

  void Predict(engine::Vec3 position, engine::Vec3 direction, float time);
  void RefreshRadii();
  void RefreshActiveSections();
  void RefreshActiveCells();
  engine::Task<> LoadActiveCells();
  void CollectDistantCells();
  engine::Task<> UnloadDistantCells(int limit, std::function<bool()> isCovered);
  bool CanSuspend(const WorldCell& cell);
  void RefreshRendering();

  std::vector<WorldSection>& _sections;
  WorldCells& _worldCells;
  const WorldTraverse& _traverse;
  int _columns, _rows;
  bool _manageRendering, _processing = false, _stopped = false, _optimized = false;

  std::vector<WorldSection*> _activeSections;
  std::vector<WorldActiveCell> _activeCells;
  std::vector<WorldCell*> _unloadBuffer;
  std::vector<engine::Found> _occupants;

  engine::Vec3 _position;  // the predicted one
  engine::Vec3 _previousPosition, _direction;
  float _previousTime = 0, _maxTraverseRadius = 0, _unloadRadius = 0, _nextCleanupTime = 0;
  int _unloadedCellsCount = 0, _trimmedPoolObjectsCount = 0;  // since assets were last let go
  float _lastAssetCleanupTime = -std::numeric_limits<float>::infinity();
  size_t _cleanupCursor = 0;
};

}  // namespace world
