#pragma once
// Buttons that are held, and buttons that rest for a while after their use.

#include "engine/anim/tween.h"
#include "engine/ui/controls.h"

namespace ui {

// A button that also tells whether it is held. Unlike a pedal it lets go when the finger slides off it, and
// goes on when it comes back under the finger or key that held it.
class UIHoldButton : public engine::Button {
 public:
  bool IsHeld() const { return _isHeld; }
  void OnPointerDown(const engine::Pointer& pointer) override;
  void OnPointerUp(const engine::Pointer& pointer) override;
  void OnPointerExit(const engine::Pointer& pointer) override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool _isHeld = false;
};

// Switches a button off for the time that it is told, under an overlay that runs out.
class UIButtonCooldown : public engine::Component {
 public:
  UIButtonCooldown(engine::Selectable& button, engine::Image& overlay);
  void SetCooldown(float duration);  // seconds of game time
  void ResetCooldown();
  void OnUpdate() override;

 private:
  engine::Ref<engine::Selectable> _uiButton;
  engine::Ref<engine::Image> _cooldownImage;
  float _cooldownEndTimestamp = 0, _cooldownDuration = 0;
  bool _playingCooldown = false;
};

// Locks a button by itself after each click. Switched off and on, it is free again.
class CooldownButton : public engine::Component {
 public:
  // With `overlay` the progress lies over the button and runs out; without, it fills.
  CooldownButton(engine::Button& button, engine::Image& progress, float cooldown, bool overlay)
      : cooldown(cooldown), _button(button), _progress(progress), _overlay(overlay) {}
  float cooldown;                               // seconds of game time
  engine::Ref<engine::Component> eventTrigger;  // something else that hears touches, off while it is locked

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnClick();
  void SetLocked(bool locked);

  engine::Ref<engine::Button> _button;
  engine::Ref<engine::Image> _progress;
  bool _overlay;
  engine::Tween _animation;
};

}  // namespace ui
