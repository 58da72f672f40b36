// What the player is at the moment, and what the scene shows of him then.

#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/modes/player_machine.h"

namespace player {

using scene::GameObjects;

void PlayerHandler::SetWalkingMode() {
  _currentMovingTransform = _currentBodyTransform = _playerTransform;
  EnablePlayerElements();
}

void PlayerHandler::EnablePlayerElements() {
  if (_isCutSceneActive) return;
  auto* shown = &_bindings.playerWalkerElements;
  bool ragdoll = _links && _links->playerMachine.RagdollState.IsActive();
  if (IsDriver() && !ragdoll) {
    shown = &_bindings.playerCarElements;
  } else if (!IsWalker()) {
    shown = ragdoll ? &_bindings.playerRagdollElements : nullptr;
  }
  // What stays on is not switched off in between: it would start anew.
  for (auto& element : _bindings.playerAllElements) {
    bool stays = shown && std::find(shown->begin(), shown->end(), element) != shown->end();
    if (element && !stays) element->SetActive(false);
  }
  if (shown) GameObjects::SetState(*shown, true);
}

void PlayerHandler::DisablePlayerElements() { GameObjects::SetState(_bindings.playerAllElements, false); }

// A vehicle that he drives would be left here first; whatever comes of that, he is taken away.
void PlayerHandler::OnKilled() { _links->playerMachine.Kill(); }
void PlayerHandler::OnArrested() { _links->playerMachine.Arrest(); }
void PlayerHandler::OnHealed() { _links->playerMachine.Heal(); }
void PlayerHandler::OnReleased() { _links->playerMachine.Release(); }

}  // namespace player
