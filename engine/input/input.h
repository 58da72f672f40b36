#pragma once
// Touches, keys, mouse and gamepad, frame by frame. Positions are pixels from the lower left corner.
//
//   for (const Touch& touch : TheInput().Touches()) ...
//   if (TheInput().WentDown("Jump")) ...            // named in the key bindings, content/input/
//   Vec2 move(TheInput().Axis("Horizontal"), TheInput().Axis("Vertical"));
//
// The mouse makes a touch while its left button is held. Captured, it makes one that rests on the right half
// of the screen and has its movement as delta, so that what looks around by swipes does so by mouse too.
// Losing or gaining the focus, and a pause, let go of everything.

#include <array>
#include <string>
#include <vector>

#include "engine/app/window.h"
#include "engine/base/object.h"
#include "engine/input/keys.h"
#include "engine/math/vec.h"

namespace engine {

class Application;

struct Touch {
  int id = -1;  // of the finger; small numbers, used again after its end
  TouchPhase phase = TouchPhase::Began;
  Vec2 position, delta;  // delta: since the last frame
  Vec2 start;
  bool isMouse = false;
  bool isLook = false;  // the captured mouse: in the middle of the right half, over no widget
  bool IsOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

// What somebody plays with. Keys: with the mouse.
enum class InputDevice { Touch, Keys, Gamepad };

// What happened, in order: from the system, or from a test.
struct InputEvent {
  enum class Kind { TouchDown, TouchMove, TouchUp, TouchCancel, KeyDown, KeyUp, MouseMove, Wheel, Text };
  Kind kind{};
  int64_t finger = 0;  // any number that names the finger; kMouse for the mouse
  Key key = Key::None;
  bool isRepeat = false;
  Vec2 position, delta;
  std::string text;
  static constexpr int64_t kMouse = INT64_MIN, kLook = INT64_MIN + 1;
};

class Input : public Tracked, private WindowListener {
 public:
  Input(Application& application, Window& window);
  ~Input() override;

  // --- touches ---
  const std::vector<Touch>& Touches() const { return _touches; }
  const Touch* FindTouch(int id) const;  // null when there is none

  // --- keys ---
  bool IsDown(Key key) const { return _keys[size_t(key)].isDown; }
  bool WentDown(Key key) const { return _keys[size_t(key)].wentDown; }
  bool WentUp(Key key) const { return _keys[size_t(key)].wentUp; }
  // Of an action in the bindings: any of its keys.
  bool IsDown(const std::string& action) const;
  bool WentDown(const std::string& action) const;
  bool WentUp(const std::string& action) const;
  const std::vector<Key>& KeysOf(const std::string& action) const;
  // Whoever answers a key has it for himself: until it is pressed again, no action sees that it is down.
  void Take(Key key) { _keys[size_t(key)].isTaken = true; }
  // -1, 0 or 1 by keys, anything between by a stick.
  float Axis(const std::string& name) const;
  // Keys pressed in this frame with their repeats, and the text they made; for text fields.
  const std::vector<Key>& Typed() const { return _typed; }
  const std::string& TypedText() const { return _typedText; }
  void StartTyping(Rect field);  // pixels; phones show their keyboard beside it
  void StopTyping();

  // --- mouse and sticks ---
  Vec2 MousePosition() const { return _mousePosition; }
  float Wheel() const { return _wheel; }       // steps, up is positive
  bool HasMouse() const { return _hasMouse; }  // he moved it later than he touched the screen
  // Hidden and held in the window, for looking around.
  void SetMouseCaptured(bool captured);
  bool IsMouseCaptured() const { return _captured; }
  Vec2 LeftStick() const { return _sticks[0]; }
  Vec2 RightStick() const { return _sticks[1]; }

  // What he used last, and at first what the machine has: tips and helps follow it.
  InputDevice Device() const { return _device; }

  // A mouse is exact; thumbs are helped to aim and to fire.
  bool IsAimedByMouse() const { return _captured && _device == InputDevice::Keys; }

  // Lets go of everything: touches are cancelled, keys are up.
  void Clear();

  // Takes effect at the next frame. The window and tests feed the same queue.
  void Feed(InputEvent event) { _queue.push_back(std::move(event)); }

  void BeginFrame();

 private:
  struct KeyState {
    bool isDown = false, wentDown = false, wentUp = false, isTaken = false;
  };
  bool IsFree(Key key) const { return !_keys[size_t(key)].isTaken; }
  void OnTouch(int64_t finger, TouchPhase phase, Vec2 position) override;
  void OnMouseMove(Vec2 position, Vec2 delta) override;
  void OnMouseButton(int button, bool down, Vec2 position) override;
  void OnMouseWheel(Vec2 steps) override;
  void OnKey(int key, bool down, bool repeated) override;
  void OnText(std::string_view typed) override;
  void OnPadButton(int button, bool down) override;
  void OnPadStick(bool right, Vec2 value) override;
  void OnFocusOrPause(bool);
  void Take(const InputEvent& event);
  void MoveLook();
  Touch* TouchOf(int64_t finger);

  Application& _application;
  Window& _window;
  std::vector<InputEvent> _queue;
  std::vector<Touch> _touches;
  std::vector<int64_t> _fingers;  // which finger made the touch at the same index
  std::array<KeyState, size_t(Key::Count)> _keys;
  std::vector<Key> _typed;
  std::string _typedText;
  Vec2 _mousePosition, _mouseDelta, _sticks[2];
  float _wheel = 0;
  InputDevice _device;
  bool _hasMouse = false, _captured = false;
};

}  // namespace engine
