#pragma once

#include <functional>

#include "engine/async/task.h"
#include "engine/base/object.h"

namespace story {

// Not built yet: there is no intro to show, so it is over at once.
class IntroStoryScenario : public engine::Tracked {
 public:
  engine::Task<> Starting(std::function<void()> onFinished) {
    onFinished();
    return engine::Task<>::Done();
  }
};

}  // namespace story
