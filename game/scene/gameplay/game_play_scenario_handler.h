#pragma once
// What happens to the player between his death or arrest and his way back into the city. Not built yet: he wakes up
// outside as soon as the city stands there.

#include "engine/async/routine.h"
#include "engine/base/object.h"

namespace player {
enum class RespawnType : int;
}

namespace scene {

class GamePlayHandler;

class GamePlayScenarioHandler : public engine::Tracked {
 public:
  explicit GamePlayScenarioHandler(GamePlayHandler& game) : _game(game) {}
  void AddListeners();
  void RemoveListeners();

 private:
  void OnHospital();
  void OnPrison();
  engine::Routine Leave(player::RespawnType from);
  GamePlayHandler& _game;
};

}  // namespace scene
