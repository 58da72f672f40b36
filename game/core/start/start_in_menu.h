#pragma once
// For tests: the game starts in its main menu, where otherwise only later sessions begin.
//
//   core::StartInMenu();
//   core::WaitForMenu(running);

#include "engine/app/run.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/state/player_record/player_service_data.h"
#include "game/testing/saved_game.h"

namespace core {

// In time before the first scene is done.
inline void BeginInMenu() {
  engine::TheContent().Require<state::PlayerServiceData>("settings/player").showMenuSession = 1;
}

inline void StartInMenu() {
  BeginInMenu();
  game::test::BeginBehindWelcome();
  engine::OpenFirstScene();
}

inline void WaitForMenu(engine::test::TestEngine& running) {
  const bool isThere = running.RunUntil([] {
    const ProviderContainer* game = ProviderContainer::Instance;
    return game && game->SceneProvider && !game->SceneProvider->IsLoading() &&
           engine::TheScenes().Active().Name() == "MainMenu";
  });
  if (!isThere) throw engine::InvalidOperation("The main menu does not come.");
}

}  // namespace core
