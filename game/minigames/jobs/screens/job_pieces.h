#pragma once
// Small things that the screens of the jobs share.

#include "engine/anim/tween.h"
#include "engine/ui/make.h"

namespace minigames {

// A part of a screen that comes and goes; hidden at first. Keep its node in `node`.
class Popup {
 public:
  engine::Ref<engine::Node> node;

  bool IsShown() const { return _isShown; }
  void Show();
  void ShowFor(float seconds);  // of game time
  void Hide();
  void HideAtOnce();

 private:
  engine::Tween _moving, _staying;
  bool _isShown = false;
};

}  // namespace minigames
