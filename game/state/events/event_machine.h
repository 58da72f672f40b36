#pragma once
// The game-wide event hub: who raises a channel and who listens never know each other. One for the whole run,
// across scene loads. Raising calls every listener at once, in the order in which they were added; a
// listener's error stops the raise and reaches the raiser.
//
//   events.OnItemPicked.Add(this, &QuestTracker::OnItemPicked);
//   events.FireItemPicked(money, 250);

#include <cstdint>
#include <string>

#include "engine/base/event.h"

namespace engine {
class Node;
struct Quat;
struct Vec3;
}  // namespace engine
namespace core {
class IconSource;
class UnitSettings;
enum class WordIDs : int;
}  // namespace core
namespace machines {
struct ArcadeScreenData;
}  // namespace machines
namespace minigames {
struct InvasionScreenData;
struct OrderCompleteData;
struct RampageRewardsScreenData;
}  // namespace minigames
namespace npc {
struct LocationAreaDamage;
class UnitData;
}  // namespace npc
namespace passes {
class BaseNotificationPresenter;
class SbpLevelData;
}  // namespace passes
namespace pets {
struct ProgressionScreenData;
}  // namespace pets
namespace profile {
struct ExpGainData;
struct ProfileLevelingFeaturePopupData;
}  // namespace profile
namespace scene {
struct PaymentInfo;
}  // namespace scene
namespace services {
struct Event;
}  // namespace services
namespace shop {
class FoodItem;
class GiftPickupItem;
struct OfferEventData;
class ProductItemData;
class UniteShopCategoryData;
}  // namespace shop
namespace skins {
class ISkinData;
}  // namespace skins
namespace story {
class IMission;
class ITargetItem;
}  // namespace story
namespace vehicles {
class IEnterableVehicle;
struct StuntData;
}  // namespace vehicles

namespace state {

class EventsSettings;
class ItemObject;
class NonConsumableObject;
struct LootData;
struct MessageBubbleData;
struct RewardUnlockToastData;
struct SkinCustomizationStartData;
enum class SettingsShowContext : int;

class EventMachine {
 public:
  // The settings hold the channels that scenes can be wired to as well.
  explicit EventMachine(EventsSettings& settings);
  ~EventMachine();
  EventMachine(const EventMachine&) = delete;
  EventMachine& operator=(const EventMachine&) = delete;

  // Shared with the scenes. The text is ready to be shown.
  engine::Channel<const std::string&>& OnFailNotify;
  engine::Channel<const std::string&>& OnSuccessNotify;
  engine::Channel<const std::string&>& OnMountainVisit;
  void FireFailNotify(core::WordIDs word);
  void FireFailNotify(const std::string& text);
  void FireNotEnoughMoney();
  void FireNotEnoughTokens();
  void FireSuccessNotify(core::WordIDs word);
  void FireSuccessNotify(const std::string& text);
  void FireOpenMap();

  // Messages, notifications and generic interface signals.
  engine::Channel<const MessageBubbleData&> OnMessageBubble;
  void FireMessageBubble(engine::Node* transform, float duration);
  engine::Channel<const std::string&> OnQuickMessage;
  void FireQuickMessage(const std::string& text);
  engine::Channel<const std::string&, const core::IconSource&> OnQuickMessageWithIcon;
  void FireQuickMessageWithIcon(const std::string& text, const core::IconSource& icon);
  engine::Channel<const RewardUnlockToastData&> OnRewardUnlockToast;
  void FireRewardUnlockToast(const RewardUnlockToastData& data);
  engine::Channel<const LootData&> OnLootPresent;
  void FireLootPresent(const LootData& data);
  engine::Channel<const std::string&> OnWindowShow;
  void FireWindowShow(const std::string& name);
  engine::Channel<const std::string&> OnWindowClose;
  void FireWindowClose(const std::string& name);
  engine::Channel<const std::string&> OnMenuViewed;
  void FireMenuView(const std::string& title);
  engine::Channel<const std::string&> OnButtonClicked;
  void FireButtonClick(const std::string& title);
  void FireControlClick(const std::string& title);  // sent with "control_" before it
  engine::Channel<const std::string&> OnSimpleEvent;
  void FireSimpleEvent(const std::string& eventName);
  engine::Channel<SettingsShowContext> OnSettingsShow;
  void FireSettingsShow(SettingsShowContext context);

