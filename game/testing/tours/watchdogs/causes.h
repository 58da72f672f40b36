#pragma once
// What the player is in the middle of. Whatever shows or sounds for its sake ends with it.

#include <string>
#include <vector>

namespace scene {
class GamePlayHandler;
}

namespace game::test::tours {

using Causes = std::vector<std::string>;

Causes WhatGoesOn(scene::GamePlayHandler& game);
Causes WhatTheStoryWants();
// Somebody whom the map shows as an enemy is after him, or is hunted by him.
bool HasEnemies(scene::GamePlayHandler& game);

}  // namespace game::test::tours
