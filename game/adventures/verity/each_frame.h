#pragma once

#include <functional>

#include "engine/async/task.h"
#include "engine/scene/component.h"

namespace adventures {

// Shows a motion: calls `show` in every frame of game time with the share that has passed, at last with 1. Ends as
// cancelled with whoever moves.
engine::Task<> EachFrame(engine::Ref<engine::Component> who, float seconds, std::function<void(float)> show);

}  // namespace adventures
