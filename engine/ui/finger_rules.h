#pragma once
// Buttons that lie over the game, where thumbs also walk and look round. Mouse and keys press them in any case.
//
// A finger that slides off a Button presses nothing: what lies below gets the slide, a stick or the game itself.

#include "engine/scene/component.h"

namespace engine {

// Beside a HoldButton, which else is pressed as soon as a finger comes down: this one waits a moment whether the finger
// slides.
class YieldsToSlides : public Component {};

// While it is on, fingers go through all that lies below its node.
class ClosedToFingers : public Component {};

}  // namespace engine