  // Jobs, missions and targets.
  engine::Channel<const minigames::OrderCompleteData&> OnOrderComplete;
  void FireOrderComplete(const minigames::OrderCompleteData& data);
  engine::Channel<> OnOrderQuitRequested;
  void FireOrderRequestQuit();
  engine::Channel<> OnOrderQuitAccepted;
  void FireOrderAcceptQuit();
  engine::Channel<> OnTargetChooseDefault;
  void FireTargetChooseDefault();
  engine::Channel<story::ITargetItem*> OnTargetChanged;
  void FireTargetChanged(story::ITargetItem* target);
  engine::Channel<const std::string&, float> OnTargetTimerUpdated;
  void FireTargetTimerUpdated(const std::string& id, float remainingSeconds);
  engine::Channel<> OnMissionWidgetClicked;
  void FireMissionWidgetClicked();
  engine::Channel<> OnSubmissionWidgetClicked;
  void FireSubmissionWidgetClicked();
  engine::Channel<story::IMission*> OnMissionCompleted;
  void FireMissionCompleted(story::IMission* mission);
  engine::Channel<ItemObject*, int> OnMissionItemPicked;
  void FireMissionItemPicked(ItemObject* item, int amount);
  engine::Channel<int> OnGarbageRecycled;
  void FireGarbageRecycled(int count);

  // Items received.
  engine::Channel<ItemObject*, int> OnItemPicked;
  void FireItemPicked(ItemObject* item, int amount);
  engine::Channel<ItemObject*, int> OnRampageItemReceived;
  void FireRampageItemPicked(ItemObject* item, int amount);
  engine::Channel<ItemObject*, int> OnZoneWeaponPicked;
  void FireZoneWeaponPicked(ItemObject* item, int amount);
  engine::Channel<ItemObject*, int> OnCollectionsRewardReceived;
  void FireCollectionsRewardReceived(ItemObject* item, int count);

  // Shop, offers, rent, gifts and timers.
  engine::Channel<const shop::OfferEventData&> OnShopOffer;
  void FireShopOfferAction(const shop::OfferEventData& data);
  engine::Channel<const shop::OfferEventData&> OnMainMenuOffer;
  void FireMainMenuOfferAction(const shop::OfferEventData& data);
  engine::Channel<shop::UniteShopCategoryData*, const std::string&> OnShopShow;
  void FireShopShow(shop::UniteShopCategoryData* category, const std::string& source);
  engine::Channel<shop::ProductItemData*, const std::string&> OnShopProductShow;
  void FireShopProductShow(shop::ProductItemData* product, const std::string& source);
  engine::Channel<shop::UniteShopCategoryData*> OnShopCategoryChanged;
  void FireShopCategoryChanged(shop::UniteShopCategoryData* category);
  engine::Channel<shop::ProductItemData*> OnShopProductChanged;
  void FireShopProductChanged(shop::ProductItemData* product);
  engine::Channel<> OnShopClose;
  void FireShopClose();
  engine::Channel<ItemObject*> OnShopNavigationButtonClicked;
  void FireNavigationButtonClicked(ItemObject* item);
  engine::Channel<const std::string&, const std::string&> OnRentOfferAction;
  void FireRentOfferAction(const std::string& action, const std::string& item);
  engine::Channel<const std::string&> OnRentOfferExtended;
  void FireRentOfferExtended(const std::string& item);
  engine::Channel<const std::string&> OnInventoryCategorySelect;
  void FireInventoryCategorySelect(const std::string& category);
  engine::Channel<ItemObject*> OnMyItemInInventorySelected;
  void FireMyItemInInventorySelected(ItemObject* item);
  engine::Channel<> OnDiscountTriggerActivated;
  void FireDiscountActivated();
  engine::Channel<> OnDiscountDiamondReceived;
  void FireDiscountDiamondReceived();
  engine::Channel<const scene::PaymentInfo&> OnServicePayed;
  void FireServicePayed(const scene::PaymentInfo& paymentInfo);
  engine::Channel<shop::FoodItem*> OnFoodPurchased;
  void FireFoodPurchased(shop::FoodItem* item);
  engine::Channel<int> OnHealthPurchased;
  void FireHealthPurchased(int amount);
  engine::Channel<skins::ISkinData*> OnSkinPurchased;
  void FireSkinPurchased(skins::ISkinData* skinData);
  engine::Channel<const std::string&, int> OnDailyDropClaimed;
  void FireDailyDropClaimed(const std::string& reward, int count);
  engine::Channel<> OnGiftsShow;
  void FireGiftsShow();
  engine::Channel<> OnGotLastDailyReward;  // its raiser calls it directly
  engine::Channel<const std::string&, int64_t> OnTimerStarted;
  void FireTimerStarted(const std::string& id, int64_t remainingSeconds);
  engine::Channel<const std::string&, int64_t> OnTimerUpdated;
  void FireTimerUpdated(const std::string& id, int64_t remainingSeconds);
  engine::Channel<const std::string&> OnTimerStopped;
  void FireTimerStopped(const std::string& id);
  engine::Channel<const std::string&, int> OnTimerCounterUpdated;
  void FireTimerCounterUpdated(const std::string& id, int count);
  engine::Channel<const std::string&, bool> OnTimerCounterRemoved;
  void FireTimerCounterRemoved(const std::string& id, bool isMax);

