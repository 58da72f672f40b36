/*
 * Moves eggs between the player's hands, a seat in his vehicle and the ground. _held is the egg he
 * has, _dropped lists those lying about, and an egg leaves that list through Lift before it is
 * held. While he carries one, the hands item takes the place of his weapon and _previousItem
 * remembers what it replaced. Events drive most of this: firing, choosing another item, dying, and
 * getting in or out of a vehicle. UpdateFrame looks after the dropped eggs alone.
 */
#include "game/adventures/pet_eggs/pet_egg_carrier.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/scenery/sea.h"
#include "engine/scene/node.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/core/assets/play_sound.h"
#include "game/core/base/tags_layers.h"
#include "game/player/camera/camera_look.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/rig_universal.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/item_settings.h"
#include "game/weapons/view/first_person_item_headbob.h"

namespace adventures {

using core::TagsLayers;
using engine::Vec3;

PetEggCarrier::PetEggCarrier(const PetEggCarrySettings& settings, engine::Node& handsView,
                             player::PlayerHandler& playerHandler, player::PlayerWalkingCamera& camera,
                             state::InventoryMachine& inventory)
    : _settings(settings),
      _handsView(handsView),
      _holder(camera.firstPersonItemHeadbob->GetNode()),
      _camera(camera.cameraLook->GetNode()),
      _playerHandler(playerHandler),
      _inventory(inventory),
      _itemManager(*camera.ItemManager()) {}

void PetEggCarrier::AddListeners() {
  _listening.Add(_itemManager.OnWeaponChangedEvent, this, &PetEggCarrier::OnWeaponChanged);
  _listening.Add(_playerHandler.GetPlayerInputManager()->onFireInputDown, [this] {
    // The button drops the egg only on foot and with the items in sight; in a vehicle he keeps it.
    if (_held && !_vehicle && !_itemManager.IsHidden()) Drop();
  });
  // A swimmer and a cook need their hands.
  _listening.Add(_itemManager.OnHiddenChangedEvent, [this] {
    // A seated egg is not in his hands, so it stays visible whatever happens to them.
    if (!_held || _isSeated) return;
    _held->SetSeen(!_itemManager.IsHidden());
    if (HasHandsInHand()) _handsView->SetActive(false);
  });
  _listening.Add(_playerHandler.OnPlayerDeadEvent, this, &PetEggCarrier::ReturnEggs);
  _listening.Add(_playerHandler.OnPlayerVehicleEnter, this, &PetEggCarrier::OnPlayerVehicleEnter);
  _listening.Add(_playerHandler.OnPlayerVehicleExitEvent, [this](state::VehicleExitReason) {
    if (!_vehicle) return;
    // The seat is left first because OnWeaponChanged ignores everything while _vehicle is set; the
    // switch to the hands item in HideWeapon has to get through.
    LeaveSeat();
    if (_held) HideWeapon();
  });
}

// --- in his hands ---

void PetEggCarrier::Take(PetEggView& egg) {
  if (_held == &egg) return;
  // The egg he already has goes to the ground, and the new one leaves the dropped list so that
  // UpdateFrame no longer freezes or pushes it.
  Drop();
  Lift(egg);
  _held = egg;
  // Forgets the item from an earlier egg. If the hands item is still out, HideWeapon stores
  // nothing and there is nothing to bring back.
  _previousItem = nullptr;
  HoldInHands();
  // Needs _held set: OnWeaponChanged returns at once without it and would leave the hands view on.
  HideWeapon();
  OnHeldChangedEvent();
  core::PlaySound("sounds/egg taken");
  OnTakenEvent(egg);
}

void PetEggCarrier::HoldInHands() {
  _held->Hold(*_holder, _settings.held, TagsLayers::LayerIndex(TagsLayers::LayerFpsItems));
  _held->SetSeen(!_itemManager.IsHidden());
}

bool PetEggCarrier::HasHandsInHand() const { return _itemManager.GetCurrentItemId() == _settings.hands->id; }

void PetEggCarrier::HideWeapon() {
  if (HasHandsInHand()) {
    _handsView->SetActive(false);
  } else {
    // Read before ShowItem, which changes the current item.
    _previousItem = _itemManager.GetWeapon();
    _inventory.ShowItem(_settings.hands);
  }
  RefreshHeldIcon();
}

void PetEggCarrier::ShowHands() {
  if (HasHandsInHand()) _handsView->SetActive(true);
  RefreshHeldIcon();
}

void PetEggCarrier::RefreshHeldIcon() {
  if (!HasHandsInHand() || !_itemManager.UIReference || !_itemManager.UIReference->FPItemInfoUI) return;
  _itemManager.UIReference->FPItemInfoUI->SetIcon(
      _held && _settings.icon.IsValid() ? core::IconSource(_settings.icon) : _settings.hands->Icon());
}

void PetEggCarrier::OnWeaponChanged(weapons::ItemSettings* item) {
  if (!_held || _vehicle) return;
  // The switch to the hands item comes from HideWeapon and must not count as a choice of his, or
  // taking an egg would drop it at once.
  if (item && item->item == _settings.hands) {
    _handsView->SetActive(false);
    return RefreshHeldIcon();
  }
  Drop();
  BringBackItem(item ? item->item : nullptr);
}

// Only if he still has it: it may have been sold, or its rent be over.
void PetEggCarrier::BringBackItem(const state::ItemObject* chosen) {
  // Emptied as it is read, so an item is brought back once at most. Drop has cleared _held by now,
  // so a weapon change raised by ShowItem ends at the first check of OnWeaponChanged.
  state::ItemObject* item = std::exchange(_previousItem, nullptr);
  if (item && item != chosen && _inventory.GetItemAmount(item) > 0) _inventory.ShowItem(item);
}

void PetEggCarrier::Drop() {
  if (!_held) return;
  const player::PlayerController& body = *_playerHandler.GetPlayerController();
  Vec3 ahead = body.GetNode().Forward(), from = _camera->Position() - Vec3::Up() * DropCenterBelowCamera;
  engine::LayerMask obstacles = ~engine::LayerMask(
      TagsLayers::MaskOf({TagsLayers::LayerPlayer, TagsLayers::LayerFpsItems, TagsLayers::LayerFpsArms}));
  engine::Hit hit;
  // Sweeps a ball of the egg's radius ahead, so that the egg stops short of a wall instead of
  // landing inside it: an obstacle met after 0.4 m puts it 0.4 m away, a free path the whole
  // dropDistance.
  float distance =
      engine::ThePhysics().SphereCast(from, EggRadius, ahead, _settings.dropDistance, obstacles, &hit)
          ? hit.distance
          : _settings.dropDistance;
  // _held is emptied before ShowHands and the event, so the icon falls back to that of the hands
  // and listeners find nothing held.
  engine::Ref<PetEggView> egg = std::exchange(_held, {});
  // The sweep follows the egg's middle, and Drop gets the point 0.4 m below it. With the camera at
  // 1.7 m and a level look, the ball starts at 1.2 m and the egg is put at 0.8 m.
  egg->Drop(from + ahead * distance - Vec3::Up() * EggHalfHeight, engine::Quat::LookRotation(ahead),
            body.playerVelocity + ahead * _settings.dropSpeed);
  _dropped.push_back(egg);
  ShowHands();
  OnHeldChangedEvent();
}

PetEggView* PetEggCarrier::Release() {
  // Unlike Drop, this doesn't list the egg in _dropped, so ReturnEggs won't take it home. With
  // nothing held it returns null but still raises the event.
  engine::Ref<PetEggView> egg = std::exchange(_held, {});
  ShowHands();
  OnHeldChangedEvent();
  return egg.Get();
}

void PetEggCarrier::ReturnEggs() {
  // Asked before the eggs are put back, since both _held and _dropped are empty afterwards. The
  // event comes once, however many eggs there were.
  const bool hadOne = _held || !_dropped.empty();
  LeaveSeat();
  if (engine::Ref<PetEggView> egg = std::exchange(_held, {})) {
    egg->PlaceAtPoint();
    ShowHands();
    OnHeldChangedEvent();
  }
  // The list is detached before the loop, so whatever PlaceAtPoint sets off can't change it
  // underway.
  for (auto& egg : std::exchange(_dropped, {})) {
    if (egg) egg->PlaceAtPoint();
  }
  if (hadOne) OnLostEvent();
}

// --- on the ground ---

bool PetEggCarrier::IsDropped(const PetEggView& egg) const {
  return std::ranges::any_of(_dropped, [&](const auto& one) { return one == &egg; });
}

void PetEggCarrier::Lift(const PetEggView& egg) {
  std::erase_if(_dropped, [&](const auto& one) { return one == &egg; });
}

void PetEggCarrier::DropAt(PetEggView& egg, Vec3 position) {
  egg.Drop(position, {}, {});
  _dropped.emplace_back(egg);
}

void PetEggCarrier::UpdateFrame() {
  if (_dropped.empty()) return;
  const player::PlayerController& player = *_playerHandler.GetPlayerController();
  for (auto& egg : _dropped) {
    if (!egg) continue;
    Vec3 offset = egg->GetNode().Position() - player.GetNode().Position();
    constexpr float kCarried = 30, kAfloat = 1;  // metres: from farther away the water carries nothing
    const std::optional<float> sea = engine::SeaHeight();
    const bool floats = sea && std::fabs(egg->GetNode().Position().y - *sea) < kAfloat;
    // An egg within 1 m of sea level stays in motion up to 30 m from the player; elsewhere
    // freezeDistance decides.
    egg->SetFrozen(offset.Length() > (floats ? kCarried : _settings.freezeDistance));
    Push(*egg, offset, player.playerVelocity);
  }
}

// Whoever walks into it rolls it on.
void PetEggCarrier::Push(PetEggView& egg, Vec3 offset, Vec3 playerVelocity) const {
  if (std::fabs(offset.y) > PushMaxHeightDifference || offset.Flat().Length() > PushDistance) return;
  // Right above or below the player there is no direction; the zero vector makes closing 0 and
  // nothing is pushed.
  Vec3 way = offset.Flat().Length() > 1e-5f ? offset.Flat().Normalized() : Vec3();
  engine::RigidBody& body = egg.Body();
  // Only the missing speed along the way is added: a player at 4 m/s behind an egg rolling at 3
  // adds 1. An egg that is already faster is left alone, as is its sideways motion.
  float closing = Vec3::Dot(playerVelocity, way) - Vec3::Dot(body.Velocity(), way);
  if (closing > 0 && !body.IsKinematic()) body.SetVelocity(body.Velocity() + way * closing);
}

// --- in his car ---

void PetEggCarrier::OnPlayerVehicleEnter(vehicles::IEnterableVehicle* vehicle) {
  if (!_held || !vehicle) return;
  // Set before EnterPassenger, because GetPosition answers from it if the vehicle asks for the
  // passenger's place during the call.
  _vehicle = vehicle;
  vehicle->EnterPassenger(*this);
}

// On the other side of the driver: that seat is chosen.
Vec3 PetEggCarrier::GetPosition() const {
  const engine::Node* vehicle = _vehicle ? _vehicle->GetVehicleGo() : nullptr;
  if (!vehicle) return {};
  const auto* driver = vehicle->GetComponent<player::RigUniversal>();
  if (!driver || !driver->pivot) return vehicle->Position();
  Vec3 place = vehicle->ToLocal(driver->pivot->Position());
  // Mirrored across the vehicle's middle: a driver at x = -0.4 gives 0.4, with height and length
  // kept.
  place.x = -place.x;
  return vehicle->ToWorld(place);
}

void PetEggCarrier::OnEnterVehicle(player::RigUniversal& seat) {
  _isSeated = true;
  // Counts on an egg in _held; OnPlayerVehicleEnter offers a passenger only then.
  _held->PutOn(seat.pivot ? *seat.pivot : seat.GetNode(), _settings.seat);
}

void PetEggCarrier::LeaveSeat() {
  engine::Node* vehicle = _vehicle ? _vehicle->GetVehicleGo() : nullptr;
  if (_isSeated) {
    auto* seats = vehicle ? vehicle->GetComponent<vehicles::IVehiclePassengers>() : nullptr;
    if (seats) seats->RemovePassenger(*this);
    // RemovePassenger may already have led here. OnExitVehicle clears _isSeated as it reads it, so
    // a second call does nothing, and the egg also returns to his hands when the vehicle is gone.
    OnExitVehicle();
  }
  _vehicle.Clear();
}

void PetEggCarrier::OnExitVehicle() {
  if (std::exchange(_isSeated, false) && _held) HoldInHands();
}

}  // namespace adventures
