#pragma once
// Tells which of the victims are the player's own doing.

#include "engine/base/event.h"

namespace npc {
class IRoleVictim;
}
namespace scene {
class VictimsHandler;
}

namespace player {

class PlayerHandler;

struct PlayerKillEvent {
  npc::IRoleVictim& Victim;  // good for as long as the event lasts
};

class PlayerKillsObserver : public engine::Tracked {
 public:
  void Init(PlayerHandler& playerHandler, scene::VictimsHandler& victimsHandler);
  void AddListeners();
  void RemoveListeners();

  engine::Event<const PlayerKillEvent&> OnKillEvent;

 private:
  void OnVictimDetected(npc::IRoleVictim& victim);

  PlayerHandler* _playerHandler = nullptr;
  scene::VictimsHandler* _victimsHandler = nullptr;
};

}  // namespace player
