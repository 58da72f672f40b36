#include "game/weapons/kit/melee.h"

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/base/sorting.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/damage_handler.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/player_ui_controls_state_manager.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/weapon_animator_events.h"
#include "game/weapons/kit/weapon_stats.h"

namespace weapons {

using engine::Collider;
using engine::Vec3;

constexpr float kReach = 1.2f;  // m, straight ahead

void Melee::Init(ItemManager& itemManager, const WeaponLinks& links) {
  HeldWeapon::Init(itemManager, links);
  _playerHandler = &links.playerHandler;
  _weaponStats->currentFireTimer = _weaponItem->timeBetweenShots;
}

void Melee::Subscribe() {
  _itemManager->InputManager->onFireInputDown.Add(this, &Melee::Fire);
  _weaponAnimatorEvents->OnAttackHitEvent.Add(this, &Melee::OnAttackHit);
}
void Melee::Unsubscribe() {
  if (const auto& input = _itemManager->InputManager) input->onFireInputDown.Remove(this, &Melee::Fire);
  _weaponAnimatorEvents->OnAttackHitEvent.Remove(this, &Melee::OnAttackHit);
}

void Melee::OnEnabled() {
  if (!IsInitialized()) return;
  AllowAiming();
  SetMovementHeadbob(false);
  ShowInItemFrame(false);
  _controlsStateManager->SetFireIcon(engine::FindSprite("punch"));
}
void Melee::OnDisabled() {
  if (IsInitialized()) SetMovementHeadbob(true);
}

void Melee::OnUpdate() {
  if (!IsInitialized()) return;
  if (_fireMelee) _fireMelee = RunCooldown();
  UpdateMovementMotion(_fireMelee);
}

void Melee::Fire() {
  if (_fireMelee || !GetNode().IsActive()) return;
  _fireMelee = true;
  PlayAttack();
}

// What he looks at comes first; else the nearest thing around that a blow does something to.
void Melee::OnAttackHit() {
  engine::Physics& physics = engine::ThePhysics();
  Vec3 from = GetNode().Position(), forward = GetNode().Forward(), middle = from + forward;
  engine::LayerMask seen = ~_itemManager->CameraRayCast->raycastIgnoredLayers;
  engine::Hit hit;
  if (physics.Raycast(from, forward, kReach, seen, &hit) && TryHit(hit.collider, hit.point)) return;

  std::vector<Collider*> colliders;
  for (const engine::Found& found : physics.OverlapSphere(middle, MeleeRadius, seen)) {
    if (!_playerHandler->IsPlayerDamageable(found.node)) colliders.push_back(found.collider);
  }
  core::Sorting::SortCollidersByDistance(from, colliders);
  for (Collider* collider : colliders) {
    bool isMesh = dynamic_cast<engine::MeshCollider*>(collider) != nullptr;
    if (TryHit(collider, isMesh ? middle : collider->ClosestPoint(from))) return;
  }
}

bool Melee::TryHit(Collider* collider, Vec3 point) const {
  return _damage->TryDamageByWeapon(collider, _weaponItem->weaponDamage, _weaponItem->weaponForce,
                                    GetNode().Forward(), point, _weaponItem->GetHitEffect(), _attacker);
}

}  // namespace weapons
