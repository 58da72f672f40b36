/*
 * Gives the weapons their common footing: Init gathers the links and components, and the other
 * methods drive the item frame, the aiming, the attack and the movement motion from them. The fire
 * timer in WeaponStats and the animator's state parameter are shared with the derived weapons.
 * PlayAttack sets that parameter, and UpdateMovementMotion leaves it alone until the weapon is no
 * longer busy.
 */
#include "game/weapons/kit/held_weapon.h"

#include "engine/anim/motion_player.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/text/label.h"
#include "game/player/camera/aim_assist.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/player_state.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/weapon_animator_events.h"
#include "game/weapons/kit/weapon_stats.h"
#include "game/weapons/view/first_person_aim.h"
#include "game/weapons/view/first_person_item_headbob.h"

namespace weapons {

constexpr float kAttackFade = 0.03f;  // seconds

void HeldWeapon::Init(ItemManager& itemManager, const WeaponLinks& links) {
  engine::Node& node = GetNode();
  _itemManager = &itemManager;
  _controlsStateManager = &links.controlsStateManager;
  _damage = &links.damageHandler;
  _attacker = links.playerHandler.GetAttackerProvider();
  _animator = node.GetFirstBelow<engine::MotionPlayer>(true);
  _weaponAnimatorEvents = node.GetFirstBelow<WeaponAnimatorEvents>(true);
  _weaponStats = &node.Require<WeaponStats>();
  // The stats come first: the weapon item is read from them, and the item decides whether aiming
  // is looked for at all.
  _weaponStats->Init();
  _weaponItem = _weaponStats->weaponItem;
  _firstPersonAim = _weaponItem->canAim ? node.GetComponent<FirstPersonAim>() : nullptr;
}

void HeldWeapon::Subscribe() {
  _itemManager->PlayerController->collisions->OnLand.Add(this, &HeldWeapon::ResetLandTimer);
}
void HeldWeapon::Unsubscribe() {
  if (const auto& body = _itemManager->PlayerController)
    body->collisions->OnLand.Remove(this, &HeldWeapon::ResetLandTimer);
}

FPItemInfoUI& HeldWeapon::ItemFrame() const { return *_itemManager->UIReference->FPItemInfoUI; }

// The frame is shared by the weapons, so a weapon without ammunition has to hide the count that
// the one before it may have left.
void HeldWeapon::ShowInItemFrame(bool withAmmunition) const {
  FPItemInfoUI& frame = ItemFrame();
  frame.GetNode().SetActive(true);
  frame.totalAmmunition->GetNode().SetActive(withAmmunition);
  frame.SetIcon(_weaponItem->Icon());
}

// One that cannot aim takes the help of the last one away.
void HeldWeapon::AllowAiming() const {
  // A reload broken off by a switch leaves canAim false; drawing the weapon again is what restores
  // it.
  if (_firstPersonAim) _firstPersonAim->canAim = true;
  _itemManager->AimAssist->strength = _firstPersonAim ? _weaponItem->aimAssistStrength : 0;
}

void HeldWeapon::SetMovementHeadbob(bool plays) const {
  if (const auto& headbob = _itemManager->FirstPersonItemHeadbob) headbob->playMovementAnimations = plays;
}

void HeldWeapon::PlayAttack() const {
  _itemManager->PlaySound(_weaponItem->fireSFX);
  _animator->Play("Fire", {.fade = kAttackFade});
  _animator->SetInteger(_states.parameter, _states.fire);
}

void HeldWeapon::UpdateMovementMotion(bool isBusy) {
  if (!isBusy) _animator->SetInteger(_states.parameter, MovementState());
  // Runs down during an attack as well, so that a landing in the middle of one is not made up for
  // afterwards.
  _landTimer = std::max(0.0f, _landTimer - engine::TheClock().DeltaTime());
}

// A weapon that cannot aim knows only running and idling. For the others crouching or being in the
// air comes first, and walking shows only while not aiming. A gun that lands at a run gives idle,
// 0, for 0.2 s and then run, 4.
int HeldWeapon::MovementState() const {
  const player::PlayerController& body = *_itemManager->PlayerController;
  const player::PlayerState& state = *body.playerState;
  if (!_firstPersonAim) return state.running ? _states.run : _states.idle;
  if (state.crouching || !body.collisions->isGrounded) return _states.idle;
  if (state.walking && !_firstPersonAim->isAiming) return _states.walk;
  return state.running && _landTimer <= 0 ? _states.run : _states.idle;
}

// Const although it moves the timer, because the timer belongs to the stats that the weapon merely
// points to. With 0.5 s between attacks, a timer that ends at -0.02 is refilled to 0.48 for the
// next one.
bool HeldWeapon::RunCooldown() const {
  _weaponStats->currentFireTimer -= engine::TheClock().DeltaTime();
  if (_weaponStats->currentFireTimer > 0) return true;
  _weaponStats->currentFireTimer += _weaponItem->timeBetweenShots;  // less what the frame has overshot
  return false;
}

}  // namespace weapons
