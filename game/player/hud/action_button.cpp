#include "game/player/hud/action_button.h"

#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/finger_rules.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/scene/markers/ui_propagate_over_touch.h"

namespace player {

void AbstractActionButton::Init(player::InputManager& inputManager) {
  InputManager = inputManager;
  Button = &GetNode().Require<engine::HoldButton>();
  // Thumbs land here to walk and look round as well. Only the one that looks round while it fires fires at once.
  engine::Node& node = GetNode();
  if (!node.GetComponent<scene::UIPropagateOverTouch>()) node.AddComponent<engine::YieldsToSlides>();
  node.AddComponent<core::KeepsMarkersOff>();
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
