// How the player gets into vehicles and out of them.

#include <utility>

#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/units/unit_data.h"
#include "game/player/health/collision_damage.h"
#include "game/player/health/damage_manager.h"
#include "game/player/health/player_health.h"
#include "game/player/model/player_skin.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/player/player_manager_data.h"
#include "game/player/ragdoll/player_model_handler.h"
#include "game/player/ragdoll/player_model_view.h"
#include "game/player/ragdoll/player_ragdoll.h"
#include "game/player/swimming/player_swimming.h"
#include "game/scene/damage/explosion_observer.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/player_data.h"
#include "game/state/storage/storage.h"
#include "game/vehicles/features/driving/vehicle_ejection_config.h"
#include "game/vehicles/features/input/player_vehicle_input.h"
#include "game/vehicles/features/seats/vehicle_ejection_helper.h"
#include "game/vehicles/physics/boats/boat_controller.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace player {

using engine::Node;
using engine::Vec3;
using state::VehicleExitReason;
using vehicles::IEnterableVehicle;
using vehicles::VehicleType;

namespace {

constexpr float kRoomToGetUp = 0.5f;  // metres around his middle

// Under which name the entries into such vehicles are counted; null for one that is no unit.
const std::string* KeyOf(const npc::UnitData* data) {
  // Both links can be missing, a vehicle without unit data or data without settings, and callers
  // then leave the counting out.
  return data && data->settings ? &data->settings->Key() : nullptr;
}

// Null comes back for no vehicle as well as for one that is no boat, so callers need one test.
vehicles::BoatController* BoatOf(IEnterableVehicle* vehicle) {
  return vehicle ? vehicle->GetVehicleGo()->GetComponent<vehicles::BoatController>() : nullptr;
}

}  // namespace

vehicles::IVehicleInput* PlayerHandler::GetVehicleInput() { return _bindings.vehicleController.Get(); }

// The count belongs to the key, so two vehicles with the same key share it. The present entry is
// already in it, because OnInputEnterVehicle adds it before the player starts to drive.
int PlayerHandler::GetCurrentVehicleEnterCount() const {
  const std::string* key = KeyOf(_currentVehicleData.Get());
  return key ? _links->storage.GetData().enteredVehicles.Get(*key) : 0;
}

bool PlayerHandler::IsDriving(VehicleType type) const {
  // Both halves are needed: while he gets in, _currentVehicle is set before the player machine is
  // told to drive, and until then this must say no.
  vehicles::IVehicle* vehicle = IsDriver() && _currentVehicle ? _currentVehicle->GetVehicle() : nullptr;
  return vehicle && vehicle->GetVehicleType() == type;
}
bool PlayerHandler::IsOnBoat() const { return IsDriving(VehicleType::Boat); }
bool PlayerHandler::IsOnPlane() const { return IsDriving(VehicleType::Plane); }
bool PlayerHandler::IsOnDragon() const { return IsDriving(VehicleType::Dragon); }

bool PlayerHandler::IsStandingOnBoat() const {
  if (!IsWalker() || !_playerTransform) return false;
  // The ray starts at the transform's position and goes half the controller's height down, plus
  // the margin: at 1.8 m that is 0.9 m and the margin.
  float reach = _bindings.playerController->characterController->Height() / 2 + BoatGroundProbeMargin;
  engine::Hit deck;
  engine::ThePhysics().Raycast(_playerTransform->Position(), -Vec3::Up(), reach,
                               engine::LayerMask(core::TagsLayers::GetVehiclesLayer()), &deck);
  // A miss leaves deck.node null. The collider that is hit may sit on a part below the vehicle's
  // node, hence the search through the parents.
  auto* vehicle = deck.node ? deck.node->GetInParents<vehicles::IVehicle>() : nullptr;
  return vehicle && vehicle->GetVehicleType() == VehicleType::Boat;
}

// --- in ---

