/*
 * Seats the player on a pet through the usual vehicle entry and takes him off again. One mount is
 * bound at a time: its crash makes the rider leave, and its release is passed on as the end of the
 * ride. Release tries the exits in turn, then releases the mount itself, and lets go of it last.
 */
#include "game/pets/body/pet_ride_controller.h"

#include "game/pets/body/pet_bot_unit.h"
#include "game/pets/body/pet_mount.h"
#include "game/pets/body/pet_view.h"
#include "game/player/player_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace pets {

using state::VehicleExitReason;

bool PetRideController::IsRiding() const { return _mount && _mount->IsActive(); }

bool PetRideController::IsRidden() const {
  return _mount && _mount->Enterable() && _playerHandler.GetCurrentVehicle() == _mount->Enterable();
}

bool PetRideController::TryRide(PetBotUnit& pet) {
  PetMount* mount = pet.View() ? pet.View()->Mount.Get() : nullptr;
  if (!mount || !mount->Enterable() || _playerHandler.IsDriver()) return false;
  Bind(*mount);
  _playerMachine.TryEnterVehicle(mount->Enterable());
  return IsRidden();
}

void PetRideController::Bind(PetMount& mount) {
  // Returns early for the same mount, so that its handlers are added just once.
  if (_mount == &mount) return;
  Unbind();
  _mount = mount;
  mount.OnCrashedEvent.Add(this, &PetRideController::LeaveMount);
  mount.OnReleasedEvent.Add(this, &PetRideController::OnReleased);
}

void PetRideController::Unbind() {
  if (_mount) {
    _mount->OnCrashedEvent.Remove(this, &PetRideController::LeaveMount);
    _mount->OnReleasedEvent.Remove(this, &PetRideController::OnReleased);
  }
  _mount.Clear();
}

void PetRideController::LeaveMount() {
  if (!IsRidden()) return;
  _playerMachine.TryLeaveVehicle(VehicleExitReason::None);
  // The first exit can leave him seated, so he is looked for again and then forced out.
  if (IsRidden()) _playerHandler.ForceExitVehicle(VehicleExitReason::None);
}

void PetRideController::Release(bool playerHasMoved) {
  if (!_mount) return;
  // Getting off would put him back beside his mount.
  if (playerHasMoved && IsRidden()) {
    _playerHandler.ExitVehicleVirtually(VehicleExitReason::None);
    if (_playerHandler.IsExplorer()) _playerMachine.Walk();
  }
  LeaveMount();
  // ForceRelease comes before Unbind, so that an event raised during it still reaches OnReleased.
  if (_mount) _mount->ForceRelease();
  Unbind();
}

}  // namespace pets
