/*
 * Listens to the fall event of the player's collisions while enabled, and turns a fall from the
 * threshold height up into a fixed amount of damage, unless it ends below the water surface.
 */
#include "game/player/health/damage_manager.h"

#include "engine/scene/node.h"
#include "game/player/health/player_health.h"
#include "game/player/movement/collisions.h"
#include "game/scene/water/water_level.h"

namespace player {

void DamageManager::OnCreated() {
  _playerController = &GetNode().Require<PlayerController>();
  _healthManager = &GetNode().Require<HealthManager>();
}
void DamageManager::OnEnabled() {
  _playerController->collisions->onFall.Add(this, &DamageManager::FallDamagePlayer);
}
void DamageManager::OnDisabled() {
  _playerController->collisions->onFall.Remove(this, &DamageManager::FallDamagePlayer);
}

void DamageManager::FallDamagePlayer(float fallHeight) {
  // An unknown water level counts as dry land.
  bool isInWater =
      scene::WaterLevel::IsKnown() && GetNode().Position().y < scene::WaterLevel::SurfaceHeight();
  if (!isInWater) DamageByFall(fallHeight);
}
void DamageManager::DamageByFall(float fallHeight) {
  // A fall of exactly the threshold hurts, and a higher one hurts no more.
  if (fallHeight >= float(fallDamageHeightThreshold)) _healthManager->Damage(fallDamage, &GetNode());
}

}  // namespace player
