#pragma once
// The small sign that counts down to an interstitial and shows the gift that follows it.

#include <functional>
#include <string>

#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"

namespace engine {
class CanvasGroup;
class Image;
class Label;
}  // namespace engine

namespace services {

class BreakPauseScreen : public engine::Component {
 public:
  static BreakPauseScreen& Build(engine::Node& node);

  std::function<bool()> mayCome;                                    // asked at each step; empty: it may
  void SetTimer(float duration, std::function<void()> onComplete);  // seconds
  void SetGift(const std::string& count, const core::IconSource& icon);
  void Stop();
  void FinishTimer();
  void RestartTimer() { SetTimer(_duration, _onComplete); }
  bool IsProgress() const { return !_complete && GetRemainingTime() > 0; }
  float GetRemainingTime() const;

  void OnUpdate() override;

 private:
  int SecondsLeft() const;
  void ShowSeconds();

  engine::Ref<engine::CanvasGroup> _sign;
  engine::Ref<engine::Label> _timerText, _giftsCountText;
  engine::Ref<engine::Image> _giftsIcon;
  core::IconScope _icons{"BreakPause"};
  std::function<void()> _onComplete;
  float _duration = 0, _elapsedTime = 0;
  int _shownSeconds = 0;
  bool _complete = true;
};

}  // namespace services
