#pragma once

#include "game/player/player_handler.h"
#include "game/scene/damage/i_attacker_provider.h"

namespace player {

// Names the player as the one behind his weapons.
class PlayerAttackerProvider : public engine::Tracked, public scene::IAttackerProvider {
 public:
  explicit PlayerAttackerProvider(const PlayerHandler& playerHandler) : _playerHandler(playerHandler) {}
  engine::Node* GetAttacker() const override { return _playerHandler.GetAttacker(); }
  bool IsAttacker(const engine::Node* node) const override { return _playerHandler.IsPlayerDamageable(node); }

 private:
  const PlayerHandler& _playerHandler;
};

}  // namespace player
