#pragma once
// Two cars that meet fast are deeper in each other after one step than their bodies are high, and would be pushed apart
// upwards: one then stands on the other's roof. This holds a car back so far that their bumpers meet, at its full speed.
// It is thrown back from what it has hit, and dives with that end.

#include "engine/scene/component.h"

namespace vehicles {

class CrashGuard : public engine::Component {
 public:
  // From the middle of the node to the sides and the bumpers, and how high they are. Metres.
  CrashGuard(float halfWidth, float halfLength, float height)
      : _halfWidth(halfWidth), _halfLength(halfLength), _height(height) {}
  void OnFixedUpdate() override;
  void OnContactEnter(const engine::Contact& crash) override;

 private:
  const float _halfWidth, _halfLength, _height;
  float _nextBlow = 0;  // game time
};

}  // namespace vehicles
