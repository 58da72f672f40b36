/*
 * Shows a weapon's ammunition in two ways: as a list item with a running count, and as a panel
 * that sells a pack of it. Each Look builds the nodes and links them to the view by name, so the
 * names given and the names searched for have to match. AmmoItemView gets its weapon and context
 * in Init; Follow then listens to the inventory and the weapon, and ShowAmount writes the sum.
 * AmmoDetailsView is refilled by SetItem, while SetCallbacks adds the handlers of its two buttons.
 */
#include "game/ui/phone/ammo_views.h"

#include "game/core/assets/icon_scope.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/weapons/kit/i_weapon_status.h"
#include "game/weapons/kit/item_manager.h"

namespace ui {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Node;
using engine::Place;

make::Element AmmoItemView::Look() {
  auto frame = make::Picture("Frame", 0, 0).Fill().Hidden().Do([](Node& node) {
    auto& image = node.Require<engine::Image>();
    // The picture itself is transparent and only its border is seen, so it can lie over the whole
    // card.
    image.color.a = 0;
    image.radius = 24;
    image.border = 5;
    image.borderColor = engine::Color::Hex(0xFFC531);
  });
  return make::Button("Weapon", "", "card")
      .With(make::Picture("Picture", 0, 0).Fill({12, 8, 12, 44}),
            make::Text("", "message")
                .Named("Amount")
                .Align(Place::Center)
                .OneLine(24)
                .Edge(Place::Bottom, 40, {8, 0, 8, 6}),
            frame)
      .Do([](Node& node) {
        auto& view = node.AddComponent<AmmoItemView>();
        view._icon = node.Find("Picture")->Require<engine::Image>();
        view._amount = node.Find("Amount")->Require<engine::Label>();
        view._frame = node.Find("Frame");
      });
}

void AmmoItemView::Init(const state::WeaponObject* weapon, const AmmoListItemContext* context) {
  _model = weapon;
  _context = context;
  // GetWeapon reads _model and _context, so it comes after both.
  _weaponStatus = GetWeapon();
  // Keeps what follows the last slash: "a/b/pistol" gives "Ammo pistol". Without a slash rfind
  // returns npos, npos + 1 wraps round to 0, and the whole key stays.
  GetNode().name = "Ammo " + weapon->Key().substr(weapon->Key().rfind('/') + 1);
  context->Icons.Bind(_icon, weapon->Icon());
  _amount->GetNode().SetActive(weapon->ammunitionType);
  GetNode().Require<engine::Button>().OnClick.Add(this, [this] { _context->OnClickEvent(*this); });
  if (IsActive()) Follow();
}

weapons::IWeaponStatus* AmmoItemView::GetWeapon() const {
  const auto& statuses = _context->ItemManager.GetWeaponsStatuses();
  auto found = std::ranges::find(statuses, _model->id, &weapons::IWeaponStatus::GetId);
  // Null is a normal answer, for a weapon the item manager has no status for; GetAmmoCount and
  // Follow both allow for it.
  return found == statuses.end() ? nullptr : *found;
}

// The stock plus what the weapon itself holds: 90 in the inventory and 12 in the status make 102.
int AmmoItemView::GetAmmoCount() const {
  return _context->InventorySettings.GetItemAmount(_model->ammunitionType) +
         (_weaponStatus ? _weaponStatus->GetAmmoCount() : 0);
}

void AmmoItemView::Follow() {
  // Before Init there is nothing to follow yet.
  if (!_context) return;
  // The trailing pack takes whatever else an event passes, so one handler serves all three.
  auto onSlot = [this](state::InventorySlot& slot, auto...) {
    if (slot.Item == _model->ammunitionType) ShowAmount();
  };
  state::InventoryObject& inventory = *_context->InventorySettings.inventory;
  // Clearing first keeps a repeated call from listening twice, and the ShowAmount at the end picks
  // up what changed before the listening began.
  _listening.Clear();
  _listening.Add(inventory.OnChanged, onSlot);
  _listening.Add(inventory.OnCreated, onSlot);
  _listening.Add(inventory.OnRemoved, onSlot);
  if (_weaponStatus) _listening.Add(_weaponStatus->OnAmmoChangedEvent, [this](int) { ShowAmount(); });
  ShowAmount();
}

void AmmoItemView::ShowAmount() { _amount->SetText(core::Number(GetAmmoCount())); }

make::Element AmmoDetailsView::Look() {
  auto words = make::Column(0).Grow().With(make::Text("", "card title").Named("Title").OneLine(18),
                                           make::Text("", "number").Named("Pack").Tint("accent"));
  return make::Panel("Details", "well")
      .Pad(12)
      .Gap(8)
      .With(
          make::Row().With(make::Picture("Picture", 120, 88), words),
          make::Row(8).With(core::WithKey(pieces::PriceButton("BuyAmmo"), "AcceptCall").MinSize(0, 0).Grow(),
                            make::Button("BuyAmmoRewarded", "", "advert", "film").Grow()))
      .Do([](Node& node) {
        auto& view = node.AddComponent<AmmoDetailsView>();
        view._title = node.FindBelow("Title")->Require<engine::Label>();
        view._amount = node.FindBelow("Pack")->Require<engine::Label>();
        view._image = node.FindBelow("Picture")->Require<engine::Image>();
        view._buySimple = node.FindBelow("BuyAmmo")->Require<engine::Button>();
        view._buyRewarded = node.FindBelow("BuyAmmoRewarded")->Require<engine::Button>();
      });
}

void AmmoDetailsView::SetCallbacks(std::function<void()> onBuySimple, std::function<void()> onBuyRewarded) {
  _buySimple->GetNode().Require<core::PriceButtonView>().OnBuyEvent.Add(this, std::move(onBuySimple));
  _buyRewarded->OnClick.Add(this, std::move(onBuyRewarded));
}

void AmmoDetailsView::SetItem(const state::WeaponObject& weapon, const state::PurchasableObject& pack,
                              bool isRewardAvailable, core::IconScope& icons) {
  _title->SetText(weapon.GetNameTranslation());
  icons.Bind(_image, weapon.Icon());
  _amount->SetText("x" + core::Number(pack.Count()));
  auto& priceSimple = _buySimple->GetNode().Require<core::PriceButtonView>();
  // The currency decides both buttons: a token pack shows its token price beside a rewarded button
  // that reads as free, any other pack its price beside the discounted one.
  if (pack.PayWithTokens()) {
    priceSimple.SetPrice(pack.TokenPrice(), core::PriceButtonView::Currency::Tokens);
    _buyRewarded->label->SetText(core::Ln::Get(core::WordIDs::free));
  } else {
    priceSimple.SetPrice(pack.Price());
    _buyRewarded->label->SetText(core::Strings::FormatMoney(pack.DiscountPrice()));
  }
  // An available reward is not enough: a pack without a discount hides the button too, even one
  // paid with tokens.
  SetRewardedAvailable(isRewardAvailable && pack.HasDiscount());
}

void AmmoDetailsView::SetRewardedAvailable(bool available) { _buyRewarded->GetNode().SetActive(available); }

}  // namespace ui
