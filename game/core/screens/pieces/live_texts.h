#pragma once
// The time that is left. Numbers that run after what he owns are game/ui/widgets/amount_text_observers.h.
//
//   pieces::Countdown("Time").Keep(_time)       _time->Count([this] { return _pass.TimeLeft(); });

#include <functional>
#include <string>

#include "engine/ui/make.h"
#include "game/core/time/date_time.h"

namespace core {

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
