#pragma once
// What a player presses, slides and types into. make.h builds them with their looks.

#include <string>

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer.h"
#include "engine/ui/style.h"

namespace engine {

class Box;
class Image;
class Label;

// The common part: looks by state, and whether it may be used.
class Selectable : public Component, public PointerHandler {
 public:
  bool IsInteractable() const;  // itself and all groups above it
  void SetInteractable(bool interactable);
  void SetStyle(const ButtonStyle& style);
  const ButtonStyle& Style() const { return _style; }
  Ref<Image> image;  // take the colours of the style
  Ref<Label> label;
  Ref<Image> icon;

  void OnPointerDown(const Pointer&) override;
  void OnPointerUp(const Pointer&) override;
  void OnPointerEnter(const Pointer&) override;
  void OnPointerExit(const Pointer&) override;
  void OnEnabled() override;
  void OnDisabled() override;
  virtual void Refresh();  // shows the present state

 protected:
  void PlayClick() const;  // or the refusal
  bool _interactable = true, _pressed = false, _over = false, _styled = false;
  ButtonStyle _style;

 private:
  void Resize(float to);
  Tween _resizing;
};

class Button : public Selectable {
 public:
  Event<> OnClick;
  void OnPointerClick(const Pointer&) override;
  void Click();  // as if pressed; nothing while it is disabled
};

// A button that is held: fire, jump, the pedals.
class HoldButton : public Selectable {
 public:
  Event<> OnDown, OnUp;  // an accepted press always ends with OnUp
  bool IsHeld() const { return _held; }
  void OnPointerDown(const Pointer&) override;
  void OnPointerUp(const Pointer&) override;
  void OnDisabled() override;

 private:
  void LetGo();
  bool _held = false;
};

class Toggle : public Selectable {
 public:
  Event<bool> OnChanged;
  bool IsOn() const { return _on; }
  void SetOn(bool on, bool notify = true);
  Ref<Box> knob;  // slides from side to side
  Color offColor{0.36f, 0.42f, 0.55f, 1}, onColor{0.345f, 0.725f, 0.278f, 1};
  void OnPointerClick(const Pointer&) override;
  void Refresh() override;

 private:
  void Show(float share);
  bool _on = false;
  Tween _sliding;
};

// Also a progress bar: without a handle it takes no touches.
class Slider : public Selectable {
 public:
  Event<float> OnChanged;
  float Min() const { return _min; }
  float Max() const { return _max; }
  float Value() const { return _value; }
  float Normalized() const { return InverseLerp(_min, _max, _value); }
  void SetRange(float min, float max, bool wholeNumbers = false);
  void SetValue(float value, bool notify = true);
  void SetNormalized(float share, bool notify = true);
  Ref<Image> fill;
  Ref<Box> handle;
  Vec2 DragWays() const override { return handle ? kAllWays : Vec2(); }
  void OnPointerDown(const Pointer&) override;
  void OnDrag(const Pointer&) override;
  void OnEnabled() override;

 private:
  void Follow(const Pointer&);
  void Show();
  float _min = 0, _max = 1, _value = 0;
  bool _whole = false;
};

// One line of text typed by the player.
class TextInput : public Selectable {
 public:
  Event<const std::string&> OnChanged, OnDone;  // done: enter, or a tap elsewhere
  const std::string& Text() const { return _text; }
  void SetText(std::string text, bool notify = true);
  std::string placeholder;
  int mostLetters = 0;  // 0: any number
  bool digitsOnly = false;
  bool IsEditing() const { return _editing; }
  void StartEditing();
  void StopEditing();
  void OnPointerClick(const Pointer&) override;
  void OnUpdate() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Show();
  void Insert(const std::string& typed);
  void Change(std::string text, size_t caret);
  std::string _text;
  size_t _caret = 0;  // bytes
  bool _editing = false;
  float _blink = 0;
};

}  // namespace engine
