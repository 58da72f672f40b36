#pragma once
// For tests: the game starts in its main menu, where otherwise only later sessions begin.

#include "engine/app/run.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/state/player_record/player_service_data.h"
#include "game/testing/saved_game.h"

namespace core {

// In time before the first scene is done.
inline void BeginInMenu() {
  engine::TheContent().Find<state::PlayerServiceData>("settings/player")->showMenuSession = 1;
}

inline void StartInMenu() {
  BeginInMenu();
  game::test::BeginBehindWelcome();
  engine::OpenFirstScene();
}

}  // namespace core
