#pragma once
// Takes back what brains have made and what has flown too far from the player. It also tells them who the player is.

#include "engine/base/object.h"
#include "game/core/time/worker.h"

namespace player {
class PlayerHandler;
}

namespace npc {

class NpcAiPoolManagerData;

class NpcAiPoolController : public engine::Tracked {
 public:
  NpcAiPoolController(core::ICoroutineHandler& coroutines, const NpcAiPoolManagerData& data);
  void Init(player::PlayerHandler& playerHandler);
  void AddListeners() { _monitoring.Start(); }
  void RemoveListeners() { _monitoring.Stop(); }

 private:
  engine::Routine Monitor();

  core::Worker _monitoring;
  const NpcAiPoolManagerData& _data;
  player::PlayerHandler* _playerHandler = nullptr;
};

}  // namespace npc
