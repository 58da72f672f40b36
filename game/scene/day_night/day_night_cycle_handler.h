#pragma once
// The clock of the city, and the light that goes with it. A day begins at 07:00 and is counted as a fraction from 0 to
// 1. It has three periods with a look each; a check now and then begins the slow change into the next one. The time is
// saved, and everybody who cares hears of a new period.

#include <array>
#include <vector>

#include "engine/async/routine.h"
#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/time/worker.h"
#include "game/scene/day_night/day_night_cycle_manager_data.h"

namespace state {
template <class T>
class Storage;
}  // namespace state

namespace scene {

struct DayTimeStorage;
class IApplicationEventsProvider;

struct DayNightTime {
  int Hours = 0, Minutes = 0;
  bool operator==(const DayNightTime&) const = default;
};

struct DayNightCycleBindings {
  engine::Ref<engine::Node> lightDirection;  // the sun shines along its forward
};

class DayNightCycleHandler : public engine::Tracked {
 public:
  static constexpr int TimeDayStart = 25200;  // s on the clock when a day begins
  static constexpr int TimeFullDay = 86400, SecondsInHour = 3600, SecondsInMinute = 60;
  static constexpr float TimeLapseBlendHours = 2.5f;  // so long before a period a time lapse blends into it

  DayNightCycleHandler(core::ICoroutineHandler& coroutines, IApplicationEventsProvider& application,
                       DayNightCycleBindings bindings, const DayNightCycleManagerData& data,
                       state::Storage<DayTimeStorage>& storage);
  void Init();
  void Starting() { _cycleWorker.Start(); }
  void Stop() { _cycleWorker.Stop(); }
  void Dispose();
  void RemoveListeners() { Dispose(); }

  engine::Event<core::DayPeriod> OnDayPeriodChanged;
  core::DayPeriod GetCurrentDayPeriod() const { return _dayPeriod; }

  // --- the clock ---
  float DayPercent() const;
  void SetDayPercent(float fraction);  // light and period follow at once
  DayNightTime GetCurrentTime() const;
  static DayNightTime GetTimeAt(float fraction);
  static float HoursToPercent(float hours) { return hours * float(SecondsInHour) / float(TimeFullDay); }
  // To whole steps of the clock; may come out above 1.
  static float RoundPercentToMinutes(float fraction, int stepMinutes);

  void InstantTransition(const EnvironmentParameters& target);

  // --- a time lapse: shows other hours while the clock runs on underneath ---
  void BeginTimeLapse();
  // The look at `fraction`, pulled by `weight` (0 to 1) towards that of the period in which `target` lies.
  void ShowTimeLapse(float fraction, float target, float weight);
  void EndTimeLapse(float fraction);

 private:
  float Elapsed() const;  // in days, since the day began
  int GetPeriodIndex(float fraction) const;
  engine::Routine StartCycle();
  engine::Routine CheckPeriod();
  engine::Routine Transition(EnvironmentParameters target);
  void EnterPeriod(core::DayPeriod period);
  EnvironmentParameters SmoothLookAt(float fraction);

  void StoreTime();
  void SaveTime();
  void OnPause(bool paused);
  void OnFocus(bool hasFocus);

  IApplicationEventsProvider& _application;
  const DayNightCycleBindings _bindings;
  const DayNightCycleManagerData& _data;
  state::Storage<DayTimeStorage>& _storage;
  core::Worker _cycleWorker;

  std::vector<EnvironmentParameters> _orderedParameters;  // night, evening, day; empty until the clock runs
  float _startTime = 0;                                   // game time at which this day began
  int _periodIndex = 0;                                   // of the look that was applied last
  int _timeVersion = 0;  // a transition ends when somebody else has set the time
  bool _timeLapse = false;
  core::DayPeriod _dayPeriod = core::DayPeriod::Day;
  float _lightRotation = 0;  // the sun's pitch, in degrees
  float _lightYaw = 0, _lightRoll = 0;
};

}  // namespace scene
