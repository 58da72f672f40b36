#pragma once
// Bodies, contacts and queries.

namespace engine {

class Physics {
 public:
  void Step(float) {}
  void Interpolate(float) {}
};

}  // namespace engine
