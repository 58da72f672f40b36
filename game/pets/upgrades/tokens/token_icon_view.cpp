/*
 * Shows or hides its node once, on creation, and leaves it as it is where no gameplay handler
 * exists.
 */
#include "game/pets/upgrades/tokens/token_icon_view.h"

#include "engine/scene/node.h"
#include "game/core/start/provider_container.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace pets {

void TokenIconView::OnCreated() {
  const auto* game = scene::GamePlayHandler::Instance;
  if (game) GetNode().SetActive(game->ProviderContainer->ProgressionProvider->HasTokensToEarn());
}

}  // namespace pets
