/*
 * Lets one weapon switch between throwing a mine and pushing a detonator, by whether _placedMine
 * is empty. A throw comes back through OnMineFiredEvent and fills it; a push runs an animation
 * whose marks call Detonate and, when the button is released, ChooseHand. A mine that is lost or
 * too far away goes through TakeBack, which returns the ammo.
 */
#include "game/weapons/special/mines/remote_mine_throwing.h"

#include "engine/anim/motion_player.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/scene/damage/damage_handler.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/hud/player_ui_controls_state_manager.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/weapon_stats.h"
#include "game/weapons/special/mines/remote_mine.h"
#include "game/weapons/special/mines/remote_mine_weapons_handler.h"

namespace weapons {

void RemoteMineThrowable::OnFired(ThrowableBullet& bullet) {
  OnMineFiredEvent(dynamic_cast<RemoteMine&>(bullet));
}

void RemoteMineDetonator::OnCreated() {
  GetNode().Require<engine::MotionPlayer>().OnMark.Add(this, &RemoteMineDetonator::OnMark);
}

void RemoteMineDetonator::Push() {
  auto& animator = GetNode().Require<engine::MotionPlayer>();
  // A press during the animation is dropped, or the trigger could play it once more afterwards.
  if (!animator.IsPlaying("Push")) animator.SetTrigger("Push");
}

void RemoteMineDetonator::OnMark(const std::string& mark) {
  if (mark == "OnButtonPushed") OnButtonPushedEvent();
  if (mark == "OnButtonReleased") OnButtonReleasedEvent();
}

// --- the weapon ---

void RemoteMineThrowing::Subscribe() {
  Throwing::Subscribe();
  Launcher().OnMineFiredEvent.Add(this, &RemoteMineThrowing::OnMinePlaced);
  detonator->OnButtonPushedEvent.Add(this, &RemoteMineThrowing::Detonate);
  detonator->OnButtonReleasedEvent.Add(this, &RemoteMineThrowing::ChooseHand);
}
void RemoteMineThrowing::Unsubscribe() {
  Throwing::Unsubscribe();
  if (!throwable || !detonator) return;
  Launcher().OnMineFiredEvent.Remove(this, &RemoteMineThrowing::OnMinePlaced);
  detonator->OnButtonPushedEvent.Remove(this, &RemoteMineThrowing::Detonate);
  detonator->OnButtonReleasedEvent.Remove(this, &RemoteMineThrowing::ChooseHand);
}

void RemoteMineThrowing::OnEnabled() {
  Throwing::OnEnabled();
  if (IsInitialized()) ChooseHand();
}

void RemoteMineThrowing::OnUpdate() {
  // A Ref that is not empty but tests false had a mine that no longer exists. Detonate empties it
  // before the blast, so a mine set off by the player is not counted as lost here.
  bool isLost = !_placedMine.IsEmpty() &&
                (!_placedMine || _placedMine->Exploded() || !_placedMine->GetNode().IsActive());
  if (isLost) TakeBack();
  Throwing::OnUpdate();
}

void RemoteMineThrowing::Fire() {
  if (_placedMine.IsEmpty()) {
    if (mineHand->IsActive()) Throwing::Fire();  // not while his thumb is still on the button
  } else if (engine::TheClock().Time() - _placedTime >= MineActivationDelay) {
    detonator->Push();
  }
}

void RemoteMineThrowing::Release() {
  Throwing::Release();
  ChooseHand();
  _controlsStateManager->SetFireCooldowns(DetonatorFireDelay);
}

void RemoteMineThrowing::OnMinePlaced(RemoteMine& mine) {
  SetPlacedMine(&mine);
  _placedTime = engine::TheClock().Time();
  // The handler can keep this callback longer than the weapon lives, hence the Ref. The mine is
  // compared as well, since another may be out by then.
  _damage->RemoteMineWeaponsHandler->RegisterRemoteMine(mine, [self = engine::Ref(*this)](RemoteMine& far) {
    if (self && self->_placedMine == &far) self->TakeBack();
    return true;
  });
}

void RemoteMineThrowing::Detonate() {
  engine::Ref<RemoteMine> mine = _placedMine;
  SetPlacedMine(nullptr);
  _itemManager->PlaySound({"weapons/detonate"});
  if (mine) mine->Explode();
  _weaponStats->OnAmmoChangedEvent(0);  // only now is it spent, which the save must hear of
}

void RemoteMineThrowing::TakeBack() {
  if (_placedMine) _placedMine->ReleaseMine();
  SetPlacedMine(nullptr);
  _weaponStats->AddAmmo(1);
  // With the weapon put away, hands and icons are left alone; OnEnabled chooses them when it comes
  // back.
  if (IsActive()) ChooseHand();
}

void RemoteMineThrowing::SetPlacedMine(RemoteMine* mine) {
  _placedMine = mine;
  _weaponStats->deployedAmmoCount = mine ? 1 : 0;
}

void RemoteMineThrowing::ChooseHand() {
  bool isOut = !_placedMine.IsEmpty();
  mineHand->SetActive(!isOut);
  detonatorHand->SetActive(isOut);
  _controlsStateManager->SetFireIcon(isOut ? detonatorButtonIcon : mineButtonIcon);
  const RemoteMineWeaponsHandler& handler = *_damage->RemoteMineWeaponsHandler;
  ItemFrame().SetIcon(isOut ? handler.GetMineDetonatorIcon() : handler.GetMineIcon());
}

}  // namespace weapons
