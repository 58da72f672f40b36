#include "game/scene/victims/kill_reward_handler.h"

#include "game/core/catalogues/unit_settings.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/coins_handler.h"
#include "game/state/events/event_machine.h"

namespace scene {

void KillRewardHandler::AddListeners() { _eventMachine.OnNpcDied.Add(this, &KillRewardHandler::OnNpcDied); }
void KillRewardHandler::RemoveListeners() {
  _eventMachine.OnNpcDied.Remove(this, &KillRewardHandler::OnNpcDied);
}

void KillRewardHandler::OnNpcDied(bool killedByPlayer, core::UnitSettings* unit,
                                  const engine::Vec3& position) {
  if (!killedByPlayer || !unit || unit->killReward < 1) return;
  int denomination = std::max(int(std::ceil(float(unit->killReward) / MaxCoins)), MinCoinValue);
  _coinsHandler.SpawnCoinsWithExplosion(position + engine::Vec3::Up() * SpawnHeight, unit->killReward,
                                        denomination);
}

static const SceneObject<KillRewardHandler> row("KillRewardHandler", [](GamePlayHandler& game) {
  return std::make_unique<KillRewardHandler>(*game.EventMachine, *game.CoinsHandler);
});

}  // namespace scene
