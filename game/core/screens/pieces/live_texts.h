#pragma once
// Texts that change by themselves. Both stand beside a Label.
//
//   make::Text("", "number").Component<core::RunningNumber>().Keep(_points)      _points->RunTo(175);
//   pieces::Countdown("Time").Keep(_time)                                        _time->Count([this] { return _pass.TimeLeft(); });

#include <functional>
#include <string>

#include "engine/anim/tween.h"
#include "engine/ui/make.h"
#include "game/core/time/date_time.h"

namespace core {

// Runs to each new value, also in a pause.
class RunningNumber : public engine::Component {
 public:
  std::string format = "{0}";
  float duration = 0.4f;  // seconds
  void Set(int value);
  void RunTo(int value);
  int Value() const { return _value; }

 private:
  void Show(int value);
  int _value = 0;
  engine::Tween _running;
};

// Asks each second how much time is left, also in a pause, and tells once when none is.
class CountdownText : public engine::Component {
 public:
  using Left = std::function<TimeSpan()>;
  using Format = std::string (*)(TimeSpan);
  engine::Event<> OnEnded;

  void Count(Left left, Format format = nullptr);  // without one: "24 d 23 h", "3 h 20 m", "12:05"
  void Stop() { _left = nullptr; }
  void OnUpdate() override;
  void OnEnabled() override { _next = 0; }

 private:
  Left _left;
  Format _format = nullptr;
  float _next = 0;  // of unscaled time
};

namespace pieces {
// A clock and the time that is left, on a pill. Keep its CountdownText.
engine::make::Element Countdown(std::string name);
}  // namespace pieces

}  // namespace core
