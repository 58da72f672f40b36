#pragma once
// Buttons that lie over the game, where thumbs also walk and look round. Mouse and keys press them in any case.
//
// A finger that slides off a Button presses nothing: what lies below gets the slide, a stick or the game itself.

#include "engine/scene/component.h"

namespace engine {

struct Touch;

// Beside a HoldButton, which else is pressed as soon as a finger comes down on it: this one waits whether the finger rests
// or slides. So does every button and lever for a thumb that has landed beside it.
class YieldsToSlides : public Component {};

// While it is on, fingers go through all that lies below its node.
class ClosedToFingers : public Component {};

// Around what nobody needs in a hurry, as an advert's tile or a menu in the street: a finger that slips there looks round,
// even over the menu's plate.
class PressedAtRest : public Component {};
bool NeedsRest(const Node& button);

// Pixels a millimetre, on the device's own screen.
float Millimetre();
// Whether a finger is so far from where it came down that it means to look round, not what lies there.
bool HasSlid(const Touch& touch, bool needsRest = false);

}  // namespace engine
