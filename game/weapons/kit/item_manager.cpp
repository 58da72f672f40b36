/*
 * Decides which of the child items is in the player's hands and carries out the change. Requests
 * from the inventory and the HUD end in SwitchToItemID, which only notes the wish; UpdateFrame
 * plays the dip and calls ActivateItem partway through it. The manager also keeps the magazines in
 * step with the inventory: their shots are added to what is saved and handed back when it
 * unsubscribes. Init must come before Subscribe, which uses the references it stores.
 */
#include "game/weapons/kit/item_manager.h"

#include <algorithm>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/player/camera/aim_assist.h"
#include "game/player/camera/camera_look.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/camera/field_of_view.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_loader.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/hud/player_ui_controls_state_manager.h"
#include "game/weapons/kit/held_weapon.h"
#include "game/weapons/kit/i_weapon_status.h"
#include "game/weapons/kit/item_settings.h"
#include "game/weapons/kit/weapon_category_order.h"
#include "game/weapons/view/first_person_item_headbob.h"

namespace weapons {

using engine::Node;

namespace {

constexpr float kDip = 45;  // degrees at the curve's value 1

// An arm for which the item has no holder is switched off and stays under its last parent. With a
// holder its local pose is cleared, so that it sits exactly where the holder does.
void AttachArm(Node* arm, Node* holder, bool hidden) {
  if (!arm) return;
  if (holder) {
    arm->SetParent(holder, false);
    arm->SetLocalPose({}, {});
  }
  arm->SetActive(holder && !hidden);
}

}  // namespace

void ItemManager::Init(player::PlayerWalkingCamera& camera, player::UIManager& uiManager,
                       const WeaponLinks& links, state::InventoryObject& inventory,
                       state::InventoryLoader& loader) {
  _playerHandler = links.playerHandler;
  _inventoryObject = &inventory;
  _inventoryLoader = loader;
  _controlsStateManager = links.controlsStateManager;
  PlayerController = links.playerHandler.GetPlayerController();
  InputManager = links.playerHandler.GetPlayerInputManager();
  UIReference = uiManager;
  AimAssist = camera.cameraAimAssist;
  FieldOfView = camera.cameraFieldOfView;
  CameraLook = camera.cameraLook;
  CameraRayCast = camera.cameraRayCast;
  FirstPersonItemHeadbob = camera.firstPersonItemHeadbob;
  // The curve's last key sets how long a switch takes, so editing the curve changes the timing
  // too.
  _lerpTime = itemSwitchAnimation.LastTime();
  _fpItemFrame = uiManager.FPItemInfoUI;

  _items.clear();
  // Item settings are looked for on direct children, whereas weapons and their statuses may lie
  // deeper. The lists are emptied first, so a second Init does not enter anything twice.
  for (const auto& child : GetNode().Children()) {
    if (auto* settings = child->GetComponent<ItemSettings>()) _items.emplace_back(settings);
  }
  _weapons.clear();
  for (HeldWeapon* weapon : GetNode().GetBelow<HeldWeapon>(true)) {
    weapon->Init(*this, links);
    _weapons.emplace_back(weapon);
  }
  _weaponStatuses = GetNode().GetBelow<IWeaponStatus>(true);
  _initialized = true;
}

void ItemManager::Subscribe() {
  for (auto& weapon : _weapons) weapon->Subscribe();
  _inventoryObject->OnShow.Add(this, &ItemManager::OnShow);
  _inventoryObject->OnRemoved.Add(this, &ItemManager::OnRemoved);
  _inventoryLoader->OnSerialize.Add(this, &ItemManager::OnSerializeInventory);
  _inventoryLoader->OnDeserialize.Add(this, &ItemManager::OnDeserializeInventory);
  _fpItemFrame->onNextWeapon.Add(this, &ItemManager::OnNextWeapon);
  _fpItemFrame->onPreviousWeapon.Add(this, &ItemManager::OnPreviousWeapon);
}

// The weapons and the HUD may have been destroyed before this, so each is checked.
void ItemManager::Unsubscribe() {
  for (auto& weapon : _weapons) {
    if (weapon) weapon->Unsubscribe();
  }
  if (_fpItemFrame) {
    _fpItemFrame->onNextWeapon.Remove(this, &ItemManager::OnNextWeapon);
    _fpItemFrame->onPreviousWeapon.Remove(this, &ItemManager::OnPreviousWeapon);
  }
  if (!_inventoryLoader) return;
  _inventoryObject->OnShow.Remove(this, &ItemManager::OnShow);
  _inventoryObject->OnRemoved.Remove(this, &ItemManager::OnRemoved);
  _inventoryLoader->OnSerialize.Remove(this, &ItemManager::OnSerializeInventory);
  _inventoryLoader->OnDeserialize.Remove(this, &ItemManager::OnDeserializeInventory);
  // Last, when saving no longer asks this manager: the shots go into the inventory itself and must
  // not be added to a save on top of that.
  ReturnShotsToInventory();
}

// --- what is held ---

ItemSettings* ItemManager::CurrentItem() const {
  // Skips items that are already destroyed. The result is null until a first item has been
  // activated.
  auto found =
      std::ranges::find_if(_items, [&](auto& one) { return one && one->item->id == _currentItemId; });
  return found == _items.end() ? nullptr : found->Get();
}

int ItemManager::GetCurrentInventoryIndex() const {
  const ItemSettings* current = CurrentItem();
  return current ? _inventoryObject->GetIndex(current->item) : -1;
}

// Null also when the item in hand is no longer in the inventory.
state::ItemObject* ItemManager::GetWeapon() const {
  return GetCurrentInventoryIndex() >= 0 ? CurrentItem()->item : nullptr;
}

IWeaponStatus* ItemManager::GetWeaponStatus() const {
  auto found = std::ranges::find(_weaponStatuses, _currentItemId, &IWeaponStatus::GetId);
  return found == _weaponStatuses.end() ? nullptr : *found;
}

void ItemManager::PlaySound(const core::SoundReference& sound) const {
  if (sound.IsValid()) audioSource->PlayOneShot(engine::TheContent().Find<engine::AudioClip>(sound.key));
}

engine::Vec3 ItemManager::GetAimPoint() const {
  // With nothing hit, the point at the end of the ray's range stands in, so callers get a point
  // either way.
  return CameraRayCast->HasHit ? CameraRayCast->Hit.point : CameraRayCast->Ray.At(CameraRayCast->rayRange);
}

// --- switching ---

void ItemManager::OnShow(state::ItemObject* item) {
  if (item) SwitchToItemID(item->id);
}

void ItemManager::OnRemoved(state::InventorySlot& slot) {
  const int removed = slot.Item->id;
  // Concerns him only if it is the item in hand or the one he is just switching to.
  if (removed != _currentItemId && removed != _switchItemId) return;
  // Say he holds A, is switching to B, and B is removed. If the step leads back to A,
  // SwitchToItemID returns at once and the wish would still be B; the check below puts it back to
  // A.
  SwitchByStep(1);
  // With nothing else to take he keeps what he holds, and does not end up with the one that is gone.
  if (_switchItemId == removed) _switchItemId = _currentItemId;
}

void ItemManager::SwitchToItemID(int id) {
  if (id == _currentItemId) return;
  _switchItemId = id;
  // Starts the dip from the beginning, also when another switch is under way; the later wish
  // replaces the earlier one.
  _switchTimer = 0;
  _switched = false;
  Switching = true;
}

void ItemManager::SwitchByStep(int step) {
  std::vector<state::ItemObject*> order;
  WeaponCategoryOrder::FillFirstPersonItems(_inventoryObject->GetItems(), order);
  if (order.empty()) return;
  int count = int(order.size());
  int held = int(std::ranges::find(order, _currentItemId, &state::ItemObject::id) - order.begin());
  // Used when the item in hand is not in the list: forward begins at the first, backward at the
  // last.
  int next = step >= 1 ? 0 : count - 1;
  // In C++ the remainder of a negative number is not positive, hence the added count: from place 0
  // of 4, a step of -1 gives (-1 + 4) % 4 = 3.
  if (held < count) next = ((held + step) % count + count) % count;
  SwitchToItemID(order[size_t(next)]->id);
}

void ItemManager::UpdateFrame() {
  if (Switching) {
    _switchTimer += engine::TheClock().DeltaTime();
    // With a curve of 0.6 s and a threshold of 0.5 the items change places after 0.3 s. _switched
    // keeps this to once per switch, and as this check stands before the one for the end, a single
    // long frame that covers the whole curve still changes the item.
    if (!_switched && _switchTimer > _lerpTime * switchThreshhold) {
      _switched = true;
      if (CurrentItem()) PlaySound({"weapons/draw"});  // not for what he wakes up with
      ActivateItem(_switchItemId);
    }
    if (_switchTimer > _lerpTime) {
      // Back to 0 before the curve is read, so the last angle of a switch is the one at the
      // curve's start. A curve value of 0.5 gives 22.5 degrees.
      _switchTimer = 0;
      Switching = false;
    }
    _switchRot = itemSwitchAnimation.Evaluate(_switchTimer) * kDip;
  }
  GetNode().SetLocalRotation(engine::Quat::AngleAxis(_switchRot, engine::Vec3::Right()));
}

// The old one is put away first: it undoes on the camera and the HUD what the new one is about to set.
void ItemManager::ActivateItem(int id) {
  _controlsStateManager->SetDefaultFireIcon();
  _controlsStateManager->ResetFireCooldowns();
  for (auto& settings : _items) {
    if (settings->item->id != id) settings->GetNode().SetActive(false);
  }
  for (auto& settings : _items) {
    if (settings->item->id != id) continue;
    // While hidden, the new item is chosen but stays off; SetHidden(false) shows it later.
    settings->GetNode().SetActive(!_isHidden);
    // Before the event and AttachArms: CurrentItem goes by this id, and AttachArms would otherwise
    // use the old item's holders.
    _currentItemId = id;
    OnWeaponChangedEvent(settings.Get());
  }
  AttachArms();
}

void ItemManager::AttachArms() {
  const ItemSettings* current = CurrentItem();
  if (!current) return;
  AttachArm(_playerHandler->GetLeftArm(), current->LeftArm(), _isHidden);
  AttachArm(_playerHandler->GetRightArm(), current->RightArm(), _isHidden);
}

void ItemManager::RefreshIcon() const {
  const ItemSettings* held = CurrentItem();
  if (held && held->item && _fpItemFrame) _fpItemFrame->SetIcon(held->item->Icon());
}

void ItemManager::SetHidden(bool hidden) {
  // While the scene is taken down.
  if (!std::ranges::all_of(_items, &engine::Ref<ItemSettings>::IsAlive)) return;
  // Drawing a weapon writes to the HUD's item frame, so nothing is shown once a HUD that had been
  // set is gone. Hiding needs no HUD and goes ahead.
  if (!hidden && !UIReference.IsEmpty() && (!UIReference || !UIReference->FPItemInfoUI)) return;

  // Set before AttachArms, which reads it. An early return above leaves the flag as it was and
  // raises no event.
  _isHidden = hidden;
  if (ItemSettings* current = CurrentItem()) current->GetNode().SetActive(!hidden);
  AttachArms();
  OnHiddenChangedEvent();
}

// --- saving ---

// A weapon that he does not own has the free magazine that it comes with, and loading leaves that alone.
int ItemManager::ShotsOutsideInventory(const IWeaponStatus& status) const {
  // Until the magazines are loaded the inventory still holds all the shots, and counting them here
  // would double them. After that, 7 in the magazine and 2 placed in the world give 9.
  bool counts = _magazinesLoaded && status.HasAmmo() &&
                !_inventoryObject->IsTemporaryItem(status.GetWeapon()) &&
                !_inventoryObject->IsTemporaryItem(status.GetAmmunition());
  return counts ? status.GetAmmoCount() + status.GetDeployedAmmoCount() : 0;
}

void ItemManager::OnSerializeInventory(state::InventoryData& data) {
  const ItemSettings* current = CurrentItem();
  // A temporary item in hand is not recorded, so the record keeps the default it had.
  if (current && !_inventoryObject->IsTemporaryItem(current->item)) data.SetDefaultItem(_currentItemId);
  // The shots go into the record alone, and the magazines stay filled: 20 spare rounds and 7 in
  // the magazine are saved as 27, which Load later divides again.
  for (const IWeaponStatus* status : _weaponStatuses) {
    if (int shots = ShotsOutsideInventory(*status); shots > 0)
      data.IncrementAmount(status->GetAmmoId(), shots);
  }
}

void ItemManager::OnDeserializeInventory(state::InventoryData& data) {
  for (IWeaponStatus* status : _weaponStatuses) {
    // Goes by the record: weapons that it does not list keep the magazine they have.
    if (status->HasAmmo() && data.inventory.Contains(status->GetId())) status->Load();
  }
  _magazinesLoaded = true;
}

// The inventory outlives the scene, and is saved in the menu too.
void ItemManager::ReturnShotsToInventory() {
  for (const IWeaponStatus* status : _weaponStatuses) {
    int shots = ShotsOutsideInventory(*status);
    if (shots <= 0) continue;
    // A status that gets this far has ammunition that is not temporary, and its slot is expected
    // to exist.
    auto slot = _inventoryObject->GetSlot(status->GetAmmunition());
    slot->LoadAmount(state::AddAmount(slot->Amount, shots));
  }
  // The shots now lie in the inventory, so from here ShotsOutsideInventory gives 0 and a second
  // call adds nothing.
  _magazinesLoaded = false;
}

}  // namespace weapons
