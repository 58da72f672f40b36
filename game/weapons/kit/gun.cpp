/*
 * Runs a firearm frame by frame: it refreshes the ammunition text, fires, reloads, and then lets
 * the base class choose the movement motion. Presses of the trigger arrive as events but are only
 * noted, and the next OnUpdate acts on them. The reload flag ties the parts together: while it is
 * set no shot leaves the gun, and UpdateReload alone completes the reload. Rounds and both timers
 * live in WeaponStats, not here.
 */
#include "game/weapons/kit/gun.h"

#include <utility>

#include "engine/anim/motion_player.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/particles.h"
#include "engine/ui/text/label.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/text/strings.h"
#include "game/npc/brain/npc_targets.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/input/player_input_manager.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/effects/effects_handler.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/trail_faide.h"
#include "game/weapons/kit/weapon_stats.h"
#include "game/weapons/view/first_person_aim.h"

namespace weapons {

using engine::Node;

namespace {
// Fits between the values of kGunStates, which uses 0, 1, 3 and 4, and must stay distinct from
// them.
constexpr int kReloadState = 2;
constexpr float kTrailLength = 30;  // m
constexpr float kUnheard = 40;      // m
}  // namespace

void Gun::Init(ItemManager& itemManager, const WeaponLinks& links) {
  HeldWeapon::Init(itemManager, links);
  _effectsHandler = &links.effectsHandler;
}

// The item manager subscribes all its weapons, also those that are put away. TryReloadWeapon
// therefore turns away a gun whose node is off, and a press remembered meanwhile is dropped in
// OnEnabled.
void Gun::Subscribe() {
  HeldWeapon::Subscribe();
  _itemManager->InputManager->onFireInputDown.Add(this, &Gun::RememberPress);
  _itemManager->InputManager->onReloadInputDown.Add(this, &Gun::TryReloadWeapon);
  _weaponStats->OnAmmoSlotUpdatedEvent.Add(this, &Gun::TryReloadWeapon);
}
void Gun::Unsubscribe() {
  HeldWeapon::Unsubscribe();
  if (const auto& input = _itemManager->InputManager) {
    input->onFireInputDown.Remove(this, &Gun::RememberPress);
    input->onReloadInputDown.Remove(this, &Gun::TryReloadWeapon);
  }
  _weaponStats->OnAmmoSlotUpdatedEvent.Remove(this, &Gun::TryReloadWeapon);
}

void Gun::CreateTrails() {
  auto* source = engine::TheContent().Find<engine::Template>(_weaponItem->trail.key);
  // Without a template the loop does not run, and DrawTrail then finds the list empty and draws
  // nothing.
  for (int i = 0; source && i < MaxTrails; ++i)
    trailsFade.emplace_back(Node::Build("Shot trail", nullptr, source->build).Require<TrailFaide>());
}

void Gun::OnEnabled() {
  if (!IsInitialized()) return;
  if (trailsFade.empty()) CreateTrails();
  AllowAiming();
  _animator->SetInteger(kGunStates.parameter, kGunStates.idle);
  // Before RefreshStats, since TryReloadWeapon refuses to start while reload is set. A gun put
  // away halfway through a reload would otherwise not begin a new one.
  reload = _wentDown = false;
  ShowInItemFrame(true);
  _weaponStats->RefreshStats();  // which starts a reload when the magazine is not full
  // No count is ever -1, so the text is written even if the numbers are unchanged: the frame is
  // shared and may still show another weapon's. The spare count is kept, so rounds found while the
  // gun was away are still noticed as a resupply.
  _currentWeaponAmmo = -1;
  UpdateAmmunitionText();
}

void Gun::OnUpdate() {
  if (!IsInitialized()) return;
  UpdateAmmunitionText();
  UpdateFiring();
  UpdateReload();
  // A reload or the pause between two shots counts as busy, so that walking does not overwrite
  // their motion.
  UpdateMovementMotion(reload || _weaponStats->currentFireTimer > 0);
}

void Gun::UpdateAmmunitionText() {
  int magazine = _weaponStats->ammunitionCount, spare = _weaponStats->GetInventoryAmmoCount();
  if (magazine == _currentWeaponAmmo && spare == _currentInventoryAmmo) return;
  _currentWeaponAmmo = magazine;
  // Spare rounds going from 0 to 30 are a resupply. From 10 to 40 they are not, and neither is the
  // first look, when the old value is -1.
  const bool isResupplied = std::exchange(_currentInventoryAmmo, spare) == 0 && spare > 0;
  ItemFrame().totalAmmunition->SetText(core::Strings::GetCounter(magazine, spare));
  if (isResupplied) TryReloadWeapon();  // he had no spare rounds to fill it with
}

// --- firing ---

void Gun::UpdateFiring() {
  float seconds = engine::TheClock().DeltaTime();
  // Never while he chooses from a list or on the phone, nor for a mouse, which needs no such help.
  const bool isHelped = !core::FreesCursor::IsWanted() && !engine::TheInput().IsAimedByMouse();
  const bool firesByItself =
      _weaponItem->automaticFire && isHelped && _itemManager->CameraRayCast->FoeDetected;
  // Whoever has let go again within a frame has pulled the trigger too.
  const bool isPressed = std::exchange(_wentDown, false) || _itemManager->InputManager->Fire;
  // True only in the first frame of a press. It is worked out before any return below, so that
  // _wasPressed stays right during reloads and switches too.
  const bool isNewPress = !std::exchange(_wasPressed, isPressed) && isPressed;
  bool isPulled = (firesByItself || isPressed) && seconds > 0;
  // By how much a frame overshoots counts for the next shot, or a slow machine would fire more slowly.
  float& wait = _weaponStats->currentFireTimer;
  // With 0.1 s between shots and frames of 0.04 s the timer goes 0.1, 0.06, 0.02, -0.02; Fire then
  // adds 0.1 and the next wait is 0.08. If no shot is fired in that frame, the next one sets the
  // timer to 0, so the credit does not build up.
  wait = wait > 0 ? wait - seconds : 0;
  if (!isPulled || reload || _itemManager->Switching) return;
  if (_weaponStats->IsEmpty()) {
    // The click comes once per press and only when there is nothing to reload with; holding the
    // trigger does not repeat it.
    if (isNewPress && !_weaponStats->CanReload()) _itemManager->PlaySound({"weapons/empty"});
    return TryReloadWeapon();
  }
  if (_weaponStats->currentFireTimer <= 0) Fire();
}

void Gun::Fire() {
  const player::CameraRayCast& ray = *_itemManager->CameraRayCast;
  // Copies, so that the effect, the noise and the damage of one shot all go by the same hit.
  const engine::Hit hit = ray.Hit;
  bool hits = ray.HasHit;
  DrawTrail();
  if (MuzzleFlash) MuzzleFlash->Play();
  if (hits) {
    _effectsHandler->PlayImpactEffect(core::ImpactMaterial::Bullet, hit.collider->GetNode(), hit.point,
                                      engine::Quat::FromToRotation(engine::Vec3::Up(), hit.normal));
  }
  _weaponStats->SubtractFiredAmmo(1);
  _weaponStats->currentFireTimer += _weaponItem->timeBetweenShots;
  PlayAttack();
  npc::NpcTargets::MakeNoise(GetNode().Position());
  // Only after the noise at the gun, which a miss makes as well.
  if (!hits) return;
  if (hit.distance > kUnheard) npc::NpcTargets::MakeNoise(hit.point);  // there they see whom it hits
  _damage->TryDamageByWeapon(hit.collider, _weaponItem->weaponDamage, _weaponItem->weaponForce,
                             ray.Ray.direction, hit.point, core::EffectName::None, _attacker);
}

void Gun::DrawTrail() {
  if (trailsFade.empty()) return;
  const Node& node = GetNode();
  // Takes the trails in turn: with three of them the fourth shot uses the first one again, cutting
  // its fading short.
  TrailFaide& trail = *trailsFade[_trailCycle++ % trailsFade.size()];
  trail.SetEnds(node.Position(), node.Parent()->Position() + node.Forward() * kTrailLength);
  trail.SetAlpha(1);
}

// --- reloading ---

void Gun::TryReloadWeapon() {
  // Called from the key, from stats events, from the ammunition text and from an empty trigger
  // pull, so each reason to refuse is checked here and callers need not ask first.
  if (!IsInitialized() || !GetNode().IsActive() || reload || !_weaponStats->CanReload()) return;
  reload = true;
  if (_firstPersonAim) {
    if (_firstPersonAim->isAiming) _firstPersonAim->SwitchAiming(false);
    // Stays barred until UpdateReload finishes, or until AllowAiming when the gun is drawn anew.
    _firstPersonAim->canAim = false;
  }
  _itemManager->PlaySound(_weaponItem->reloadSFX);
}

void Gun::UpdateReload() {
  if (!reload) return;
  // Here, since a reload may start as the gun is drawn, before its model is switched on.
  _animator->SetInteger(kGunStates.parameter, kReloadState);
  // The magazine is filled in the first frame that finds the time used up: 0.05 s at 0.04 s a
  // frame goes to 0.01, then -0.01, and the third call completes the reload.
  if (_weaponStats->currentReloadTime > 0) {
    _weaponStats->currentReloadTime -= engine::TheClock().DeltaTime();
    return;
  }
  if (_firstPersonAim) _firstPersonAim->canAim = true;
  _weaponStats->RestoreMagazineCount(_weaponItem->maxMagazineSize);
  // Set for the next reload, since TryReloadWeapon does not set it.
  _weaponStats->currentReloadTime = _weaponItem->reloadDuration;
  reload = false;
}

}  // namespace weapons
