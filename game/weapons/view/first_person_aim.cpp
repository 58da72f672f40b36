/*
 * Moves the held item between its resting place and the aiming place, and switches what goes with
 * aiming: field of view, look sensitivity, sway, headbob and running. SwitchAiming applies these
 * at once, while OnUpdate slides the item and changes the crosshair and the walking speed half a
 * transition later. OnDisabled undoes it without waiting.
 */
#include "game/weapons/view/first_person_aim.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/player/camera/aim_assist.h"
#include "game/player/camera/camera_look.h"
#include "game/player/camera/field_of_view.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/default_movement.h"
#include "game/player/movement/player_controller.h"
#include "game/state/inventory/items.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/item_settings.h"
#include "game/weapons/view/first_person_item_headbob.h"
#include "game/weapons/view/first_person_sway.h"

namespace weapons {

constexpr float kFollow = 20;  // share of the way a second

void FirstPersonAim::OnCreated() {
  engine::Node& node = GetNode();
  _firstPersonSway = &node.Child(0).Require<FirstPersonSway>();
  _initialPosition = node.LocalPosition();
  _aimTransitionTimer = aimTransitionDuration;
  // Null for an item that is not a weapon, which then aims without sounds.
  _weaponItem = dynamic_cast<state::WeaponObject*>(node.Require<ItemSettings>().item);
  _itemManager = node.Parent()->Require<ItemManager>();
  if (!holdAim) _itemManager->InputManager->onADSInputDown.Add(this, &FirstPersonAim::ToggleAiming);
}

bool FirstPersonAim::IsReady() const { return _itemManager && _itemManager->IsInitialized(); }

void FirstPersonAim::SwitchAiming(bool aim) {
  // canAim only bars the way in, so aiming can still be ended when it has turned false.
  if (!IsReady() || (aim && !canAim) || !GetNode().IsActive()) return;
  isAiming = aim;
  if (_weaponItem) _itemManager->PlaySound(aim ? _weaponItem->aimSFX : _weaponItem->cancelAimSFX);
  ChangeAimingState(aim);
}

void FirstPersonAim::ChangeAimingState(bool aim) {
  _aimTransitionTimer = aimTransitionDuration;
  _itemManager->FirstPersonItemHeadbob->aiming = aim;
  _itemManager->CameraLook->sensitivityMultiplier = aim ? aimSensitivityMultiplier : 1;
  _itemManager->PlayerController->defaultMovement->canRun = !aim;
  _firstPersonSway->AimSway(aim);
  aim ? _itemManager->FieldOfView->SetFov(aimFieldOfView) : _itemManager->FieldOfView->RestoreFov();
}

void FirstPersonAim::OnUpdate() {
  float seconds = engine::TheClock().DeltaTime();
  engine::Vec3 target = isAiming ? aimPosition : _initialPosition;
  // At 60 frames a second a third of the remaining way is covered per frame, quick at first and
  // then slower.
  GetNode().SetLocalPosition(engine::Vec3::Lerp(GetNode().LocalPosition(), target, seconds * kFollow));
  _aimTransitionTimer -= seconds;
  if (_aimTransitionTimer >= aimTransitionDuration / 2) return;
  // Starting the timer again makes this repeat: with a duration of 0.4 seconds, the crosshair and
  // walking speed are set about every 0.2 seconds to match isAiming.
  _aimTransitionTimer = aimTransitionDuration;
  if (IsReady()) UpdateCrosshairAndWalk();
}

void FirstPersonAim::UpdateCrosshairAndWalk() const {
  const auto& hud = _itemManager->UIReference;
  if (hud && hud->crosshair) hud->crosshair->SetActive(!isAiming);
  _itemManager->PlayerController->defaultMovement->forceWalkSpeed = isAiming;
}

void FirstPersonAim::OnDisabled() {
  if (!IsReady() || !_itemManager->PlayerController) return;
  isAiming = false;
  // With empty hands, in the water or behind his phone, nobody draws his look.
  if (const auto& help = _itemManager->AimAssist) help->strength = 0;
  GetNode().SetLocalPosition(_initialPosition);
  // SwitchAiming would refuse on an inactive node, and the delayed half in OnUpdate cannot be
  // counted on once this is disabled, so both halves are done here.
  ChangeAimingState(false);
  UpdateCrosshairAndWalk();
}

}  // namespace weapons
