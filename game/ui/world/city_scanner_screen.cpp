#include "game/ui/world/city_scanner_screen.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/ui/make.h"
#include "engine/ui/pictures/painter.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

namespace ui {
namespace {

namespace make = engine::make;
using core::Ln;
using core::WordIDs;
using engine::Color;
using engine::Place;
using engine::Routine;
using engine::Vec2;
using engine::Wait;

constexpr Color kGreen = Color::Hex(0x4BE38B);

// Rings, a beam that goes round, and specks that light up as it passes.
class Sonar : public engine::Graphic {
  void Draw(engine::Painter& painter, engine::Rect area) override {
    constexpr float kTurn = 2 * engine::kPi, kSecondsPerTurn = 1.25f;
    Vec2 middle = area.Center();
    float radius = area.width / 2, beam = -engine::TheClock().Time() / kSecondsPerTurn * kTurn;
    auto at = [&](float angle, float share) {
      return middle + Vec2(std::cos(angle), std::sin(angle)) * (radius * share);
    };
    auto square = [](Vec2 centre, float half) {
      return engine::Rect{centre.x - half, centre.y - half, 2 * half, 2 * half};
    };
    painter.Panel(area, color.WithAlpha(0.1f), radius);
    for (float share : {1.0f, 0.67f, 0.33f})
      painter.Panel(square(middle, radius * share), color.WithAlpha(0.6f), radius, 3);
    painter.Panel({area.x, middle.y - 1, area.width, 2}, color.WithAlpha(0.4f), 0);
    painter.Panel({middle.x - 1, area.y, 2, area.height}, color.WithAlpha(0.4f), 0);

    constexpr int kSlices = 16;
    constexpr float kSlice = 0.1f;  // radians
    std::vector<engine::UiPoint> tail;
    for (int i = 0; i < kSlices; ++i) {
      Color glow = color.WithAlpha(0.7f * float(kSlices - i) / kSlices);
      for (Vec2 corner : {middle, at(beam + float(i) * kSlice, 1), at(beam + float(i + 1) * kSlice, 1)}) {
        tail.push_back({corner, {}, glow});
      }
    }
    painter.Triangles(tail, nullptr);
    for (Vec2 speck :
         {Vec2(0.6f, 0.8f), Vec2(2.1f, 0.5f), Vec2(3.5f, 0.85f), Vec2(5.2f, 0.55f)}) {  // angle, share
      painter.Panel(square(at(speck.x, speck.y), 9),
                    Color(0.85f, 1, 0.9f, 1 - engine::Repeat(speck.x - beam, kTurn) / kTurn), 9);
    }
  }
};

ENGINE_TEMPLATE("ui/city_scanner", [](engine::Node& node) { CityScannerScreen::Build(node); });

}  // namespace

CityScannerScreen& CityScannerScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<CityScannerScreen>();
  self.destinationsTexts = {WordIDs::place_sunset_beach, WordIDs::district_old_town,
                            WordIDs::district_college,   WordIDs::district_downtown,
                            WordIDs::district_fair,      WordIDs::district_harbour,
                            WordIDs::district_ironworks, WordIDs::place_airport};
  self.totalDelayDuration = 2.5f;  // he wants to read what was found
  self._sonarFeedbacks = node.AddComponent<engine::FeedbackPlayer>("ui/sonar");
  self._sonarCompleteFeedbacks = node.AddComponent<engine::FeedbackPlayer>("ui/success");
  auto words = make::Column(24)
                   .Fill({440, 0, 24, 0})
                   .Along(engine::LayoutGroup::Align::Center)
                   .With(make::Text("", "message")
                             .Named("Scanning")
                             .FontSize(32)
                             .Height(88)
                             .Align(Place::LeftBottom)
                             .Tint(kGreen)
                             .Keep(self._scanningTitle),
                         make::Title("")
                             .Named("Destination")
                             .FontSize(52)
                             .Height(144)
                             .Align(Place::LeftTop)
                             .Keep(self._destinationTitle));
  make::Sheet("Console", 800, 450, 0.002f)
      .With(
          make::Picture("Glass", 0, 0).Fill().Tint(Color::Hex(0x06201A)),
          make::Layer("Picture")
              .Component<engine::CanvasGroup>()
              .Keep(self._canvasGroup)
              .With(make::Element("Sonar").Size(376, 376).At(Place::Left, 32).Component<Sonar>().Tint(kGreen),
                    words))
      .Build(node);
  self._canvasGroup->alpha = 0;
  return self;
}

void CityScannerScreen::StartAnimation() {
  StopAllCoroutines();
  engine::TheTweens().StopAll(*this);
  StartCoroutine(Animate());
}

Routine CityScannerScreen::Animate() {
  engine::Tweens& tweens = engine::TheTweens();
  tweens.Float(this, _canvasGroup->alpha, 1, [this](float alpha) { _canvasGroup->alpha = alpha; },
               {.duration = activationDuration, .ease = engine::ease::OutStrong});
  _sonarFeedbacks->PlayFeedbacks();
  engine::Tween colour = tweens.Run(
      this,
      [this](float t) {
        _destinationTitle->color = Color::Lerp(destinationStartColor, destinationFinishColor, t);
      },
      {.duration = destinationColorRate, .delay = destinationColorDelay, .loop = engine::Loop::PingPong});
  engine::Tween pulse = tweens.Float(
      this, scanningTitleMinAlpha, scanningTitleMaxAlpha,
      [this](float alpha) { _scanningTitle->color.a = alpha; },
      {.duration = scanningTitleAlphaRate, .delay = scanningTitleAlphaDelay, .loop = engine::Loop::PingPong});
  engine::RoutineHandle dots = StartCoroutine(AddDots()), names = StartCoroutine(NameDestinations());
  co_yield Wait::Seconds(totalDuration);

  colour.Stop();
  pulse.Stop();
  StopCoroutine(dots);
  StopCoroutine(names);
  _scanningTitle->color.a = 1;
  _scanningTitle->SetText(Ln::Get(WordIDs::scanner_finished));
  _destinationTitle->color = destinationFinishColor;
  _destinationTitle->SetText(Ln::Get(WordIDs::scanner_found));
  _sonarFeedbacks->StopFeedbacks();
  _sonarCompleteFeedbacks->PlayFeedbacks();
  co_yield Wait::Seconds(totalDelayDuration);
  OnAnimationFinished();
}

Routine CityScannerScreen::AddDots() {
  for (size_t dots = 0;; dots = (dots + 1) % 4) {
    _scanningTitle->SetText(Ln::Get(WordIDs::scanner_scanning) + std::string(dots, '.'));
    co_yield Wait::Seconds(dotIncrementDuration);
  }
}

Routine CityScannerScreen::NameDestinations() {
  for (size_t i = 0; i < destinationsTexts.size(); i = (i + 1) % destinationsTexts.size()) {
    _destinationTitle->SetText(Ln::Get(destinationsTexts[i]));
    co_yield Wait::Seconds(destinationHoldDuration);
  }
}

}  // namespace ui
