#pragma once

#include "engine/scene/node.h"

namespace engine {
class Box;
class CanvasGroup;
}  // namespace engine

namespace weapons {

// A finger that glides to the held weapon's icon, presses it, and glides away, again and again. The words beside it go
// once he has had time to read them.
class WeaponPickerHintView : public engine::Component {
 public:
  engine::Ref<engine::CanvasGroup> group;
  engine::Ref<engine::Box> finger;
  engine::Ref<engine::Node> words;
  engine::Vec2 fingerPosition;                                     // on the icon
  float fadeDuration = 0.25f, tapPeriod = 1.2f, readingTime = 10;  // seconds
  engine::Vec2 tapDistance{16, -16};
  float pressScale = 0.85f;

  bool IsVisible() const { return _isVisible; }
  void Show();
  void Hide() { SetVisible(false); }
  void SetVisible(bool visible);

  void OnUpdate() override;

 private:
  bool _isVisible = false;
  float _shownTime = 0;  // unscaled
  float _readFor = 0;    // seconds, in all
};

// With the finger's tip so far from the upper right corner of the screen.
WeaponPickerHintView& BuildWeaponPickerHint(engine::Node& parent, engine::Vec2 tip);

}  // namespace weapons
