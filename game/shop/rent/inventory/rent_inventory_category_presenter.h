/*
 * Presents one category of the rent inventory, as vehicles, weapons or pets, and passes on what is
 * picked. A base class does the layout and the filling, and its subclasses answer which items
 * belong and what a press means. The owner makes a presenter, listens to its events, then calls
 * Create and, after it, Populate. The services come in one bundle of references, which must
 * outlive the presenters and also any vehicle still on its way.
 */
#pragma once
// One kind of things in the inventory: what is his, what he can have for a while, and the way to the shop.

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/ui/make.h"
#include "game/core/screens/subscriptions.h"
#include "game/shop/rent/inventory/rent_inventory_config.h"
#include "game/shop/rent/inventory/rent_inventory_item_view.h"

namespace vehicles {
class ManualSpawnerController;
}

namespace shop {

class RentProvider;

// When he called each of his vehicles from here. It outlives the window.
class RentInventoryItemsCooldownHandler {
 public:
  bool TryGetIsActiveCooldown(const state::ItemObject* item, float cooldown);
  float GetStartTime(const state::ItemObject* item) const;
  void AddItem(const state::ItemObject* item);

 private:
  // Keyed by address, so an item must stay where it is for as long as its entry is of use.
  std::unordered_map<const state::ItemObject*, float> _spawnTimers;  // game time
};

// Copying this copies references, not services. The vehicles use that to keep their links after
// the presenter has gone.
struct RentInventoryLinks {
  const RentInventoryConfig& config;
  const state::InventoryMapperProvider& mapper;
  vehicles::ManualSpawnerController& spawner;
  RentInventoryItemsCooldownHandler& cooldowns;
  // Given to both the test and the view's countdown, so that what he sees agrees with what a press
  // allows.
  float spawnCooldown;  // seconds
  services::AdvertsProvider& adverts;
  RentProvider& rent;
  ShopProvider& shop;
  state::EventMachine& events;
  state::InventoryMachine& inventory;
  state::PlayerMachine& playerMachine;
  // Told to him in place of the advert when the spawner refuses a rented vehicle.
  core::WordIDs noRoom;                                               // there is no place for a vehicle
  // With null there are no skin buttons, and the cells are not made higher for them.
  skins::ItemSkinsProvider* skins;                                    // may be null
  // Asked anew for each of his pets while the grid is being filled, and compared with the item's
  // id.
  std::function<int()> currentPetId;                                  // empty: there are no pets
  // The function itself may be empty too, and then no remark is set.
  std::function<core::WordIDs(const state::ItemObject&)> petTrouble;  // kEmptyWord while it is well
  // Asked once, as the pets' column is laid out, so a later change shows only in a new one.
  std::function<core::WordIDs()> morePets;                            // who knows of some; kEmptyWord: nobody
};

// The skins' buttons on the things.
class RentInventorySkinButtons : public engine::Tracked {
 public:
  RentInventorySkinButtons(skins::ItemSkinsProvider* skins, state::EventMachine& events);
  ~RentInventorySkinButtons();
  // Call it after the view's Initialize; the view is then kept up to date through the provider's
  // events.
  void Bind(RentInventoryItemView& view);
  // Asked before there are views, as the grid's cell height depends on it.
  bool NeedsRoom() const;

 private:
  void Update(RentInventoryItemView& view) const;
  void Refresh(state::ItemObject* item);
  void OnSkinsClicked(state::ItemObject& item);

  skins::ItemSkinsProvider* _skins;
  state::EventMachine& _events;
  // Refs, so a view that has gone with its window is noticed and not updated.
  std::unordered_map<const state::ItemObject*, engine::Ref<RentInventoryItemView>> _views;
};

// The common part of all categories. It keeps references to the links and the category, so both
// must live longer than it does.
class RentInventoryCategoryPresenter : public engine::Tracked {
 public:
  RentInventoryCategoryPresenter(const RentInventoryLinks& links,
                                 const RentInventoryCategoryConfig& category);
  virtual ~RentInventoryCategoryPresenter() = default;

  engine::Event<RentInventoryType> OnBuyButtonClicked;
  // Sent when a vehicle has arrived, when a weapon is brought out or rented, and as soon as a pet
  // is pressed.
  engine::Event<> OnItemReceived;

  engine::Node& Create(engine::Node& parent);
  void Populate();
  const RentInventoryCategoryConfig& Category() const { return _category; }
  // Null until Create has run.
  engine::Node* View() const { return _view.Get(); }

 protected:
  // Decides for both lists, the owned and the lent.
  virtual bool IsOfKind(const state::ItemObject& item) const = 0;
  virtual void OnClickedMyItem(RentInventoryItemView& view) = 0;
  // Empty by default, which is enough for pets, as they have no lent part.
  virtual void OnClickedRentItem(RentInventoryItemView&) {}
  // Runs last for a view, when its item and skin button are set, and not for lent things.
  virtual void Prepare(RentInventoryItemView&) {}  // one of his own
  std::string RentPlacement(const state::ItemObject& item) const;

  const RentInventoryLinks& Links;

 private:
  using Items = std::vector<state::ItemObject*>;
  Items GetMyItems() const;
  void AddRentItems(const RentInventoryCategoryConfig& category, const Items& mine, Items& items) const;
  void Fill(const char* part, Items items,
            void (RentInventoryCategoryPresenter::*onClicked)(RentInventoryItemView&), bool areHis);

  const RentInventoryCategoryConfig& _category;
  engine::Ref<engine::Node> _view;
  // Made in Create, and left null for pets.
  std::unique_ptr<RentInventorySkinButtons> _skinButtons;
};

class RentInventoryVehiclesCategoryPresenter : public RentInventoryCategoryPresenter {
 public:
  using RentInventoryCategoryPresenter::RentInventoryCategoryPresenter;

 protected:
  bool IsOfKind(const state::ItemObject& item) const override;
  void OnClickedMyItem(RentInventoryItemView& view) override;
  void OnClickedRentItem(RentInventoryItemView& view) override;
  void Prepare(RentInventoryItemView& view) override;

 private:
  // Static, with its own copy of the links, because it waits for the vehicle and may go on after
  // the presenter. Test self before use.
  static engine::Task<> Call(engine::Ref<RentInventoryVehiclesCategoryPresenter> self,
                             RentInventoryLinks links, state::ItemObject* item, bool isRent);
};

// Unlike vehicles, weapons have no cooldown and need no room, so a press goes straight to the
// weapon or to the advert.
class RentInventoryWeaponsCategoryPresenter : public RentInventoryCategoryPresenter {
 public:
  using RentInventoryCategoryPresenter::RentInventoryCategoryPresenter;

 protected:
  bool IsOfKind(const state::ItemObject& item) const override;
  void OnClickedMyItem(RentInventoryItemView& view) override;
  void OnClickedRentItem(RentInventoryItemView& view) override;
};

// Pets can only be owned here, so there is no handler for lent ones.
class RentInventoryPetsCategoryPresenter : public RentInventoryCategoryPresenter {
 public:
  using RentInventoryCategoryPresenter::RentInventoryCategoryPresenter;

 protected:
  bool IsOfKind(const state::ItemObject& item) const override;
  void OnClickedMyItem(RentInventoryItemView& view) override;
  void Prepare(RentInventoryItemView& view) override;
};

}  // namespace shop
