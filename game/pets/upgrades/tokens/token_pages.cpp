/*
 * Runs three windows around tokens: the question before a step is bought, the instructions for one
 * way to earn, and the shop of token packs. Each presenter holds its open view and reports the
 * player's choices as events, so the owner decides what follows. The packs window also listens to
 * the shop, to refresh its warning and show what was bought.
 */
#include "game/pets/upgrades/tokens/token_pages.h"

#include <algorithm>

#include "engine/ui/ui_tweens.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/word_ids.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/window/pages/unite_specials_presenter.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/ui/toasts/got_this.h"

namespace pets {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Ln;
using core::PriceButtonView;
using core::WordIDs;
using core::YesNoDialog;
using engine::Node;
using engine::Place;

// --- the question ------------------------------------------------------------------------------------------

void ConfirmationScreenPresenter::Show(const VariantEntry& entry, int step,
                                       std::function<void()> onConfirmed) {
  // A new question replaces an open one, so an answer cannot belong to an earlier step.
  Close();
  // The step must be a valid index into the variant's steps; it is not checked here.
  const StepData data = entry.GetSteps()[size_t(step)];
  const ProgressionVariant& variant = *entry.Variant;
  _view = YesNoDialog::Ask(
      {.title = Ln::Get(entry.Unlocked ? WordIDs::title_query_upgrade : WordIDs::title_query_unlock),
       .text = Ln::Get(variant.Name) + ": " + Ln::Get(data.Name),
       .yes = Ln::Get(entry.Unlocked ? WordIDs::title_upgrade : WordIDs::button_unlock),
       .price = PriceButtonView::Text(data.UnlockPrice, PriceButtonView::Currency::Tokens),
       .picture = data.Icon,
       .onYes =
           [self = engine::Ref(this), &variant, step, onConfirmed] {
             // The presenter may be gone by the time he answers, hence the check. The purchase in
             // onConfirmed goes ahead either way.
             if (self) self->OnAcceptedEvent(variant, step);
             onConfirmed();
           },
       .onNo =
           [self = engine::Ref(this), &variant, step] {
             if (self) self->OnCanceledEvent(variant, step);
           }});
  OnOpenedEvent(variant, step);
}

void ConfirmationScreenPresenter::Close() {
  if (_view) _view->GetNode().Destroy();
  _view.Clear();
}

// --- how to earn -------------------------------------------------------------------------------------------

void InstructionsScreenPresenter::Show(EarningType type) {
  // Unlike the question above, an open window stays and the new request is dropped.
  if (_view) return;
  auto found = std::ranges::find(_data.HubActivities, type, &EarningData::activity);
  // An activity without an entry in HubActivities has no text to show, so nothing opens.
  if (found == _data.HubActivities.end()) return;
  _view = YesNoDialog::Ask({.title = Ln::Get(found->name),
                            .text = Ln::Get(found->instructions),
                            .yes = Ln::Get(WordIDs::upgrades_show_way),
                            .no = Ln::Get(WordIDs::button_later),
                            .picture = found->icon,
                            .onYes = [self = engine::Ref(this), type] {
                              if (self) self->OnContinueEvent(type);
                            }});
}

void InstructionsScreenPresenter::Hide() {
  if (_view) _view->GetNode().Destroy();
  _view.Clear();
}

// --- packs of tokens ---------------------------------------------------------------------------------------

static int AmountOf(const shop::ProductItemData& product) {
  int amount = 0;
  // A lot without a main item adds nothing: lots of 50 and none make 50.
  for (const shop::ProductLotData& lot : product.lots) amount += lot.mainItem ? lot.mainItem->count : 0;
  return amount;
}

PurchaseScreenPresenter::PurchaseScreenPresenter(ProgressionProvider& provider) : _provider(provider) {
  // Subscribed for the presenter's whole life, so the handler has to check for itself whether the
  // window is open.
  _listening.Add(provider.GetShopProvider().OnAfterProductAcceptedEvent, this,
                 &PurchaseScreenPresenter::OnProductAccepted);
}
PurchaseScreenPresenter::~PurchaseScreenPresenter() { Hide(); }

void PurchaseScreenPresenter::Show(const PurchaseData& data) {
  if (_view) return;
  // Kept as a copy, because the warning and the closing event need it long after this call.
  _purchaseData = data;
  engine::Ref<engine::Button> close;
  engine::Ref<Node> list, window;
  auto warning = pieces::Plate("Warning", "name tag")
                     .Pad({24, 12})
                     .Keep(_warning)
                     .With(pieces::Word(WordIDs::shop_not_enough_tokens, "card title").Tint("panel"));
  auto earn = core::WithKey(pieces::WordButton("EarnTokens", WordIDs::upgrades_earn_more, "normal", "token"),
                            "AcceptCall");
  // One above the other windows, so that it covers the screen it was opened from.
  _view = make::Screen("TokenPacks", core::CanvasOrder::kWindows + 1)
              .With(make::Shade(), pieces::Window("Window", WordIDs::shop_tokens, 1040, close)
                                       .Keep(window)
                                       .With(warning, make::Row(24).Named("Packs").Keep(list),
                                             earn.OnClick(this,
                                                          [this] {
                                                            // This way out does not fire OnClosedEvent; the
                                                            // owner hears OnHowToEarnClickEvent instead.
                                                            Hide();
                                                            OnHowToEarnClickEvent();
                                                          })))
              .Build();
  close->GetNode().AddComponent<core::PressedByKey>("Menu");
  close->OnClick.Add(this, [this] {
    // Must come before Hide, which resets _purchaseData to its defaults.
    OnClosedEvent(_purchaseData);
    Hide();
  });
  const core::ProviderContainer& services = *core::ProviderContainer::Instance;
  // Made only after Build, which has filled list with the row that the packs go into.
  _packs = std::make_unique<shop::UniteCurrencyPagePresenter>(
      shop::ShopWindowLinks{_provider.GetShopProvider(), *services.PlayerProvider, *services.PreviewProvider,
                            _provider.GetInventoryMachine(), *services.EventMachine, *services.TimerProvider,
                            _provider.GetCountersProvider(), *services.SessionTimerProvider,
                            *services.SaveMachine->GiftsStorage},
      *list, _provider.GetData().TokensProductsData);
  _packs->OnClickEvent.Add(this, &PurchaseScreenPresenter::Buy);
  _packs->Populate();
  UpdateWarning();
  engine::ShowElement(*window);
  OnOpenedEvent(_purchaseData);
}

void PurchaseScreenPresenter::Buy(const shop::ProductItemData& product) {
  // Only a low balance is answered here. A successful purchase comes back through
  // OnProductAccepted.
  if (_provider.GetShopProvider().PurchaseProductByCurrency(product) == shop::PurchaseResponse::BalanceIsLow)
    core::ProviderContainer::Instance->EventMachine->FireFailNotify(WordIDs::shop_not_enough_money);
}

void PurchaseScreenPresenter::UpdateWarning() {
  // With a price of 120 and 20 tokens the warning shows. A pack of 50 makes 70 and it stays; a
  // second one makes 120 and it goes.
  _warning->SetActive(_purchaseData.ShowWarning &&
                      _provider.GetInventoryMachine().GetTokenAmount() < _purchaseData.Price);
}

void PurchaseScreenPresenter::Hide() {
  if (!_view) return;
  // The packs go first, since they work on the list inside the view that is destroyed next.
  _packs.reset();
  _view->Destroy();
  _view.Clear();
  _purchaseData = {};
}

void PurchaseScreenPresenter::OnProductAccepted(const shop::ProductItemData& product) {
  const auto* packs = _provider.GetData().TokensProductsData;
  // The shop reports every accepted product, also those bought elsewhere. Products are compared by
  // address, so only the very objects listed in TokensProductsData count.
  if (!_view || !packs || std::ranges::find(packs->products, &product) == packs->products.end()) return;
  UpdateWarning();
  ui::GotThis::Show({.gifts = {{.sprite = "token",
                                .amount = "+" + core::Number(AmountOf(product)),
                                .name = product.offer->Title()}}});
}

}  // namespace pets