void PlayerHandler::OnInputEnterVehicle(IEnterableVehicle* vehicle) {
  // Entering the same vehicle again must change nothing, or the entry would be counted twice.
  if (!vehicle || _currentVehicle == vehicle) return;
  if (_currentVehicle) {
    // Whom a job puts into its own vehicle may have got into another one meanwhile. He walks before he drives again.
    ForceExitVehicle(VehicleExitReason::MiniGameVehicleReplace);
    return _links->playerMachine.TryEnterVehicle(vehicle);
  }
  // A vehicle may refuse him. Nothing of the player's has changed up to here, so a refusal needs
  // no undoing.
  if (!vehicle->Enter(this)) return;
  GetPlayerSwimming()->ForceExit();
  _currentVehicle = vehicle;
  _currentVehicleData = vehicle->GetVehicleGo()->GetComponent<npc::UnitData>();
  if (const std::string* key = KeyOf(_currentVehicleData.Get())) {
    int& count = _links->storage.GetData().enteredVehicles[*key];
    count = state::AddAmount(count, 1);
    _links->storage.Flush();
  }
  // The vehicle and its data are stored by now. Whoever reacts to the new state or to the events
  // below can ask IsDriving() or the enter count and get the right answer.
  _links->playerMachine.Drive();
  OnPlayerVehicleEnterEvent();
  OnPlayerVehicleEnter(vehicle);
}

// Stopping first keeps a second call from leaving the handlers on an earlier observer. Either
// source may be missing: a vehicle without an observer, or one that is no boat.
void PlayerHandler::WatchVehicle(Node& vehicle) {
  StopWatchingVehicle();
  _explosionObserver = vehicle.GetComponent<scene::IExplosionObserver>();
  if (_explosionObserver) _explosionObserver->OnExplodedEvent.Add(this, &PlayerHandler::VehicleExploded);
  if (auto* boat = vehicle.GetComponent<vehicles::BoatController>()) {
    boat->OnCapsized.Add(this, &PlayerHandler::OnBoatCapsized);
  }
}

// The boat is found through _currentVehicle, so this has to run before ForgetVehicle() clears it.
// Otherwise the capsize handler would stay on the boat.
void PlayerHandler::StopWatchingVehicle() {
  if (_explosionObserver) _explosionObserver->OnExplodedEvent.Remove(this, &PlayerHandler::VehicleExploded);
  _explosionObserver.Clear();
  if (auto* boat = BoatOf(_currentVehicle.Get()))
    boat->OnCapsized.Remove(this, &PlayerHandler::OnBoatCapsized);
}

void PlayerHandler::OnBoatCapsized() {
  const vehicles::BoatController* boat = BoatOf(_currentVehicle.Get());
  if (!boat || !boat->IsCapsized()) return;
  // The place and heading are read while the boat is still the current vehicle. Flattening its
  // forward direction drops the boat's pitch from his heading.
  Teleport(boat->GetWaterExitPosition(), engine::Quat::LookRotation(boat->GetNode().Forward().Flat()));
  ExitVehicleVirtually(VehicleExitReason::Capsized);
  if (IsExplorer()) _links->playerMachine.Walk();
}

void PlayerHandler::VehicleExploded(scene::ExplosionParameters* explosion, Node* attacker) {
  // The cast cuts off the fraction: 49.9 becomes 49.
  if (explosion && _health) _health->Damage(int(explosion->damage), attacker);
}

// --- out ---

void PlayerHandler::OnTryExitVehicle() { AskToLeaveVehicle(VehicleExitReason::PlayerInput); }

// This asks the player machine and ends nothing itself. The answer may be no, and _currentVehicle
// stays set until an exit really happens.
void PlayerHandler::AskToLeaveVehicle(VehicleExitReason reason) {
  if (_currentVehicle && IsExplorer()) _links->playerMachine.TryLeaveVehicle(reason);
}

void PlayerHandler::OnInputExitVehicle(VehicleExitReason reason) {
  // CanExit() is a condition of this path alone: ForceExitVehicle() doesn't ask it and puts him
  // out even when the vehicle would hold him.
  if (_currentVehicle && _currentVehicle->CanExit()) ForceExitVehicle(reason);
}

void PlayerHandler::ForceExitVehicle(VehicleExitReason reason) {
  if (!_currentVehicle) return;
  ExitVehicleWithTeleport(reason);
  // Walking comes after the exit, so that he is no longer tied to the vehicle when the state
  // changes.
  if (IsExplorer()) _links->playerMachine.Walk();
}

void PlayerHandler::ExitVehicle(VehicleExitReason reason, bool withTeleport) {
  // A handle of its own is kept, because a listener or a callback during the exit may clear
  // _currentVehicle while the steps below still need the vehicle.
  engine::Ref<IEnterableVehicle> vehicle = _currentVehicle;
  if (!vehicle) return;
  Node& node = *vehicle->GetVehicleGo();
  // This comes before the teleport, which may put him right beside the vehicle: its body must
  // already be exempt from collision damage by then.
  _playerTransform->Require<CollisionDamage>().IgnoreExitedVehicle(node.GetInParents<engine::RigidBody>());
  if (withTeleport) Teleport(vehicle->GetExitPosition(), node.Rotation());
  StopWatchingVehicle();
  OnPlayerVehicleExitEvent(reason);
  if (scene::IDamage* damage = vehicle->GetDamageSystem()) damage->SetImmortal(false);
  // The flag marks an exit that he began himself. If Exit() calls back into OnExitVehicle(), that
  // one sees it and starts no second exit, which would call Exit() again and so go round in
  // circles.
  _isLeavingVehicle = true;
  vehicle->Exit();
  _isLeavingVehicle = false;
  ForgetVehicle();
}

