#include "game/weapons/kit/throwing.h"

#include <utility>

#include "engine/scene/node.h"
#include "engine/ui/pictures/sprite.h"
#include "engine/ui/text/label.h"
#include "game/core/text/numbers.h"
#include "game/player/input/player_input_manager.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/hud/player_ui_controls_state_manager.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/throwable.h"
#include "game/weapons/kit/weapon_animator_events.h"
#include "game/weapons/kit/weapon_stats.h"

namespace weapons {

void Throwing::Init(ItemManager& itemManager, const WeaponLinks& links) {
  HeldWeapon::Init(itemManager, links);
  _weaponStats->currentFireTimer = _weaponItem->timeBetweenShots;
  throwable->Init(_weaponItem, _damage, _attacker, itemManager);
  _useFireEvent = _weaponAnimatorEvents && _weaponItem->fireByEvent;
}

void Throwing::Subscribe() {
  HeldWeapon::Subscribe();
  _itemManager->InputManager->onFireInputDown.Add(this, &Throwing::Fire);
  _weaponStats->OnAmmoSlotUpdatedEvent.Add(this, &Throwing::TryCharge);
  if (_useFireEvent) _weaponAnimatorEvents->OnAttackHitEvent.Add(this, &Throwing::OnAttackHitEvent);
}
void Throwing::Unsubscribe() {
  HeldWeapon::Unsubscribe();
  if (const auto& input = _itemManager->InputManager) input->onFireInputDown.Remove(this, &Throwing::Fire);
  _weaponStats->OnAmmoSlotUpdatedEvent.Remove(this, &Throwing::TryCharge);
  if (_useFireEvent) _weaponAnimatorEvents->OnAttackHitEvent.Remove(this, &Throwing::OnAttackHitEvent);
}

void Throwing::OnEnabled() {
  if (!IsInitialized()) return;
  AllowAiming();
  SetMovementHeadbob(false);
  ShowInItemFrame(true);
  _controlsStateManager->SetFireIcon(engine::FindSprite("throw"));
  _weaponStats->RefreshStats();
  _count = -1;
  UpdateCountText();
}

void Throwing::OnDisabled() {
  if (!IsInitialized()) return;
  SetMovementHeadbob(true);
  if (std::exchange(_awaitsMark, false)) ++_weaponStats->ammunitionCount;  // it was never thrown
}

void Throwing::OnUpdate() {
  if (!IsInitialized()) return;
  if (!_awaitsMark && _weaponStats->CanReload())
    _weaponStats->RestoreMagazineCount(_weaponItem->maxMagazineSize);
  TryCharge();
  UpdateCountText();
  UpdateMovementMotion(_fire);
  if (_fire) _fire = RunCooldown();
}

void Throwing::UpdateCountText() {
  int count = _weaponStats->GetTotalAmmoCount();
  if (count != std::exchange(_count, count)) ItemFrame().totalAmmunition->SetText(core::Number(count));
}

void Throwing::TryCharge() {
  if (!_weaponStats->IsEmpty() && !_fire) throwable->Charge();
}

bool Throwing::IsReadyToThrow() const { return !_fire && GetNode().IsActive() && !_weaponStats->IsEmpty(); }

void Throwing::Fire() {
  if (IsReadyToThrow() && throwable->IsCharged()) Throw();
}

void Throwing::Throw() {
  _fire = true;
  _awaitsMark = _useFireEvent;
  _weaponStats->SubtractFiredAmmo(1);
  PlayAttack();
  if (!_useFireEvent) Release();
}

void Throwing::OnAttackHitEvent() {
  if (std::exchange(_awaitsMark, false)) Release();
}

void Throwing::Release() { throwable->Fire(); }

}  // namespace weapons
