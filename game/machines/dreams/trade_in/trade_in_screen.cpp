/*
 * Runs the trade-in screen: a shelf of cards, one selected offer and a yes/no question before the
 * sale. Refresh is the centre of it, called on provider and inventory changes, on a timer and
 * after the player's own actions; it closes the screen, withdraws a stale question or updates the
 * shelf. A sale goes from RequestSale through Ask to Confirm, which hands over the very quote that
 * was displayed. While the sale is being submitted, Refresh does nothing.
 */
#include "game/machines/dreams/trade_in/trade_in_screen.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/assets/play_sound.h"
#include "game/core/screens/pieces/item_card_view.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/machines/dreams/busy.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/machines/dreams/inspection/inspection_session.h"
#include "game/machines/dreams/podium/dream_podium_view.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace machines {

using core::Ln;
using core::Strings;
using core::WordIDs;
using Stage = DreamMachineStage;

constexpr const char* kScreen = DreamMachineAnalytics::TradeScreen;
constexpr float kRefreshInterval = 0.5f;  // seconds

DreamMachineTradeInScreen::DreamMachineTradeInScreen(DreamMachineProvider& provider,
                                                     state::InventoryMachine& inventory,
                                                     const shop::ShopProvider& shop,
                                                     const DreamMachineTradeInCatalog& catalog,
                                                     DreamMachineTradeInSale& sale,
                                                     std::unique_ptr<DreamMachineInspectionSession> session)
    : DreamMachineScreen(provider.Settings().tradeInTemplate, std::move(session)),
      _provider(provider),
      _inventory(inventory),
      _shop(shop),
      _catalog(catalog),
      _sale(sale) {}

bool DreamMachineTradeInScreen::CanShow() const {
  const auto progress = _catalog.TryGetProgress();
  return progress && progress->Missing > 0;
}

void DreamMachineTradeInScreen::Initialize() {
  const DreamMachineCycle dream = _provider.GetState().ActiveCycle;
  const DreamMachineVehicleEntry* entry = _provider.TryGetDream(dream.VehicleItemId);
  // Refresh closes the screen when the active cycle is no longer this one, so offers are not
  // carried over to another dream.
  _cycle = dream.Id;
  Podium->SetInspection(true);
  Session->SetBounds(Podium->ModelBounds(), Podium->ModelParts(), entry ? entry->vehicle : nullptr);
  Listening.Add(View->actButton->OnBuyEvent, this, &DreamMachineTradeInScreen::RequestSale);
  Listening.Add(_provider.OnChangedEvent, [this](auto&&...) { Refresh(); });
  ListenToInventory(_inventory, [this] { Refresh(); });
  View->retryButton->GetNode().SetActive(false);
  Refresh();
  _provider.Analytics.Screen(Stage::Open, kScreen);
  // Comes after Refresh, which fills the cards that are counted here.
  _provider.Analytics.Screen(Stage::TradeOpen, kScreen, -1, {}, {}, {}, int(_cards.size()));
}

void DreamMachineTradeInScreen::Release() {
  _shown.reset();
  // Must come before the selection is reset below, as the report names the selected vehicle. An
  // empty reason means that no cancel is reported.
  if (!CloseReason.empty()) ReportCancel(CloseReason);
  _reported = -1;
  if (Podium) Podium->SetInspection(false);
  _cards.clear();
  _selected = {};
}

void DreamMachineTradeInScreen::Tick() {
  // Without a model on the podium there is nothing to show, and the screen closes.
  if (!Podium->modelAnchor || Podium->modelAnchor->ChildCount() == 0) return Close();
  // Unscaled time keeps the refresh going when game time is slowed or stopped. Polling also
  // notices a vehicle's changed availability, for which nothing is subscribed here.
  const float now = engine::TheClock().UnscaledTime();
  if (now < _nextRefresh) return;
  _nextRefresh = now + kRefreshInterval;
  Refresh();
}

void DreamMachineTradeInScreen::Refresh() {
  // The sale itself can change the provider and the inventory, and their events would get here in
  // the middle of it.
  if (!View || _submitting) return;
  const auto progress = _catalog.TryGetProgress();
  if (!progress || progress->Missing == 0 || _provider.GetState().ActiveCycle.Id != _cycle) {
    CloseReason.clear();  // there is nothing left to sell for
    return Close();
  }
  // Under an open question the shelf stays as it is. Only the shown terms are checked, and if they
  // no longer hold the question goes without a cancel report.
  if (Question) {
    if (_shown && _sale.Check(*_shown) != DreamMachineSaleIssue::None) CancelQuestion(nullptr);
    return;
  }
  const std::vector<DreamMachineTradeInEntry> offers = _catalog.GetEntries();
  // Cards are rebuilt only when the offers or their order differ; otherwise each timed refresh
  // would replace them and add new click listeners.
  if (!std::ranges::equal(offers, _cards, {}, {}, &Card::entry)) Rebuild(offers);
  // An empty selection gets no quote, which leads to the empty shelf text, the missing amount on
  // the button and no way to press it.
  const auto quote = _catalog.TryQuote(_selected);
  View->description->SetText(quote ? _selected.Vehicle->GetNameTranslation() : "");
  View->emptyShelf->SetText(quote ? "" : Ln::Get(WordIDs::dream_machine_trade_in_empty));
  View->actButton->SetText(
      quote ? Ln::Get(WordIDs::dream_machine_sell_for) + " " + Strings::FormatMoney(quote->Valuation)
            : Ln::Get(WordIDs::dream_machine_missing) + ": " + Strings::FormatMoney(progress->Missing));
  View->actButton->button->SetInteractable(quote.has_value());
}

