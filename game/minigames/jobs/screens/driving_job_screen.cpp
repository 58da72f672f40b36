/*
 * Adds two offers to a job's display: repairing a broken vehicle and answering a call. The repair
 * banner follows the vehicle's state, and in some jobs also whether the player sits inside; a
 * click goes through the paycheck handler, which repairs the vehicle by callback. A call shows the
 * order card with two buttons, rings and starts a countdown that accepts by itself. The elements
 * must be built before PrepareElements or the events touch them, and Init must run before
 * OfferRepairs.
 */
#include "game/minigames/jobs/screens/driving_job_screen.h"

#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/ui/finger_rules.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/new_to_fingers.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/top_message.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"

namespace minigames {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::PaymentType;
using core::WordIDs;

// --- repairs ---

make::Element DrivingJobScreen::RepairBanner() {
  auto pay = make::Button("RepairJobVehicle", "", "confirm")
                 .OnClick(this, &DrivingJobScreen::OnRepairSimpleClicked)
                 .Do([this](engine::Node& button) {
                   // The label starts out empty; its reference is kept so that PrepareRepairPrices
                   // can write the current price on the button.
                   _repairSimplePrice = button.GetFirstBelow<engine::Label>(true);
                 });
  auto watch = pieces::WordButton("RepairJobVehicleForFree", WordIDs::free, "advert", "film")
                   .OnClick(this, &DrivingJobScreen::OnRepairDiscountClicked)
                   .Component<engine::PressedAtRest>()
                   .Keep(_repairDiscountButton);
  auto strip = make::Row(12).Across(engine::LayoutGroup::Align::Center);
  strip.With(pieces::Badge("driving/wrench", "danger", 72),
             pieces::Word(WordIDs::vehicle_repair, "heading").FontSize(34).OneLine(28),
             core::WithKey(pay, "Repair"), watch);
  return pieces::Plate("RepairOffer", "panel")
      .Pad({16, 12})
      .With(strip)
      .Hidden()
      .Component<core::KeepsMessagesLeft>()
      .Component<core::NewToFingers>()
      .Keep(_repair.node);
}

make::Element DrivingJobScreen::AtTheWheel(const std::vector<make::Element>& parts) {
  return core::ScreenPlan::kRepair(make::Column(0).Across(engine::LayoutGroup::Align::End)).Add(parts);
}

// Stores what OfferRepairs and the payment need later. The base's Init takes the game type from
// the state, so both always concern the same job.
void DrivingJobScreen::Init(scene::GamePlayHandler& game, VehicleJobState& state,
                            core::PaymentService repair) {
  JobScreen::Init(game, state.MiniGameType());
  _job = &state;
  _service = repair;
  _paycheck = game.PaycheckHandler;
  _playerHandler = game.PlayerHandler;
}

// Subscribes to what can show, change or hide the offer. The subscriptions share the list of the
// base class, so RemoveListeners ends them together with those of the job itself.
void DrivingJobScreen::OfferRepairs(bool onlyInside) {
  _repairsOnlyInside = onlyInside;
  _listening.Add(_paycheck->OnDiscountAvailabilityChangedEvent,
                 [this](bool available) { _repairDiscountButton->SetActive(available); });
  _listening.Add(_job->OnVehicleStateUpdatedEvent, this, &DrivingJobScreen::OnVehicleStateUpdated);
  if (!onlyInside) return;
  // The vehicle may have broken while the player was outside, when ShowRepairBanner held the offer
  // back. On entering, the known state is therefore handled again as if it had just arrived.
  _listening.Add(_playerHandler->OnPlayerVehicleEnterEvent, [this] {
    if (_job->IsPlayerInVehicle()) OnVehicleStateUpdated(_job->KnownVehicleState());
  });
  _listening.Add(_playerHandler->OnPlayerVehicleExitEvent, [this](auto) { HideRepairBanner(); });
}

void DrivingJobScreen::PrepareElements() {
  JobScreen::PrepareElements();
  _repair.HideAtOnce();
}

void DrivingJobScreen::OnVehicleStateUpdated(VehicleState vehicleState) {
  // Any state but Broken withdraws the offer, which is also how the banner goes away after a paid
  // repair.
  if (vehicleState != VehicleState::Broken) return HideRepairBanner();
  PrepareRepairPrices();
  ShowRepairBanner();
}

// The prices are kept, not only displayed, so that a click pays the amount that was fetched for
// this offer. They are fetched anew each time the vehicle is reported as broken.
void DrivingJobScreen::PrepareRepairPrices() {
  _repairPrices = _paycheck->GetVehicleRepairPrices(state::ItemRarity::None);
  _repairSimplePrice->SetText(core::Strings::FormatMoney(_repairPrices.SimplePrice));
  _repairDiscountButton->SetActive(_repairPrices.HasDiscount);
}

void DrivingJobScreen::ShowRepairBanner() {
  if (!_repairsOnlyInside || _job->IsPlayerInVehicle()) _repair.Show();
}

void DrivingJobScreen::OnRepairSimpleClicked() { Repair(_repairPrices.SimplePrice, PaymentType::Simple); }
void DrivingJobScreen::OnRepairDiscountClicked() {
  Repair(_repairPrices.DiscountPrice, PaymentType::Discount);
}

void DrivingJobScreen::Repair(int price, PaymentType type) {
  // IsShown turns false as soon as hiding begins, not when the fade ends, which is what makes this
  // check work.
  if (!_repair.IsShown()) return;  // a second tap while it fades would pay again
  // The job is captured as a reference that can be tested, since the payment may finish later; if
  // the job is gone by then, nothing is repaired.
  _paycheck->TryPayMoney(price, _service, type, [job = engine::Ref(_job)] {
    if (job) job->RepairVehicle();
  });
}

// --- calls ---

make::Element CallJobScreen::CallButtons() {
  auto reject = pieces::WordButton("RejectCall", WordIDs::call_reject, "danger");
  auto accept = pieces::WordButton("AcceptCall", WordIDs::call_accept, "confirm", "phone");
  // ShowCall fills this bar while the countdown runs, so the player sees how soon the call will
  // accept itself.
  accept.With(make::Bar("AutoAccept", "text").Edge(engine::Place::Bottom, 8, {20, 12}).Keep(_acceptProgress));
  const bool isNarrow = core::IsNarrowScreen();  // a thumb reaches half as far there
  auto answers = isNarrow ? make::Column(16) : make::Row(16);
  answers.With(core::WithKey(reject, "RejectCall").OnClick(this, &CallJobScreen::OnRejectClicked),
               core::WithKey(accept, "AcceptCall").OnClick(this, &CallJobScreen::OnAcceptClicked));
  if (isNarrow) answers.Width(272);
  return answers.Named("CallAnswers")
      .Pad({0, 24, 0, 0})  // not close below the way out
      .Hidden()
      .Component<core::KeepsMarkersOff>()
      .Component<core::NewToFingers>()
      .Component<engine::PressedAtRest>()
      .Keep(_buttons.node);
}

void CallJobScreen::PrepareElements() {
  DrivingJobScreen::PrepareElements();
  _buttons.HideAtOnce();
}

// Must run before the first ShowCall, which starts the ringing and hands the accept answer to the
// countdown.
void CallJobScreen::InitCalls(services::AdvertsProvider& adverts, Answers answers) {
  _advertsProvider = &adverts;
  _answers = std::move(answers);
  _ringing = AddSound("jobs/call");
}

// Neither the countdown nor the clicks hide the call themselves; that is left to HideCall.
void CallJobScreen::ShowCall(const std::string& title, const Order& drive, float expireTime) {
  FillCard(title, Describe(drive), drive);
  _card.Show();
  _buttons.Show();
  _ringing->PlayFeedbacks();
  // With an expireTime of 10 seconds the countdown lasts 10 * 0.8 = 8, so the call is accepted
  // before it would expire. It calls the answer directly, so no button click is reported for it.
  _autoAcceptTween = engine::TheTweens().Run(this, [this](float share) { _acceptProgress->SetValue(share); },
                                             {.duration = expireTime * kAutoAcceptShare,
                                              .ease = engine::ease::Linear,
                                              .onComplete = _answers.accept});
}

void CallJobScreen::HideCall() {
  _card.Hide();
  _buttons.Hide();
  _ringing->StopFeedbacks();
  // Without this the countdown would go on and accept a call that has already been answered or
  // withdrawn.
  _autoAcceptTween.Stop();
}

void CallJobScreen::OnAcceptClicked() {
  // The card is checked rather than the buttons because a failed order hides the card too, so a
  // late tap does not answer a call that is over.
  if (!_card.IsShown()) return;
  _eventMachine->FireButtonClick("btn_" + _answers.job + "_accept");
  _answers.accept();
}

void CallJobScreen::OnRejectClicked() {
  if (!_card.IsShown()) return;
  _eventMachine->FireButtonClick("btn_" + _answers.job + "_reject");
  // The rejection is carried out before the advert is requested, so it does not depend on whether
  // one is shown.
  _answers.reject();
  _advertsProvider->ShowInterstitial(services::AdvertsPlacements::CancelMiniOrder(_answers.job), nullptr,
                                     core::InterStyle::Gift);
}

}  // namespace minigames
