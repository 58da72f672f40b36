/*
 * Puts people and vehicles at rest on the spots of a static spawner. Init has to come first, as
 * the other calls find nothing to act on without a unit; Prepare then takes the unit off the map
 * and settles it. For vehicles, Activate and Deactivate switch between sleep and off, with _active
 * making sure that repeated calls do nothing.
 */
#include "game/npc/roles/static_roles.h"

#include "game/npc/stun/pedestrian_stun_handler.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"

namespace npc {

void StaticHuman::Init(HumanBotUnit& unit) { Unit = unit; }
float StaticHuman::GetLifeTime() const { return Unit ? Unit->Lifetime() : 0; }
int StaticHuman::GetUnitID() const { return Unit ? Unit->ID() : kNoUnit; }
IUnit* StaticHuman::GetUnit() const { return Unit.Get(); }

void StaticHuman::Prepare() {
  if (Unit) Unit->HideOnMap();
}

void StaticPedestrian::Prepare() {
  StaticHuman::Prepare();
  if (!Unit || !Unit->IsInitialized()) return;
  if (auto* game = scene::GamePlayHandler::Instance; game && game->PedestrianStunHandler) {
    game->PedestrianStunHandler->Register(*Unit, true, StunPose::Sitting);
  }
  // Clears away whatever an earlier idle left in his hands before the new one picks its item.
  Unit->DisableAllItems();
  // One id chooses both the item and the animation, so the two match.
  int idle = Unit->GetRandomIdleAnimationId();
  Unit->SetLookAtState(!Unit->TryActivateItem(idle));  // whoever holds a phone looks at that
  Unit->SetIdleStateWithOverride(idle);
}

void StaticVehicle::Init(CarUnit& unit) {
  _unit = unit;
  // Lets the first Activate() for this unit through, whatever the last one left behind.
  _active = false;
  if (auto* seat = unit.EnterableVehicle()) seat->OnExit.Add(this, &StaticVehicle::OnVehicleExited);
}

void StaticVehicle::Dispose() {
  if (auto* seat = _unit ? _unit->EnterableVehicle() : nullptr) {
    // Must be done before the reference is cleared, as the seat is reached through it.
    seat->OnExit.Remove(this, &StaticVehicle::OnVehicleExited);
  }
  _unit.Clear();
  _active = false;
}

float StaticVehicle::GetLifeTime() const { return _unit ? _unit->Lifetime() : 0; }
int StaticVehicle::GetUnitID() const { return _unit ? _unit->ID() : kNoUnit; }
IUnit* StaticVehicle::GetUnit() const { return _unit.Get(); }

vehicles::IVehicleActivator* StaticVehicle::Activator() const {
  return _unit && _unit->Vehicle() ? _unit->Vehicle()->GetActivator() : nullptr;
}

void StaticVehicle::Sleep() {
  if (auto* activator = Activator()) activator->SleepVehicle();
}

void StaticVehicle::Prepare() {
  if (_unit) _unit->HideOnMap();
  Sleep();
}

void StaticVehicle::Activate() {
  if (!std::exchange(_active, true)) Sleep();
}

void StaticVehicle::Deactivate() {
  const auto* simulation = _unit ? _unit->Simulation() : nullptr;
  // While the vehicle rolls, _active stays true, so a later call can still switch it off.
  if (!_active || (simulation && simulation->IsCoasting)) return;
  _active = false;
  if (auto* activator = Activator()) activator->DeactivateVehicle();
}

void StaticVehicle::OnVehicleExited() {
  const engine::RigidBody* body = _unit && _unit->Vehicle() ? _unit->Vehicle()->GetRigidBody() : nullptr;
  // A vehicle left where it cannot park stays awake.
  if (body && vehicles::VehicleSimulationController::CanPark(*body)) Sleep();
}

}  // namespace npc
