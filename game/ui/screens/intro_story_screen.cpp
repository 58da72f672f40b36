#include "game/ui/screens/intro_story_screen.h"

#include "engine/ui/ui_tweens.h"
#include "game/core/screens/screen_plan.h"
#include "game/ui/screens/screen_row.h"

namespace ui {
namespace {

namespace make = engine::make;

const ScreenRow<IntroStoryScreen> row("IntroStoryScreen");

}  // namespace

IntroStoryScreen& IntroStoryScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<IntroStoryScreen>();
  make::Screen("Intro", core::CanvasOrder::kEffects)
      .Component<engine::CanvasGroup>()
      .Keep(self._screen)
      .With(make::Shade(1), make::Title("")
                                .FontSize(80)
                                .Fill({160, 0})
                                .Align(engine::Place::Center)
                                .Hidden()
                                .Keep(self._introTitle))
      .Build(node);
  self._screen->alpha = 0;
  self._screen->blocksTouches = false;
  return self;
}

void IntroStoryScreen::SetTitle(std::string text) { _introTitle->SetText(std::move(text)); }
void IntroStoryScreen::ShowIntroTitle() { _introTitle->GetNode().SetActive(true); }
void IntroStoryScreen::HideIntroTitle() { _introTitle->GetNode().SetActive(false); }

void IntroStoryScreen::FadeTo(float alpha, float duration, std::function<void()> onComplete) {
  _fade = engine::TweenAlpha(
      *_screen, alpha,
      {.duration = duration, .ease = engine::ease::Linear, .onComplete = std::move(onComplete)});
}

}  // namespace ui
