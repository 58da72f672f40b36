/*
 * Lets the player look through the vehicles that he doesn't own and make one his dream. A tap goes
 * through Preview and Load to the display, which answers in OnReady or OnFailed. Only a ready
 * candidate can be asked about, and a yes leads to Confirm. RefreshOwnership fills the screen at
 * first and runs again when the inventory changes, moving on to another vehicle if the candidate
 * has become his. All these steps share the candidate, its ready flag and the open question.
 */
#include "game/machines/dreams/choosing/catalog_screen.h"

#include <algorithm>

#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/screens/pieces/item_card_view.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/machines/dreams/choosing/dream_machine_selection.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/machines/dreams/inspection/inspection_session.h"
#include "game/machines/dreams/podium/dream_podium_view.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace machines {

using core::Ln;
using core::WordIDs;
using Stage = DreamMachineStage;

constexpr const char* kScreen = DreamMachineAnalytics::SelectionScreen;

DreamMachineCatalogScreen::DreamMachineCatalogScreen(DreamMachineProvider& provider,
                                                     state::InventoryMachine& inventory,
                                                     const shop::ShopProvider& shop,
                                                     DreamMachineSelection& selection,
                                                     std::unique_ptr<DreamMachineInspectionSession> session)
    : DreamMachineScreen(provider.Settings().catalogTemplate, std::move(session)),
      _provider(provider),
      _inventory(inventory),
      _shop(shop),
      _selection(selection),
      _display(provider) {}

bool DreamMachineCatalogScreen::CanShow() const { return _selection.CanBrowse(); }
bool DreamMachineCatalogScreen::Owns(Entry entry) const {
  return _inventory.HasPersistentItem(entry->vehicle);
}
// Without a candidate it gives -1, which the analytics replace with the vehicle of the active
// cycle.
int DreamMachineCatalogScreen::CandidateId() const { return _candidate ? _candidate->vehicle->id : -1; }

void DreamMachineCatalogScreen::Initialize() {
  Listening.Add(_display.OnReadyEvent, this, &DreamMachineCatalogScreen::OnReady);
  Listening.Add(_display.OnFailedEvent, this, &DreamMachineCatalogScreen::OnFailed);
  Listening.Add(View->actButton->OnBuyEvent, [this] { Ask(); });
  Listening.Add(View->retryButton->OnClick, this, &DreamMachineCatalogScreen::Load);
  ListenToInventory(_inventory, [this] { RefreshOwnership(); });
  for (const DreamMachineVehicleEntry& entry : _provider.Settings().vehicles) {
    // An entry without a vehicle, or one that the provider can't resolve, gets no card.
    if (!entry.vehicle || !_provider.TryGetDream(entry.vehicle->id)) continue;
    core::ItemCardView& card = View->AddCard(*entry.vehicle, _shop.GetRarityColor(entry.vehicle->rarity));
    card.SetNote(core::Strings::FormatMoney(entry.softPrice));
    // Keeps the address of the entry in the settings, and candidates are compared by address, so
    // that list must not move while the screen is open.
    Listening.Add(card.button->OnClick, [this, entry = &entry] { Preview(entry, true); });
    _cards.push_back({&entry, card});
  }
  RefreshOwnership();
  _provider.Analytics.Screen(Stage::Open, kScreen);
}

void DreamMachineCatalogScreen::Release() {
  // Must come before the candidate is cleared, since the report names it. Confirm empties the
  // reason, so a successful choice isn't told as a cancel.
  if (!CloseReason.empty())
    _provider.Analytics.Screen(Stage::SelectionCancel, kScreen, CandidateId(), CloseReason);
  _display.Dispose();
  if (Podium) Podium->SetPreview(false);
  _cards.clear();
  _candidate = _reported = nullptr;
  _isReady = _isTapped = false;
}

void DreamMachineCatalogScreen::Tick() {
  if (!_selection.CanBrowse()) Close();
}

void DreamMachineCatalogScreen::RefreshOwnership() {
  // The handler calls this on its own refreshes too, even while the screen is closed and has no
  // view.
  if (!View) return;
  if (!_selection.CanBrowse()) return Close();
  if (!_candidate || Owns(_candidate)) {
    CancelQuestion("interrupted");
    // Cancelling the question may have closed the screen.
    if (!View) return;
    _candidate = nullptr;
    _isReady = false;
    _display.Dispose();
    Podium->SetPreview(false);
    auto next = std::ranges::find_if(_cards, [&](const Card& card) { return !Owns(card.entry); });
    // He didn't tap this one, so its preview isn't reported.
    if (next != _cards.end()) Preview(next->entry, false);
  }
  RefreshCards();
  if (!_candidate) {
    View->description->SetText("");
    SetCandidate(Ln::Get(WordIDs::dream_machine_catalog_empty), false, false);
  }
}

void DreamMachineCatalogScreen::RefreshCards() {
  for (const Card& card : _cards) {
    card.view->GetNode().SetActive(!Owns(card.entry));
    card.view->SetSelected(card.entry == _candidate);
  }
}

