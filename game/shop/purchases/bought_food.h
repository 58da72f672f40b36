#pragma once
// Bought food is eaten on the spot: in the city by him who plays, in the main menu by his record.

#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace shop {

class BoughtFood : public engine::Tracked {
 public:
  BoughtFood(state::EventMachine& events, state::PlayerProvider& player);

 private:
  void Eat(int hitPoints);
  state::PlayerProvider& _player;
};

}  // namespace shop
