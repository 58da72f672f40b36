#include "game/services/adverts/break_pause_screen.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/audio.h"
#include "engine/audio/clip.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/screens/pen.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/top_message.h"
#include "game/services/adverts/house/brand_play.h"

namespace services {
namespace {

namespace make = engine::make;
using core::Pen;
using engine::Color;
using engine::Vec2;

constexpr double kLongestFrame = 1.0 / 3;

ENGINE_TEMPLATE("BreakPauseScreen", [](engine::Node& node) { BreakPauseScreen::Build(node); });

// Who looks out from behind the sign.
const Actor& Guest() {
  static const Actor dog{"items/pet_dog", {50, 35}, 30, 0, 1, {}};
  return dog;
}

// With each second he rises further.
void DrawSign(const Pen& pen, Vec2 size, float left) {
  const float w = size.x / 2, h = size.y / 2, up = h + (left > 2 ? -4.0f : left > 1 ? 34.0f : 72.0f);
  pen.painter.place = pen.place;
  pen.painter.PushClip({-w, 0, size.x, 400});
  BrandPlay::Peek(pen, Guest(), {0, up}, 210, {0.2f, left > 2 ? 1.0f : -1.0f}, left > 1 ? 0.2f : 1);
  pen.painter.PopClip();
  const Color purple = engine::TheLook().ColorOf("purple");
  pen.Box({-w, -h, size.x, size.y}, Color(), 44);
  pen.Box({6 - w, 6 - h, size.x - 12, size.y - 12}, purple * 0.86f, Color::Lerp(purple, {}, 0.25f), 38);
}

}  // namespace

BreakPauseScreen& BreakPauseScreen::Build(engine::Node& node) {
  node.SetActive(false);
  auto& self = node.AddComponent<BreakPauseScreen>();
  auto plate = core::Drawn(
      "Plate", [&self](const Pen& pen, Vec2 size) { DrawSign(pen, size, self.GetRemainingTime()); });
  auto disc = make::Picture("Number", 112, 112).Do([](engine::Node& made) {
    auto& image = made.Require<engine::Image>();
    image.color = {}, image.radius = 56;
  });
  auto number = make::Text("", "number").FontSize(84).Tint(BrandPlay::kInk).Center(0, 2);
  make::Screen("BreakPause", core::CanvasOrder::kToasts)
      .With(core::BelowLasting::Place(make::Row(20))
                .Named("BreakSign")
                .Component<core::TopMessage>(core::TopRank::Advert)
                .Component<engine::CanvasGroup>()
                .Keep(self._sign)
                .Pad({24, 18, 36, 18})
                .With(plate.Fill(), disc.With(number.Keep(self._timerText)), make::Icon("film", 52),
                      make::Picture("Gift", 112, 112).Hidden().Keep(self._giftsIcon),
                      make::Text("", "shout")
                          .Named("GiftCount")
                          .FontSize(72)
                          .Hidden()
                          .Keep(self._giftsCountText)))
      .Build(node);
  return self;
}

void BreakPauseScreen::SetTimer(float duration, std::function<void()> onComplete) {
  _duration = duration;
  _onComplete = std::move(onComplete);
  _elapsedTime = 0;
  _complete = false;
  _shownSeconds = 0;
  ShowSeconds();
}

void BreakPauseScreen::SetGift(const std::string& count, const core::IconSource& icon) {
  _giftsCountText->SetText(count);
  _giftsCountText->GetNode().SetActive(!count.empty());
  _giftsIcon->GetNode().SetActive(!icon.IsEmpty());
  _icons.Bind(_giftsIcon, icon);
}

float BreakPauseScreen::GetRemainingTime() const {
  return std::clamp(_duration - _elapsedTime, 0.0f, _duration);
}

void BreakPauseScreen::OnUpdate() {
  if (_complete) return;
  // It neither lies on an order, which he may have to answer, nor counts behind it.
  const bool isFree = core::TopMessage::IsFreeFor(core::TopRank::Advert);
  _sign->alpha = isFree ? 1 : 0;
  if (!isFree) return;
  const engine::Clock& clock = engine::TheClock();
  if (clock.TimeScale() > 0) _elapsedTime += std::min(clock.UnscaledDeltaTime(), float(kLongestFrame));
  if (SecondsLeft() != _shownSeconds && mayCome && !mayCome()) return Stop();
  ShowSeconds();
  if (_shownSeconds <= 0) FinishTimer();
}

int BreakPauseScreen::SecondsLeft() const { return int(std::ceil(GetRemainingTime())); }

void BreakPauseScreen::ShowSeconds() {
  const int seconds = SecondsLeft();
  if (std::exchange(_shownSeconds, seconds) == seconds) return;
  _timerText->SetText(std::to_string(seconds));
  constexpr const char* kTicks[] = {"adverts/sign 1", "adverts/sign 2", "adverts/sign 3"};
  if (seconds > 0 && seconds <= 3)
    engine::TheAudio().Play(engine::TheContent().Find<engine::AudioClip>(kTicks[seconds - 1]));
}

void BreakPauseScreen::Stop() {
  _complete = true;
  GetNode().SetActive(false);
  _icons.Dispose();
}

void BreakPauseScreen::FinishTimer() {
  Stop();
  if (std::function<void()> onComplete = std::exchange(_onComplete, nullptr)) onComplete();
}

}  // namespace services
