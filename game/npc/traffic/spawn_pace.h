#pragma once
// What pedestrians and traffic share in deciding when and where somebody new may come.

#include <deque>
#include <optional>

#include "engine/math/vec.h"

namespace core {
struct SpawnSettings;
}

namespace npc {

class SpawnPace {
 public:
  static constexpr size_t HistoryCount = 5;

  static int Limit(const core::SpawnSettings& settings);  // halved on a weak device
  static int DrawBurstSize(const core::SpawnSettings& settings);
  static float DrawDelay(const core::SpawnSettings& settings);  // seconds

  struct Movement {
    engine::Vec3 way;  // of the camera since the last burst
    float speed = 0;   // m/s
  };
  // None while the player has stayed where he was and not for long, unless the streets are empty.
  std::optional<Movement> TryBeginBurst(const core::SpawnSettings& settings, engine::Vec3 camera,
                                        bool isEmpty);

  // So that they don't all come out of the same corner.
  bool IsNearRecentSpawn(engine::Vec3 position, float distance) const;
  void RememberSpawn(engine::Vec3 position);

 private:
  engine::Vec3 _lastPosition;
  float _lastPositionTime = 0;
  std::deque<engine::Vec3> _lastSpawns;
};

}  // namespace npc
