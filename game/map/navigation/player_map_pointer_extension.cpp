#include "game/map/navigation/player_map_pointer_extension.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/map/mini_map_module.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"

namespace map {

void PlayerMapPointerExtension::OnEnabled() {
  scene::GamePlayHandler* game = scene::GamePlayHandler::Instance;
  if (!game) return;
  _playerHandler = game->PlayerHandler;
  _map = game->MiniMapModule;
  if (!_map) return;
  _map->ActivateNavigator(GetNode(), true);
  game->EventMachine->OnTargetChanged.Add(this, &PlayerMapPointerExtension::OnGoalTaken);
}

// Null gives goal and way back to the story, which first takes up its own. The player's own destination stays.
void PlayerMapPointerExtension::OnGoalTaken(story::ITargetItem* goal) {
  if (goal) return _map->DeactivateNavigator(GetNode(), false);
  scene::GamePlayHandler::Instance->ExecuteDelayed(
      [self = engine::Ref(this)] {
        if (self && self->IsActive() && !self->_map->Navigator().HasOwnDestination())
          self->_map->ActivateNavigator(self->GetNode(), true);
      },
      engine::Wait::Frame());
}

void PlayerMapPointerExtension::OnDisabled() {
  if (!_map) return;
  if (scene::GamePlayHandler* game = scene::GamePlayHandler::Instance)
    game->EventMachine->OnTargetChanged.Remove(this, &PlayerMapPointerExtension::OnGoalTaken);
  _map->DeactivateNavigator(GetNode());
}

void PlayerMapPointerExtension::OnTriggerEnter(engine::Collider& other) {
  engine::Node& mover = other.AttachedBody() ? other.AttachedBody()->GetNode() : other.GetNode();
  if (_playerHandler && _playerHandler->IsRelatesToMovingPlayer(&mover)) GetNode().Destroy();
}

}  // namespace map
