#pragma once
// What being under water does to the player.

#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace player {

class IHealthManager;
class PlayerHandler;
class PlayerMapLimiter;

// Once his air is used up, every further second hurts.
class PlayerUnderWaterDamage : public engine::Tracked {
 public:
  PlayerUnderWaterDamage(PlayerHandler& playerHandler, IHealthManager& health, PlayerMapLimiter& mapLimiter,
                         const PlayerManagerData& data);
  void AddListeners();
  void RemoveListeners();

 private:
  void OnEnter() { _isTimeout = false; }
  void OnUpdate(float progress);

  PlayerHandler& _playerHandler;
  engine::Ref<IHealthManager> _health;
  PlayerMapLimiter& _mapLimiter;
  const PlayerManagerData& _data;
  float _secondStart = 0;  // game time from which the next damage counts
  bool _isTimeout = false;
};

// A vehicle that is not made for the water lets him go when it sinks.
class PlayerVehicleSinkingHandler : public engine::Tracked {
 public:
  PlayerVehicleSinkingHandler(PlayerHandler& playerHandler, PlayerMapLimiter& mapLimiter)
      : _playerHandler(playerHandler), _mapLimiter(mapLimiter) {}
  void AddListeners();
  void RemoveListeners();

 private:
  void OnUpdate(float progress);

  PlayerHandler& _playerHandler;
  PlayerMapLimiter& _mapLimiter;
};

}  // namespace player
