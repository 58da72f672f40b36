#pragma once
// Lets the player get onto his pet and off it again, by the way that he gets into a car.

#include "engine/base/event.h"

namespace player {
class PlayerHandler;
}
namespace state {
class PlayerMachine;
}

namespace pets {

class PetBotUnit;
class PetMount;

class PetRideController : public engine::Tracked {
 public:
  PetRideController(player::PlayerHandler& playerHandler, state::PlayerMachine& playerMachine)
      : _playerHandler(playerHandler), _playerMachine(playerMachine) {}

  engine::Event<> OnRideEndedEvent;

  bool IsRiding() const;
  bool IsRidden() const;  // he sits on it
  bool TryRide(PetBotUnit& pet);
  // Off it at once, wherever it is. Whoever has been moved elsewhere stays there.
  void Release(bool playerHasMoved = false);

 private:
  void Bind(PetMount& mount);
  void Unbind();
  void LeaveMount();
  void OnReleased() { OnRideEndedEvent(); }

  player::PlayerHandler& _playerHandler;
  state::PlayerMachine& _playerMachine;
  engine::Ref<PetMount> _mount;
};

}  // namespace pets
