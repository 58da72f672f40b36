// What the window reports, put into the input's own terms.

#include <map>

#include "engine/input/input.h"

namespace engine {
namespace {

// By place on the keyboard, as USB numbers them.
Key KeyOf(int code) {
  // Letters, digits and function keys stand in runs in both numberings, so the distance carries
  // over: 6 is Key::A + 2, which is C.
  if (code >= 4 && code <= 29) return Key(int(Key::A) + code - 4);
  if (code >= 30 && code <= 38) return Key(int(Key::Digit1) + code - 30);
  if (code >= 58 && code <= 69) return Key(int(Key::F1) + code - 58);
  // 0 comes after 9 in these codes but before 1 in Key, so it is listed here. 40 and 88 both mean
  // Enter.
  static const std::map<int, Key> others = {
      {39, Key::Digit0},       {40, Key::Enter},        {41, Key::Escape},    {42, Key::Backspace},
      {43, Key::Tab},          {44, Key::Space},        {45, Key::Minus},     {46, Key::Equals},
      {47, Key::LeftBracket},  {48, Key::RightBracket}, {49, Key::Backslash}, {51, Key::Semicolon},
      {52, Key::Quote},        {53, Key::Backquote},    {54, Key::Comma},     {55, Key::Period},
      {56, Key::Slash},        {73, Key::Insert},       {74, Key::Home},      {75, Key::PageUp},
      {76, Key::Delete},       {77, Key::End},          {78, Key::PageDown},  {79, Key::Right},
      {80, Key::Left},         {81, Key::Down},         {82, Key::Up},        {88, Key::Enter},
      {224, Key::LeftControl}, {225, Key::LeftShift},   {226, Key::LeftAlt},  {228, Key::RightControl},
      {229, Key::RightShift},  {230, Key::RightAlt},    {270, Key::Escape},  // a phone's back button
  };
  auto found = others.find(code);
  return found == others.end() ? Key::None : found->second;
}

Key KeyOfPad(int button) {
  constexpr Key keys[] = {Key::PadSouth,        Key::PadEast,          Key::PadWest,
                          Key::PadNorth,        Key::PadBack,          Key::None,
                          Key::PadStart,        Key::PadLeftStick,     Key::PadRightStick,
                          Key::PadLeftShoulder, Key::PadRightShoulder, Key::PadUp,
                          Key::PadDown,         Key::PadLeft,          Key::PadRight};
  // The triggers have numbers of their own, far beyond the buttons in the table.
  if (button == 100) return Key::PadLeftTrigger;
  if (button == 101) return Key::PadRightTrigger;
  return button >= 0 && button < int(std::size(keys)) ? keys[button] : Key::None;
}

InputEvent KeyEvent(Key key, bool down, bool repeated = false) {
  InputEvent event;
  event.kind = down ? InputEvent::Kind::KeyDown : InputEvent::Kind::KeyUp;
  event.key = key;
  event.isRepeat = repeated;
  return event;
}
InputEvent TouchEvent(InputEvent::Kind kind, int64_t finger, Vec2 position) {
  InputEvent event;
  event.kind = kind;
  event.finger = finger;
  event.position = position;
  return event;
}

}  // namespace

void Input::OnTouch(int64_t finger, TouchPhase phase, Vec2 position) {
  using Kind = InputEvent::Kind;
  // A resting phase becomes a move as well; with no change of place, Take leaves the touch as it
  // was.
  Kind kind = phase == TouchPhase::Began       ? Kind::TouchDown
              : phase == TouchPhase::Ended     ? Kind::TouchUp
              : phase == TouchPhase::Cancelled ? Kind::TouchCancel
                                               : Kind::TouchMove;
  Feed(TouchEvent(kind, finger, position));
}

void Input::OnMouseMove(Vec2 position, Vec2 delta) {
  InputEvent event;
  event.kind = InputEvent::Kind::MouseMove;
  event.position = position;
  event.delta = delta;
  Feed(event);
  // While captured, MoveLook shows the movement as a touch of its own, so the mouse's touch is
  // left alone. Without a held button Take finds no such touch and ignores the move.
  if (!_captured) Feed(TouchEvent(InputEvent::Kind::TouchMove, InputEvent::kMouse, position));
}

void Input::OnMouseButton(int button, bool down, Vec2 position) {
  constexpr Key keys[] = {Key::MouseLeft, Key::MouseRight, Key::MouseMiddle, Key::MouseBack,
                          Key::MouseForward};
  if (button >= 0 && button < int(std::size(keys))) Feed(KeyEvent(keys[button], down));
  // The release passes even while captured, so that a touch begun before the capture gets its end.
  if (button != 0 || (_captured && down)) return;
  Feed(TouchEvent(down ? InputEvent::Kind::TouchDown : InputEvent::Kind::TouchUp, InputEvent::kMouse,
                  position));
}

void Input::OnMouseWheel(Vec2 steps) {
  InputEvent event;
  event.kind = InputEvent::Kind::Wheel;
  event.delta = steps;
  Feed(event);
}

void Input::OnKey(int code, bool down, bool repeated) {
  // Unknown codes stop here, so they reach neither the key states nor Typed.
  if (Key key = KeyOf(code); key != Key::None) Feed(KeyEvent(key, down, repeated));
}

void Input::OnText(std::string_view typed) {
  InputEvent event;
  event.kind = InputEvent::Kind::Text;
  event.text = typed;
  Feed(event);
}

void Input::OnPadButton(int button, bool down) {
  Key key = KeyOfPad(button);
  if (key == Key::None) return;
  // A trigger tells of its every move. What counts is how the events of this frame will leave the key.
  bool isDown = IsDown(key);
  // The last event for the key decides. Pressed and let go within one frame, the key is still up
  // in IsDown, and without this look at the queue the release would be dropped and the key stay
  // down.
  for (const InputEvent& event : _queue) {
    if (event.key == key) isDown = event.kind == InputEvent::Kind::KeyDown;
  }
  if (down != isDown) Feed(KeyEvent(key, down));
}

void Input::OnPadStick(bool right, Vec2 value) {
  constexpr float kDead = 0.15f;  // sticks never rest exactly in the middle
  float length = value.Length();
  // Written at once, not queued. The dead zone applies to the stick's length, so its direction is
  // kept, and the rest is stretched from 0 to 1: a length of 0.575 becomes 0.425 / 0.85 = 0.5, and
  // anything over 1 is cut to 1.
  _sticks[right] =
      length < kDead ? Vec2() : value * (std::min(1.0f, (length - kDead) / (1 - kDead)) / length);
  // A pad at rest that trembles a little does not change the device.
  if (length >= kDead) _device = InputDevice::Gamepad;
}

// The window is told at once; the touch for looking around begins or ends in the next BeginFrame.
void Input::SetMouseCaptured(bool captured) {
  if (_captured == captured) return;
  _captured = captured;
  _window.CaptureMouse(captured);
}
void Input::StartTyping(Rect field) { _window.StartTextInput(field); }
void Input::StopTyping() { _window.StopTextInput(); }

}  // namespace engine
