#pragma once
// Fights a gang without a weapon: whoever comes is struck down in the player's name.
//
//   GangFight fight(run, walker);
//   fight.Enter();                    into the nearest glow, past the title and the offers
//   fight.Win();                      to the boss's death; enters first if need be

#include "game/testing/walker.h"

namespace minigames {
class RampageHandler;
}

namespace game::test {

class GangFight {
 public:
  GangFight(engine::test::GameRun& run, Walker& player) : _run(run), _player(player) {}
  minigames::RampageHandler& Rampage() const;
  void GoNear();  // 20 m from it
  void Enter();
  void StrikeDownAll();
  void Win();

 private:
  engine::test::GameRun& _run;
  Walker& _player;
};

}  // namespace game::test
