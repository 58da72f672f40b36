#include "game/weapons/hud/player_ui_controls_state_manager.h"

#include "engine/ui/graphic.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/ui/widgets/buttons.h"

namespace weapons {

void PlayerUIControlsStateManager::SetFireIcon(const engine::Sprite* sprite) {
  for (auto& image : fireIcons) image->SetSprite(sprite);
}

void PlayerUIControlsStateManager::ResetFireCooldowns() {
  for (auto& cooldown : fireButtonCooldowns) cooldown->ResetCooldown();
}

void PlayerUIControlsStateManager::SetFireCooldowns(float seconds) {
  for (auto& cooldown : fireButtonCooldowns) cooldown->SetCooldown(seconds);
}

static const auto row =
    scene::SceneObject<PlayerUIControlsStateManager>::InScene("PlayerUIControlsStateManager");

}  // namespace weapons
