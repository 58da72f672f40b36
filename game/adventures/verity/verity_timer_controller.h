#pragma once
// A wait of real hours that goes on while the game is closed. Its owner stores the checkpoint, and begins from it after
// the next start. Within a run the real-time clock counts, so nobody shortens the wait by changing the date meanwhile.
//
//   VerityTimerController timer(8);
//   timer.OnTimerExpiredEvent.Add(this, &Incubator::Ready);
//   timer.Starting(egg.begunTicks, egg.checkpointTicks, egg.elapsedSeconds);
//   timer.UpdateFrame();                                    // every frame
//   auto [ticks, elapsed] = timer.GetCheckpoint();          // whenever the record is written

#include <functional>

#include "engine/base/event.h"
#include "game/core/time/date_time.h"

namespace adventures {

class VerityTimerController : public engine::Tracked {
 public:
  static constexpr double UpdateInterval = 1;  // real seconds

  struct Checkpoint {
    int64_t utcTicks = 0;  // of 100 ns since the beginning of the year 1
    double elapsedSeconds = 0;
  };
  using UtcClock = std::function<core::DateTime()>;
  using RealtimeClock = std::function<double()>;  // seconds since the start of the game

  explicit VerityTimerController(double waitingDurationHours);
  VerityTimerController(double waitingDurationHours, UtcClock utcNow, RealtimeClock realtime);

  engine::Event<core::TimeSpan> OnTimerTickedEvent;  // with what remains, once a second
  engine::Event<> OnTimerExpiredEvent;               // once, after the tick that says 0

  static core::DateTime UtcNow();  // to the millisecond

  // Only the first call counts. Without a checkpoint (0) the wait runs since `captureTicks`.
  void Starting(int64_t captureTicks, int64_t checkpointTicks, double elapsedSeconds);
  void UpdateFrame();

  double GetElapsedSeconds() const;
  core::TimeSpan GetRemainingTime() const;
  Checkpoint GetCheckpoint() const;

 private:
  double ClampElapsed(double seconds) const;

  const double _waitingDurationSeconds;
  const UtcClock _utcNow;
  const RealtimeClock _realtime;
  double _elapsedSecondsAtStart = 0, _realtimeAtStart = 0, _lastUpdateTime = 0;
  bool _hasStarted = false, _hasExpired = false;
};

}  // namespace adventures
