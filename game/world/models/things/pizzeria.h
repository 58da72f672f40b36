#pragma once
// The pizzeria's ground floor: the guests' room, and behind its hatch the kitchen. What the cook works at are props,
// which the job places.

#include "game/world/city/parts.h"

namespace world {

class House;

constexpr Vec3 kPizzeriaInside{17.4f, 3.9f, 13.4f};  // metres between its walls, and up to its ceiling
constexpr float kWorktopHeight = 1;
constexpr float kPantryStep = 0.7f;  // from tray to tray on the ingredients' counter

// The body of the house, with both rooms.
void PizzeriaRooms(House& h);

}  // namespace world
