#pragma once
// Covers the screen, so that the player can be moved unseen, and uncovers it again. It stands still in a pause.
// Every callback comes, whatever the screen is doing when it is asked, so that nobody waits for ever.

#include <functional>
#include <vector>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace engine {
class Canvas;
class CanvasGroup;
class FeedbackPlayer;
class Image;
}  // namespace engine

namespace ui {

class CircleWipe;

class FadeScreen : public engine::Component {
 public:
  using Callback = std::function<void()>;
  float fadeInDuration = 0.5f, fadeInDelay = 0, fadeOutDuration = 0.5f, fadeOutDelay = 0.3f;  // seconds
  float splashFadeOutDuration = 0.3f, splashFadeOutDelay = 0.5f;                              // seconds
  float logotypeFlickDuration = 0.4f, logotypeMinAlpha = 0.85f;

  static FadeScreen& Build(engine::Node& node);
  void Init();

  // From the start of the covering to the end of the uncovering.
  bool IsFaded() const { return _phase != Phase::Clear; }
  bool IsCovered() const;  // nothing shows through
  // Calls back once it is covered: at once if it is, and after covering anew if it is being uncovered.
  void FadeIn(Callback onCovered = nullptr);
  // Calls back as it ends, when IsFaded is still true; at once if nothing is covered. A covering ends first.
  void FadeOut(Callback onUncovered = nullptr);
  void FadeOutSplash();

 private:
  enum class Phase { Clear, Covering, Covered, Uncovering };
  void Cover();
  void Uncover();
  void OnCovered();
  void OnUncovered();
  void SetFactor(float factor);

  engine::Ref<engine::Canvas> _canvas;
  engine::Ref<CircleWipe> _transitionEffect;
  engine::Ref<engine::FeedbackPlayer> _fadeInFeedbacks, _fadeOutFeedbacks;
  engine::Ref<engine::Image> _logotype;
  engine::Ref<engine::CanvasGroup> _emblem, _splash;
  engine::Tween _flicking;
  Phase _phase = Phase::Clear;
  std::vector<Callback> _whenCovered, _whenUncovered;  // also the empty ones: they are the requests
};

}  // namespace ui
