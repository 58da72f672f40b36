#pragma once
// Values that move by themselves.

namespace engine {

class Clock;

class Tweens {
 public:
  explicit Tweens(Clock&) {}
  void Run() {}
};

}  // namespace engine
