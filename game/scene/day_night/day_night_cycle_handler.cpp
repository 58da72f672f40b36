/*
 * Turns elapsed game time into a fraction of a day, finds the period that fraction lies in and
 * fades the sun and the environment into its look. No running counter is kept: only the game time
 * at which the day began is stored, and each reading is derived from it. Init has to come before
 * the worker starts, as it hands over the callbacks and reads the sun's yaw and roll. The list of
 * periods is filled when the worker starts; until then setting, showing and saving the time do
 * nothing. A version number, raised when the time is set or a time lapse begins, tells a running
 * transition that it is outdated.
 */
#include "game/scene/day_night/day_night_cycle_handler.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "game/scene/day_night/day_night_cycle_look.h"
#include "game/scene/day_night/day_time_storage.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"

namespace scene {

using engine::Routine;
using engine::Wait;

namespace {

float Now() { return engine::TheClock().Time(); }

// Damaged numbers count as the beginning of the day.
float Wrapped(float fraction) { return std::isfinite(fraction) ? engine::Repeat(fraction, 1) : 0; }

// The sun only ever sinks: from the night it comes up again on the other side.
float Turned(float from, float to, float t) { return from - engine::Repeat(from - to, 360) * t; }

// The node and the renderer's main light each hold a rotation, so both are set together.
void Aim(engine::Node& light, float pitch, float yaw, float roll) {
  light.SetRotation(engine::Quat::FromEuler(pitch, yaw, roll));
  engine::TheRenderer().environment.mainLight.rotation = light.Rotation();
}

}  // namespace

DayNightCycleHandler::DayNightCycleHandler(core::ICoroutineHandler& coroutines,
                                           IApplicationEventsProvider& application,
                                           DayNightCycleBindings bindings,
                                           const DayNightCycleManagerData& data,
                                           state::Storage<DayTimeStorage>& storage)
    : _application(application),
      _bindings(bindings),
      _data(data),
      _storage(storage),
      _cycleWorker(&coroutines, data.cycleWorker) {}

void DayNightCycleHandler::Init() {
  _cycleWorker.SetStartedCallback([this] { return StartCycle(); });
  _cycleWorker.SetProcessCallback([this] { return CheckPeriod(); });
  // Aim rebuilds the whole rotation from angles, so the scene's yaw and roll are read once and
  // handed back each time; only the pitch follows the day.
  engine::Vec3 angles = _bindings.lightDirection->Rotation().Euler();
  _lightYaw = angles.y;
  _lightRoll = angles.z;
  _storage.OnBeforeSaveEvent.Add(this, &DayNightCycleHandler::StoreTime);
  _application.OnApplicationPauseEvent.Add(this, &DayNightCycleHandler::OnPause);
  _application.OnApplicationFocusEvent.Add(this, &DayNightCycleHandler::OnFocus);
  engine::TheApplication().OnQuit.Add(this, &DayNightCycleHandler::SaveTime);
}

void DayNightCycleHandler::Dispose() {
  // Whoever comes back from the menu finds the same hour.
  StoreTime();
  // An empty list means that the clock never started, so there is no time worth writing.
  if (!_orderedParameters.empty()) _storage.RequestFlush();
  _storage.OnBeforeSaveEvent.Remove(this, &DayNightCycleHandler::StoreTime);
  _application.OnApplicationPauseEvent.Remove(this, &DayNightCycleHandler::OnPause);
  _application.OnApplicationFocusEvent.Remove(this, &DayNightCycleHandler::OnFocus);
  engine::TheApplication().OnQuit.Remove(this, &DayNightCycleHandler::SaveTime);
}

// --- the clock ---------------------------------------------------------------------------------------------------

float DayNightCycleHandler::Elapsed() const {
  // Not wrapped: the result passes 1 until CheckPeriod begins the next day. A day without length
  // counts as 0 instead of dividing by zero.
  float days = _data.dayDuration > 0 ? (Now() - _startTime) / _data.dayDuration : 0;
  return std::isfinite(days) ? days : 0;
}

float DayNightCycleHandler::DayPercent() const { return Wrapped(Elapsed()); }
// Clamped where DayPercent wraps: once the day is over the clock waits at 07:00 until the day is
// restarted, so it does not run ahead and jump back.
DayNightTime DayNightCycleHandler::GetCurrentTime() const { return GetTimeAt(engine::Clamp01(Elapsed())); }

// Half a day is 43200 s, and with the 25200 s of the morning 68400 s, which is 19:00. 17/24 comes
// to 86400 s and wraps to midnight.
DayNightTime DayNightCycleHandler::GetTimeAt(float fraction) {
  float seconds = engine::Repeat(fraction * float(TimeFullDay) + float(TimeDayStart), float(TimeFullDay));
  int whole = int(std::floor(seconds));
  return {whole / SecondsInHour, whole % SecondsInHour / SecondsInMinute};
}

// Rounds counted from midnight, not from the start of the day, so the steps fall on round clock
// times. With 15 minutes, 449 s into the day is 25649 / 900 = 28.499 steps, so 28 and 07:00; 451 s
// gives 28.501, so 29 and 07:15.
float DayNightCycleHandler::RoundPercentToMinutes(float fraction, int stepMinutes) {
  if (stepMinutes < 1) return fraction;
  float step = float(stepMinutes * SecondsInMinute);
  float steps = std::nearbyint((fraction * float(TimeFullDay) + float(TimeDayStart)) / step);
  // Half a second more, so that the clock does not show the minute before.
  return (step * steps - float(TimeDayStart) + 0.5f) / float(TimeFullDay);
}

// Relies on the starts falling from entry to entry (night, evening, day), so the first one already
// reached is the current period. With starts 0.6, 0.5 and 0, a fraction of 0.55 passes over the
// night and finds the evening.
int DayNightCycleHandler::GetPeriodIndex(float fraction) const {
  for (size_t i = 0; i < _orderedParameters.size(); ++i) {
    if (_orderedParameters[i].startPercent <= fraction) return int(i);
  }
  // Before the day's own start nothing matches and the last entry stands in. An empty list gives
  // -1, which must not be used as an index.
  return int(_orderedParameters.size()) - 1;
}

void DayNightCycleHandler::SetDayPercent(float fraction) {
  if (_orderedParameters.empty()) return;
  // A transition under way sees the new number after its next wait and ends without touching light
  // or period again.
  ++_timeVersion;
  fraction = Wrapped(fraction);
  // Puts the beginning of the day into the past: half of a 240 s day places it 120 s before now.
  _startTime = Now() - fraction * _data.dayDuration;
  _periodIndex = GetPeriodIndex(fraction);
  const EnvironmentParameters& period = _orderedParameters[size_t(_periodIndex)];
  _lightRotation = period.skyboxParameters.angle;
  InstantTransition(period);
}

// --- from period to period ---------------------------------------------------------------------------------------

Routine DayNightCycleHandler::StartCycle() {
  _orderedParameters = _data.GetOrderedParameters();
  const DayTimeStorage& stored = _storage.GetData();
  // Without a stored time the day begins at 0. Either way the look is there at once, not faded in,
  // and the period is announced.
  SetDayPercent(stored.saved ? stored.dayPercent : 0);
  return {};
}

Routine DayNightCycleHandler::CheckPeriod() {
  // The time lapse decides what is seen, so no change of period may start underneath it.
  if (_timeLapse) co_return;
  float day = std::max(Elapsed(), 0.0f);
  if (day >= 1) {
    // The new day counts from the check that notices the end, so what has run past the end is
    // dropped.
    _startTime = Now();
    day = 0;
  }
  int index = GetPeriodIndex(day);
  if (index == _periodIndex || _orderedParameters[size_t(index)].startPercent > day) co_return;
  int version = _timeVersion;
  co_yield Transition(_orderedParameters[size_t(index)]);
  // Only a change that ran to its end moves the index. If the time was set meanwhile,
  // SetDayPercent has already chosen an index that must not be overwritten.
  if (version == _timeVersion) _periodIndex = index;
}

// The target is taken by value because the coroutine lives on across frames and must not depend on
// an entry of the list.
Routine DayNightCycleHandler::Transition(EnvironmentParameters target) {
  EnvironmentParameters source = DayNightLook::Capture();
  float from = _lightRotation, to = target.skyboxParameters.angle;
  int version = _timeVersion;
  for (float remaining = _data.transitionSpeed; remaining > 0;) {
    co_yield Wait::Frame();
    // Tested right after the wait and before anything is applied, since the time may have been set
    // during the frame.
    if (version != _timeVersion) co_return;
    remaining -= engine::TheClock().DeltaTime();
    // The last frame usually overshoots; the clamp makes it land exactly on the target.
    float t = engine::Clamp01(1 - remaining / _data.transitionSpeed);
    DayNightLook::Apply(source, target, t);
    _lightRotation = from + (to - from) * t;
    // From -100 to 50 the sun turns down by 210 degrees to -310, the same direction as 50.
    // _lightRotation itself ends on 50, so the angles do not grow from day to day.
    Aim(*_bindings.lightDirection, Turned(from, to, t), _lightYaw, _lightRoll);
  }
  EnterPeriod(target.dayPeriod);
}

// The clock, the period index and the version stay as they are: called on its own it changes only
// the look and the announced period, and a running transition goes on over it.
void DayNightCycleHandler::InstantTransition(const EnvironmentParameters& target) {
  DayNightLook::Apply(target);
  _lightRotation = target.skyboxParameters.angle;
  Aim(*_bindings.lightDirection, _lightRotation, _lightYaw, _lightRoll);
  EnterPeriod(target.dayPeriod);
}

void DayNightCycleHandler::EnterPeriod(core::DayPeriod period) {
  // Stored before the event, so that a listener who asks for the current period gets the new one.
  _dayPeriod = period;
  OnDayPeriodChanged(period);
}

// --- time lapse --------------------------------------------------------------------------------------------------

void DayNightCycleHandler::BeginTimeLapse() {
  _timeLapse = true;
  // Ends a transition under way, which would otherwise paint over the time lapse.
  ++_timeVersion;
}

void DayNightCycleHandler::EndTimeLapse(float fraction) {
  _timeLapse = false;
  // Set before saving, so that the chosen hour is the one written.
  SetDayPercent(fraction);
  SaveTime();
}

void DayNightCycleHandler::ShowTimeLapse(float fraction, float target, float weight) {
  if (_orderedParameters.empty()) return;
  EnvironmentParameters look = SmoothLookAt(fraction);
  EnvironmentParameters period = _orderedParameters[size_t(GetPeriodIndex(Wrapped(target)))];
  float& angle = period.skyboxParameters.angle;
  // Shifts the period's angle by whole turns until it is within half a turn of the look's, so the
  // blend takes the short way: for a look at -310, 50 becomes -310.
  angle += 360 * std::nearbyint((look.skyboxParameters.angle - angle) / 360);
  look = DayNightLook::Blend(look, period, weight);
  DayNightLook::Apply(look);
  Aim(*_bindings.lightDirection, look.skyboxParameters.angle, _lightYaw, _lightRoll);
}

// Each period's look from the moment at which the change into it is over (its anchor) until some hours before the next
// anchor; from there on it blends into the next one.
EnvironmentParameters DayNightCycleHandler::SmoothLookAt(float fraction) {
  constexpr int kKeys = 3;
  fraction = Wrapped(fraction);
  // The list runs night, evening, day, so it is read backwards; key 3 is the day again, that of
  // tomorrow.
  auto key = [this](int k) -> const EnvironmentParameters& {
    return _orderedParameters[size_t(kKeys - 1 - k % kKeys)];  // day, evening, night
  };
  float change = _data.dayDuration > 0 ? _data.transitionSpeed / _data.dayDuration : 0;
  std::array<float, kKeys + 1> anchors, angles;
  for (int k = 0; k <= kKeys; ++k) {
    float angle = key(k).skyboxParameters.angle;
    // The integer division is 0 for the first three keys and 1 for the last, which puts it a whole
    // day later.
    anchors[size_t(k)] = key(k).startPercent + change + float(k / kKeys);
    // Unrolled so that each angle lies below the one before: 50, 8, -100 and again 50 become 50,
    // 8, -100, -310.
    angles[size_t(k)] = k == 0 ? angle : Turned(angles[size_t(k - 1)], angle, 1);
  }
  // Before the day's anchor the night is still blending into the day, so the moment is counted as
  // late in the previous day.
  if (fraction < anchors[0]) fraction += 1;
  int k = 0;
  while (k < kKeys - 1 && fraction >= anchors[size_t(k + 1)]) ++k;
  float end = anchors[size_t(k + 1)];
  // A period shorter than the blend starts blending at its own anchor, not before it.
  float begin = std::max(anchors[size_t(k)], end - TimeLapseBlendHours / 24);
  float weight = begin == end ? 0 : engine::Clamp01((fraction - begin) / (end - begin));
  EnvironmentParameters look = DayNightLook::Blend(key(k), key(k + 1), weight);
  // Blend mixed the plain angles, which would let the sun climb back from night to day; the
  // unrolled ones keep it sinking.
  look.skyboxParameters.angle = engine::Lerp(angles[size_t(k)], angles[size_t(k + 1)], weight);
  return look;
}

// --- saving ------------------------------------------------------------------------------------------------------

void DayNightCycleHandler::StoreTime() {
  // Before the clock has started, a save must not replace the stored hour.
  if (_orderedParameters.empty()) return;
  _storage.GetData().saved = true;
  _storage.GetData().dayPercent = DayPercent();
}
void DayNightCycleHandler::SaveTime() {
  // The time itself is filled in by StoreTime, which hangs on the storage's event before saving.
  if (!_orderedParameters.empty()) _storage.Flush();
}
void DayNightCycleHandler::OnPause(bool paused) {
  if (paused) SaveTime();
}
void DayNightCycleHandler::OnFocus(bool hasFocus) {
  if (!hasFocus) SaveTime();
}

// Entered into the scene's table during static initialisation. The game is passed twice, as host
// of the coroutines and as source of the application's events.
static const SceneObject<DayNightCycleHandler> row(
    "DayNightCycleHandler",
    [](GamePlayHandler& game) {
      return std::make_unique<DayNightCycleHandler>(game, game, game.Bindings<DayNightCycleBindings>(),
                                                    *game.Data->dayNightCycleManagerData,
                                                    *game.SaveMachine->DayTimeStorage);
    },
    [](GamePlayHandler&, DayNightCycleHandler& self) { self.Init(); },
    &GamePlayHandler::DayNightCycleHandler);

}  // namespace scene
