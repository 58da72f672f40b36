#pragma once
// What a player notices by itself: markers, rings, beams, signs, pieces of screens, sounds that go on, the camera.

#include <set>
#include <string>
#include <vector>

namespace engine {
class Node;
}

namespace game::test::tours {

// Of all scenes, but for the city, for what lives there and for what lies about.
std::vector<engine::Node*> WhatCatchesTheEye();
// Of the display that follows all that he does, by their paths.
std::set<std::string> WhatTheDisplayShows();
bool IsOfTheStory(const engine::Node& node);
std::string PathOf(const engine::Node& node);
// By an opaque picture as large as the screen, whoever shows it, or because no camera looks at it.
bool IsWorldHidden();

}  // namespace game::test::tours
