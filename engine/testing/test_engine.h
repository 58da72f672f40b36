#pragma once
// A running engine for a test: nothing is drawn, the clock is simulated, the data folder is its own.
//
//   TestEngine engine;
//   Node& lamp = Node::Create("Lamp");
//   engine.Frames(3);                                        // 20 ms each
//   EXPECT_TRUE(engine.RunUntil([&] { return done; }));      // at most 10 s of game time

#include <functional>
#include <optional>

#include "engine/engine.h"
#include "engine/testing/temp_folder.h"

namespace engine::test {

class TestEngine {
 public:
  static constexpr double kFrame = 0.02;  // seconds, as long as a physics step

  // `change` may set other options.
  explicit TestEngine(const std::function<void(EngineOptions&)>& change = nullptr);
  ~TestEngine();
  static TestEngine& Running();

  void Frames(int count, double seconds = kFrame);
  void Seconds(double seconds);
  // Runs frames until the condition holds; false after so many seconds of game time.
  bool RunUntil(const std::function<bool()>& condition, double seconds = 10);
  // Ends the engine and starts it again on the same data.
  void Restart();
  // The same, after the preferences were stored twice: the state before them is no other, and mends nothing.
  void RestartWithoutOldState();

  const EngineOptions& Options() const { return _options; }
  bool draws = true;  // no frame shows otherwise, and even the interface is not painted

 private:
  TempFolder _folder;
  EngineOptions _options;
  std::optional<Engine> _engine;
};

}  // namespace engine::test
