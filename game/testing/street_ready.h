#pragma once

#include "engine/testing/game_run.h"

namespace game::test {

// The city is loaded, and the player may move.
bool IsStreetReady();
inline void WaitForStreet(engine::test::GameRun& run) { run.WaitFor("the street", IsStreetReady); }

}  // namespace game::test
