/*
 * Declares the component that hurts the player when he falls far enough, with its limits taken
 * from FallSettings.
 */
#pragma once

#include "engine/scene/component.h"
#include "game/player/movement/player_settings.h"

namespace player {

class HealthManager;
class PlayerController;

// Falls that hurt.
class DamageManager : public engine::Component, public FallSettings {
 public:
  explicit DamageManager(const FallSettings& settings = {}) : FallSettings(settings) {}

  void FallDamagePlayer(float fallHeight);  // unless he has landed in the water
  // Doesn't look at the water; FallDamagePlayer does that first.
  void DamageByFall(float fallHeight);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Both are looked up in OnCreated and not owned.
  PlayerController* _playerController = nullptr;
  HealthManager* _healthManager = nullptr;
};

}  // namespace player
