/*
 * Lists the owned weapons that take ammunition and sells the pack of the selected one.
 * CreateContent builds the rows and selects the first that has a pack; later clicks take the same
 * way through OnItemClicked, which stores the row in _selectedItem. Both purchase callbacks and
 * the discount event start from that stored row. Bind has to come before CreateContent, which uses
 * the phone's list and the details panel.
 */
#include "game/ui/phone/app_ammo.h"

#include "engine/feedback/feedback.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/ui/phone/phone_screen.h"

namespace ui {

// The context refers to _icons, which is declared before it and is therefore already built. Its
// function captures this, so the page must outlive the rows.
AppAmmo::AppAmmo(const weapons::IItemManager& itemManager, scene::PaycheckHandler& paycheckHandler,
                 const state::InventorySettings& inventory, const state::InventoryMapperProvider& mapper)
    : _inventory(inventory),
      _paycheckHandler(paycheckHandler),
      _mapper(mapper),
      _context{itemManager, inventory, [this](AmmoItemView& row) { OnItemClicked(row); }, _icons} {}

void AppAmmo::Bind(PhoneScreen& phone) {
  _phone = phone;
  _details = phone.weaponsAmmoDetails;
  _details->SetCallbacks([this] { OnBuySimple(); }, [this] { OnBuyRewarded(); });
}

// Only the discount event is handled here: the two purchase callbacks are set in Bind and stay
// after RemoveListeners.
void AppAmmo::AddListeners() {
  _listening.Add(_paycheckHandler.OnDiscountAvailabilityChangedEvent, this,
                 &AppAmmo::UpdateDiscountAvailability);
}

void AppAmmo::CreateContent() {
  _items.clear();
  _icons.Dispose();
  _icons.MarkOpened();
  UniListView& list = *_phone->weaponsAmmoList;
  list.Init(GetWeaponsWithAmmo(), &_context);
  for (AmmoItemView* row : list.GetList<AmmoItemView>()) {
    // A weapon without a pack keeps its row in the list, but hidden and outside _items. With three
    // weapons of which the second has no pack, the list has three rows, _items has two, and the
    // first is selected.
    row->GetNode().SetActive(PackOf(row));
    if (PackOf(row)) _items.push_back(row);
  }
  if (!_items.empty()) OnItemClicked(*_items.front());
}

std::vector<const state::WeaponObject*> AppAmmo::GetWeaponsWithAmmo() const {
  std::vector<const state::WeaponObject*> weapons;
  for (const state::ItemObject* item : _inventory.allItems) {
    // The cast gives null for an item that is no weapon, and the condition below tests that first.
    auto* weapon = dynamic_cast<const state::WeaponObject*>(item);
    if (weapon && weapon->ammunitionType && _inventory.inventory->HasPersistentItem(item))
      weapons.push_back(weapon);
  }
  return weapons;
}

// The pack is looked up from the row's weapon at each call, so no pointer to it is kept between
// clicks.
const state::PurchasableObject* AppAmmo::PackOf(const AmmoItemView* row) const {
  return row ? _mapper.GetAmmoPurchasableObjectByItemObject(row->GetModel()) : nullptr;
}

void AppAmmo::OnItemClicked(AmmoItemView& row) {
  const state::PurchasableObject* pack = PackOf(&row);
  if (!pack) return;
  // The clicked row is usually among these, so its frame must be switched on after the loop, not
  // before.
  for (auto& other : _items) other->SetDeselectedState();
  row.SetSelectedState();
  _details->GetNode().SetActive(true);
  _details->SetItem(*row.GetModel(), *pack, _paycheckHandler.IsDiscountAvailable(), _icons);
  _selectedItem = row;
  _phone->clickFeedbacks->PlayFeedbacks();
}

void AppAmmo::UpdateDiscountAvailability(bool available) {
  const state::PurchasableObject* pack = PackOf(_selectedItem.Get());
  // Both conditions must hold: an available discount still gives false for a pack that has none.
  // Before the first selection there is no pack and the event passes without effect.
  if (pack && _details) _details->SetRewardedAvailable(available && pack->HasDiscount());
}

void AppAmmo::OnBuySimple() {
  const state::PurchasableObject* pack = PackOf(_selectedItem.Get());
  if (!pack) return;
  pack->PayWithTokens() ? _paycheckHandler.TryPurchaseWithTokens(*pack)
                        : _paycheckHandler.TryPurchaseSimple(*pack);
}

void AppAmmo::OnBuyRewarded() {
  const state::PurchasableObject* pack = PackOf(_selectedItem.Get());
  if (!pack) return;
  // The second button means two things: a pack priced in tokens is given for an advert, any other
  // is sold at a discount.
  pack->PayWithTokens() ? _paycheckHandler.TryPurchaseFreeForAd(*pack)
                        : _paycheckHandler.TryPurchaseWithDiscount(*pack);
}

}  // namespace ui
