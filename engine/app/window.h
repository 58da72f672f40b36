#pragma once
// The window, or the screen of a phone, and what the system tells about it. Without a window the game draws
// off screen; when nothing is drawn at all, none of the system's graphics is touched.

#include <memory>
#include <string_view>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

struct EngineOptions;

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

// Hears what happens to the window. Positions in pixels from the lower left corner.
class WindowListener {
 public:
  virtual ~WindowListener() = default;
  virtual void OnTouch(int64_t /*finger*/, TouchPhase, Vec2 /*position*/) {}
  virtual void OnMouseMove(Vec2 /*position*/, Vec2 /*delta*/) {}
  virtual void OnMouseButton(int /*button: 0 left, 1 right, 2 middle*/, bool /*down*/, Vec2 /*position*/) {}
  virtual void OnMouseWheel(Vec2 /*steps*/) {}
  // Numbered by place on the keyboard, as USB does: A is 4, 1 is 30, enter 40, escape 41, space 44.
  virtual void OnKey(int /*key*/, bool /*down*/, bool /*repeated*/) {}
  virtual void OnText(std::string_view /*typed*/) {}
  // Buttons and triggers, numbered as SDL numbers a gamepad's: 0 is the lowest of the four on the right. 100
  // and 101 are the triggers. Sticks run from -1 to 1, upwards positive.
  virtual void OnPadButton(int /*button*/, bool /*down*/) {}
  virtual void OnPadStick(bool /*right*/, Vec2 /*value*/) {}
  virtual void OnResized(Vec2 /*size*/) {}
  virtual void OnFocusChanged(bool /*focused*/) {}
  virtual void OnPauseChanged(bool /*paused*/) {}  // put away: minimised, or behind another app
  virtual void OnQuitAsked() {}
  virtual void OnLowMemory() {}
};

class Window {
 public:
  explicit Window(const EngineOptions& options);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  void AddListener(WindowListener& listener);
  void RemoveListener(WindowListener& listener);

  Vec2 Size() const { return _size; }  // pixels
  bool IsVisible() const { return _visible; }
  bool HasTouchScreen() const;  // off screen it is a phone's
  float Dpi() const;            // dots an inch; 0 when unknown
  // Hides the pointer and reports movements without end, for looking around.
  void CaptureMouse(bool capture);
  // Typed text arrives between the two; phones show their keyboard.
  void StartTextInput(Rect field);
  void StopTextInput();

  // Tells the listeners what has happened since the last call.
  void PumpEvents();

  // --- for the renderer ---
  // A graphics context for this thread; false when nothing is drawn. IoError when there is none to be had.
  bool MakeContext();
  void RenewContext();               // after the old one was lost
  void SetVSync(int displayFrames);  // how many of the display's frames Show waits; 0: none
  void Show();                       // what was drawn

 private:
  struct System;
  std::unique_ptr<System> _system;
  std::vector<WindowListener*> _listeners;
  Vec2 _size;
  int _vSync = -1;
  bool _visible = false;
};

}  // namespace engine
