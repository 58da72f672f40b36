#pragma once
// What an open window takes from the game. It is given back exactly once, however the window ends: closed, replaced,
// destroyed with its scene or failed while opening. With two windows open the street goes on when both have let go.
//
//   pieces::Page("Pass", {.player = state::PlayerPauseType::Shop})    a page brings its hold along
//   make::Screen("Gifts").Component<core::HoldsGame>(core::WindowNeeds{.time = true})
//   _hold.Take({.player = state::PlayerPauseType::Shop});             or a member of whoever opens the window
//   _hold.Release();                                                  or let it die

#include <optional>

#include "engine/scene/component.h"

namespace state {
class PlayerMachine;
enum class PlayerPauseType : int;
}  // namespace state

namespace core {

class TimeScaleProvider;

struct WindowNeeds {
  // He, whoever hunts him and his job stand still; the kind says which part of the display stays.
  std::optional<state::PlayerPauseType> player = {};
  bool time = false;    // all of the game stands still
  bool mouse = true;    // the mouse is a pointer
  bool notices = true;  // notices of a new level wait
};

class WindowHold : public engine::Tracked {
 public:
  WindowHold() = default;
  WindowHold(const WindowHold&) = delete;
  WindowHold& operator=(const WindowHold&) = delete;
  ~WindowHold() { Release(); }

  void Take(const WindowNeeds& needs);  // in place of what it held
  void Release();
  bool IsHeld() const { return _isHeld; }

  // Whether the game's time stands still for any of them.
  static bool HoldsTime();

 private:
  void PausePlayer();
  void ReleasePlayer();

  WindowNeeds _needs;
  bool _isHeld = false;
  int _whenUp = 0;  // a subscription
  engine::Ref<state::PlayerMachine> _player;
  engine::Ref<TimeScaleProvider> _time;
};

// Holds as long as its node is on.
class HoldsGame : public engine::Component {
 public:
  explicit HoldsGame(WindowNeeds needs) : _needs(needs) {}
  void OnEnabled() override { _hold.Take(_needs); }
  void OnDisabled() override { _hold.Release(); }

 private:
  WindowNeeds _needs;
  WindowHold _hold;
};

}  // namespace core
