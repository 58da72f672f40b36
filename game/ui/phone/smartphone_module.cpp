#include "game/ui/phone/smartphone_module.h"

#include "game/map/mini_map_module.h"
#include "game/pets/upgrades/progression_screen_data.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/player/swimming/player_swimming.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/shop/rent/inventory/rent_inventory_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/phone/app_ammo.h"
#include "game/ui/phone/app_camera.h"
#include "game/ui/phone/app_my_vehicles.h"
#include "game/ui/phone/app_time.h"
#include "game/ui/phone/apps_settings.h"
#include "game/ui/phone/call_reminder.h"
#include "game/ui/phone/link_apps.h"
#include "game/ui/phone/phone_screen.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/picker/weapon_picker_view.h"

namespace ui {

struct SmartphoneModule::Apps {
  AppCamera camera;
  AppShare share;
  AppTime time;
  AppMyVehicles myVehicles;
  AppAmmo ammo;
  AppSkins skins;
};

struct SmartphoneModule::LinkApps {
  const Links& to;
  const AppMyVehicles& vehicles;
  AppMedia media{to.phone, to.media, to.events};
  AppShop shop{to.phone, to.shop};
  AppRentInventory rentInventory{to.phone, to.events, to.rentInventory};
  AppGifts gifts{to.phone, to.events, to.counters};
  AppQuests quests{to.phone, to.events, to.counters, to.starterPass};
  AppCollections collections{to.phone, to.events, to.counters, to.collections};
  AppRampage rampage{to.phone, to.events, to.profileLeveling};
  AppSettings settings{to.phone, to.events};
  AppArcade arcade{to.phone, to.events, to.profileLeveling};
  AppBattlePass battlePass{to.phone, to.battlePass, to.counters};
  AppProfileLeveling profileLeveling{to.phone, to.events, to.profileLeveling};
  CallReminder callReminder{to.playerMachine, to.playerHandler, vehicles, to.coroutines, to.events};
};

SmartphoneModule::SmartphoneModule(const AppsSettings& settings) : _settings(settings) {}
SmartphoneModule::~SmartphoneModule() = default;

void SmartphoneModule::Init(const Links& links) {
  _links = std::make_unique<Links>(links);
  _phone = links.phone;
  _apps.reset(
      new Apps{.camera{links.screenShare, links.events, links.adverts},
               .share{links.screenShare, links.events},
               .time{links.coroutines, links.dayNightCycle},
               .myVehicles{links.spawner, links.inventory, links.mapper, *_settings.AppMyVehicleSettings()},
               .ammo{links.itemManager, links.paycheck, links.inventory, links.mapper},
               .skins{links.playerHandler, links.events}});
  _apps->camera.Bind(*_phone);
  _apps->share.Bind(*_phone);
  _apps->time.Bind(*_phone);
  _apps->myVehicles.Bind(*_phone);
  _apps->ammo.Bind(*_phone);
}

AppMyVehicles& SmartphoneModule::MyVehicles() { return _apps->myVehicles; }

void SmartphoneModule::AddListeners() {
  auto on = [this](auto& event, auto method) { _listening.Add(event, this, method); };
  on(_links->playerHandler.GetPlayerInputManager()->onTriggerPhoneDown, &SmartphoneModule::OnTriggerPhone);
  on(_phone->osNavigationHome->OnClick, &SmartphoneModule::OpenHomePage);
  on(_phone->osNavigationOff->OnClick, &SmartphoneModule::HidePhone);
  on(_phone->featureMap->OnClick, &SmartphoneModule::ShowMap);
  on(_phone->featureCamera->OnClick, &SmartphoneModule::EnterStateCamera);
  on(_phone->featureMyVehicles->OnClick, &SmartphoneModule::EnterStateMyVehicles);
  on(_phone->featureAmmo->OnClick, &SmartphoneModule::EnterStateAmmo);
  on(_phone->featureCloth->OnClick, &SmartphoneModule::EnterStateCloth);
  on(_phone->featureMemcoins->OnClick, &SmartphoneModule::ShowProgressionScreen);

  on(_apps->share.OnCloseEvent, &SmartphoneModule::ExitStateShare);
  _apps->share.AddListeners();
  on(_apps->camera.OnCloseEvent, &SmartphoneModule::ExitStateCamera);
  on(_apps->camera.OnPhotoCompleteEvent, &SmartphoneModule::EnterStateShare);
  on(_apps->camera.OnMakePhotoBeginEvent, &SmartphoneModule::EnterStateMakePhoto);
  on(_apps->camera.OnMakePhotoFinishEvent, &SmartphoneModule::EnterStateCamera);
  _apps->camera.AddListeners();
  _apps->ammo.AddListeners();
  _linkApps.reset(new LinkApps{*_links, _apps->myVehicles});

  // It would hide the car, the way, and the thing in his hand.
  on(_apps->myVehicles.OnVehicleCameEvent, &SmartphoneModule::PutAway);
  on(_links->map.OnGpsDestinationSetEvent, &SmartphoneModule::PutAway);
  _listening.Add(_links->events.OnMyItemInInventorySelected, [this](state::ItemObject*) { PutAway(); });
  on(_links->rentInventory.OnItemReceivedEvent, &SmartphoneModule::PutAway);
  on(_phone->OnOrderBehindEvent, &SmartphoneModule::PutAway);

  on(_links->itemInfo.onItemIconClick, &SmartphoneModule::OnWeaponList);

  on(_phone->OnEnableEvent, &SmartphoneModule::OnPhoneEnabled);
  on(_phone->OnDisableEvent, &SmartphoneModule::StopApps);
  on(_links->playerHandler.GetPlayerSwimming()->OnEnterUnderwaterEvent, &SmartphoneModule::OnDive);
  on(_links->playerMachine.ExplorationState.OnDrivingEvent, &SmartphoneModule::OnModeChanged);
  on(_links->playerMachine.ExplorationState.OnWalkingEvent, &SmartphoneModule::OnModeChanged);
  // Else he would hold it again when he comes out.
  on(_links->playerMachine.HospitalState.OnEnterStateEvent, &SmartphoneModule::Close);
  on(_links->playerMachine.PrisonState.OnEnterStateEvent, &SmartphoneModule::Close);
}

void SmartphoneModule::RemoveListeners() {
  _listening.Clear();
  _linkApps.reset();
  if (!_apps) return;
  _apps->share.RemoveListeners();
  _apps->camera.RemoveListeners();
  _apps->ammo.RemoveListeners();
}

void SmartphoneModule::Dispose() {
  if (_apps) StopApps();
}

// --- opening and closing ---

void SmartphoneModule::OnTriggerPhone() {
  if (!_phone->IsActive()) return;  // a key, while the display is taken away
  if (_opened) {
    // Only the phone leads out of the camera, so it can't be put away from there.
    if (IsTakingPhotos()) return ExitStateCamera();
    return PutAway();
  }
  if ((CanOpen && !CanOpen()) || _links->playerHandler.IsSwimmingUnderwater()) return;
  if (weapons::WeaponPickerView& list = *_links->itemInfo.picker; list.IsOpen())
    list.RequestClose(weapons::WeaponPickerCloseReason::Outside);
  SetState(_phone->smartphoneState);
  _opened = true;
  _phone->Raise();
  _apps->time.Start();
  _links->events.FireMenuView(Menu);
}

void SmartphoneModule::HidePhone() {
  if (!_opened) return;
  _links->adverts.ShowInterstitial(services::AdvertsPlacements::PlacementPhoneClose, nullptr,
                                   core::InterStyle::Gift);
  OnTriggerPhone();
}

void SmartphoneModule::PutAway() {
  if (!_opened || IsTakingPhotos()) return;
  _opened = false;
  _phone->Lower();
  StopApps();
}

void SmartphoneModule::Close() {
  if (!std::exchange(_opened, false)) return;
  _phone->SetRaised(false);
  StopApps();
}

void SmartphoneModule::StopApps() {
  _apps->time.Stop();
  _apps->share.Dispose();
}

void SmartphoneModule::OnPhoneEnabled() {
  _phone->SetRaised(_opened);
  if (!_opened) return;
  SetState(IsTakingPhotos() ? _phone->cameraState : _phone->smartphoneState);
  _apps->time.Start();
}

void SmartphoneModule::OnDive() {
  if (!_opened) return;
  if (IsTakingPhotos()) _links->playerMachine.NormalWalking();
  OnTriggerPhone();
}

// It opens where the phone lies.
void SmartphoneModule::OnWeaponList() {
  if (_opened && !IsTakingPhotos()) OnTriggerPhone();
}

// A selfie would take the driving controls away.
void SmartphoneModule::OnModeChanged() {
  bool isDriver = _links->playerHandler.IsDriver();
  _phone->featureCamera->SetInteractable(!isDriver);
  if (isDriver && _opened) SetState(_phone->smartphoneState);
}

bool SmartphoneModule::IsTakingPhotos() const {
  const state::PlayerMachine& player = _links->playerMachine;
  return player.WalkingSelfieState.IsActive() || player.WalkingMakePhotoState.IsActive();
}

// --- pages ---

void SmartphoneModule::SetState(const core::ElementsState& page) {
  core::ElementsState::EnterState(_phone->all, page);
}

void SmartphoneModule::Turn(const core::ElementsState& page, const char* title) {
  SetState(page);
  _links->events.FireButtonClick(title);
}

void SmartphoneModule::OpenHomePage() { Turn(_phone->smartphoneState, BtnAppHomePage); }

void SmartphoneModule::ShowMap() {
  _links->events.FireOpenMap();
  _links->events.FireButtonClick(BtnAppMap);
}

void SmartphoneModule::EnterStateCamera() {
  _links->playerMachine.SelfieWalking();
  Turn(_phone->cameraState, BtnAppCamera);
}

void SmartphoneModule::ExitStateCamera() {
  _links->playerMachine.NormalWalking();
  Turn(_phone->smartphoneState, BtnAppCameraClose);
}

void SmartphoneModule::EnterStateMakePhoto() {
  _links->playerMachine.MakePhotoWalking();
  Turn(_phone->makePhotoState, BtnAppCameraMakePhoto);
}

void SmartphoneModule::EnterStateShare(const core::ShareTaskContext& context) {
  if (!IsTakingPhotos()) return;  // he has left the camera while the file was written
  _apps->share.SetContext(context);
  Turn(_phone->shareState, BtnAppCameraShareOpen);
}

void SmartphoneModule::ExitStateShare() { SetState(_phone->cameraState); }

void SmartphoneModule::EnterStateMyVehicles() {
  _apps->myVehicles.CreateContent();
  Turn(_phone->myVehiclesState, BtnAppMyVehicles);
}

void SmartphoneModule::EnterStateAmmo() {
  _apps->ammo.CreateContent();
  Turn(_phone->ammoState, BtnAppAmmo);
}

void SmartphoneModule::EnterStateCloth() {
  _apps->skins.StartCustomization();
  _links->events.FireButtonClick(BtnAppCloth);
}

void SmartphoneModule::ShowProgressionScreen() {
  if (!PassesLock(core::ProfileLevelingUnlockableFeature::Progression, *_phone->featureMemcoins,
                  _links->profileLeveling, _links->events))
    return;
  _links->events.FireProgressionScreenShown({BtnAppMemcoinsScreenOpen, core::ProgressionTypes::Pet});
}

}  // namespace ui
