#pragma once

#include "engine/scene/component.h"

namespace world {

class EffectInteraction;

// Whoever uses its front sees the cup come out, drinks it and feels better; then it fills again.
class DrinksMachine : public engine::Component {
 public:
  explicit DrinksMachine(EffectInteraction& front);

  int health = 20;
  float refillTime = 12;  // s

  void OnUpdate() override;

 private:
  void Serve();
  void ServeCup();

  engine::Node& _front;
  float _refilled = 0;  // game time
};

}  // namespace world
