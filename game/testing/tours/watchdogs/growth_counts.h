#pragma once
// What the watchdog of growth counts by name, each thing alone.

#include "game/testing/tours/watchdogs/watchdogs.h"

namespace scene {
class GamePlayHandler;
}

namespace game::test::tours {

// The listeners of the events that live long and to which things listen that come and go.
GrowthWatch::Counts ListenersOf(const scene::GamePlayHandler& game);

// What runs, sounds or is marked at this moment, and how much there is to save.
GrowthWatch::Counts WhatGoesOnByItself();

// Nodes and listeners of what is there as long as the program runs. In the menu these are the same each time.
GrowthWatch::Counts WhatOutlivesTheCity();

}  // namespace game::test::tours
