#pragma once
// The inventory: vehicles to be called, weapons to be taken, pets, and what an advert lends. The street goes on meanwhile.

#include <memory>

#include "game/shop/rent/inventory/rent_inventory_category_presenter.h"

namespace shop {

class RentInventoryPresenter;

class RentInventoryProvider : public engine::Tracked {
 public:
  static constexpr const char* Inventory = "inventory";
  engine::Event<> OnItemReceivedEvent;  // he has it, and the window closes

  // `links` without the cooldowns, which are its own.
  struct Links {
    const RentInventoryConfig& config;
    UniteShopProvider& uniteShop;
    state::InventoryMapperProvider& mapper;
    vehicles::ManualSpawnerController& spawner;
    float spawnCooldown;  // seconds
    state::PlayerMachine& playerMachine;
    RentProvider& rent;
    services::AdvertsProvider& adverts;
    state::EventMachine& events;
    core::WordIDs noRoom;
    state::InventoryMachine& inventory;
    ShopProvider& shop;
    skins::ItemSkinsProvider* skins;
    std::function<int()> currentPetId;
    std::function<core::WordIDs(const state::ItemObject&)> petTrouble;
    std::function<core::WordIDs()> morePets;
  };
  explicit RentInventoryProvider(const Links& links);
  ~RentInventoryProvider();
  void ShowScreen(RentInventoryType type);
  bool IsOpen() const { return _inventoryPresenter != nullptr; }
  void Dispose();

 private:
  void OnBuyButtonClicked(RentInventoryType type);
  void OnUserClosed();
  void OnClosed();

  Links _links;
  RentInventoryItemsCooldownHandler _cooldownHandler;
  RentInventoryLinks _categoryLinks;
  std::unique_ptr<RentInventoryPresenter> _inventoryPresenter;
};

}  // namespace shop
