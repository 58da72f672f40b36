/*
 * Shows one row for each weapon and a panel for the pack of the chosen one. The rows share a
 * single context, which brings them the inventory, the icons and the function that takes a click;
 * the panel gets its data pushed in by SetItem. Neither view decides anything about a purchase:
 * clicks go back to the page, which looks up the pack and starts the payment.
 */
#pragma once
// The two halves of the phone's ammunition page: a tile for each weapon, and the pack for the chosen one.

#include <functional>

#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/ui/widgets/uni_list_view.h"

namespace core {
class IconScope;
}  // namespace core
namespace weapons {
class IItemManager;
class IWeaponStatus;
}  // namespace weapons

namespace ui {

class AmmoItemView;

// All but the function are references, and a row keeps only a pointer to the whole, so the context
// and what it refers to must outlive the rows.
struct AmmoListItemContext {
  const weapons::IItemManager& ItemManager;
  const state::InventorySettings& InventorySettings;
  std::function<void(AmmoItemView&)> OnClickEvent;
  core::IconScope& Icons;
};

class AmmoItemView : public engine::Component,
                     public IListItemView<const state::WeaponObject*, const AmmoListItemContext*> {
 public:
  static engine::make::Element Look();
  void Init(const state::WeaponObject* weapon, const AmmoListItemContext* context) override;
  const state::WeaponObject* GetModel() const { return _model; }
  int GetAmmoCount() const;  // in the inventory and in the weapon
  void SetSelectedState() { _frame->SetActive(true); }
  void SetDeselectedState() { _frame->SetActive(false); }

  // A disabled row drops all its subscriptions, so whatever it must hear has to be subscribed
  // again in Follow.
  void OnEnabled() override { Follow(); }
  void OnDisabled() override { _listening.Clear(); }

 private:
  weapons::IWeaponStatus* GetWeapon() const;
  void Follow();
  void ShowAmount();

  engine::Ref<engine::Image> _icon;
  engine::Ref<engine::Label> _amount;
  engine::Ref<engine::Node> _frame;
  const state::WeaponObject* _model = nullptr;
  const AmmoListItemContext* _context = nullptr;
  weapons::IWeaponStatus* _weaponStatus = nullptr;
  core::Subscriptions _listening;
};

class AmmoDetailsView : public engine::Component {
 public:
  static engine::make::Element Look();
  // The callbacks carry no argument, so whoever sets them has to remember which weapon is on
  // display.
  void SetCallbacks(std::function<void()> onBuySimple, std::function<void()> onBuyRewarded);
  void SetItem(const state::WeaponObject& weapon, const state::PurchasableObject& pack,
               bool isRewardAvailable, core::IconScope& icons);
  void SetRewardedAvailable(bool available);

 private:
  engine::Ref<engine::Label> _title, _amount;
  engine::Ref<engine::Image> _image;
  engine::Ref<engine::Button> _buySimple, _buyRewarded;
};

}  // namespace ui
