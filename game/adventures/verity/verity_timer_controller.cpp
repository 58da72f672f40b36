#include "game/adventures/verity/verity_timer_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace adventures {

using core::DateTime;
using core::TimeSpan;

constexpr double kSecondsAnHour = 3600;

DateTime VerityTimerController::UtcNow() {
  int64_t milliseconds = engine::TheClock().UnixMilliseconds();
  DateTime now = DateTime::FromUnixSeconds(milliseconds / 1000, DateTime::Kind::Utc);
  now.ticks += milliseconds % 1000 * (TimeSpan::kSecond / 1000);
  return now;
}

VerityTimerController::VerityTimerController(double waitingDurationHours)
    : VerityTimerController(waitingDurationHours, UtcNow, [] { return engine::TheClock().RealTime(); }) {}

VerityTimerController::VerityTimerController(double waitingDurationHours, UtcClock utcNow,
                                             RealtimeClock realtime)
    : _waitingDurationSeconds(std::max(0.0, waitingDurationHours * kSecondsAnHour)),
      _utcNow(std::move(utcNow)),
      _realtime(std::move(realtime)) {}

void VerityTimerController::Starting(int64_t captureTicks, int64_t checkpointTicks, double elapsedSeconds) {
  if (std::exchange(_hasStarted, true)) return;
  bool hasCheckpoint = checkpointTicks > 0;
  int64_t base = hasCheckpoint ? checkpointTicks : captureTicks;
  // A clock that was set back adds nothing.
  int64_t ticksSince = base >= 1 ? std::max<int64_t>(0, _utcNow().ticks - base) : 0;
  double saved = hasCheckpoint ? std::max(0.0, elapsedSeconds) : 0;
  _elapsedSecondsAtStart = ClampElapsed(double(ticksSince) / double(TimeSpan::kSecond) + saved);
  _realtimeAtStart = _lastUpdateTime = _realtime();
}

double VerityTimerController::ClampElapsed(double seconds) const {
  return std::clamp(seconds, 0.0, _waitingDurationSeconds);
}

double VerityTimerController::GetElapsedSeconds() const {
  if (!_hasStarted) return 0;
  return ClampElapsed(_elapsedSecondsAtStart + std::max(0.0, _realtime() - _realtimeAtStart));
}

TimeSpan VerityTimerController::GetRemainingTime() const {
  double remaining = _waitingDurationSeconds - GetElapsedSeconds();
  return {int64_t(std::llround(remaining * double(TimeSpan::kSecond)))};
}

VerityTimerController::Checkpoint VerityTimerController::GetCheckpoint() const {
  return {_utcNow().ticks, GetElapsedSeconds()};
}

void VerityTimerController::UpdateFrame() {
  if (!_hasStarted || _hasExpired) return;
  double now = _realtime();
  if (now - _lastUpdateTime < UpdateInterval) return;
  _lastUpdateTime = now;
  TimeSpan remaining = GetRemainingTime();
  _hasExpired = remaining.ticks <= 0;
  bool expires = _hasExpired;
  engine::Ref<VerityTimerController> self(this);
  OnTimerTickedEvent(remaining);
  if (expires && self) OnTimerExpiredEvent();
}

}  // namespace adventures
