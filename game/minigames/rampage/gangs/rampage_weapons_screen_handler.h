#pragma once
// Offers the next kind of weapon that the player lacks whenever a gang fight begins.

#include <map>
#include <vector>

#include "game/core/assets/icon_scope.h"
#include "game/core/base/enums.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/screens/windows/base_screen_data.h"
#include "game/core/screens/windows/screen_presenters.h"
#include "game/minigames/rampage/gangs/rampage_weapons_view.h"
#include "game/minigames/rampage/rampage_settings.h"

namespace scene {
class PaycheckHandler;
}
namespace shop {
class RentProvider;
class UniteSpecialItem;
}  // namespace shop
namespace state {
class InventoryMapperProvider;
}

namespace minigames {

class RampageHandler;

struct RampageWeaponsScreenData : core::BaseScreenData {
  const shop::ProductItemData* SoftWeapon = nullptr;
  state::WeaponObject* RewardWeapon = nullptr;
  bool IsWeaponsEmpty = true;
  void SetData(const std::string& placement, const shop::ProductItemData* soft, state::WeaponObject* reward);
};

class RampageWeaponsScreenHandler : public engine::Tracked {
 public:
  static constexpr const char* PlacementId = "gameplay_autoshow";

  struct Links {
    RampageHandler& rampage;
    const RampageWeaponsScreenSettings& settings;
    scene::PaycheckHandler& paycheck;
    state::EventMachine& events;
    state::InventoryMachine& inventory;
    const state::InventoryMapperProvider& mapper;
    shop::ShopProvider& shop;
    shop::RentProvider& rent;
    state::CountersProvider& counters;
    std::vector<state::ItemObject*> rentItems;
  };
  explicit RampageWeaponsScreenHandler(Links links);
  void Init();
  void AddListeners();
  void RemoveListeners();
  bool IsOpened() const { return _presenter.IsOpened(); }

  core::WeaponCategory GetMissingCategory() const;
  const shop::ProductItemData* GetRandomWeapon(core::WeaponCategory category) const;
  state::WeaponObject* GetRentWeapon(core::WeaponCategory category, const shop::ProductItemData* soft) const;

 private:
  class Presenter
      : public core::BasePrefabScreenPresenter<RampageWeaponsScreenView, RampageWeaponsScreenData> {
   public:
    explicit Presenter(RampageWeaponsScreenHandler& handler);

   protected:
    void Initialize() override { _handler.Fill(); }
    void Release() override { _handler._icons.Dispose(); }

   private:
    RampageWeaponsScreenHandler& _handler;
  };

  static state::WeaponObject* WeaponOf(const shop::ProductItemData& product);
  void OnTitleHided();
  void Fill();
  void FillPacks();
  void ShowPacks(bool shown);
  void OnPackClick(shop::UniteSpecialItem& tile);
  void Buy();
  void Rent();
  void OnProductPurchased(const shop::ProductItemData& product);

  const Links _links;
  Presenter _presenter;
  core::IconScope _icons{"RampageWeapons"};
  core::Subscriptions _listening;
  std::map<core::WeaponCategory, std::vector<const shop::ProductItemData*>> _weaponsProducts;
  std::map<core::WeaponCategory, std::vector<state::WeaponObject*>> _rentWeapons;
};

}  // namespace minigames
