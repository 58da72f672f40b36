/*
 * Keeps one role object for each spawned human or car, and raises OnVictimDetectedEvent when that
 * role reports a death or when ReportDefeat names its unit. Spawn events of the two managers add
 * entries; releases and deaths remove them. Init must come before AddListeners, which subscribes
 * to nothing while a manager is unset.
 */
#include "game/scene/victims/victims_handler.h"

#include "game/npc/roles/victim_roles.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace scene {

using npc::CarUnit;
using npc::HumanBotUnit;

void VictimsHandler::Init(npc::UnitManager<HumanBotUnit>& npcManager,
                          npc::UnitManager<CarUnit>& carsManager) {
  _humansManager = npcManager;
  _carsManager = carsManager;
}

void VictimsHandler::AddListeners() {
  if (!_humansManager || !_carsManager) return;
  _listening.Add(_humansManager->OnSpawnedEvent, this, &VictimsHandler::OnHumanUnitSpawned);
  _listening.Add(_humansManager->OnReleasedEvent, this, &VictimsHandler::OnUnitReleased<HumanBotUnit>);
  _listening.Add(_carsManager->OnSpawnedEvent, this, &VictimsHandler::OnCarUnitSpawned);
  _listening.Add(_carsManager->OnReleasedEvent, this, &VictimsHandler::OnUnitReleased<CarUnit>);
}

void VictimsHandler::RemoveListeners() { _listening.Clear(); }

// Nothing marks a victim as reported, so each call for a watched unit raises the event again; an
// unknown ID does nothing.
void VictimsHandler::ReportDefeat(const npc::IUnit& unit) {
  if (Victim victim = VictimOf(unit.ID())) OnVictimDetectedEvent(*victim);
}

void VictimsHandler::OnHumanUnitSpawned(HumanBotUnit& unit) {
  Watch(std::make_shared<npc::VictimPedestrian>(unit));
}
void VictimsHandler::OnCarUnitSpawned(CarUnit& unit) { Watch(std::make_shared<npc::VictimRider>(unit)); }

// Removes each entry with this ID; the loop ends because DeleteVictim erases the one just found.
template <class T>
void VictimsHandler::OnUnitReleased(T& unit) {
  while (Victim victim = VictimOf(unit.ID())) DeleteVictim(victim);
}

void VictimsHandler::OnVictimDead(npc::IRoleVictim& victim) {
  auto found = std::ranges::find(_victims, &victim, &Victim::get);
  if (found == _victims.end()) return;
  // Such a release erases the list's own reference, and this copy keeps the role alive until the
  // end.
  Victim kept = *found;  // a listener may release the unit
  OnVictimDetectedEvent(victim);
  DeleteVictim(kept);
}

void VictimsHandler::Watch(Victim victim) {
  victim->OnDeadEvent.Add(this, &VictimsHandler::OnVictimDead);
  _victims.push_back(std::move(victim));
}

VictimsHandler::Victim VictimsHandler::VictimOf(int unitID) const {
  auto found = std::ranges::find(_victims, unitID, &npc::IRoleVictim::GetUnitID);
  return found == _victims.end() ? nullptr : *found;
}

// Pass a pointer held outside _victims: a reference into the list would change while std::erase
// shifts the elements.
void VictimsHandler::DeleteVictim(const Victim& victim) {
  victim->OnDeadEvent.Remove(this, &VictimsHandler::OnVictimDead);
  victim->Release();
  std::erase(_victims, victim);
}

static const SceneObject<VictimsHandler> row(
    "VictimsHandler", [](GamePlayHandler&) { return std::make_unique<VictimsHandler>(); },
    [](GamePlayHandler& game, VictimsHandler& self) {
      npc::SpawnManager& pools = *game.Find<npc::SpawnManager>();
      self.Init(pools.Npc, pools.Car);
    });

}  // namespace scene
