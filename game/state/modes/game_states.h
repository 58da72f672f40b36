#pragma once
// The states of the game machine that need little of their own.

#include "game/state/modes/base_state.h"

namespace state {

class GameExplorationState : public BaseState {
 public:
  engine::Event<> OnVanishedEvent;  // the player got away from the police
};
class ArrestedState : public BaseState {};
class KilledState : public BaseState {};

}  // namespace state
