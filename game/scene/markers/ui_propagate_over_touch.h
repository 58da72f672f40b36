#pragma once

#include "engine/scene/component.h"

namespace scene {

// Marks an element of the interface that lets touches through to the game.
class UIPropagateOverTouch : public engine::Component {};

}  // namespace scene
