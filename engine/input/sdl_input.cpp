// What the window system reports, put into the input's own terms.

#include <SDL.h>

#include <unordered_map>

#include "engine/input/input.h"

namespace engine {
namespace {

// Goes by the key's place on the keyboard, not by the letter printed on it. Codes without a
// counterpart give None, which the caller drops.
Key KeyOf(SDL_Scancode code) {
  // Letters run in the same order in both enums, so the distance from A carries over: two after
  // SDL's A is Key::C.
  if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return Key(int(Key::A) + code - SDL_SCANCODE_A);
  // SDL puts 0 after 9 while Key has Digit0 before Digit1, so 0 cannot join this run and stands in
  // the table.
  if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return Key(int(Key::Digit1) + code - SDL_SCANCODE_1);
  if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) return Key(int(Key::F1) + code - SDL_SCANCODE_F1);
  // Two codes may share a key, as Return and the keypad's Enter do; the input then sees one key,
  // and letting go of either lifts it.
  static const std::unordered_map<int, Key> others = {
      {SDL_SCANCODE_0, Key::Digit0},
      {SDL_SCANCODE_ESCAPE, Key::Escape},
      {SDL_SCANCODE_AC_BACK, Key::Escape},  // a phone's back button
      {SDL_SCANCODE_RETURN, Key::Enter},
      {SDL_SCANCODE_KP_ENTER, Key::Enter},
      {SDL_SCANCODE_TAB, Key::Tab},
      {SDL_SCANCODE_SPACE, Key::Space},
      {SDL_SCANCODE_BACKSPACE, Key::Backspace},
      {SDL_SCANCODE_DELETE, Key::Delete},
      {SDL_SCANCODE_INSERT, Key::Insert},
      {SDL_SCANCODE_HOME, Key::Home},
      {SDL_SCANCODE_END, Key::End},
      {SDL_SCANCODE_PAGEUP, Key::PageUp},
      {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
      {SDL_SCANCODE_LEFT, Key::Left},
      {SDL_SCANCODE_RIGHT, Key::Right},
      {SDL_SCANCODE_UP, Key::Up},
      {SDL_SCANCODE_DOWN, Key::Down},
      {SDL_SCANCODE_LSHIFT, Key::LeftShift},
      {SDL_SCANCODE_RSHIFT, Key::RightShift},
      {SDL_SCANCODE_LCTRL, Key::LeftControl},
      {SDL_SCANCODE_RCTRL, Key::RightControl},
      {SDL_SCANCODE_LALT, Key::LeftAlt},
      {SDL_SCANCODE_RALT, Key::RightAlt},
      {SDL_SCANCODE_MINUS, Key::Minus},
      {SDL_SCANCODE_EQUALS, Key::Equals},
      {SDL_SCANCODE_COMMA, Key::Comma},
      {SDL_SCANCODE_PERIOD, Key::Period},
      {SDL_SCANCODE_SLASH, Key::Slash},
      {SDL_SCANCODE_SEMICOLON, Key::Semicolon},
      {SDL_SCANCODE_APOSTROPHE, Key::Quote},
      {SDL_SCANCODE_GRAVE, Key::Backquote},
      {SDL_SCANCODE_LEFTBRACKET, Key::LeftBracket},
      {SDL_SCANCODE_RIGHTBRACKET, Key::RightBracket},
      {SDL_SCANCODE_BACKSLASH, Key::Backslash},
  };
  auto found = others.find(code);
  return found == others.end() ? Key::None : found->second;
}

Key KeyOfMouse(int button) {
  // SDL counts buttons from 1 in the order left, middle, right, so place 0 holds None and the
  // middle comes before the right.
  constexpr Key keys[] = {Key::None, Key::MouseLeft, Key::MouseMiddle, Key::MouseRight, Key::MouseBack, Key::MouseForward};
  return button >= 0 && button < 6 ? keys[button] : Key::None;
}

Key KeyOfPad(int button) {
  switch (button) {
    case SDL_CONTROLLER_BUTTON_A: return Key::PadSouth;
    case SDL_CONTROLLER_BUTTON_B: return Key::PadEast;
    case SDL_CONTROLLER_BUTTON_X: return Key::PadWest;
    case SDL_CONTROLLER_BUTTON_Y: return Key::PadNorth;
    case SDL_CONTROLLER_BUTTON_BACK: return Key::PadBack;
    case SDL_CONTROLLER_BUTTON_START: return Key::PadStart;
    case SDL_CONTROLLER_BUTTON_LEFTSTICK: return Key::PadLeftStick;
    case SDL_CONTROLLER_BUTTON_RIGHTSTICK: return Key::PadRightStick;
    case SDL_CONTROLLER_BUTTON_LEFTSHOULDER: return Key::PadLeftShoulder;
    case SDL_CONTROLLER_BUTTON_RIGHTSHOULDER: return Key::PadRightShoulder;
    case SDL_CONTROLLER_BUTTON_DPAD_UP: return Key::PadUp;
    case SDL_CONTROLLER_BUTTON_DPAD_DOWN: return Key::PadDown;
    case SDL_CONTROLLER_BUTTON_DPAD_LEFT: return Key::PadLeft;
    case SDL_CONTROLLER_BUTTON_DPAD_RIGHT: return Key::PadRight;
    default: return Key::None;
  }
}

}  // namespace

// Turns one event into none, one or two entries of the queue. Sticks are the exception: they are
// written to _sticks at once and do not wait for BeginFrame.
void Input::Feed(const SDL_Event& event) {
  using Kind = InputEvent::Kind;
  InputEvent out;
  // The window counts points from its upper left corner; on some screens a point is several pixels.
  auto fromWindow = [&](int x, int y) {
    int width = 0, height = 0;
    if (SDL_Window* window = SDL_GetMouseFocus()) SDL_GetWindowSize(window, &width, &height);
    // With no window under the mouse the height stays 0 and points count as pixels. A window 600
    // points high on a screen of 1200 pixels gives 2.
    float scale = height > 0 ? _screen.y / float(height) : 1;
    // The half aims at the middle of the point, and y is turned over: at scale 2 and height 1200,
    // point (10, 0) becomes (21, 1199).
    return Vec2((float(x) + 0.5f) * scale, _screen.y - (float(y) + 0.5f) * scale);
  };
  switch (event.type) {
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      out.kind = event.type == SDL_FINGERDOWN ? Kind::TouchDown : event.type == SDL_FINGERUP ? Kind::TouchUp : Kind::TouchMove;
      out.finger = event.tfinger.fingerId;
      // SDL gives fingers as fractions of the window from the upper left, so 0.25 down a height of
      // 1000 becomes 750.
      out.position = {event.tfinger.x * _screen.x, (1 - event.tfinger.y) * _screen.y};
      return Feed(std::move(out));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      if (event.button.which == SDL_TOUCH_MOUSEID) return;  // a finger that was reported as such
      bool down = event.type == SDL_MOUSEBUTTONDOWN;
      out.kind = down ? Kind::KeyDown : Kind::KeyUp;
      out.key = KeyOfMouse(event.button.button);
      if (out.key != Key::None) Feed(InputEvent(out));
      // Only the left button makes a touch. A press does not while captured, but a release does
      // pass, so that a touch begun before the capture still ends.
      if (event.button.button != SDL_BUTTON_LEFT || (_captured && down)) return;
      out.kind = down ? Kind::TouchDown : Kind::TouchUp;
      out.finger = InputEvent::kMouse;
      out.position = fromWindow(event.button.x, event.button.y);
      return Feed(std::move(out));
    }
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) return;
      out.position = fromWindow(event.motion.x, event.motion.y);
      out.kind = Kind::MouseMove;
      // SDL's y grows downwards, ours upwards.
      out.delta = Vec2(float(event.motion.xrel), -float(event.motion.yrel));
      Feed(InputEvent(out));
      // Sent whether or not the button is held: without a touch of the mouse, Take finds none to
      // move and ignores it.
      out.kind = Kind::TouchMove;
      out.finger = InputEvent::kMouse;
      return Feed(std::move(out));
    case SDL_MOUSEWHEEL:
      out.kind = Kind::Wheel;
      out.delta = Vec2(event.wheel.preciseX, event.wheel.preciseY);
      return Feed(std::move(out));
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      out.kind = event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp;
      out.key = KeyOf(event.key.keysym.scancode);
      out.isRepeat = event.key.repeat != 0;
      if (out.key != Key::None) Feed(std::move(out));
      return;
    case SDL_TEXTINPUT:
      out.kind = Kind::Text;
      out.text = event.text.text;
      return Feed(std::move(out));
    case SDL_CONTROLLERDEVICEADDED:
      SDL_GameControllerOpen(event.cdevice.which);  // it tells of its sticks and buttons from now on
      return;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      out.kind = event.type == SDL_CONTROLLERBUTTONDOWN ? Kind::KeyDown : Kind::KeyUp;
      out.key = KeyOfPad(event.cbutton.button);
      if (out.key != Key::None) Feed(std::move(out));
      return;
    case SDL_CONTROLLERAXISMOTION: {
      constexpr float kDead = 0.15f;  // sticks never rest exactly in the middle
      // The axis goes from -32768 to 32767, so the lowest value would land just below -1.
      float value = Clamp(float(event.caxis.value) / 32767, -1.0f, 1.0f);
      // What lies beyond the dead zone is stretched to start at 0, so there is no jump at its
      // edge: 0.575 gives (0.575 - 0.15) / 0.85 = 0.5. Each axis is judged by itself.
      float live = std::fabs(value) < kDead ? 0 : std::copysign((std::fabs(value) - kDead) / (1 - kDead), value);
      switch (event.caxis.axis) {
        case SDL_CONTROLLER_AXIS_LEFTX: _sticks[0].x = live; return;
        case SDL_CONTROLLER_AXIS_LEFTY: _sticks[0].y = -live; return;
        case SDL_CONTROLLER_AXIS_RIGHTX: _sticks[1].x = live; return;
        case SDL_CONTROLLER_AXIS_RIGHTY: _sticks[1].y = -live; return;
        default: break;
      }
      out.key = event.caxis.axis == SDL_CONTROLLER_AXIS_TRIGGERLEFT ? Key::PadLeftTrigger : Key::PadRightTrigger;
      bool down = value > 0.5f;
      if (down == IsDown(out.key)) return;
      out.kind = down ? Kind::KeyDown : Kind::KeyUp;
      return Feed(std::move(out));
    }
    default: return;
  }
}

// The touch that stands for the captured mouse is not made here but by MoveLook in the next
// BeginFrame.
void Input::SetMouseCaptured(bool captured) {
  if (_captured == captured) return;
  _captured = captured;
  // Without SDL's video, only the flag changes. Relative mode hides the cursor and keeps reporting
  // movement at the window's edge.
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetRelativeMouseMode(captured ? SDL_TRUE : SDL_FALSE);
}

// Stopping ends the SDL_TEXTINPUT events, so no text reaches the queue until typing starts again.
void Input::SetTyping(bool typing) {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  if (typing) {
    SDL_StartTextInput();
  } else {
    SDL_StopTextInput();
  }
}

}  // namespace engine
