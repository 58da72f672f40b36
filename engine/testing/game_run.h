#pragma once
// The whole game in a test: it starts as a player starts it, without a window, on a simulated clock and in a fresh
// data folder. Things are tapped by name, as far as a player could tap them. Whatever doesn't come in time ends the
// test and says what was waited for.
//
//   GameRun game;
//   game.WaitForScene("MainMenu");
//   game.Tap("Settings");
//   game.WaitFor("the pause", [] { return TheClock().TimeScale() == 0; });
//   game.Restart();                                     // quits and starts again on the same data

#include <functional>
#include <string>
#include <string_view>

#include "engine/engine.h"
#include "engine/testing/finger.h"
#include "engine/testing/test_engine.h"

namespace engine {
class Node;
}

namespace engine::test {

class GameRun {
 public:
  static constexpr double kPatience = 60;  // seconds of game time

  // The game's own say in what a run finds at its first start.
  static inline void (*prepareData)() = nullptr;

  explicit GameRun(const std::function<void(EngineOptions&)>& change = nullptr);

  void WaitFor(std::string_view what, const std::function<bool()>& condition, double seconds = kPatience);
  // Until this scene is the active one.
  void WaitForScene(std::string_view name, double seconds = kPatience);
  // An element of the interface, once it shows.
  Node& WaitForElement(std::string_view name, double seconds = kPatience);

  // Waits until a player could tap it, then does so.
  void Tap(std::string_view element);
  void Drag(std::string_view element, Vec2 pixels, double seconds = 0.3);
  void Seconds(double seconds) { engine.Seconds(seconds); }

  void Restart();

  TestEngine engine;
  Finger finger{engine};
};

}  // namespace engine::test
