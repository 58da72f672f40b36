#include "game/vehicles/features/seats/vehicle_lights_view.h"

#include "game/scene/damage/i_damage.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace vehicles {

void VehicleLightsBindingsView::SetFrontLightsState(bool on) {
  scene::GameObjects::SetState(frontLights, on);
}
void VehicleLightsBindingsView::SetRearLightsState(bool on) { scene::GameObjects::SetState(rearLights, on); }

void VehicleLightsView::SetLightsState(bool on) {
  lightsBindings->SetFrontLightsState(on);
  lightsBindings->SetRearLightsState(on);
}

void VehicleLightsView::OnCreated() {
  _enterable = GetNode().Require<IEnterableVehicle>();
  _damage = GetNode().Require<scene::IDamage>();
  _enterable->OnEnter.Add(this, &VehicleLightsView::OnReset);
  _enterable->OnExit.Add(this, &VehicleLightsView::OnDead);
  _damage->OnDead.Add(this, &VehicleLightsView::OnDead);
  _damage->OnReset.Add(this, &VehicleLightsView::OnReset);
  if (auto* game = scene::GamePlayHandler::Instance) _dayNightCycle = game->DayNightCycleHandler;
}

void VehicleLightsView::OnEnabled() {
  SetLightsState(false);
  OnReset();
  if (_dayNightCycle) _dayNightCycle->OnDayPeriodChanged.Add(this, &VehicleLightsView::OnDayPeriodChanged);
}

void VehicleLightsView::OnDisabled() {
  if (_dayNightCycle) _dayNightCycle->OnDayPeriodChanged.Remove(this, &VehicleLightsView::OnDayPeriodChanged);
}

void VehicleLightsView::OnReset() {
  if (_dayNightCycle) OnDayPeriodChanged(_dayNightCycle->GetCurrentDayPeriod());
}

void VehicleLightsView::OnDayPeriodChanged(core::DayPeriod period) {
  if (autoEnable && _enterable->HasDriver() && !_damage->IsDead()) {
    SetLightsState(period == core::DayPeriod::Night);
  }
}

}  // namespace vehicles
