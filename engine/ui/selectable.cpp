#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"

namespace engine {

bool Selectable::IsInteractable() const {
  if (!_interactable) return false;
  for (const Node* node = &GetNode(); node; node = node->Parent()) {
    auto* group = node->GetComponent<CanvasGroup>();
    if (group && group->IsActive() && !group->interactable) return false;
  }
  return true;
}

void Selectable::SetInteractable(bool interactable) {
  _interactable = interactable;
  Refresh();
}
void Selectable::SetStyle(const ButtonStyle& style) {
  _style = style;
  _styled = true;
  Refresh();
}

void Selectable::Refresh() {
  if (!_styled) return;
  bool usable = IsInteractable();
  if (image) {
    image->color = !usable    ? _style.disabled
                   : _pressed ? _style.pressed
                   : _over    ? _style.over
                              : _style.normal;
    image->SetGloss(usable ? _style.gloss : 0);
    image->lip = !usable ? 0 : _pressed ? _style.lip / 3 : _style.lip;
    image->border = _style.border;
    image->borderColor = _style.borderColor;
  }
  Color ink = usable ? _style.text : _style.disabledText;
  if (label) label->color = ink;
  if (icon) icon->color = ink;
}

// Small things on the screen answer even while the game stands still.
void Selectable::Resize(float to) {
  _resizing.Stop();
  bool settles = to == 1;
  _resizing = TweenLocalScale(
      GetNode(), {to, to, 1},
      {.duration = settles ? 0.25f : 0.08f, .ease = settles ? ease::OutBack : ease::Out, .unscaled = true});
}

void Selectable::PlayClick() const {
  const std::string& sound = IsInteractable() ? _style.sound : _style.refusal;
  if (!_styled || sound.empty()) return;
  TheAudio().Play(TheContent().Find<AudioClip>(sound), 1, TheContent().Find<MixerGroup>("mixer/interface"));
}

void Selectable::OnPointerDown(const Pointer&) {
  if (!IsInteractable()) return;
  _pressed = true;
  if (_styled && _style.grow != 1) Resize(_style.grow);
  Refresh();
}
void Selectable::OnPointerUp(const Pointer&) {
  if (!_pressed) return;
  _pressed = false;
  if (_styled && _style.grow != 1) Resize(1);
  Refresh();
}
void Selectable::OnPointerEnter(const Pointer& pointer) {
  _over = pointer.isMouse;
  Refresh();
}
void Selectable::OnPointerExit(const Pointer&) {
  _over = false;
  Refresh();
}
void Selectable::OnEnabled() { Refresh(); }
void Selectable::OnDisabled() {
  if (_pressed && _styled) {
    _resizing.Stop();
    GetNode().SetLocalScale({1, 1, 1});
  }
  _pressed = _over = false;
}

// --- buttons -----------------------------------------------------------------------------------------------

void Button::OnPointerClick(const Pointer&) { Click(); }
void Button::Click() {
  if (!IsActive()) return;
  PlayClick();
  if (IsInteractable()) OnClick();
}

void HoldButton::OnPointerDown(const Pointer& pointer) {
  Selectable::OnPointerDown(pointer);
  if (!IsInteractable() || _held) return;
  _held = true;
  OnDown();
}
void HoldButton::OnPointerUp(const Pointer& pointer) {
  Selectable::OnPointerUp(pointer);
  LetGo();
}
void HoldButton::OnDisabled() {
  Selectable::OnDisabled();
  LetGo();
}
void HoldButton::LetGo() {
  if (!_held) return;
  _held = false;
  OnUp();
}

// --- toggle ------------------------------------------------------------------------------------------------

void Toggle::OnPointerClick(const Pointer&) {
  if (!IsInteractable()) return;
  PlayClick();
  SetOn(!_on);
}

void Toggle::SetOn(bool on, bool notify) {
  if (on == _on) return;
  _on = on;
  _sliding.Stop();
  if (IsActive()) {
    _sliding = TheTweens().Float(this, on ? 0 : 1, on ? 1 : 0, [this](float share) { Show(share); },
                                 {.duration = 0.18f, .ease = ease::OutBack, .unscaled = true});
  } else {
    Refresh();
  }
  if (notify) OnChanged(on);
}
void Toggle::Refresh() {
  if (!_sliding.IsRunning()) Show(_on ? 1 : 0);
}
void Toggle::Show(float share) {
  if (knob) {
    Vec2 at(share, 0.5f);
    knob->SetPivot(at);
    knob->SetAnchors(at, at);
  }
  if (image) image->color = Color::Lerp(offColor, onColor, share).WithAlpha(IsInteractable() ? 1 : 0.5f);
}

// --- slider ------------------------------------------------------------------------------------------------

void Slider::SetRange(float min, float max, bool wholeNumbers) {
  _min = min;
  _max = max;
  _whole = wholeNumbers;
  SetValue(_value, false);
  Show();
}

void Slider::SetValue(float value, bool notify) {
  value = Clamp(value, std::min(_min, _max), std::max(_min, _max));
  if (_whole) value = std::nearbyint(value);
  if (value == _value) return;
  _value = value;
  Show();
  if (notify) OnChanged(_value);
}
void Slider::SetNormalized(float share, bool notify) { SetValue(Lerp(_min, _max, share), notify); }

void Slider::Show() {
  float share = Normalized();
  if (fill) fill->fill = share;
  if (handle) handle->SetAnchors({share, 0.5f}, {share, 0.5f});
}

void Slider::Follow(const Pointer& pointer) {
  Box& track = handle && handle->ParentBox() ? *handle->ParentBox() : GetNode().Require<Box>();
  Rect area = track.LocalRect();
  if (area.width > 0) SetNormalized((track.FromScreen(pointer.position).x - area.x) / area.width);
}
void Slider::OnPointerDown(const Pointer& pointer) {
  Selectable::OnPointerDown(pointer);
  if (handle && IsInteractable()) Follow(pointer);
}
void Slider::OnDrag(const Pointer& pointer) {
  if (IsInteractable()) Follow(pointer);
}
void Slider::OnEnabled() {
  Selectable::OnEnabled();
  Show();
}

}  // namespace engine
