/*
 * Follows the health of the job's vehicle and turns it into Serviceable or Broken. SetVehicle
 * subscribes to the damage system, each report from it is compared with the last known state, and
 * only a change reaches listeners and the derived job. The order's time and distance are stored
 * and passed on here, but counted elsewhere.
 */
#include "game/minigames/states/vehicle_job_state.h"

#include "game/scene/damage/i_damage.h"
#include "game/state/modes/play_time.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace minigames {

using vehicles::IEnterableVehicle;

VehicleJobState::VehicleJobState(JobApplicant player, core::MiniGameType type,
                                 core::ProfileLevelingUnlockableFeature feature, float brokenHealthPercent)
    : _player(std::move(player)), _type(type), _feature(feature), _brokenHealthPercent(brokenHealthPercent) {}

bool VehicleJobState::IsValid() const {
  if (!_player.featureUnlocked(_feature)) return false;
  IEnterableVehicle* vehicle = _player.currentVehicle();
  engine::Node* node = vehicle ? vehicle->GetVehicleGo() : nullptr;
  // Any missing link, such as no vehicle or no job component on its node, gives null and makes the
  // job invalid.
  auto* job = node ? node->GetComponent<IJobVehicle>() : nullptr;
  return job && job->GetMenuMiniGameType() == _type;
}

IEnterableVehicle* VehicleJobState::GetVehicle() const { return _vehicle.Get(); }

bool VehicleJobState::IsPlayerInVehicle() const { return _vehicle && _vehicle == _player.currentVehicle(); }

void VehicleJobState::SetVehicle(IEnterableVehicle* vehicle) {
  // Unsubscribes from the old vehicle first, or its damage would still be reported to this job.
  DropVehicle();
  _vehicle = vehicle;
  _damage = vehicle ? vehicle->GetDamageSystem() : nullptr;
  // Reports the new vehicle's condition at once, without waiting for damage. With a null vehicle
  // this is Broken.
  OnVehicleDamaged();
  if (_damage) {
    _damage->OnDamaged.Add(this, &VehicleJobState::OnVehicleDamaged);
    _damage->OnReset.Add(this, &VehicleJobState::OnVehicleDamaged);
  }
  OnVehicleChangedEvent();
}

void VehicleJobState::DropVehicle() {
  if (_damage) {
    _damage->OnDamaged.Remove(this, &VehicleJobState::OnVehicleDamaged);
    _damage->OnReset.Remove(this, &VehicleJobState::OnVehicleDamaged);
  }
  _vehicle.Clear();
  _damage.Clear();
}

VehicleState VehicleJobState::GetVehicleState() const {
  // The limit itself still counts as serviceable: with a limit of 20, a health of 20 is
  // Serviceable and 19 is Broken. Without a damage system the answer is Broken.
  return _damage && _damage->GetHealthPercent() >= _brokenHealthPercent ? VehicleState::Serviceable
                                                                        : VehicleState::Broken;
}

void VehicleJobState::RepairVehicle() {
  if (_damage) _damage->ResetHealth();
}

void VehicleJobState::OnVehicleStateUpdated(VehicleState vehicleState) {
  // The new state is stored before the event, and a hit that does not cross the limit ends here.
  if (std::exchange(_vehicleState, vehicleState) == vehicleState) return;
  OnVehicleStateUpdatedEvent(vehicleState);
  vehicleState == VehicleState::Serviceable ? OnVehicleServiceable() : OnVehicleBroken();
}

bool VehicleJobState::ReportRemainingTime(float seconds) {
  _remainingTime = seconds;
  OnRemainingTimeUpdatedEvent(seconds);
  // Exactly 0 already means that the time is up.
  return seconds > 0;
}

void TransportJobState::StartOrderCancelTimer(float remainingTime) {
  _isCancelOrderStarted = true;
  // Only the start is noted here; the seconds left change through UpdateOrderCancelTime.
  _cancelOrderStartTime = state::PlayTime();
  _cancelOrderRemainingTime = remainingTime;
  OnCancelOrderTimerStartedEvent(remainingTime);
}

void TransportJobState::UpdateOrderCancelTime(float remainingTime) {
  _cancelOrderRemainingTime = remainingTime;
  OnCancelOrderTimerUpdatedEvent(remainingTime);
}

void TransportJobState::StopOrderCancelTimer() {
  _isCancelOrderStarted = false;
  OnCancelOrderTimerStoppedEvent();
}

void TransportJobState::OnDistanceUpdated(float distance) {
  if (!IsOrder()) return;
  _distance = distance;
  OnDistanceUpdatedEvent(distance);
}

}  // namespace minigames
