/*
 * Passes events of the game from those who cause them to those who listen. Each Fire method raises
 * one channel with its arguments, so the sender needs to know none of the listeners. Four channels
 * come from the settings and are shared with whoever else holds those. The notify methods turn
 * word ids into text first, and the race methods also keep two flags; the others store nothing.
 */
#include "game/state/events/event_machine.h"

#include "engine/base/errors.h"
#include "engine/scene/node.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/state/events/event_payloads.h"
#include "game/state/events/events_settings.h"

namespace state {
namespace {

// Gives out the channel inside the settings itself, not a copy, so raising it also reaches
// listeners that were added through the settings. The settings therefore have to outlive the
// machine.
template <class... Args>
engine::Channel<Args...>& Shared(core::EventChannel<Args...>* channel) {
  // A missing channel stops the construction at once instead of failing at the first event.
  if (!channel) throw engine::ContentError("A channel of the events' settings is not set.");
  return channel->OnRaised;
}

}  // namespace

// If one of the four channels is missing, the exception leaves the constructor and no machine
// exists.
EventMachine::EventMachine(EventsSettings& settings)
    : OnFailNotify(Shared(settings.onFailNotifyEvent)),
      OnSuccessNotify(Shared(settings.onSuccessNotifyEvent)),
      OnMountainVisit(Shared(settings.onVisitMountain)),
      _onMapOpen(Shared(settings.onMapOpenEvent)) {}
EventMachine::~EventMachine() = default;

// The word is looked up when the event is fired, and listeners get finished text. They can't tell
// it from text passed in directly.
void EventMachine::FireFailNotify(core::WordIDs word) { OnFailNotify(core::Ln::Get(word)); }
void EventMachine::FireFailNotify(const std::string& text) { OnFailNotify(text); }
// Goes the way of every other failure notice, so listeners see just the text and no sign that
// money was the cause.
void EventMachine::FireNotEnoughMoney() { FireFailNotify(core::WordIDs::shop_not_enough_money); }
void EventMachine::FireNotEnoughTokens() { FireFailNotify(core::WordIDs::shop_not_enough_tokens); }
void EventMachine::FireSuccessNotify(core::WordIDs word) { OnSuccessNotify(core::Ln::Get(word)); }
void EventMachine::FireSuccessNotify(const std::string& text) { OnSuccessNotify(text); }
void EventMachine::FireOpenMap() { _onMapOpen(); }

void EventMachine::FireMessageBubble(engine::Node* transform, float duration) {
  // Both values are packed into one payload, unlike the events that pass their arguments side by
  // side.
  OnMessageBubble({transform, duration});
}
// Shares the channel with FireButtonClick; the prefix keeps the two apart. The title "jump"
// arrives as "control_jump".
void EventMachine::FireControlClick(const std::string& title) { OnButtonClicked("control_" + title); }
void EventMachine::FireQuickMessage(const std::string& text) { OnQuickMessage(text); }
// Raises a channel of its own, so a listener for plain quick messages doesn't hear this one.
void EventMachine::FireQuickMessageWithIcon(const std::string& text, const core::IconSource& icon) {
  OnQuickMessageWithIcon(text, icon);
}
void EventMachine::FireRewardUnlockToast(const RewardUnlockToastData& data) { OnRewardUnlockToast(data); }
void EventMachine::FireLootPresent(const LootData& data) { OnLootPresent(data); }
void EventMachine::FireWindowShow(const std::string& name) { OnWindowShow(name); }
void EventMachine::FireWindowClose(const std::string& name) { OnWindowClose(name); }
void EventMachine::FireMenuView(const std::string& title) { OnMenuViewed(title); }
void EventMachine::FireButtonClick(const std::string& title) { OnButtonClicked(title); }
void EventMachine::FireSimpleEvent(const std::string& eventName) { OnSimpleEvent(eventName); }
void EventMachine::FireSettingsShow(SettingsShowContext context) { OnSettingsShow(context); }
void EventMachine::FireOrderComplete(const minigames::OrderCompleteData& data) { OnOrderComplete(data); }
// Only tells of the wish to quit. Nothing here leads on to FireOrderAcceptQuit, which has to be
// fired separately.
void EventMachine::FireOrderRequestQuit() { OnOrderQuitRequested(); }
void EventMachine::FireOrderAcceptQuit() { OnOrderQuitAccepted(); }
void EventMachine::FireTargetChooseDefault() { OnTargetChooseDefault(); }
// The pointer is passed on unchecked, as in the other methods that take one, so a null reaches the
// listeners.
void EventMachine::FireTargetChanged(story::ITargetItem* target) { OnTargetChanged(target); }
void EventMachine::FireTargetTimerUpdated(const std::string& id, float remainingSeconds) {
  OnTargetTimerUpdated(id, remainingSeconds);
}
void EventMachine::FireMissionWidgetClicked() { OnMissionWidgetClicked(); }
void EventMachine::FireSubmissionWidgetClicked() { OnSubmissionWidgetClicked(); }
// The counters of the shop don't hang on this event: CountersHandler listens to OnCompleteEvent of
// the MissionsHandler instead.
void EventMachine::FireMissionCompleted(story::IMission* mission) { OnMissionCompleted(mission); }
void EventMachine::FireMissionItemPicked(ItemObject* item, int amount) { OnMissionItemPicked(item, amount); }
void EventMachine::FireGarbageRecycled(int count) { OnGarbageRecycled(count); }
// The channels for picked items are independent. Firing one for a mission, a rampage or a zone
// weapon doesn't raise this one as well.
void EventMachine::FireItemPicked(ItemObject* item, int amount) { OnItemPicked(item, amount); }
void EventMachine::FireRampageItemPicked(ItemObject* item, int amount) {
  OnRampageItemReceived(item, amount);
}
void EventMachine::FireZoneWeaponPicked(ItemObject* item, int amount) { OnZoneWeaponPicked(item, amount); }
void EventMachine::FireCollectionsRewardReceived(ItemObject* item, int count) {
  OnCollectionsRewardReceived(item, count);
}
void EventMachine::FireShopOfferAction(const shop::OfferEventData& data) { OnShopOffer(data); }
// Uses the same payload type as the shop's offers but another channel, so a listener for both
// places has to subscribe twice.
void EventMachine::FireMainMenuOfferAction(const shop::OfferEventData& data) { OnMainMenuOffer(data); }
void EventMachine::FireShopShow(shop::UniteShopCategoryData* category, const std::string& source) {
  OnShopShow(category, source);
}
void EventMachine::FireShopProductShow(shop::ProductItemData* product, const std::string& source) {
  OnShopProductShow(product, source);
}
// Unlike FireShopShow, this carries no source; a listener that needs it has to remember it from
// the opening.
void EventMachine::FireShopCategoryChanged(shop::UniteShopCategoryData* category) {
  OnShopCategoryChanged(category);
}
void EventMachine::FireShopProductChanged(shop::ProductItemData* product) { OnShopProductChanged(product); }
void EventMachine::FireShopClose() { OnShopClose(); }
void EventMachine::FireNavigationButtonClicked(ItemObject* item) { OnShopNavigationButtonClicked(item); }
// Two strings side by side, the action first: swapped arguments would compile without a word.
void EventMachine::FireRentOfferAction(const std::string& action, const std::string& item) {
  OnRentOfferAction(action, item);
}
void EventMachine::FireRentOfferExtended(const std::string& item) { OnRentOfferExtended(item); }
void EventMachine::FireInventoryCategorySelect(const std::string& category) {
  OnInventoryCategorySelect(category);
}
void EventMachine::FireMyItemInInventorySelected(ItemObject* item) { OnMyItemInInventorySelected(item); }
void EventMachine::FireDiscountActivated() { OnDiscountTriggerActivated(); }
void EventMachine::FireDiscountDiamondReceived() { OnDiscountDiamondReceived(); }
void EventMachine::FireServicePayed(const scene::PaymentInfo& paymentInfo) { OnServicePayed(paymentInfo); }
void EventMachine::FireFoodPurchased(shop::FoodItem* item) { OnFoodPurchased(item); }
void EventMachine::FireHealthPurchased(int amount) { OnHealthPurchased(amount); }
void EventMachine::FireSkinPurchased(skins::ISkinData* skinData) { OnSkinPurchased(skinData); }
void EventMachine::FireDailyDropClaimed(const std::string& reward, int count) {
  OnDailyDropClaimed(reward, count);
}
void EventMachine::FireGiftsShow() { OnGiftsShow(); }
// Whole seconds in 64 bits, while FireTargetTimerUpdated passes its seconds as a float.
void EventMachine::FireTimerStarted(const std::string& id, int64_t remainingSeconds) {
  OnTimerStarted(id, remainingSeconds);
}
void EventMachine::FireTimerUpdated(const std::string& id, int64_t remainingSeconds) {
  OnTimerUpdated(id, remainingSeconds);
}
// CountersProvider listens here and adds 1 to the counter with the timer's id, so firing twice for
// one stop counts twice.
void EventMachine::FireTimerStopped(const std::string& id) { OnTimerStopped(id); }
void EventMachine::FireTimerCounterUpdated(const std::string& id, int count) {
  OnTimerCounterUpdated(id, count);
}
// CountersProvider counts this only when isMax is true.
void EventMachine::FireTimerCounterRemoved(const std::string& id, bool isMax) {
  OnTimerCounterRemoved(id, isMax);
}
// Price and balance are both int, so the compiler won't notice if they are swapped.
void EventMachine::FireImprisonment(const std::string& place, int price, int balance) {
  OnImprisonment(place, price, balance);
}
void EventMachine::FireExitOptionSelected(const std::string& place, const std::string& option) {
  OnExitOptionSelected(place, option);
}
void EventMachine::FireExitPlacementSelected(const std::string& place, const std::string& placement) {
  OnExitPlacementSelected(place, placement);
}
void EventMachine::FireImmortalityStarted() { OnImmortalityStarted(); }
void EventMachine::FireWantedStateVanished(bool forced, int level) { OnWantedStateVanished(forced, level); }
void EventMachine::FirePlayerFastTravel(const engine::Vec3& position, const engine::Quat& rotation,
                                        const std::string& placement) {
  OnPlayerFastTravel(position, rotation, placement);
}
// A separate event from FirePlayerFastTravel with only the placement; position and rotation come
// with the other one.
void EventMachine::FirePlayerFastTravelVisible(const std::string& placement) {
  OnPlayerFastTravelVisible(placement);
}
void EventMachine::FireNpcDied(bool killedByPlayer, core::UnitSettings* unit, const engine::Vec3& position) {
  OnNpcDied(killedByPlayer, unit, position);
}
void EventMachine::FireStuntCompleted(const vehicles::StuntData& data) { OnStuntCompleted(data); }
void EventMachine::FireDrivingStarted(vehicles::IEnterableVehicle* vehicle, npc::UnitData* vehicleData) {
  OnDrivingStarted(vehicle, vehicleData);
}
void EventMachine::FireWalkingStarted() { OnWalkingStarted(); }
void EventMachine::FireLocationAreaDamaged(const npc::LocationAreaDamage& data) {
  OnLocationAreaDamaged(data);
}
void EventMachine::FireSelfieCameraToggle() { OnSelfieCameraToggle(); }
void EventMachine::FireSelfieCameraZoom(float zoom) { OnSelfieCameraZoomChanged(zoom); }
void EventMachine::FireSelfieCameraPhoto() { OnSelfieCameraPhoto(); }
// Starts a visit to the wardrobe; the payload tells the listeners where.
void EventMachine::FireSkinCustomizationStart(const SkinCustomizationStartData& data) {
  OnSkinCustomizationStarted(data);
}
void EventMachine::FireSkinCustomizationFinish() { OnSkinCustomizationFinished(); }
// Only this event tells whether it is the first time; FireSkinPutOn passes just the skin.
void EventMachine::FireBeforeSkinPutOn(skins::ISkinData* data, bool firstTime) {
  OnBeforeSkinPutOn(data, firstTime);
}
void EventMachine::FireSkinPutOn(skins::ISkinData* data) { OnSkinPutOn(data); }
void EventMachine::FireProgressionScreenShown(const pets::ProgressionScreenData& data) {
  OnProgressionScreenShown(data);
}
// Carries no data, like the hidden events of the arcade and the invasion, so a listener has to
// remember which screen was shown.
void EventMachine::FireProgressionScreenHidden() { OnProgressionScreenHidden(); }
void EventMachine::FireArcadeScreenShown(const machines::ArcadeScreenData& data) {
  OnArcadeScreenShown(data);
}
void EventMachine::FireArcadeScreenHidden() { OnArcadeScreenHidden(); }
void EventMachine::FireInvasionScreenShown(const minigames::InvasionScreenData& data) {
  OnInvasionScreenShown(data);
}
void EventMachine::FireInvasionScreenHidden() { OnInvasionScreenHidden(); }
void EventMachine::FireRampageRewardsScreenShow(const minigames::RampageRewardsScreenData& data) {
  OnRampageRewardsScreenShow(data);
}
// CountersHandler answers by setting the counter of the daily quests to 0, whoever the caller is.
void EventMachine::FireDailyQuestsShow(const std::string& caller) { OnDailyQuestsShow(caller); }
void EventMachine::FireMemeShowCollection() { OnMemeShowCollection(); }
void EventMachine::FireMemeShowCard(NonConsumableObject* card) { OnMemeShowCard(card); }
void EventMachine::FireMemeCardPicked(NonConsumableObject* card) { OnMemeCardPicked(card); }
void EventMachine::FireRacesEntered() {
  // The flag is set before the event, so listeners that ask the machine already find the new
  // state.
  _isInRaces = true;
  OnRacesEntered();
}
void EventMachine::FireRacePrepared() {
  // Doesn't check that the races were entered; keeping that order is up to the caller.
  _hasPreparedRace = true;
  OnRacePrepared();
}
void EventMachine::FireRaceAnalytics(const services::Event& data) { OnRaceAnalytics(data); }
void EventMachine::FireRacesExited() {
  // Both flags fall together and before the event. Otherwise a race prepared in this visit would
  // still count as prepared in the next, since FireRacesEntered doesn't reset it.
  _isInRaces = _hasPreparedRace = false;
  OnRacesExited();
}
void EventMachine::FireRampageBossDied() { OnRampageBossDied(); }
void EventMachine::FireInvasionUnitDied() { OnInvasionUnitDied(); }
// Doesn't touch the quest counter, which CounterObserverService raises from the events of the
// quest set.
void EventMachine::FireQuestsCreatedNotification() { OnQuestsCreatedNotification(); }
void EventMachine::FireQuestsRewardsNotification() { OnQuestsRewardsNotification(); }
void EventMachine::FireBattlePassRewardsNotification() { OnBattlePassRewardsNotification(); }
void EventMachine::FireBattlePassLevelPurchase(int count) { OnBattlePassLevelPurchaseEvent(count); }
void EventMachine::FireNotificationShowed(passes::BaseNotificationPresenter* presenter) {
  OnNotificationShowed(presenter);
}
void EventMachine::FireProgressionStepAvailable() { OnProgressionStepAvailable(); }
void EventMachine::FireExpGained(const profile::ExpGainData& data) { OnExpGained(data); }
// Blocked features and the blocked level below are two channels; this one passes popup data, the
// other just a number.
void EventMachine::FireProfileLevelingFeatureBlocked(const profile::ProfileLevelingFeaturePopupData& data) {
  OnProfileLevelingFeatureBlocked(data);
}
void EventMachine::FireProfileLevelingBlocked(int value) { OnProfileLevelingBlocked(value); }
void EventMachine::FireProfileLevelingMemeCardPicked() { OnProfileLevelingMemeCardPicked(); }
void EventMachine::FireProfileLevelingExpReceiveAnimationCompleted() {
  OnProfileLevelingExpReceiveAnimationCompleted();
}
// Level data and reward are pointers to const, so listeners can read them but not alter them
// through these.
void EventMachine::FireBpClaimAllClicked(int level, const passes::SbpLevelData* levelData,
                                         const shop::GiftPickupItem* reward) {
  OnBpClaimAllButtonClicked(level, levelData, reward);
}
void EventMachine::FireJustSbpUnlocked() { OnJustSbpUnlocked(); }

}  // namespace state
