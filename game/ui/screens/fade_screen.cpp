#include "game/ui/screens/fade_screen.h"

#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/ui/pictures/painter.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/screens/screen_plan.h"
#include "game/ui/screens/screen_row.h"

namespace ui {

namespace make = engine::make;
using engine::Color;
using engine::Vec2;

// All but a circle in the middle, which shrinks as the factor goes from 0 to 1. Bright rings run ahead.
class CircleWipe : public engine::Graphic {
 public:
  CircleWipe() { blocksTouches = true; }
  float factor = 0;

 private:
  void Draw(engine::Painter& painter, engine::Rect area) override {
    constexpr float kRing = 56, kSoftEdge = 2;  // units
    const Color rings[] = {Color::Hex(0xFFC531), Color::Hex(0x35B4D0), color};
    float corner = Vec2(area.width, area.height).Length() / 2;
    float radius = engine::Lerp(corner, -2 * kRing - kSoftEdge, factor);
    std::vector<engine::UiPoint> points;
    for (const Color& ring : rings) {
      AddBand(points, radius, radius + kSoftEdge, ring.WithAlpha(0), ring);
      AddBand(points, radius + kSoftEdge,
              &ring == &rings[2] ? corner * 1.1f + 3 * kRing : radius + kRing + kSoftEdge, ring, ring);
      radius += kRing;
    }
    painter.Triangles(points, nullptr);
  }

  static void AddBand(std::vector<engine::UiPoint>& points, float inner, float outer, Color within,
                      Color without) {
    constexpr int kSides = 96;
    if (outer <= 0) return;
    inner = std::max(inner, 0.0f);
    auto way = [](int side) {
      float angle = 2 * engine::kPi * float(side % kSides) / kSides;
      return Vec2(std::cos(angle), std::sin(angle));
    };
    for (int side = 0; side < kSides; ++side) {
      engine::UiPoint a{way(side) * inner, {}, within}, b{way(side) * outer, {}, without};
      engine::UiPoint c{way(side + 1) * outer, {}, without}, d{way(side + 1) * inner, {}, within};
      points.insert(points.end(), {a, b, c, a, c, d});
    }
  }
};

namespace {

void CallAll(std::vector<FadeScreen::Callback>& waiting) {
  for (auto& callback : std::exchange(waiting, {})) {
    if (callback) engine::Guard("what waited for the wipe", callback);
  }
}

const ScreenRow<FadeScreen> row("FadeScreen", [](scene::GamePlayHandler&, FadeScreen& self) { self.Init(); });

}  // namespace

FadeScreen& FadeScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<FadeScreen>();
  self._fadeInFeedbacks = node.AddComponent<engine::FeedbackPlayer>("ui/wipe_in");
  self._fadeOutFeedbacks = node.AddComponent<engine::FeedbackPlayer>("ui/wipe_out");
  make::Screen("Wipe", core::CanvasOrder::kWipe)
      .Keep(self._canvas)
      .With(make::Layer("Cover").Component<CircleWipe>().Tint("panel").Keep(self._transitionEffect),
            make::Shade(1).Named("Splash").Component<engine::CanvasGroup>().Keep(self._splash),
            make::Column(16)
                .Center()
                .Across(engine::LayoutGroup::Align::Center)
                .Component<engine::CanvasGroup>()
                .Keep(self._emblem)
                .With(make::Icon("hud/logo", 256).Keep(self._logotype), make::Title("Zelvorin").FontSize(72)))
      .Build(node);
  self._canvas->safeArea = false;
  self._canvas->SetEnabled(false);
  return self;
}

void FadeScreen::Init() {
  _splash->alpha = 0;
  _splash->GetNode().SetActive(false);
  _flicking = engine::TweenColor(
      *_logotype, _logotype->color, _logotype->color.WithAlpha(logotypeMinAlpha),
      {.duration = logotypeFlickDuration, .ease = engine::ease::InOutStrong, .loop = engine::Loop::PingPong});
}

void FadeScreen::FadeIn(Callback onCovered) {
  _whenCovered.push_back(std::move(onCovered));
  if (_phase == Phase::Clear) {
    Cover();
  } else if (_phase == Phase::Covered) {
    CallAll(_whenCovered);
  }
}

void FadeScreen::FadeOut(Callback onUncovered) {
  _whenUncovered.push_back(std::move(onUncovered));
  if (_phase == Phase::Covered) {
    Uncover();
  } else if (_phase == Phase::Clear) {
    CallAll(_whenUncovered);
  }
}

void FadeScreen::Cover() {
  _phase = Phase::Covering;
  auto start = [this] {
    _fadeInFeedbacks->PlayFeedbacks();
    _canvas->SetEnabled(true);
  };
  engine::TheTweens().Float(
      this, 0, 1, [this](float factor) { SetFactor(factor); },
      {.duration = fadeInDuration, .delay = fadeInDelay, .onStart = start, .onComplete = [this] {
         OnCovered();
       }});
}

void FadeScreen::OnCovered() {
  _phase = Phase::Covered;
  CallAll(_whenCovered);
  if (_phase == Phase::Covered && !_whenUncovered.empty()) Uncover();
}

void FadeScreen::Uncover() {
  _phase = Phase::Uncovering;
  engine::TheTweens().Float(this, 1, 0, [this](float factor) { SetFactor(factor); },
                            {.duration = fadeOutDuration,
                             .delay = fadeOutDelay,
                             .onStart = [this] { _fadeOutFeedbacks->PlayFeedbacks(); },
                             .onComplete = [this] { OnUncovered(); }});
}

void FadeScreen::OnUncovered() {
  while (!_whenUncovered.empty()) CallAll(_whenUncovered);
  _canvas->SetEnabled(false);
  _phase = Phase::Clear;
  if (!_whenCovered.empty()) Cover();
}

bool FadeScreen::IsCovered() const { return IsFaded() && _transitionEffect->factor >= 1; }

void FadeScreen::SetFactor(float factor) {
  _transitionEffect->factor = factor;
  float shown = engine::InverseLerp(0.85f, 1, factor), size = engine::Lerp(0.6f, 1, shown);
  _emblem->alpha = shown;
  _emblem->GetNode().SetLocalScale({size, size, 1});
}

void FadeScreen::FadeOutSplash() {
  auto end = [this] {
    _flicking.Stop();
    _splash->GetNode().SetActive(false);
  };
  engine::TweenAlpha(*_splash, 1, 0,
                     {.duration = splashFadeOutDuration,
                      .delay = splashFadeOutDelay,
                      .ease = engine::ease::Linear,
                      .onComplete = end});
}

}  // namespace ui
