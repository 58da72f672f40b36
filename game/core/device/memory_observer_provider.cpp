/*
 * Answers the application's low-memory signal: a weak device trims pools, content and audio, and
 * any device announces the first signal to its own listeners.
 */
#include "game/core/device/memory_observer_provider.h"

#include <cmath>

#include "engine/app/application.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/device/weak_profile.h"
#include "game/scene/objects/runtime_pool_cleanup.h"

namespace core {

void MemoryObserverProvider::AddListeners() {
  engine::TheApplication().OnLowMemory.Add(this, &MemoryObserverProvider::OnLowMemory);
}
void MemoryObserverProvider::RemoveListeners() {
  engine::TheApplication().OnLowMemory.Remove(this, &MemoryObserverProvider::OnLowMemory);
}

void MemoryObserverProvider::OnLowMemory() {
  // Stands before the once-only check, so that later signals can still free memory although the
  // event fires a single time.
  CleanUpWeakDevice(this).Forget();
  if (std::exchange(_isLowMemory, true)) return;
  OnLowMemoryEvent();
}

engine::Task<> MemoryObserverProvider::CleanUpWeakDevice(engine::Ref<MemoryObserverProvider> self) {
  float now = engine::TheClock().UnscaledTime();
  // The last time begins at minus infinity, which lets the first clean-up through. After one at
  // 100 s, a signal at 120 s is dropped and one at 130 s runs.
  if (!WeakProfile::IsActive() || now - self->_lastWeakCleanupTime < WeakCleanupInterval) co_return;
  // Set before the first wait, so that a signal during the clean-up already finds the interval
  // running.
  self->_lastWeakCleanupTime = now;
  // What the pools let go is deleted at the end of the frame; only then is its content unused.
  if (scene::RuntimePoolCleanup::TrimUnused() > 0) co_await engine::NextFrame();
  co_await engine::TheContent().UnloadUnused();
  engine::TheAudio().DropUnused();
}

float MemoryObserverProvider::GetTotalMemoryRounded() {
  // 6000 MB is 5.86 GB and becomes 6144. In the default rounding mode a half goes to the even
  // number: 2560 MB is 2.5 GB and becomes 2048.
  return std::nearbyint(float(engine::TheApplication().SystemMemoryMb()) / 1024) * 1024;
}

}  // namespace core
