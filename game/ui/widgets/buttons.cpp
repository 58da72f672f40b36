#include "game/ui/widgets/buttons.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/graphic.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pressed_by_key.h"

namespace ui {

void UIHoldButton::OnPointerDown(const engine::Pointer& pointer) {
  Button::OnPointerDown(pointer);
  _isHeld = true;
}
void UIHoldButton::OnPointerUp(const engine::Pointer& pointer) {
  Button::OnPointerUp(pointer);
  _isHeld = false;
}
void UIHoldButton::OnPointerExit(const engine::Pointer& pointer) {
  Button::OnPointerExit(pointer);
  _isHeld = false;
}
void UIHoldButton::OnEnabled() {
  Button::OnEnabled();
  const auto* key = GetNode().GetComponent<core::PressedByKey>();
  _isHeld = engine::TheUi().IsPressed(GetNode()) || (key && key->IsHeld());
}
void UIHoldButton::OnDisabled() {
  Button::OnDisabled();
  _isHeld = false;
}

UIButtonCooldown::UIButtonCooldown(engine::Selectable& button, engine::Image& overlay)
    : _uiButton(button), _cooldownImage(overlay) {
  overlay.SetEnabled(false);
}

void UIButtonCooldown::SetCooldown(float duration) {
  _playingCooldown = true;
  _cooldownDuration = duration;
  _cooldownEndTimestamp = engine::TheClock().Time() + duration;
  _uiButton->SetInteractable(false);
  _cooldownImage->SetEnabled(true);
  _cooldownImage->filling = engine::Image::Filling::Radial;
  _cooldownImage->fillsBackwards = true;
  _cooldownImage->fill = 1;
}

void UIButtonCooldown::ResetCooldown() {
  _playingCooldown = false;
  _cooldownImage->SetEnabled(false);
  _uiButton->SetInteractable(true);
}

void UIButtonCooldown::OnUpdate() {
  if (!_playingCooldown) return;
  float left = _cooldownEndTimestamp - engine::TheClock().Time();
  if (left < 0) return ResetCooldown();
  _cooldownImage->fill = engine::InverseLerp(0, _cooldownDuration, left);
}

void CooldownButton::OnCreated() {
  if (!_overlay || !_button->image) return;
  _progress->SetSprite(_button->image->GetSprite());
  _progress->radius = _button->image->radius;
  engine::ButtonStyle style = _button->Style();
  style.disabled = style.normal;
  _button->SetStyle(style);
}

void CooldownButton::OnEnabled() {
  _animation.Stop();
  SetLocked(false);
  _progress->fill = _overlay ? 0 : 1;
  _button->OnClick.Add(this, &CooldownButton::OnClick);
}

void CooldownButton::OnDisabled() {
  if (_button) _button->OnClick.Remove(this, &CooldownButton::OnClick);
  _animation.Stop();
}

void CooldownButton::OnClick() {
  _animation =
      engine::TheTweens().Run(this, [this](float share) { _progress->fill = _overlay ? 1 - share : share; },
                              {.duration = cooldown,
                               .ease = engine::ease::Linear,
                               .onStart = [this] { SetLocked(true); },
                               .onComplete = [this] { SetLocked(false); }});
}

void CooldownButton::SetLocked(bool locked) {
  if (!_button) return;
  _button->SetInteractable(!locked);
  if (eventTrigger) eventTrigger->SetEnabled(!locked);
}

}  // namespace ui
