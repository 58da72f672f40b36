#pragma once

#include "game/world/things/things_builder.h"

namespace world {

class ShopInteraction;
class SwitcherEventInteraction;

// A lever on a post, off at first.
SwitcherEventInteraction& PlaceSwitch(ThingsBuilder& builder, const ThingData& data, core::WordIDs title);
// What is bought there is heard, and is not lost with the battery.
void RingUpAndSave(ShopInteraction& counter);

}  // namespace world
