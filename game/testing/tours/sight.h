#pragma once
// What a player sees of the running game at one moment, as far as it tells him what he can do.

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Box;
}
namespace scene {
class GamePlayHandler;
}

namespace game::test::tours {

scene::GamePlayHandler* RunningGame();   // null in the menu and while a scene loads
bool Reaches(std::string_view element);  // a finger would
bool IsPaused();                         // time, or the player under a screen
bool HasControl();                       // time runs, and a stick shows
std::vector<engine::Box*> Buttons();     // that a finger reaches
std::vector<engine::Box*> WaysOn();      // those of them that close a screen or answer it
std::string TextsOnScreen();

}  // namespace game::test::tours
