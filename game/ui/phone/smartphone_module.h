#pragma once
// The player's phone: opens and closes it, turns its pages and owns its apps. The world goes on behind it.

#include <functional>
#include <memory>

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace player {
class PlayerHandler;
}  // namespace player
namespace scene {
class DayNightCycleHandler;
class PaycheckHandler;
}  // namespace scene
namespace shop {
class RentInventoryProvider;
}
namespace vehicles {
class ManualSpawnerController;
}  // namespace vehicles
namespace weapons {
class FPItemInfoUI;
class IItemManager;
}  // namespace weapons
namespace map {
class MiniMapModule;
}  // namespace map
namespace core {
class ICoroutineHandler;
struct ElementsState;
struct ShareTaskContext;
}  // namespace core

namespace ui {

class AppMyVehicles;
class AppsSettings;
class PhoneScreen;

class SmartphoneModule : public engine::Tracked {
 public:
  static constexpr const char* Menu = "phone";
  static constexpr const char* BtnAppMap = "BtnPhoneMap";
  static constexpr const char* BtnAppCamera = "BtnPhoneCameraOpen";
  static constexpr const char* BtnAppCameraMakePhoto = "BtnPhoneCameraMakePhoto";
  static constexpr const char* BtnAppCameraShareOpen = "BtnPhoneCameraShareOpen";
  static constexpr const char* BtnAppCameraClose = "BtnPhoneCameraClose";
  static constexpr const char* BtnAppMyVehicles = "BtnPhoneMyVehiclesOpen";
  static constexpr const char* BtnAppAmmo = "BtnPhoneAmmoOpen";
  static constexpr const char* BtnAppCloth = "BtnPhoneClothOpen";
  static constexpr const char* BtnAppHomePage = "BtnPhoneHomePage";
  static constexpr const char* BtnAppMemcoinsScreenOpen = "BtnProgressionOpen";

  struct Links {
    PhoneScreen& phone;
    core::ICoroutineHandler& coroutines;
    player::PlayerHandler& playerHandler;
    state::PlayerMachine& playerMachine;
    state::EventMachine& events;
    scene::PaycheckHandler& paycheck;
    scene::DayNightCycleHandler* dayNightCycle;  // none: no clock
    map::MiniMapModule& map;
    vehicles::ManualSpawnerController& spawner;
    const weapons::IItemManager& itemManager;
    weapons::FPItemInfoUI& itemInfo;
    const state::InventorySettings& inventory;
    const state::InventoryMapperProvider& mapper;
    core::MediaProvider& media;
    core::ScreenShareProvider& screenShare;
    shop::UniteShopProvider& shop;
    shop::RentInventoryProvider& rentInventory;
    state::CountersProvider& counters;
    services::AdvertsProvider& adverts;
    passes::BpProvider* battlePass;
    passes::SbpProvider& starterPass;
    profile::ProfileLevelingProvider& profileLeveling;
    profile::CollectionsProvider& collections;
  };

  explicit SmartphoneModule(const AppsSettings& settings);
  ~SmartphoneModule();
  void Init(const Links& links);
  void AddListeners();
  void RemoveListeners();
  void Dispose();

  std::function<bool()> CanOpen;  // empty: always
  bool IsOpen() const { return _opened; }
  void Close();  // at once, and without an advert
  AppMyVehicles& MyVehicles();

 private:
  struct Apps;
  struct LinkApps;

  void OnTriggerPhone();
  void PutAway();
  void HidePhone();
  void StopApps();
  void OnPhoneEnabled();
  void OnDive();
  void OnWeaponList();
  void OnModeChanged();
  bool IsTakingPhotos() const;

  void SetState(const core::ElementsState& page);
  void Turn(const core::ElementsState& page, const char* title);
  void OpenHomePage();
  void ShowMap();
  void EnterStateCamera();
  void ExitStateCamera();
  void EnterStateMakePhoto();
  void EnterStateShare(const core::ShareTaskContext& context);
  void ExitStateShare();
  void EnterStateMyVehicles();
  void EnterStateAmmo();
  void EnterStateCloth();
  void ShowProgressionScreen();

  const AppsSettings& _settings;
  std::unique_ptr<Links> _links;
  engine::Ref<PhoneScreen> _phone;
  std::unique_ptr<Apps> _apps;
  std::unique_ptr<LinkApps> _linkApps;  // they live as long as they listen
  core::Subscriptions _listening;
  bool _opened = false;
};

}  // namespace ui
