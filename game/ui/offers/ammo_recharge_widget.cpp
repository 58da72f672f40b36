/*
 * Offers a refill of ammunition through a button and a dialog that is created at the first Init.
 * Init brings both up to date, OnCharge either fires the advert event at once or toggles the
 * dialog, and the dialog's two choices come out as the widget's own events. The dialog stands on a
 * node of its own, so the widget has to hide and destroy it along with itself.
 */
#include "game/ui/offers/ammo_recharge_widget.h"

#include <fmt/core.h>

#include "game/core/config/config_provider.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/offers/refill_button.h"
#include "game/ui/offers/service_ad_offer_screen.h"

namespace ui {

using core::ConfigProvider;
using core::WordIDs;

engine::make::Element AmmoRechargeWidget::Make(std::string name, float size) {
  return RefillButton(std::move(name), "ammo", size, engine::make::Text("", "hud small").Named("Count"),
                      "Reload", "R")
      .Do([](engine::Node& node) {
        engine::Label& count = node.Find("Count")->Require<engine::Label>();
        auto& widget = node.AddComponent<AmmoRechargeWidget>();
        widget._ammoCountText = count;
        node.Require<engine::Button>().OnClick.Add(&widget, &AmmoRechargeWidget::OnCharge);
      });
}

void AmmoRechargeWidget::Init(const state::PurchasableObject& pack, int price, bool isOwned,
                              state::EventMachine& eventMachine, bool isAdAvailable) {
  _ammoCountText->SetText(core::Strings::GetPositiveSignedCount(pack.count));
  if (!_reloadAdOfferScreen) {
    ServiceAdOfferScreen& dialog = ServiceAdOfferScreen::Create("AmmoOffer", "ammo");
    // The handler keeps a reference to the first call's event machine, so that one has to outlive
    // the dialog.
    dialog.OnShowDialog.Add(this, [&eventMachine] { eventMachine.FireWindowShow("ammo_recharge_confirm"); });
    dialog.OnAdOfferSelected.Add(this, [this] { OnAdChargeEvent(); });
    dialog.OnFreeOfferSelected.Add(this, [this] { OnFreeChargeEvent(); });
    _reloadAdOfferScreen = dialog;
  }
  // Only a weapon that is not owned, and only if the config says so, gets the extending words on
  // its advert line. With a count of 30 both lines end in x30.
  bool extends = !isOwned && ConfigProvider::Config->AmmoReloadWithExtend;
  auto offer = [&](WordIDs words) { return fmt::format("{} x{}", core::Ln::Get(words), pack.count); };
  _reloadAdOfferScreen->Init(price, offer(WordIDs::dialog_reload),
                             offer(extends ? WordIDs::dialog_reload_and_extend : WordIDs::dialog_reload));
  _reloadAdOfferScreen->SetAdAvailable(isAdAvailable);
  _isAdAvailable = isAdAvailable;
}

void AmmoRechargeWidget::OnCharge() {
  if (_isAdAvailable && !ConfigProvider::Config->AmmoReloadShowConfirm) return OnAdChargeEvent();
  // Before the first Init there is neither an advert nor a dialog, and a press does nothing.
  if (_reloadAdOfferScreen) _reloadAdOfferScreen->Toggle();
}

void AmmoRechargeWidget::OnEnabled() {
  if (_ammoCountText) _ammoCountText->GetNode().SetActive(!ConfigProvider::Config->AmmoReloadShowConfirm);
}

void AmmoRechargeWidget::OnDisabled() {
  if (_reloadAdOfferScreen) _reloadAdOfferScreen->GetNode().SetActive(false);
}

void AmmoRechargeWidget::OnDestroyed() {
  if (_reloadAdOfferScreen) _reloadAdOfferScreen->GetNode().Destroy();
}

}  // namespace ui
