#pragma once
// Whom the player kills drops his reward as coins.

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace scene {

class CoinsHandler;

class KillRewardHandler : public engine::Tracked {
 public:
  static constexpr float SpawnHeight = 0.7f;  // metres
  static constexpr int MinCoinValue = 5, MaxCoins = 6;

  KillRewardHandler(state::EventMachine& eventMachine, CoinsHandler& coinsHandler)
      : _eventMachine(eventMachine), _coinsHandler(coinsHandler) {}
  void AddListeners();
  void RemoveListeners();

 private:
  void OnNpcDied(bool killedByPlayer, core::UnitSettings* unit, const engine::Vec3& position);

  state::EventMachine& _eventMachine;
  CoinsHandler& _coinsHandler;
};

}  // namespace scene
