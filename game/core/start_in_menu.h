#pragma once
// For tests: starts the game in its main menu, where otherwise only later sessions begin.

#include "engine/app/run.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/state/player_service_data.h"

namespace core {

inline void StartInMenu() {
  engine::TheContent().Find<state::PlayerServiceData>("settings/player")->showMenuSession = 1;
  engine::OpenFirstScene();
}

}  // namespace core
