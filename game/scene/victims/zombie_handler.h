#pragma once
// Whoever is caught by a zombie capsule, person or vehicle, makes way for a zombie that stands where he stood.

#include "engine/base/object.h"

namespace npc {
class CarUnit;
class HumanBotUnit;
class PedestriansHandler;
class UnitData;
template <class T>
class UnitManager;
}  // namespace npc

namespace scene {

class ZombieHandlerData;

class ZombieHandler : public engine::Tracked {
 public:
  ZombieHandler(npc::UnitManager<npc::HumanBotUnit>& humansManager,
                npc::UnitManager<npc::CarUnit>& carsManager, npc::PedestriansHandler& pedestriansHandler,
                const ZombieHandlerData& data)
      : _humansManager(humansManager),
        _carsManager(carsManager),
        _pedestriansHandler(pedestriansHandler),
        _data(data) {}
  void TryMakeZombie(npc::UnitData& unitData);

 private:
  template <class T>
  void Replace(npc::UnitManager<T>& manager, const npc::UnitData& unitData);

  npc::UnitManager<npc::HumanBotUnit>& _humansManager;
  npc::UnitManager<npc::CarUnit>& _carsManager;
  npc::PedestriansHandler& _pedestriansHandler;
  const ZombieHandlerData& _data;
};

}  // namespace scene