void DreamMachineTradeInScreen::Rebuild(const std::vector<DreamMachineTradeInEntry>& offers) {
  const state::ItemObject* before = _selected.Vehicle;
  View->ClearCards();
  _cards.clear();
  // The first offer is the fallback. If B was selected and A, B and C are still offered, the loop
  // returns to B; if B is gone, A stays selected.
  _selected = offers.empty() ? DreamMachineTradeInEntry() : offers.front();
  for (const DreamMachineTradeInEntry& offer : offers) {
    core::ItemCardView& card = View->AddCard(*offer.Vehicle, _shop.GetRarityColor(offer.Vehicle->rarity));
    if (const auto quote = _catalog.TryQuote(offer)) card.SetNote(Strings::FormatMoney(quote->Valuation));
    // The offer is captured by value, as the list it comes from is gone by the time of a click.
    Listening.Add(card.button->OnClick, [this, offer] { Select(offer); });
    _cards.push_back({offer, card});
    if (offer.Vehicle == before) _selected = offer;
  }
  // Waits until the loop has settled the selection, which may change with a later card.
  for (const Card& card : _cards) card.view->SetSelected(card.entry == _selected);
}

void DreamMachineTradeInScreen::Select(const DreamMachineTradeInEntry& entry) {
  // Only a change of vehicle is reported: clicking A, A, B, A gives three previews. Without a
  // quote nothing is reported and the last id stays.
  if (entry.Vehicle->id != _reported) {
    if (const auto quote = _catalog.TryQuote(entry)) {
      _reported = entry.Vehicle->id;
      _provider.Analytics.Screen(Stage::Preview, kScreen, _reported, {}, {}, quote->Valuation);
    }
  }
  _selected = entry;
  for (const Card& card : _cards) card.view->SetSelected(card.entry == _selected);
  Refresh();
}

// --- the question ----------------------------------------------------------------------------------------------------

void DreamMachineTradeInScreen::RequestSale() {
  if (Question) return;
  // Brings the selection up to date before asking. It may also close the screen, so View is tested
  // again afterwards.
  Refresh();
  if (!View) return;
  const auto quote = _catalog.TryQuote(_selected);
  if (quote && _sale.Check(*quote) == DreamMachineSaleIssue::None) Ask(*quote, false);
}

void DreamMachineTradeInScreen::Ask(const DreamMachineTradeInQuote& quote, bool again) {
  const DreamMachineVehicleEntry* dream =
      _provider.TryGetDream(_provider.GetState().ActiveCycle.VehicleItemId);
  if (!dream) return;
  // Kept so that Refresh can check the terms for as long as the question is open.
  _shown = quote;
  const std::string name = quote.Entry.Vehicle->GetNameTranslation();
  Question = core::YesNoDialog::Ask(
      {.title = Ln::Get(WordIDs::dream_machine_sell) + " " + name + "?",
       .text = name + " " + Ln::Get(WordIDs::dream_machine_ownership_warning) + "\n" +
               Ln::Get(WordIDs::dream_machine_to_dream) + " " + dream->vehicle->GetNameTranslation() + ": " +
               Strings::FormatMoney(quote.Credit),
       .yes = Ln::Get(again ? WordIDs::retry : WordIDs::dream_machine_sell),
       .no = Ln::Get(WordIDs::button_cancel),
       .picture = quote.Entry.Vehicle->Icon(),
       .onYes =
           [self = engine::Ref(*this), quote] {
             // The answer may come after the screen is gone, so the reference is tested first. The
             // quote is a copy, and a later selection cannot change what is sold.
             if (self) self->Confirm(quote);
           },
       .onNo =
           [self = engine::Ref(*this)] {
             // Tells a dialog left with the menu key from one that was declined by its button.
             if (self) self->CancelQuestion(core::PressedByKey::HasTaken("Menu") ? "back" : "confirm_cancel");
           }});
}

void DreamMachineTradeInScreen::Confirm(const DreamMachineTradeInQuote& quote) {
  // Cleared first, as Refresh would otherwise stop at the open question and leave the shelf
  // outdated.
  Question.Clear();
  bool isDone = false;
  {
    // The inner scope ends the busy state before the Refresh below, which would return at once
    // during it.
    const Busy busy(_submitting);
    isDone = _sale.Sell(quote) == DreamMachineOperationResult::Success;
  }
  // The sale failed though its terms still hold, for example because saving failed, so the same
  // quote is offered again with a retry button. If the terms have changed, the shelf is refreshed
  // instead.
  if (!isDone && _sale.Check(quote) == DreamMachineSaleIssue::None) return Ask(quote, true);
  if (isDone) core::PlaySound("interface/dream_sold");
  _shown.reset();
  Refresh();
}

void DreamMachineTradeInScreen::CancelQuestion(const char* reason) {
  // Has to precede Refresh, which does not touch the shelf while a question is open.
  DropQuestion();
  _shown.reset();
  if (reason) ReportCancel(reason);
  Refresh();
}

void DreamMachineTradeInScreen::ReportCancel(const std::string& reason) {
  _provider.Analytics.Screen(Stage::TradeCancel, kScreen, -1, reason,
                             _selected.Vehicle ? _selected.Vehicle->id : -1);
}

}  // namespace machines
