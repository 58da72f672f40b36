#pragma once
// Watches every pedestrian and every car of the traffic, and tells when one of them has been killed or knocked out.

#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "game/core/screens/subscriptions.h"

namespace npc {
class CarUnit;
class HumanBotUnit;
class IRoleVictim;
class IUnit;
template <class T>
class UnitManager;
}  // namespace npc

namespace scene {

class VictimsHandler : public engine::Tracked {
 public:
  void Init(npc::UnitManager<npc::HumanBotUnit>& npcManager, npc::UnitManager<npc::CarUnit>& carsManager);
  void AddListeners();
  void RemoveListeners();

  engine::Event<npc::IRoleVictim&> OnVictimDetectedEvent;

  // Somebody is beaten without being dead; he stays watched.
  void ReportDefeat(const npc::IUnit& unit);

 private:
  using Victim = std::shared_ptr<npc::IRoleVictim>;

  void OnHumanUnitSpawned(npc::HumanBotUnit& unit);
  void OnCarUnitSpawned(npc::CarUnit& unit);
  template <class T>
  void OnUnitReleased(T& unit);
  void OnVictimDead(npc::IRoleVictim& victim);
  void Watch(Victim victim);
  Victim VictimOf(int unitID) const;
  void DeleteVictim(const Victim& victim);

  engine::Ref<npc::UnitManager<npc::HumanBotUnit>> _humansManager;
  engine::Ref<npc::UnitManager<npc::CarUnit>> _carsManager;
  std::vector<Victim> _victims;  // in the order of their spawning
  core::Subscriptions _listening;
};

}  // namespace scene
