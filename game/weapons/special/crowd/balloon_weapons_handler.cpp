/*
 * Decides whom a balloon blast carries off and keeps at most one flight for each unit ID.
 * BalloonExplode finds the units in its radius, Lift starts a flight for a person or a vehicle,
 * and UpdateFrame moves the flights on and clears those that are down. Landing, release of the
 * unit, a second blast and CancelAll all go through EndFlight, which takes the record out before
 * it calls End.
 */
#include "game/weapons/special/crowd/balloon_weapons_handler.h"

#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/damage_manager_data.h"
#include "game/scene/damage/destruction_settings.h"
#include "game/scene/markers/virtual_values.h"
#include "game/weapons/special/crowd/balloon_flight.h"
#include "game/weapons/special/fun_guns_manager_data.h"
#include "game/weapons/special/mines/proximity_detector.h"

namespace weapons {

using npc::UnitData;

namespace {

bool IsVehicle(const UnitData& data) {
  using enum core::UnitCategory;
  // Without settings the kind is unknown, and it is not lifted as a vehicle.
  if (!data.settings) return false;
  core::UnitCategory category = data.settings->unitCategory;
  return category != Human && category != Creature && category != Animal;
}

}  // namespace

BalloonWeaponsHandler::BalloonWeaponsHandler(const SpecialLinks& links) : _links(links) {}
BalloonWeaponsHandler::~BalloonWeaponsHandler() = default;

float BalloonWeaponsHandler::GetBalloonMineFiredScale() const { return _links.data.BalloonMineFiredScale; }

// Whom his feature has made invulnerable it needs where he stands: a guide, who goes with the player, who tells the story.
bool BalloonWeaponsHandler::IsSpared(const UnitData& data) const {
  const npc::HumanBotUnit* human = _links.spawnManager.Npc.GetInstanceById(data.GetNode().ObjectId());
  return scene::DamageHandler::IsRelatedToImmortal(data) ||
         (human && human->Brain() && human->Brain()->isInvulnerable);
}

bool BalloonWeaponsHandler::IsExplodeTarget(const engine::Collider& collider) const {
  const auto* data = collider.GetNode().GetInParents<UnitData>();
  // A second try through VirtualValues, for a collider that has no unit among its own parents.
  if (!data) data = scene::VirtualValues::GetTransform(collider.GetNode())->GetInParents<UnitData>();
  return data && !BelongsToPlayer(_links.playerHandler, collider, *data) && !IsSpared(*data);
}

void BalloonWeaponsHandler::BalloonExplode(engine::Vec3 position) {
  for (const UnitData* data :
       FindUnits(_links.playerHandler, position, _links.data.BalloonMineExplosionRadius))
    engine::Guard("a balloon", [&] { Lift(*data); });
  // Raised once for each blast, even if nobody was lifted.
  _links.damageData.onEffect->OnRaised(scene::EffectEvent{_links.data.BalloonExplosionEffect, position, {}});
}

void BalloonWeaponsHandler::Lift(const UnitData& data) {
  int id = data.GetNode().ObjectId();
  if (npc::HumanBotUnit* human = _links.spawnManager.Npc.GetInstanceById(id)) {
    // Spared units are checked for again, because BalloonExplode does not ask IsExplodeTarget.
    if (!human->IsReleaseLocked() && !IsSpared(data)) StartFlight<HumanFlight>(*human);
  } else if (npc::CarUnit* car = IsVehicle(data) ? _links.spawnManager.Car.GetInstanceById(id) : nullptr) {
    StartFlight<VehicleFlight>(*car);
  }
}

template <class Flight, class Unit>
void BalloonWeaponsHandler::StartFlight(Unit& unit) {
  EndFlight(unit.ID());  // it begins anew
  // The old flight has ended by now, so its control of the unit is given back before it is asked
  // for anew. If this refuses, the unit is left without a flight.
  std::unique_ptr<BalloonFlight> flight = Flight::TryStart(_links.data, unit);
  if (!flight) return;
  _flights[unit.ID()] = std::move(flight);
  // It stays for the unit's next flights; without one it does nothing.
  unit.OnReleaseEvent.Remove(this, &BalloonWeaponsHandler::OnUnitReleased<Unit>);
  // Removed first and then added, so that repeated flights leave a single subscription.
  unit.OnReleaseEvent.Add(this, &BalloonWeaponsHandler::OnUnitReleased<Unit>);
}

template <class Unit>
void BalloonWeaponsHandler::OnUnitReleased(Unit& unit) {
  EndFlight(unit.ID());
}

// The record goes first: handing the unit back may raise events that lead here again.
void BalloonWeaponsHandler::EndFlight(int id) {
  if (auto entry = _flights.extract(id)) entry.mapped()->End();
}

void BalloonWeaponsHandler::UpdateFrame() {
  // Collected first, as EndFlight erases from the map that is being walked.
  std::vector<int> down;
  for (const auto& [id, flight] : _flights) {
    if (!flight->Update()) down.push_back(id);
  }
  for (int id : down) {
    // Ending an earlier one may have ended this one too; it then counts as having a place.
    bool hasPlace = !_flights.contains(id) || _flights[id]->Land();
    EndFlight(id);
    // Only a HumanFlight can fail to land, hence Npc. The record is gone by now, so OnUnitReleased
    // finds nothing to end.
    if (!hasPlace) _links.spawnManager.Npc.Release(id);
  }
}

// Starts from the beginning each time, since ending one flight may remove others and spoil an
// iterator.
void BalloonWeaponsHandler::CancelAll() {
  while (!_flights.empty()) EndFlight(_flights.begin()->first);
}

}  // namespace weapons
