#pragma once
// Where the player is, on a coarse grid; for the reports, which ask every half minute.

#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace player {

struct PlayerLocationData {
  int GridX = 0, GridY = 0;          // counted from 1 eastwards and southwards, from -1 the other way
  int PositionX = 0, PositionY = 0;  // x and z in whole metres
  bool operator==(const PlayerLocationData&) const = default;
};

class PlayerLocationObserver : public engine::Tracked {
 public:
  static constexpr float GridStartX = -1200, GridStartZ = 800, GridCellSize = 150;  // metres

  explicit PlayerLocationObserver(core::SessionTimerProvider& timerProvider)
      : _timerProvider(timerProvider) {}
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnLocateEvent;
  void Locate() { OnLocateEvent(); }

  static PlayerLocationData GetLocation(const engine::Node& node);
  static std::pair<int, int> GetCellPosition(float x, float z);

 private:
  core::SessionTimerProvider& _timerProvider;
};

}  // namespace player
