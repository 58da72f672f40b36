/*
 * Runs a timed motion as a coroutine that adds up frame times.
 */
#include "game/adventures/verity/each_frame.h"

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"

namespace adventures {

engine::Task<> EachFrame(engine::Ref<engine::Component> who, float seconds, std::function<void(float)> show) {
  for (float elapsed = 0; elapsed < seconds;) {
    elapsed += engine::TheClock().DeltaTime();
    show(engine::Clamp01(elapsed / seconds));
    co_await engine::NextFrame();
    // The mover may have gone during the wait, so this comes before the next `show`.
    if (!who) throw engine::Cancelled();
  }
}

}  // namespace adventures