  // Player, police and world.
  engine::Channel<const std::string&, int, int> OnImprisonment;
  void FireImprisonment(const std::string& place, int price, int balance);
  engine::Channel<const std::string&, const std::string&> OnExitOptionSelected;
  void FireExitOptionSelected(const std::string& place, const std::string& option);
  engine::Channel<const std::string&, const std::string&> OnExitPlacementSelected;
  void FireExitPlacementSelected(const std::string& place, const std::string& placement);
  engine::Channel<> OnImmortalityStarted;
  void FireImmortalityStarted();
  engine::Channel<bool, int> OnWantedStateVanished;
  void FireWantedStateVanished(bool forced, int level);
  engine::Channel<const engine::Vec3&, const engine::Quat&, const std::string&> OnPlayerFastTravel;
  void FirePlayerFastTravel(const engine::Vec3& position, const engine::Quat& rotation,
                            const std::string& placement);
  engine::Channel<const std::string&> OnPlayerFastTravelVisible;
  void FirePlayerFastTravelVisible(const std::string& placement);
  engine::Channel<bool, core::UnitSettings*, const engine::Vec3&> OnNpcDied;
  void FireNpcDied(bool killedByPlayer, core::UnitSettings* unit, const engine::Vec3& position);
  engine::Channel<const vehicles::StuntData&> OnStuntCompleted;
  void FireStuntCompleted(const vehicles::StuntData& data);
  engine::Channel<vehicles::IEnterableVehicle*, npc::UnitData*> OnDrivingStarted;
  void FireDrivingStarted(vehicles::IEnterableVehicle* vehicle, npc::UnitData* vehicleData);
  engine::Channel<> OnWalkingStarted;
  void FireWalkingStarted();
  engine::Channel<const npc::LocationAreaDamage&> OnLocationAreaDamaged;
  void FireLocationAreaDamaged(const npc::LocationAreaDamage& data);
  engine::Channel<> OnSelfieCameraToggle;
  void FireSelfieCameraToggle();
  engine::Channel<float> OnSelfieCameraZoomChanged;
  void FireSelfieCameraZoom(float zoom);
  engine::Channel<> OnSelfieCameraPhoto;
  void FireSelfieCameraPhoto();

  // Skins.
  engine::Channel<const SkinCustomizationStartData&> OnSkinCustomizationStarted;
  void FireSkinCustomizationStart(const SkinCustomizationStartData& data);
  engine::Channel<> OnSkinCustomizationFinished;
  void FireSkinCustomizationFinish();
  engine::Channel<skins::ISkinData*, bool> OnBeforeSkinPutOn;
  void FireBeforeSkinPutOn(skins::ISkinData* data, bool firstTime);
  engine::Channel<skins::ISkinData*> OnSkinPutOn;
  void FireSkinPutOn(skins::ISkinData* data);

