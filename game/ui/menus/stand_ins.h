#pragma once
// For tests and pictures of the menus: entries that offer fixed things and write down what is asked of them.

#include <set>
#include <string>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_service_data.h"
#include "game/pets/i_pet_commands.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/items.h"
#include "game/ui/menus/abstract_interaction_menu_ui.h"
#include "game/world/interactables/menu_entries.h"

namespace ui::stand_ins {

struct Entry : engine::Component {
  std::string asked;
  static core::IconSource Picture(const std::string& name) {
    return core::SpriteReference{"atlases/items", name};
  }
};

// Makes a thing with this entry and has the menu take it, as the HUD does when the player looks at it.
template <class T>
T& LookAt(AbstractInteractionMenuUi& menu, const std::function<void(T&)>& prepare = nullptr) {
  engine::Node& node = engine::Node::Create("StandIn");
  T& entry = node.AddComponent<T>();
  if (prepare) prepare(entry);
  if (menu.TrySetInteraction(node.AddComponent<world::InteractiveMenu>(menu.GetMenuType()))) menu.Show();
  return entry;
}

struct Lever : Entry, world::ISimpleInteraction, world::IHoldInteraction {
  bool mustBeHeld = false, isHeld = false;
  std::string GetButtonText() const override { return "Sleep"; }
  void Interact() override { asked += "use "; }
  bool IsHoldRequired() const override { return mustBeHeld; }
  float GetHoldProgress() const override { return 0; }
  void SetHolding(bool holding) override { isHeld = holding; }
};

struct Counter : Entry, world::IShopInteraction, world::IPropertyInteraction {
  std::string title = "Pistol";
  bool canBuy = true, hasDiscount = false;
  core::IconSource GetIcon() const override { return Picture("pistol"); }
  std::string GetTitle() const override { return title; }
  int GetCount() const override { return 12; }
  int GetPrice() const override { return 25400; }
  bool HasDiscount() const override { return hasDiscount; }
  bool ShowCount() const override { return true; }
  bool CanBuy() const override { return canBuy; }
  int GetDiscountPrice() const override { return 900; }
  void Buy() override { asked += "buy ", canBuy = false; }
  void BuyWithDiscount() override { asked += "discount "; }
  shop::ProductItemData* GetProduct() const override { return nullptr; }
  void ShowProduct() override { asked += "product "; }
  void ShowOverview() override { asked += "tour "; }
  std::string GetDescription() const override { return "Three rooms, a garage and a view of the sea."; }
};

struct FoodStall : Entry, world::IFoodShopInteraction {
  FoodStall() {
    const char* names[] = {"soda", "hot_dog", "burger"};
    for (size_t i = 0; i < 3; ++i) {
      packs[i].iconOverrideRef = Picture(names[i]).Reference;
      engine::ParseEnum(std::string("food_") + names[i], packs[i].titleOverride);
      packs[i].count = 10 + 15 * int(i);
      products[i].lots = {{&packs[i]}};
      items.push_back(&products[i]);
    }
  }
  state::PurchasableObject packs[3];
  shop::ProductItemData products[3];
  std::vector<shop::ProductItemData*> items;
  std::vector<shop::ProductItemData*> GetItems() const override { return items; }
  void Buy(shop::ProductItemData& product) override { asked += std::to_string(&product - products); }
};

struct Event : Entry, world::IEventActionInteraction {
  bool isActive = true;
  int seconds = 4000;
  std::string GetTitle() const override { return "Gift hunt"; }
  std::string GetText() const override {
    return "Collect as many gifts as you can before the time runs out.";
  }
  std::string GetRecord() const override { return "Best: 42"; }
  bool IsEventActive() const override { return isActive; }
  core::TimeSpan GetRefreshTime() const override { return core::TimeSpan::FromSeconds(seconds); }
  void Interact() override { asked += "start "; }
};

struct Job : Entry, world::IMiniGameInteraction {
  minigames::MiniGameRemoteData config{
      .levels = {
          {10, 1}, {20, 1.125f}, {30, 1.375f}, {50, 1.5f}, {80, 1.75f}, {120, 2}, {200, 2.5f}, {300, 3}}};
  int level = 3;
  bool isOffered = true;
  std::string GetTitle() const override { return "Taxi driver, level 3"; }
  bool IsOffered() const override { return isOffered; }
  void Interact() override { asked += "start "; }
  const minigames::MiniGameServiceData& GetData() const override {
    return *engine::TheContent().Find<minigames::MiniGameServiceData>("settings/jobs");
  }
  const minigames::MiniGameRemoteData& GetMiniGameConfig() const override { return config; }
  minigames::LevelModel GetCurrentLevel() const override { return {.Level = level}; }
  core::IconSource GetReward(int of) const override {
    return of == 4 ? Picture("marlin") : core::IconSource();
  }
  int GetCurrentLevelSumXp() const override { return 45; }
  float GetCurrentLevelProgress() const override { return 2.5f / 7; }
  core::IconSource GetIcon() const override { return Picture("taxi"); }
  core::IconSource GetMascotImage() const override {
    return core::SpriteReference{"atlases/hud", "mascot_taxi"};
  }
};

struct Board : Entry, world::IVacanciesInteraction {
  void ShowPoliceNavigation() override { asked += "police "; }
  void ShowAmbulanceNavigation() override { asked += "ambulance "; }
  void ShowTaxiNavigation() override { asked += "taxi "; }
  void ShowKitchenNavigation() override { asked += "kitchen "; }
  void ShowWardrobe() override { asked += "wardrobe "; }
};

struct Mastery : engine::Tracked, minigames::IMasteryLevels {
  minigames::LevelModel GetLevel(minigames::LevelType type) const override {
    return {.Level = int(type) + 1, .Xp = 15, .RequiredXp = 30, .Percent = 0.5f};
  }
};

struct Pet : engine::Tracked, pets::IPetCommands {
  Status status{.Type = pets::PetType::Dog,
                .CollectedMoney = 120,
                .CollectedTokens = 3,
                .FeedTokenCost = 2,
                .HealHp = 10};
  std::set<pets::PetAction> resting;
  std::string asked;
  Status GetStatus() const override { return status; }
  bool Perform(pets::PetAction action) override {
    return asked += engine::NameOf(action), CanPerform(action);
  }
  bool Ride() override { return asked += "Ride", true; }
  bool CanPerform(pets::PetAction action) const override { return !IsOnCooldown(action); }
  bool IsOnCooldown(pets::PetAction action) const override { return resting.contains(action); }
  float GetCooldownProgress(pets::PetAction action) const override { return IsOnCooldown(action) ? 0.4f : 0; }
};

}  // namespace ui::stand_ins
