#pragma once

#include "engine/scene/component.h"

namespace minigames {

// Beside the brain of a taxi's passenger or an ambulance's patient: their vehicles can be told to spare him.
class MiniGameClientMarker final : public engine::Component {};

}  // namespace minigames
