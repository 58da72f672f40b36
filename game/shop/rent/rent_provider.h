#pragma once
// Lends vehicles and weapons: for an advert, for nothing when its caller says so, and a few times what the shop sells.
// It counts their time and takes them back.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "game/core/base/enums.h"
#include "game/core/time/worker.h"
#include "game/shop/rent/rent_base.h"
#include "game/state/storage/storage.h"

namespace core {
class UnitSettings;
}
namespace npc {
template <class T>
class UnitManager;
}
namespace scene {
class GamePlayHandler;
class UIGameHandler;
}  // namespace scene
namespace vehicles {
class ManualSpawnerController;
}

namespace shop {

struct RentStorage;

ENGINE_ENUM(OfferItemStatus, Undefined, Prolongated, Purchased, Canceled);

struct RentPremiumEvent {
  std::string Placement;
  int CurrentEnters = 0, TotalEnters = 0;  // free goes
};

class RentProvider : public engine::Tracked {
 public:
  static constexpr int RentAmmoForSingleMagazineWeapon = 10;

  struct Links {
    state::PlayerMachine& playerMachine;
    player::PlayerHandler& playerHandler;
    state::InventoryMachine& inventory;
    services::AdvertsProvider& adverts;
    state::EventMachine& events;
    state::InventoryMapperProvider& mapper;
    UniteShopProvider& uniteShop;
    scene::UIGameHandler* screens;  // may be null
    ShopProvider& shop;
    std::function<bool()> hasJob, isBusy;  // isBusy: that, or he drives, fights or is hunted
    vehicles::ManualSpawnerController& spawner;
    npc::UnitManager<npc::CarUnit>& cars;
  };
  using StatusCallback = std::function<void(OfferItemStatus)>;

  RentProvider(core::ICoroutineHandler& coroutines, const RentServiceData& data,
               state::Storage<RentStorage>& storage, core::ConfigProvider& config);
  ~RentProvider();
  void Init(const Links& links);
  void Dispose();

  engine::Event<int> OnCountChangedEvent;            // of active rents
  engine::Event<float> OnRemainingTimeChangedEvent;  // of the most urgent one, 1 to 0
  engine::Event<RentBase*> OnAlertItemChangedEvent;  // null: none is urgent
  // One has run out: its screen says what became of it.
  engine::Event<RentBase&, ProductItemData*, const StatusCallback&> OnOfferItemEvent;
  engine::Event<ProductItemData*, OfferItemStatus> OnOfferItemHandledEvent;
  engine::Event<const RentPremiumEvent&> OnPremiumVehicleEnterEvent, OnPremiumWeaponPickedEvent;
  engine::Event<> OnRentConfigUpdated;

  const RentServiceData& GetData() const { return _data; }
  int GetRentedCount() const { return int(_allItems.size()); }
  float GetAlertPercent() const;
  RentBase* GetAlertItem() const { return _lastAlertItem.Get(); }
  bool IsAllRentFinished() const { return _allItems.empty(); }
  bool IsVehicleRented(const vehicles::IEnterableVehicle* vehicle) const { return FindVehicle(vehicle); }
  RentBase* IsRentingProduct(const state::ItemObject* item) const;  // null when it is not rented
  bool IsBoat(const state::ItemObject* item) const;

  // Lent for an advert. Anything else is premium: a few free goes, then the shop sells it.
  bool IsRentProduct(const state::ItemObject& item) const;
  bool IsVehicleRentProduct(const state::ItemObject& item) const;
  bool IsWeaponRentProduct(const state::ItemObject& item) const;
  bool HasVehiclesPremiumTries() const;
  bool HasWeaponsPremiumTries() const;
  core::SpriteReference GetVehiclePromoIcon(const state::ItemObject& item) const;
  core::SpriteReference GetWeaponPromoIcon(const state::ItemObject& item) const;

  // False when nothing comes of it: no advert, or nothing in the shop.
  bool TryRentVehicle(vehicles::IEnterableVehicle* vehicle);
  // Of a premium thing neither callback hears.
  bool TryRentWeapon(state::ItemObject& item, int amount, std::function<void(RentBase&)> onSuccess,
                     std::function<void()> onCancel, bool skipAd, bool manualCancellation = false,
                     const RentFinishActionData& finishActionData = {});
  // At once. A vehicle that is lent already gets its time anew.
  void RentVehicle(vehicles::IEnterableVehicle* vehicle, core::UnitSettings* unit, bool premium);
  void RentVehicleWithoutEnter(vehicles::IEnterableVehicle* vehicle);
  // Calls one near him and lends it. Null when there is no place: the next one is his for longer.
  engine::Task<npc::CarUnit*> SendVehicle(core::UnitSettings* unit);
  // Its place is needed: what is left of its time waits for the next vehicle.
  void TakeBack(const vehicles::IEnterableVehicle& vehicle);
  RentInventoryItems& RentWeapon(state::WeaponObject& weapon, int ammo, bool autoReplaceAmmo,
                                 bool premium = false, bool manualCancellation = false,
                                 const RentFinishActionData& finishActionData = {});
  static int GetRentAmmo(const state::WeaponObject& weapon, int ammo);

  // For an advert. `isSplash`: asked by the screen at the end of a rent.
  void TryProlongation(RentBase& rent, bool isSplash, std::function<void()> onSuccess = {},
                       std::function<void()> onCancel = {});
  // Somebody else has had the advert shown. False when there is no such rent.
  bool TryProlongationItemObject(const state::ItemObject* item);
  bool TryProlongationVehicle(const vehicles::IEnterableVehicle* vehicle);
  void Prolongation(RentBase& rent);

  void NotifyRentOffer(RentBase& rent);
  bool ShowInShop(const state::ItemObject& item);
  void ShowRentCloseInterstitial(std::function<void()> onComplete);
  static std::string FormatRentPlacement(const std::string& name);
  static std::string FormatProlongationPlacement(const std::string& name, bool isSplash);

 private:
  using Rent = std::shared_ptr<RentBase>;  // one that has run out may still be prolonged from its screen

  static class RentVehicle* Find(const std::vector<Rent>& rents, const vehicles::IEnterableVehicle* vehicle);
  class RentVehicle* FindVehicle(const vehicles::IEnterableVehicle* vehicle) const {
    return Find(_allItems, vehicle);
  }
  npc::CarUnit* FindCar(const vehicles::IEnterableVehicle* vehicle) const;
  void Lend(vehicles::IEnterableVehicle* vehicle, bool enters, bool premium);
  engine::Routine Tick();
  void Process();
  void EndEarly();
  bool IsLeftToLand(RentBase& rent, float now) const;
  void Begin(Rent rent, float duration, bool premium, float kept = 0);
  void KeepTime(float seconds);
  void Append(Rent rent);
  void Remove(const std::vector<Rent>& ended, bool isTimeUp);
  void SetAlertItem(RentBase* rent);
  void ReportStart(const RentBase& rent) const;
  void Notify(const std::string& text, const RentBase& rent) const;
  void PlayAtPlayer(core::EffectName effect) const;
  void OnConfigUpdated() { OnRentConfigUpdated(); }

  const RentServiceData& _data;
  state::Storage<RentStorage>& _storage;
  core::ConfigProvider& _configProvider;
  core::Worker _worker;
  std::unique_ptr<Links> _links;
  std::vector<Rent> _allItems;
  std::vector<Rent> _ended;  // of late: their screen may still bring them back, and vehicles are still there
  float _keptTime = 0;       // seconds for the next vehicle
  std::vector<const RentBase*> _offeredItems;
  engine::Ref<RentBase> _lastAlertItem;
};

}  // namespace shop
