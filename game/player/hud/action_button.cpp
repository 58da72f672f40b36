#include "game/player/hud/action_button.h"

#include "engine/scene/node.h"
#include "engine/ui/controls.h"

namespace player {

void AbstractActionButton::Init(player::InputManager& inputManager) {
  InputManager = inputManager;
  Button = &GetNode().Require<engine::HoldButton>();
}

void AbstractActionButton::Add(Input down, Input up) {
  Button->OnDown.Add(InputManager.Get(), down);
  Button->OnUp.Add(InputManager.Get(), up);
}

void AbstractActionButton::Remove(Input down, Input up) {
  if (!InputManager) return;
  Button->OnDown.Remove(InputManager.Get(), down);
  Button->OnUp.Remove(InputManager.Get(), up);
}

}  // namespace player
