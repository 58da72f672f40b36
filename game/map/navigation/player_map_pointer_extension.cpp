#include "game/map/navigation/player_map_pointer_extension.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/map/mini_map_module.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace map {

void PlayerMapPointerExtension::OnEnabled() {
  scene::GamePlayHandler* game = scene::GamePlayHandler::Instance;
  if (!game) return;
  _playerHandler = game->PlayerHandler;
  _map = game->MiniMapModule;
  if (_map) _map->ActivateNavigator(GetNode(), true);
}

void PlayerMapPointerExtension::OnDisabled() {
  if (_map) _map->DeactivateNavigator(GetNode());
}

void PlayerMapPointerExtension::OnTriggerEnter(engine::Collider& other) {
  engine::Node& mover = other.AttachedBody() ? other.AttachedBody()->GetNode() : other.GetNode();
  if (_playerHandler && _playerHandler->IsRelatesToMovingPlayer(&mover)) GetNode().Destroy();
}

}  // namespace map
