#include "game/scene/gameplay/time_scale_handler.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/screens/windows/window_hold.h"
#include "game/core/time/time_scale_provider.h"
#include "game/scene/objects/pausable.h"
#include "game/services/adverts/adverts_provider.h"

namespace scene {

void TimeScaleHandler::Register(IPausable* pausable) {
  if (pausable && std::find(_pausables.begin(), _pausables.end(), pausable) == _pausables.end()) {
    _pausables.push_back(pausable);
  }
}

void TimeScaleHandler::Register(services::AdvertsProvider* adverts) {
  Register(static_cast<IPausable*>(adverts));
  _advertsProvider = adverts;
}

void TimeScaleHandler::Unregister(IPausable* pausable) { std::erase(_pausables, pausable); }

bool TimeScaleHandler::IsAnyPausablePaused() const {
  return core::WindowHold::HoldsTime() ||
         std::any_of(_pausables.begin(), _pausables.end(),
                     [](IPausable* pausable) { return pausable->IsPaused(); });
}

void TimeScaleHandler::UpdateFrame() {
  float now = engine::TheClock().UnscaledTime();
  if (now - _lastCheckTime < CHECK_INTERVAL) return;
  _lastCheckTime = now;
  if (_advertsProvider) _advertsProvider->CheckAdTimeout();
  if (engine::TheClock().TimeScale() != 0 || IsAnyPausablePaused()) return;
  _timeScaleProvider.ForcePlay();
}

}  // namespace scene
