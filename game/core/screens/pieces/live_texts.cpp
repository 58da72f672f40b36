/*
 * Writes the time that is left into a label. Count stores where to ask, and OnUpdate asks again at
 * most every quarter of a second of unscaled time, until nothing is left.
 */
#include "game/core/screens/pieces/live_texts.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"

namespace core {

static std::string ShortTime(TimeSpan left) {
  return left.ticks < TimeSpan::kHour ? Strings::GetRemainingTimeMS(left) : Strings::GetShortTimer(left);
}

void CountdownText::Count(Left left, Format format) {
  _left = std::move(left);
  _format = format ? format : &ShortTime;
  _next = 0;
  // Writes the text at once. With no time left this already fires OnEnded, so listeners belong
  // before Count.
  OnUpdate();
}

void CountdownText::OnUpdate() {
  const float now = engine::TheClock().UnscaledTime();
  if (!_left || now < _next) return;
  _next = now + 0.25f;
  const TimeSpan left = _left();
  GetNode().Require<engine::Label>().SetText(_format(std::max(left, TimeSpan())));
  if (left > TimeSpan()) return;
  // Comes before the event, so that a listener may start a new Count without losing it.
  Stop();
  OnEnded();
}

namespace pieces {

Element Countdown(std::string name) {
  return Plate("Countdown", "pill")
      .Pad({20, 8, 24, 8})
      .With(engine::make::Row(12).With(
          engine::make::Icon("clock", 34),
          engine::make::Text("", "message").Named(name).Component<CountdownText>()));
}

}  // namespace pieces
}  // namespace core
