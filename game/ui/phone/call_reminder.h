#pragma once
// Who comes out of prison or hospital has no car at hand: a line on the display tells him that his phone brings one, until
// he has called one.

#include "engine/async/routine.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace player {
class PlayerHandler;
}

namespace ui {

class AppMyVehicles;

class CallReminder : public engine::Tracked {
 public:
  CallReminder(state::PlayerMachine& machine, const player::PlayerHandler& player,
               const AppMyVehicles& vehicles, core::ICoroutineHandler& coroutines,
               state::EventMachine& events);

 private:
  void OnFree();
  engine::Routine Remind();

  const player::PlayerHandler& _player;
  const AppMyVehicles& _vehicles;
  core::ICoroutineHandler& _coroutines;
  state::EventMachine& _events;
  core::Subscriptions _listening;
};

}  // namespace ui
