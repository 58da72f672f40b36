#include "game/player/swimming/under_water_listeners.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/player/player_manager_data.h"
#include "game/player/swimming/player_map_limiter.h"

namespace player {

PlayerUnderWaterDamage::PlayerUnderWaterDamage(PlayerHandler& playerHandler, IHealthManager& health,
                                               PlayerMapLimiter& mapLimiter, const PlayerManagerData& data)
    : _playerHandler(playerHandler), _health(health), _mapLimiter(mapLimiter), _data(data) {}

void PlayerUnderWaterDamage::AddListeners() {
  _mapLimiter.OnEnterUnderWaterEvent.Add(this, &PlayerUnderWaterDamage::OnEnter);
  _mapLimiter.OnUpdateUnderWaterEvent.Add(this, &PlayerUnderWaterDamage::OnUpdate);
}

void PlayerUnderWaterDamage::RemoveListeners() {
  _mapLimiter.OnEnterUnderWaterEvent.Remove(this, &PlayerUnderWaterDamage::OnEnter);
  _mapLimiter.OnUpdateUnderWaterEvent.Remove(this, &PlayerUnderWaterDamage::OnUpdate);
}

void PlayerUnderWaterDamage::OnUpdate(float progress) {
  if (progress < 1) return;
  float now = engine::TheClock().Time();
  if (!std::exchange(_isTimeout, true)) _secondStart = now;
  if (now - _secondStart < 1) return;
  _secondStart = now;
  _health->Damage(_data.underWaterDamagePerSecond, _playerHandler.GetAttacker());
}

void PlayerVehicleSinkingHandler::AddListeners() {
  _mapLimiter.OnUpdateUnderWaterEvent.Add(this, &PlayerVehicleSinkingHandler::OnUpdate);
}

void PlayerVehicleSinkingHandler::RemoveListeners() {
  _mapLimiter.OnUpdateUnderWaterEvent.Remove(this, &PlayerVehicleSinkingHandler::OnUpdate);
}

// Not only as it goes under: he may have got in again before he swam.
void PlayerVehicleSinkingHandler::OnUpdate(float) {
  if (!_playerHandler.GetCurrentVehicle() || _playerHandler.IsOnBoat() || _playerHandler.IsOnDragon()) return;
  _playerHandler.ExitSinkingVehicle();
}

}  // namespace player
