#pragma once

#include "engine/scene/component.h"

namespace world {

// Its front is what the player uses. Whoever has used it sees the cup come out and drinks it; then it fills again.
class DrinksMachine : public engine::Component {
 public:
  explicit DrinksMachine(engine::Node& front) : _front(front) {}

  float refillTime = 12;  // s

  void OnUpdate() override;

 private:
  void ServeCup();

  engine::Node& _front;
  float _refilled = 0;  // game time
  bool _isEmpty = false;
};

}  // namespace world