void DreamMachineCatalogScreen::Preview(Entry entry, bool isTapped) {
  // While the question is open the candidate must stay, because the answer applies to whatever is
  // the candidate then.
  if (Question || Owns(entry)) return;
  _isTapped = isTapped;
  if (entry == _candidate) {
    // He taps the vehicle that the screen had picked itself. If it is still loading, OnReady makes
    // the report, as the tap is already noted.
    if (_isReady) ReportPreview();
    return;
  }
  _candidate = entry;
  _reported = nullptr;
  Load();
  RefreshCards();
}

// Also serves the retry button, so it starts over with the same candidate.
void DreamMachineCatalogScreen::Load() {
  if (!_candidate) return;
  _isReady = false;
  Podium->SetPreview(true);
  View->description->SetText(_candidate->vehicle->GetNameTranslation());
  // Set before Show, so that an answer given within that call would not be overwritten by the
  // loading text.
  SetCandidate(Ln::Get(WordIDs::title_loading), false, false);
  _display.Show(*_candidate, Podium->modelAnchor.Get());
}

void DreamMachineCatalogScreen::OnReady(const DreamMachineVehicleEntry& entry, const engine::Bounds& bounds) {
  // A late answer for a vehicle that he has since left is dropped.
  if (&entry != _candidate) return;
  _isReady = true;
  Podium->SetPreview(true, entry.vehicle->GetNameTranslation(), bounds);
  Session->SetBounds(bounds, _display.RendererBounds, entry.vehicle);
  SetCandidate(entry.vehicle->GetDescriptionTranslation(), true, false);
  ReportPreview();
}

void DreamMachineCatalogScreen::OnFailed(const DreamMachineVehicleEntry& entry) {
  if (&entry == _candidate) SetCandidate(Ln::Get(WordIDs::title_load_error), false, true);
}

void DreamMachineCatalogScreen::ReportPreview() {
  // Told once for each time a vehicle becomes the candidate: going from one to another and back
  // reports the first again, as Preview clears the mark.
  if (!_isTapped || _candidate == _reported) return;
  _reported = _candidate;
  _provider.Analytics.Screen(Stage::Preview, kScreen, CandidateId());
}

void DreamMachineCatalogScreen::SetCandidate(const std::string& message, bool canSelect, bool canRetry) {
  View->message->SetText(message);
  View->actButton->SetText(Ln::Get(WordIDs::dream_machine_select));
  View->actButton->button->SetEnabled(canSelect);
  View->retryButton->GetNode().SetActive(canRetry);
}

// --- the question ----------------------------------------------------------------------------------------------------

void DreamMachineCatalogScreen::Ask(bool again) {
  if (Question || !_isReady || !_candidate) return;
  // The price is fixed when the question opens and travels with the answer. If the entry's price
  // has changed by then, the selection refuses it.
  const int price = _candidate->softPrice;
  if (!_selection.CanConfirm(_candidate, price)) return;
  const state::ItemObject& vehicle = *_candidate->vehicle;
  Question = core::YesNoDialog::Ask(
      {.title = Ln::Get(WordIDs::dream_machine_select) + " " + vehicle.GetNameTranslation() + "?",
       .text = Ln::Get(WordIDs::map_dream_about),  // he pays nothing yet
       .yes = Ln::Get(again ? WordIDs::retry : WordIDs::dream_machine_select),
       .no = Ln::Get(WordIDs::button_cancel),
       .price = core::Strings::FormatMoney(price),
       .picture = vehicle.Icon(),
       .onYes =
           [self = engine::Ref(*this), price] {
             // The screen may be gone by the time he answers, so the reference is checked first.
             if (self) self->Confirm(price);
           },
       .onNo =
           [self = engine::Ref(*this)] {
             // The menu key and the cancel button both end here and are told apart only by the
             // reason.
             if (self) self->CancelQuestion(core::PressedByKey::HasTaken("Menu") ? "back" : "confirm_cancel");
           }});
  // Asking again after a failure is still the same attempt, so the opening isn't reported twice.
  if (again) return;
  _provider.Analytics.Screen(Stage::SelectionConfirmOpen, kScreen, CandidateId());
}

void DreamMachineCatalogScreen::Confirm(int price) {
  // Cleared first, because Ask does nothing while a question is held, and a failed attempt has to
  // ask again.
  Question.Clear();
  if (_selection.Confirm(_candidate, price) != DreamMachineOperationResult::Success) return Ask(true);
  CloseReason.clear();
  Close();
}

void DreamMachineCatalogScreen::CancelQuestion(const char* reason) {
  if (!Question) return;
  DropQuestion();
  _provider.Analytics.Screen(Stage::SelectionCancel, kScreen, CandidateId(), reason);
  // Browsing may have ended while the question was open.
  if (!_selection.CanBrowse()) Close();
}

}  // namespace machines
