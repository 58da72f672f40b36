// What the player is at the moment, and what the scene shows of him then.

#include "game/player/health/player_ai_target.h"
#include "game/player/model/player_skin.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/player/ragdoll/player_model_handler.h"
#include "game/player/ragdoll/player_model_view.h"
#include "game/player/ragdoll/player_ragdoll.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/physics/camera/vehicle_camera.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace player {

using engine::Node;
using scene::GameObjects;
using state::VehicleExitReason;

// Also the way back from driving and ragdoll, so it undoes what both have set.
void PlayerHandler::SetWalkingMode() {
  // Whatever has interrupted his ride, a scene for one, ends with him on foot: then beside the vehicle.
  ExitVehicleWithTeleport(VehicleExitReason::None);
  StopWatchingVehicle();
  // On foot the node that moves and the node that shows his body are the same. This comes before
  // the AI target is updated, since that reads the moving transform.
  _currentMovingTransform = _currentBodyTransform = _playerTransform;
  _vehicleTransform.Clear();
  EnablePlayerElements();
  _bindings.vehicleCamera->SetVehicle(nullptr);
  TryUnRigActor();
  UpdatePlayerAITargetFromMoving();
}

// Without a vehicle it changes nothing, and the former mode's transforms and elements stay.
void PlayerHandler::SetDrivingMode() {
  vehicles::IVehicle* vehicle = _currentVehicle ? _currentVehicle->GetVehicle() : nullptr;
  if (!vehicle) return;
  WatchVehicle(*_currentVehicle->GetVehicleGo());
  // Here the two part: the vehicle is what moves, while his body is the third-person skin sitting
  // in it.
  _currentMovingTransform = _vehicleTransform = vehicle->GetTransform();
  _currentBodyTransform = _playerSkin->ThirdPersonTransform();
  EnablePlayerElements();
  _bindings.vehicleCamera->SetVehicle(vehicle);
  TryRigActor(*_vehicleTransform);
  UpdatePlayerAITargetFromMoving();
}

// The model view and its ragdoll must exist already, as they are used without a check.
void PlayerHandler::SetRagdollMode() {
  _currentMovingTransform = _currentBodyTransform =
      _links->modelHandler.GetView()->Ragdoll->MovingTransform();
  _vehicleTransform.Clear();
  EnablePlayerElements();
  _bindings.vehicleCamera->SetVehicle(nullptr);
  TryUnRigActor();
  // The AI aims at the moving ragdoll, but the damage component is looked up on the walking body.
  UpdatePlayerAITarget(GetMovingTransform(), _playerTransform.Get());
}

// Either node may be null; the AI target then gets null for what would have been found on it.
void PlayerHandler::UpdatePlayerAITarget(Node* target, Node* damageSource) {
  PlayerAITarget& aim = *_bindings.playerAITarget;
  aim.SetDamage(damageSource ? damageSource->GetComponent<scene::IDamage>() : nullptr);
  aim.SetModifier(target ? target->GetComponent<scene::ITargetPositionModifier>() : nullptr);
  aim.SetTarget(target);
}

void PlayerHandler::UpdatePlayerAITargetFromMoving() {
  UpdatePlayerAITarget(GetMovingTransform(), GetMovingTransform());
}

// Picks one list of elements and switches off the others. An active ragdoll goes before driving,
// so a driver who is thrown about gets the ragdoll elements; with no mode fitting, all go off.
void PlayerHandler::EnablePlayerElements() {
  // A cut scene keeps everything hidden. Modes may still change meanwhile, and UnsetCutSceneMode
  // calls this again to show the one that holds by then.
  if (_isCutSceneActive) return;
  auto* shown = &_bindings.playerWalkerElements;
  bool ragdoll = _links && _links->playerMachine.RagdollState.IsActive();
  if (IsDriver() && !ragdoll) {
    shown = &_bindings.playerCarElements;
  } else if (!IsWalker()) {
    shown = ragdoll ? &_bindings.playerRagdollElements : nullptr;
  }
  // What stays on is not switched off in between: it would start anew.
  for (auto& element : _bindings.playerAllElements) {
    // From walking to ragdoll, for example, the input node is in both lists and stays on, while
    // body and eyes go off.
    bool stays = shown && std::find(shown->begin(), shown->end(), element) != shown->end();
    if (element && !stays) element->SetActive(false);
  }
  if (shown) GameObjects::SetState(*shown, true);
}

void PlayerHandler::DisablePlayerElements() { GameObjects::SetState(_bindings.playerAllElements, false); }

// Whether his vehicle lets him out or not, he is taken away.
void PlayerHandler::OnKilled() {
  // He is asked out before the machine changes state. If he stays seated, LeaveConfinement takes
  // him out later.
  AskToLeaveVehicle(VehicleExitReason::Killed);
  _links->playerMachine.Kill();
}
void PlayerHandler::OnArrested() {
  AskToLeaveVehicle(VehicleExitReason::Arrested);
  _links->playerMachine.Arrest();
}
void PlayerHandler::OnHealed() { _links->playerMachine.Heal(); }
void PlayerHandler::OnReleased() { _links->playerMachine.Release(); }

}  // namespace player