// Two cases meet here. During ExitVehicle() the flag is true, so it is reset and the vehicle
// forgotten. Unasked, the flag is false and ForceExitVehicle() runs the whole exit, in which a
// nested call finds the flag set and stops there.
void PlayerHandler::OnExitVehicle() {
  // A vehicle that is taken off the street puts him out unasked. He must not go on driving nothing.
  auto* game = scene::GamePlayHandler::Instance;
  // Without an active scene he is not moved or made to walk; just the references are dropped.
  bool isSceneRunning = game && game->IsActive();
  // Told now, it is over even if a listener's error ends the exit.
  if (!std::exchange(_isLeavingVehicle, false) && isSceneRunning) ForceExitVehicle(VehicleExitReason::None);
  ForgetVehicle();
}

void PlayerHandler::ForgetVehicle() {
  _currentVehicle.Clear();
  _currentVehicleData.Clear();
}

void PlayerHandler::VehicleEjectionExit() {
  using Ejection = vehicles::VehicleEjectionHelper;
  vehicles::IVehicle* vehicle = _currentVehicle && IsExplorer() ? _currentVehicle->GetVehicle() : nullptr;
  if (!vehicle) return;
  const vehicles::VehicleEjectionConfig* config = _data.VehicleEjectionConfig;
  // Start, force and colliders all come from the vehicle, so they are gathered before the exit
  // clears _currentVehicle.
  engine::Pose start = Ejection::GetExitPoint(*vehicle, config);
  Vec3 force = Ejection::CalculateForce(*vehicle, config);
  auto colliders = Ejection::GetEjectionCollisionColliders(_currentVehicle->GetVehicleGo());

  PlayerModelHandler& model = _links->modelHandler;
  // RagdollEject() doesn't show the figure itself, so it has to be switched on here. The end of
  // the flight hides it again.
  model.EnableView();
  ExitVehicleVirtually(VehicleExitReason::PlayerInput);
  model.RagdollEject(start, force, std::move(colliders), *_playerSkin->Dresser(),
                     [self = engine::Ref(this)](Vec3 position, bool) {
                       if (self) self->GetUp(position);
                     });
  Ejection::PlayEffects(start, &model.GetView()->Ragdoll->MovingTransform(), config);
  // The state changes last, when the limbs are already limp: the figure counts as flying once both
  // are true, and GetUp() does nothing outside this state.
  _links->playerMachine.StartRagdoll();
}

// The figure falls in his place, but the damage goes to the player himself.
void PlayerHandler::OnThrownBodyFell(float height) {
  _playerTransform->Require<DamageManager>().DamageByFall(height);
}

IEnterableVehicle* PlayerHandler::FindVehicleAt(Vec3 middle) {
  // One hit is enough to know that the place is taken, so the array has room for one. The answer
  // is still null if that hit belongs to no enterable vehicle.
  std::array<engine::Found, 1> car;
  auto vehicles = engine::LayerMask(core::TagsLayers::GetVehiclesLayer());
  bool isFound = engine::ThePhysics().OverlapSphere(middle, kRoomToGetUp, vehicles, car) > 0;
  return isFound ? car[0].node->GetInParents<IEnterableVehicle>() : nullptr;
}

// He looks where the camera has looked, so that the picture doesn't swing round.
void PlayerHandler::GetUp(Vec3 position) {
  // Something else may have ended the ragdoll state meanwhile, and then he must not be moved or
  // made to walk.
  if (!_links->playerMachine.RagdollState.IsActive()) return;
  // The offset is added before the search for a car, so that the search looks where he would stand
  // and not where he lay.
  if (_data.VehicleEjectionConfig) position += _data.VehicleEjectionConfig->RagdollReviveOffset;
  // A car may have rolled over him meanwhile: its body meets no limbs.
  if (IEnterableVehicle* car = FindVehicleAt(position)) position = car->GetNearExitPosition(position);
  Teleport(position, _currentCameraTransform->Rotation());
  _links->playerMachine.Walk();
}

}  // namespace player
