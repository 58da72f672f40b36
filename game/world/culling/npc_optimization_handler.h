#pragma once
// Chooses for each person how much he may cost, by his distance from the camera and whether he is before it.

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/core/time/worker.h"

namespace npc {
class HumanBotUnit;
template <class T>
class UnitManager;
}  // namespace npc
namespace player {
class PlayerHandler;
}

namespace world {

class NpcOptimizationManagerData;

class NpcOptimizationHandler : public engine::Tracked {
 public:
  struct View {
    engine::Vec3 position, direction;
    bool drives = false;
    float rayDistance = 0;  // m: nobody farther off can be shot
  };

  NpcOptimizationHandler(core::ICoroutineHandler& coroutines, const NpcOptimizationManagerData& data);
  void Init(player::PlayerHandler& playerHandler, npc::UnitManager<npc::HumanBotUnit>& npcManager,
            float rayDistance);
  void Starting() { _optimizeWorker.Start(); }

  static void Optimize(npc::HumanBotUnit& unit, const View& view, const NpcOptimizationManagerData& data);

 private:
  engine::Routine Optimization();

  const NpcOptimizationManagerData& _data;
  core::Worker _optimizeWorker;
  npc::UnitManager<npc::HumanBotUnit>* _npcManager = nullptr;
  player::PlayerHandler* _playerHandler = nullptr;
  float _rayDistance = 0;
};

}  // namespace world
