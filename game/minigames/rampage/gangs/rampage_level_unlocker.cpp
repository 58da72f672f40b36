#include "game/minigames/rampage/gangs/rampage_level_unlocker.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/time/coroutine_handler.h"
#include "game/core/time/deadline.h"
#include "game/minigames/rampage/gangs/rampage_trigger_view.h"

namespace minigames {

using engine::TheClock;
using Self = RampageLevelUnlocker;

bool Self::IsLevelUnlocked(int64_t unlockTime) { return TheClock().UnixSeconds() >= unlockTime; }

void Self::CheckLevel(int64_t unlockTime) { IsLevelUnlocked(unlockTime) ? Unlock() : StartTimer(unlockTime); }

void Self::Stop() { _coroutines.StopCoroutine(std::exchange(_counting, {})); }

void Self::Unlock() {
  Stop();
  for (const auto& trigger : _triggers) {
    if (trigger) trigger->SetLocked(false);
  }
}

void Self::StartTimer(int64_t unlockTime) {
  _unlockTimestamp = unlockTime;
  Stop();
  for (const auto& trigger : _triggers) {
    if (trigger) trigger->SetLocked(true);
  }
  _counting = _coroutines.StartCoroutine(CountDown());
}

// By the wall clock, so a pause does not hold it up, nor does a date that is set back meanwhile.
engine::Routine Self::CountDown() {
  const engine::Ref self(this);
  int64_t remaining = _unlockTimestamp - TheClock().UnixSeconds();
  while (self) {
    core::MendDeadline(_unlockTimestamp, TheClock().UnixSeconds(), remaining);
    remaining = _unlockTimestamp - TheClock().UnixSeconds();
    if (remaining < 1) break;
    for (const auto& trigger : _triggers) {
      if (trigger) trigger->UpdateTimer(remaining);
    }
    co_yield engine::Wait::RealSeconds(1);
  }
  if (!self) co_return;
  _counting = {};
  Unlock();
}

}  // namespace minigames
