#pragma once
// Lends a thing that the player does not own, for an advert. Some things only a few times a day. It also says what the
// collection book can do with the thing that it shows.

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "game/core/base/forward.h"
#include "game/profile/collections_preview_actions.h"
#include "game/state/storage/storage.h"

namespace ui {
class SmartphoneModule;
}

namespace shop {

class RentAdOfferScreen;
class RentProvider;
class RentSpawnProvider;
struct RentStorage;

class RentAdOfferProvider : public engine::Tracked, public profile::ICollectionsPreviewActions {
 public:
  static constexpr const char *SourceCollection = "collection",
                              *SourceCollectionPreview = "collection_preview";

  struct Offer {
    state::ItemObject* Item = nullptr;
    core::UnitSettings* Vehicle = nullptr;  // null: a weapon
    std::string Name, Source;
    bool Limited = false;
    int Attempt = 0;  // of today, from 1
    bool IsVehicle() const { return Vehicle; }
  };
  struct Links {
    state::PlayerMachine& playerMachine;
    std::function<bool()> hasJob;
    state::InventoryMachine& inventory;
    state::InventoryMapperProvider& mapper;
    services::AdvertsProvider& adverts;
    UniteShopProvider& shop;
    profile::CollectionsProvider& collections;
    ui::SmartphoneModule* phone;  // may be null
    services::AnalyticsProvider& analytics;
  };

  RentAdOfferProvider(const RentServiceData& data, state::Storage<RentStorage>& storage, RentProvider& rent,
                      RentSpawnProvider& spawner);
  ~RentAdOfferProvider() override;
  void Init(const Links& links);
  void AddListeners();
  void RemoveListeners();

  profile::CollectionsPreviewAction ShowAction(state::ItemObject* item, std::string& note) override;
  bool CanPerform(state::ItemObject* item, profile::CollectionsPreviewAction action) override;
  void Perform(state::ItemObject* item, profile::CollectionsPreviewAction action) override;
  bool TryOfferLocked(state::ItemObject* item) override { return TryOffer(item, SourceCollection); }

  bool TryOffer(state::ItemObject* item, const std::string& source);  // opens its window

  int GetDailyLimit(bool isVehicle) const;
  int GetTriesLeft(bool isVehicle);
  void SpendTry(bool isVehicle);
  void ResetDailyTries();

  bool CanRentNow() const;
  core::UnitSettings* GetSpawnableVehicle(const state::ItemObject* item) const;
  bool IsSpawnCoolingDown(const state::ItemObject* item) const;
  std::optional<Offer> TryCreateOffer(state::ItemObject* item, const std::string& source);
  void Give(const Offer& offer);
  void CountRental(const Offer& offer);
  void ShowScreen(const Offer& offer);
  void HideScreen();
  void CloseScreens();

 private:
  RentStorage& GetTodayStorage();
  std::string TriesText(bool isVehicle);
  void Watch(const Offer& offer);
  void OnRentClicked();
  void OnCloseClicked();
  void Log(const char* event, const Offer& offer) const;

  const RentServiceData& _data;
  state::Storage<RentStorage>& _storage;
  RentProvider& _rent;
  RentSpawnProvider& _spawner;
  std::unique_ptr<Links> _links;
  std::optional<Offer> _offer;
  engine::Ref<RentAdOfferScreen> _screen;
};

}  // namespace shop
