#pragma once
// The clocks of the game. Scaled time stands still in a pause, unscaled and real time go on.

#include <cstdint>

namespace engine {

class Clock {
 public:
  // Moves one frame on. `seconds` is what really passed (or what a test says did).
  void Advance(double seconds);

  // Game time: stands still while the time scale is 0. Inside a physics step these read the step's own time.
  float Time() const { return float(_inStep ? _stepTime : _time); }
  float DeltaTime() const { return _inStep ? _fixedDelta : _delta; }
  double TimeExact() const { return _inStep ? _stepTime : _time; }
  bool IsInStep() const { return _inStep; }
  // Ignores the time scale; frame by frame, uncapped.
  float UnscaledTime() const { return float(_unscaledTime); }
  float UnscaledDeltaTime() const { return _unscaledDelta; }
  // Seconds since the start, read live: it also moves within a frame (but not on a simulated clock).
  double RealTime() const;
  int FrameCount() const { return _frame; }

  float TimeScale() const { return _scale; }
  void SetTimeScale(float scale) { _scale = scale; }
  // The length of a physics step, in seconds.
  float FixedDeltaTime() const { return _fixedDelta; }
  void SetFixedDeltaTime(float seconds) { _fixedDelta = seconds; }
  // How far the drawn moment lies between the last two steps, 0 to 1.
  float StepFraction() const { return _stepFraction; }

  // The date: whole seconds since 1970 in UTC, and how far local time is ahead.
  int64_t UnixSeconds() const { return UnixMilliseconds() / 1000; }
  int64_t UnixMilliseconds() const;
  int LocalOffsetSeconds() const { return LocalOffsetSeconds(UnixSeconds()); }
  int LocalOffsetSeconds(int64_t atUnixSeconds) const;  // summer and winter differ

  // From now on time passes by Advance alone, the date too.
  void Simulate(int64_t unixSecondsNow, int localOffsetSeconds = 0);
  bool IsSimulated() const { return _simulated; }

  // For the frame loop: how many steps are due, and the bracket around each.
  int TakeSteps();
  void BeginStep();
  void EndStep();

 private:
  double _time = 0, _unscaledTime = 0, _stepTime = 0, _owed = 0;
  float _delta = 0, _unscaledDelta = 0, _scale = 1, _fixedDelta = 0.02f, _stepFraction = 0;
  int _frame = 0;
  bool _inStep = false, _simulated = false;
  double _realStart = Now();
  int64_t _simulatedStart = 0;
  int _simulatedOffset = 0;

  static double Now();
};

}  // namespace engine
