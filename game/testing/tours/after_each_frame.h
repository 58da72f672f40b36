#pragma once
// While it lives, its callback runs at the end of every frame, whoever runs the frames. It may throw, and so end what
// he was doing. One at a time.

#include <functional>
#include <string_view>

#include "engine/engine.h"

namespace game::test::tours {

class AfterEachFrame {
 public:
  explicit AfterEachFrame(std::function<void()> callback) {
    _callback = std::move(callback);
    engine::Engine::onPhase = [](const char* phase) {
      if (phase == std::string_view("loopEnd")) _callback();
    };
  }
  ~AfterEachFrame() { engine::Engine::onPhase = nullptr; }
  AfterEachFrame(const AfterEachFrame&) = delete;

 private:
  static inline std::function<void()> _callback;
};

}  // namespace game::test::tours