  // Feature screens and collections.
  engine::Channel<const pets::ProgressionScreenData&> OnProgressionScreenShown;
  void FireProgressionScreenShown(const pets::ProgressionScreenData& data);
  engine::Channel<> OnProgressionScreenHidden;
  void FireProgressionScreenHidden();
  engine::Channel<const machines::ArcadeScreenData&> OnArcadeScreenShown;
  void FireArcadeScreenShown(const machines::ArcadeScreenData& data);
  engine::Channel<> OnArcadeScreenHidden;
  void FireArcadeScreenHidden();
  engine::Channel<const minigames::InvasionScreenData&> OnInvasionScreenShown;
  void FireInvasionScreenShown(const minigames::InvasionScreenData& data);
  engine::Channel<> OnInvasionScreenHidden;
  void FireInvasionScreenHidden();
  engine::Channel<const minigames::RampageRewardsScreenData&> OnRampageRewardsScreenShow;
  void FireRampageRewardsScreenShow(const minigames::RampageRewardsScreenData& data);
  engine::Channel<const std::string&> OnDailyQuestsShow;
  void FireDailyQuestsShow(const std::string& caller);
  engine::Channel<> OnMemeShowCollection;
  void FireMemeShowCollection();
  engine::Channel<NonConsumableObject*> OnMemeShowCard;
  void FireMemeShowCard(NonConsumableObject* card);
  engine::Channel<NonConsumableObject*> OnMemeCardPicked;
  void FireMemeCardPicked(NonConsumableObject* card);

  // Races, rampage and invasion.
  engine::Channel<> OnRacesEntered;
  void FireRacesEntered();  // these three set the flags below first
  engine::Channel<> OnRacePrepared;
  void FireRacePrepared();
  engine::Channel<const services::Event&> OnRaceAnalytics;
  void FireRaceAnalytics(const services::Event& data);
  engine::Channel<> OnRacesExited;
  void FireRacesExited();
  engine::Channel<> OnRampageBossDied;
  void FireRampageBossDied();
  engine::Channel<> OnInvasionUnitDied;
  void FireInvasionUnitDied();

  // Passes, quests and profile levels.
  engine::Channel<> OnQuestsCreatedNotification;
  void FireQuestsCreatedNotification();
  engine::Channel<> OnQuestsRewardsNotification;
  void FireQuestsRewardsNotification();
  engine::Channel<> OnBattlePassRewardsNotification;
  void FireBattlePassRewardsNotification();
  engine::Channel<int> OnBattlePassLevelPurchaseEvent;
  void FireBattlePassLevelPurchase(int count);
  engine::Channel<passes::BaseNotificationPresenter*> OnNotificationShowed;
  void FireNotificationShowed(passes::BaseNotificationPresenter* presenter);
  engine::Channel<> OnProgressionStepAvailable;
  void FireProgressionStepAvailable();
  engine::Channel<const profile::ExpGainData&> OnExpGained;
  void FireExpGained(const profile::ExpGainData& data);
  engine::Channel<const profile::ProfileLevelingFeaturePopupData&> OnProfileLevelingFeatureBlocked;
  void FireProfileLevelingFeatureBlocked(const profile::ProfileLevelingFeaturePopupData& data);
  engine::Channel<int> OnProfileLevelingBlocked;  // +1 when a full-screen view opens, -1 when it closes
  void FireProfileLevelingBlocked(int value);
  engine::Channel<> OnProfileLevelingMemeCardPicked;
  void FireProfileLevelingMemeCardPicked();
  engine::Channel<> OnProfileLevelingExpReceiveAnimationCompleted;
  void FireProfileLevelingExpReceiveAnimationCompleted();
  engine::Channel<int, const passes::SbpLevelData*, const shop::GiftPickupItem*> OnBpClaimAllButtonClicked;
  void FireBpClaimAllClicked(int level, const passes::SbpLevelData* levelData,
                             const shop::GiftPickupItem* reward);
  engine::Channel<> OnJustSbpUnlocked;
  void FireJustSbpUnlocked();

  // Between the raises of OnRacesEntered and OnRacesExited.
  bool IsInRaces() const { return _isInRaces; }
  // From OnRacePrepared until OnRacesExited: the police leave the player alone.
  bool HasPreparedRace() const { return _hasPreparedRace; }

 private:
  engine::Channel<>& _onMapOpen;
  bool _isInRaces = false, _hasPreparedRace = false;
};

}  // namespace state
