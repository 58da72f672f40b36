// The player as others see him: the figure in a seat, in a scene or before his own phone.

#include "engine/engine.h"
#include "game/core/base/tags_layers.h"
#include "game/player/model/player_skin.h"
#include "game/player/movement/collisions.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/rig_universal.h"
#include "game/player/rigs/rigged_actor.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/weapons/kit/i_weapon_status.h"
#include "game/weapons/kit/item_manager.h"

namespace player {

using engine::Node;
using engine::Quat;
using engine::Vec3;
using state::VehicleExitReason;

namespace {

constexpr float kMiddle = 1;  // metres above his feet

// Or the water's surface.
Vec3 GroundUnder(Vec3 place, engine::LayerMask layers) {
  engine::Hit ground;
  // Without ground within reach the place itself comes back, so the caller gets a usable position
  // either way.
  if (!engine::ThePhysics().Raycast(place, -Vec3::Up(), PlayerHandler::BodyGroundProbeDistance, layers,
                                    &ground)) {
    return place;
  }
  // The higher of the two counts: over a bed at -3 with the surface at 0 he is put at 0. Only the
  // height changes.
  if (scene::WaterLevel::IsKnown())
    ground.point.y = std::max(ground.point.y, scene::WaterLevel::SurfaceHeight());
  return ground.point;
}

}  // namespace

engine::Task<> PlayerHandler::SkinSyncTask() const { return _playerSkin->SyncTask; }
npc::PersonAnimator* PlayerHandler::GetActorAnimator() const { return _playerSkin->ThirdPersonAnimator(); }
Node* PlayerHandler::GetLeftArm() const { return _playerSkin->FPSLeftArmTransform(); }
Node* PlayerHandler::GetRightArm() const { return _playerSkin->FPSRightArmTransform(); }

state::WeaponObject* PlayerHandler::GetCurrentWeapon() const {
  // Null comes back when there is no item manager below the camera or it has no weapon status.
  const auto* items = _bindings.playerCamera->GetFirstBelow<weapons::ItemManager>(true);
  const weapons::IWeaponStatus* status = items ? items->GetWeaponStatus() : nullptr;
  return status ? status->GetWeapon() : nullptr;
}

void PlayerHandler::ShowActor(bool shown) {
  // Without a third-person figure this does nothing, and so does MoveActor.
  if (Node* actor = _playerSkin->ThirdPersonTransform()) actor->SetActive(shown);
}

void PlayerHandler::MoveActor(Vec3 position, const Quat& rotation) {
  if (Node* actor = _playerSkin->ThirdPersonTransform()) actor->SetPose(position, rotation);
}

void PlayerHandler::SyncActorWithBody() {
  Vec3 feet = GetGroundUnderBody();
  // Who stood on a car would now stand in it.
  if (auto* car = FindVehicleAt(feet + Vec3::Up() * kMiddle))
    feet = GroundUnder(car->GetExitPosition(), _collisions->groundLayer);
  // Upright: a body that has been thrown about lies any way round.
  MoveActor(feet, Quat::Yaw(_currentBodyTransform->Rotation().Euler().y));
}

// Vehicles are taken out of the mask, so the ray goes through them to what is underneath.
Vec3 PlayerHandler::GetGroundUnderBody() const {
  return GroundUnder(_currentBodyTransform->Position(),
                     _collisions->groundLayer & ~engine::LayerMask(core::TagsLayers::GetVehiclesLayer()));
}

// Needs the third-person rig to be there, as it is used untested.
void PlayerHandler::ShowActorPosed(Vec3 position, const Quat& rotation) {
  MoveActor(position, rotation);
  ShowActor(true);
  _playerSkin->ThirdPersonRig()->ShowcaseLoop();
}

void PlayerHandler::SetActorScenarioPosition(Vec3 position, const Quat& rotation, ActorScenarioType type) {
  // Stays set until the teleport event has gone out, so that listeners can tell a scenario from
  // another teleport. PlayerInputObserver hears that event too and lets go of held input.
  IsActorScenario = true;
  if (_currentVehicle) {
    // He has to leave the vehicle before he is moved. Scenarios other than a killing or an arrest
    // give no reason.
    ExitVehicleVirtually(type == ActorScenarioType::Killed     ? VehicleExitReason::Killed
                         : type == ActorScenarioType::Arrested ? VehicleExitReason::Arrested
                                                               : VehicleExitReason::None);
    TryUnRigActor();
    // Must follow TryUnRigActor, which hides the figure when it takes it off the rig.
    ShowActor(true);
  }
  MoveActor(position, rotation);
  OnPlayerTeleportedEvent(position);
  IsActorScenario = false;
}

void PlayerHandler::RigActor(RigUniversal& rig) {
  ShowActor(true);
  _playerSkin->ThirdPersonRig()->SetRig(rig);
}

// Goes back to the idle loop before hiding, so the figure isn't left in the pose of the seat.
void PlayerHandler::UnRigActor() {
  _playerSkin->ThirdPersonRig()->UnsetRig();
  _playerSkin->ThirdPersonRig()->IdleLoop();
  HideActor();
}

void PlayerHandler::TryRigActor(Node& node) {
  // A node without a RigUniversal leaves the figure as it was.
  if (auto* rig = node.GetComponent<RigUniversal>()) RigActor(*rig);
}

void PlayerHandler::TryUnRigActor() {
  RiggedActor* actor = _playerSkin->ThirdPersonRig();
  // A missing or inactive figure is left alone, so this can be called whether or not he is on a
  // rig.
  if (actor && actor->IsActive()) UnRigActor();
}

void PlayerHandler::SetActorCutSceneMode() {
  ShowActor(true);
  SetCutSceneMode();
}

// Hides the figure even if it was visible before the cutscene; the earlier state isn't kept.
void PlayerHandler::UnsetActorCutSceneMode() {
  HideActor();
  UnsetCutSceneMode();
}

}  // namespace player
