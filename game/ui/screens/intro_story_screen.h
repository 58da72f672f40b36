#pragma once
// A dark curtain with a title, for the timeline of the story's opening. It starts open.

#include <functional>
#include <string>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

namespace ui {

class IntroStoryScreen : public engine::Component {
 public:
  static IntroStoryScreen& Build(engine::Node& node);

  void SetTitle(std::string text);
  void ShowIntroTitle();
  void HideIntroTitle();
  // Seconds of game time.
  void FadeIn(float duration, std::function<void()> onComplete = nullptr) {
    FadeTo(1, duration, std::move(onComplete));
  }
  void FadeOut(float duration, std::function<void()> onComplete = nullptr) {
    FadeTo(0, duration, std::move(onComplete));
  }

  void StopFading() { _fade.Stop(); }

 private:
  void FadeTo(float alpha, float duration, std::function<void()> onComplete);
  engine::Ref<engine::Label> _introTitle;
  engine::Ref<engine::CanvasGroup> _screen;
  engine::Tween _fade;
};

}  // namespace ui
