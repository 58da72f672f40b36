/*
 * Keeps the player's level and gives out the reward that belongs to each. Level, experience,
 * opened features and claimed rewards live in the saved record, which the queries read afresh
 * through Record(). When the experience controller reports a full bar, TryLevelUp raises the
 * level, claims its reward and queues a notification; a coroutine then shows the queue while no
 * window blocks the screen. Initialize must come before AddListeners, as it makes the two
 * controllers that the latter uses, and it also mends the record and claims what is still owed up
 * to the current level.
 */
#include "game/profile/profile_leveling_provider.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/registration_provider.h"
#include "game/profile/leveling/profile_leveling_data.h"
#include "game/profile/leveling/profile_leveling_exp_controller.h"
#include "game/profile/leveling/profile_leveling_rewards_screen_presenter.h"
#include "game/profile/leveling/skin_equip_tracking_controller.h"
#include "game/profile/profile_leveling_storage.h"
#include "game/shop/purchases/purchase_director.h"
#include "game/skins/items/gacha/skin_coin_rewards.h"
#include "game/skins/items/item_skins_config.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/reward_unlock_toast_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/player_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace profile {

using core::CrashLogger;
using core::Ln;
using core::WordIDs;
using state::PurchasableObject;

// The data is dereferenced here, so it must not be null. The two experience controllers are left
// to Initialize, which is why RemoveListeners allows for their absence.
ProfileLevelingProvider::ProfileLevelingProvider(
    state::EventMachine& eventMachine, state::SaveMachine& save, core::RegistrationProvider& registration,
    ProfileLevelingData* data, state::InventoryMachine& inventory, state::InventoryMapperProvider& mapper,
    state::PlayerProvider& player, skins::SkinProvider& skins, shop::UniteShopProvider& uniteShop,
    story::MissionsProvider& missions, skins::SkinCoinRewards& skinCoins)
    : _eventMachine(eventMachine),
      _save(save),
      _registration(registration),
      _data(*data),
      _inventory(inventory),
      _missions(missions),
      _skinCoins(skinCoins),
      _purchases(std::make_unique<shop::PurchaseDirector>(inventory, mapper, player, eventMachine)),
      _rewardsScreen(std::make_unique<ProfileLevelingRewardsScreenPresenter>(
          *this, _data, eventMachine, uniteShop, *save.ProfileLevelingStorage)),
      _skinEquipTracking(
          std::make_unique<SkinEquipTrackingController>(eventMachine, skins, *save.ProfileLevelingStorage)) {}
// Defined here, where the classes held by the unique_ptrs are complete, as deleting them requires.
ProfileLevelingProvider::~ProfileLevelingProvider() = default;

// Although const, it hands out a reference that can be written to. Whoever changes the record
// through it must also ask the storage for a flush or hold a Trade around the change.
ProfileLevelingStorage& ProfileLevelingProvider::Record() const {
  return _save.ProfileLevelingStorage->GetData();
}

void ProfileLevelingProvider::Initialize() {
  _expController = std::make_unique<ProfileLevelingExpController>(*this, _eventMachine,
                                                                  *_save.ProfileLevelingStorage, _data);
  _expGainController = std::make_unique<ProfileLevelingExpGainController>(_data, _eventMachine, _missions);
  state::Trade trade;  // all that a start gives is written together
  // The order matters: the level is mended first because the next two steps go by it, and old
  // players are lifted before the claiming, so that it reaches up to their new level.
  MendLevel();
  TrySetStartLevelForOldPlayers();
  ConsumeUnclaimedRewards();
  // A feature that is already in the record is passed over, so this can run at each start, and one
  // added to the list later still reaches existing saves.
  for (Feature feature : _data.StartUnlockedFeatures) UnlockFeature(feature);
}

void ProfileLevelingProvider::AddListeners() {
  using Self = ProfileLevelingProvider;
  _expController->AddListeners();
  _skinEquipTracking->AddListeners();
  _expGainController->AddListeners();
  _expController->OnExpReachedMaxEvent.Add(this, [this] { TryLevelUp({}); });
  _expController->OnExpChangedEvent.Add(this, &Self::OnExpChanged);
  _eventMachine.OnProfileLevelingBlocked.Add(this, &Self::OnBlockingCalled);
  _eventMachine.OnProfileLevelingExpReceiveAnimationCompleted.Add(this,
                                                                  &Self::OnExpReceiveAnimationCompleted);
}

void ProfileLevelingProvider::RemoveListeners() {
  using Self = ProfileLevelingProvider;
  if (!_expController) return;  // the start failed before
  _expController->RemoveListeners();
  _skinEquipTracking->RemoveListeners();
  _expGainController->RemoveListeners();
  // The listener is a lambda, with no method to name for Remove, so the event is emptied of all
  // its listeners.
  _expController->OnExpReachedMaxEvent.Clear();
  _expController->OnExpChangedEvent.Remove(this, &Self::OnExpChanged);
  _eventMachine.OnProfileLevelingBlocked.Remove(this, &Self::OnBlockingCalled);
  _eventMachine.OnProfileLevelingExpReceiveAnimationCompleted.Remove(this,
                                                                     &Self::OnExpReceiveAnimationCompleted);
}

// --- levels and their rewards ------------------------------------------------------------------------------------

int ProfileLevelingProvider::GetLevel() const { return Record().Level; }
float ProfileLevelingProvider::GetExp() const { return Record().Exp; }

// With an offset of -2, say, level 2 has the reward at index 0 and level 5 the one at index 3. The
// result may lie outside the list; GetRewardByIndex allows for that.
int ProfileLevelingProvider::GetRewardIndexByLevel(int level) const {
  return level + _data.rewardIndexOffset;
}

ProfileLevelingProvider::Reward ProfileLevelingProvider::GetRewardByIndex(int index) const {
  // Null means either an index outside the list or an empty entry in it, so callers have to test
  // the result.
  return index >= 0 && index < int(_data.levelRewards.size()) ? _data.levelRewards[size_t(index)] : nullptr;
}

bool ProfileLevelingProvider::ReachedMaxLevel() const {
  // With 10 rewards the level whose index is 9 is the last, as 9 + 1 >= 10; at index 8 there is
  // still one to come.
  return GetRewardIndexByLevel(GetLevel()) + 1 >= int(_data.levelRewards.size());
}

float ProfileLevelingProvider::GetNextRewardRequiredExp() const {
  Reward next = GetNextReward();
  return next ? next->requiredExp : 0;
}

float ProfileLevelingProvider::GetCurrentLevelProgress() const {
  const float needed = GetNextRewardRequiredExp();
  // Without a next reward the need is 0, and the bar shows full instead of dividing by it.
  // Otherwise 30 of 120 gives 0.25.
  return needed > 0 ? std::clamp(GetExp() / needed, 0.0f, 1.0f) : 1;
}

ProfileLevelingProvider::Reward ProfileLevelingProvider::GetNextFocusReward() const {
  // The search starts after the reward of the current level. A low level can have a negative
  // index, hence the max with 0.
  for (int i = std::max(0, GetRewardIndexByLevel(GetLevel()) + 1); i < int(_data.levelRewards.size()); ++i) {
    if (Reward reward = GetRewardByIndex(i); reward && reward->focusReward) return reward;
  }
  return nullptr;
}

ProfileLevelingProvider::Reward ProfileLevelingProvider::GetFeatureReward(Feature feature) const {
  auto found = std::ranges::find_if(_data.levelRewards, [feature](Reward reward) {
    return reward && reward->unlockableFeature == feature;
  });
  return found == _data.levelRewards.end() ? nullptr : *found;
}

// The inverse of GetRewardIndexByLevel. A reward that is not in the list counts as index -1: with
// an offset of -2 it gives level 1, just below the level 2 of the first reward.
int ProfileLevelingProvider::LevelOfReward(Reward reward) const {
  auto found = std::ranges::find(_data.levelRewards, reward);
  const int index = found == _data.levelRewards.end() ? -1 : int(found - _data.levelRewards.begin());
  return index - _data.rewardIndexOffset;
}

ProfileLevelingProvider::Feature ProfileLevelingProvider::EarningTypeToFeature(pets::EarningType type) {
  switch (type) {
    case pets::EarningType::Taxi:
      return Feature::ActivityTaxi;
    case pets::EarningType::Police:
      return Feature::ActivityHunter;
    case pets::EarningType::Ambulance:
      return Feature::ActivityAmbulance;
    case pets::EarningType::Pizzeria:
      return Feature::ActivityKitchen;
    default:
      return Feature::None;
  }
}

bool ProfileLevelingProvider::FeatureUnlocked(Feature feature) const {
  // None counts as unlocked, so a reward that opens no feature passes wherever its feature is
  // tested, as in GetRewardItem.
  return feature == Feature::None || std::ranges::count(Record().UnlockedFeatures, feature) > 0;
}

// Returns true only when the feature is new to the record; TryClaimReward uses this to choose what
// to give. The event comes after the record has changed, so a listener that asks FeatureUnlocked
// gets true.
bool ProfileLevelingProvider::UnlockFeature(Feature feature) {
  if (std::ranges::count(Record().UnlockedFeatures, feature) > 0) return false;
  Record().UnlockedFeatures.push_back(feature);
  _save.ProfileLevelingStorage->Flush();
  engine::log::Info("[Leveling] Feature unlocked {}", engine::NameOf(feature));
  OnFeatureUnlockedEvent(feature);
  return true;
}

// --- what a reward is --------------------------------------------------------------------------------------------

bool ProfileLevelingProvider::IsRewardClaimed(const ProfileLevelRewardData& reward) const {
  // Either list is enough. TryClaimReward adds to the states alone; a reward known just by its id
  // is claimed too, but GetRewardItemStateData has nothing to return for it.
  return std::ranges::count(Record().ClaimedRewardIds, reward.id) > 0 ||
         std::ranges::count(Record().ClaimedRewardStates, reward.id, &RewardItemStateData::Id) > 0;
}

std::optional<RewardItemStateData> ProfileLevelingProvider::GetRewardItemStateData(
    const ProfileLevelRewardData& reward) const {
  const auto& states = Record().ClaimedRewardStates;
  auto found = std::ranges::find(states, reward.id, &RewardItemStateData::Id);
  if (found == states.end()) return {};
  // Works on a copy: the icon and title are worked out anew from the present data, and the record
  // stays as it is.
  RewardItemStateData state = *found;
  SetLook(reward, state);
  return state;
}

// Finds the item behind a recorded claim. Null means that there is none to name: a feature was
// opened, or an old record matches neither of the reward's items.
const PurchasableObject* ProfileLevelingProvider::GivenItem(const ProfileLevelRewardData& reward,
                                                            const RewardItemStateData& state) const {
  auto matches = [&](const PurchasableObject* item) {
    return item && item->Title() == state.Title && item->Count() == state.Count;
  };
  const PurchasableObject *main = reward.mainReward, *alternative = reward.alternativeReward;
  switch (state.IconSource) {
    case RewardItemIconSource::MainReward:
      return main;
    case RewardItemIconSource::AlternativeReward:
      return alternative;
    case RewardItemIconSource::SkinCoin: {
      const PurchasableObject* coins = _skinCoins.GetCoinPurchasable(state.Count);
      // If no item stands for this number of coins, the main reward takes its place.
      return coins ? coins : main;
    }
    case RewardItemIconSource::Override:
      return nullptr;
    case RewardItemIconSource::Unknown:  // it was given before sources were recorded
      // Title and count must both agree, and the alternative is tried first, so it wins if the two
      // items look the same.
      return matches(alternative) ? alternative : matches(main) ? main : nullptr;
  }
  return nullptr;
}

void ProfileLevelingProvider::SetLook(const ProfileLevelRewardData& reward,
                                      RewardItemStateData& state) const {
  const PurchasableObject* item = GivenItem(reward, state);
  const bool isFeature = state.IconSource == RewardItemIconSource::Override;
  state.Icon = state.IconSource == RewardItemIconSource::SkinCoin ? _skinCoins.CoinIcon()
               : isFeature                                        ? core::IconSource(reward.overrideIcon)
               : item                                             ? item->Icon()
                                                                  : reward.GetIcon();
  // GivenItem returns null for a feature, so at most one of these two lines sets the title. If
  // neither does, the recorded title stays.
  if (isFeature) state.Title = reward.titleOverride;
  if (item) state.Title = item->Title();
}

// Tells what the reward would give if claimed now, for rewards with no recorded state. Null means
// no item, as with a feature that is still locked and has no main reward.
PurchasableObject* ProfileLevelingProvider::GetRewardItem(const ProfileLevelRewardData& reward) const {
  if (const skins::SkinCoinReward* coins = _skinCoins.TryGetCoins(&reward)) {
    if (PurchasableObject* item = _skinCoins.GetCoinPurchasable(coins->coins)) return item;
  }
  PurchasableObject* main = reward.mainReward;
  // A consumable can be given again and again; another item is offered only while he does not have
  // it.
  if (main && (main->item->IsConsumable() || !_inventory.HasPersistentItem(main->item))) return main;
  return FeatureUnlocked(reward.unlockableFeature) ? reward.alternativeReward : nullptr;
}

core::IconSource ProfileLevelingProvider::GetRewardIcon(const ProfileLevelRewardData& reward) const {
  if (reward.overrideIcon.IsValid()) return reward.overrideIcon;
  if (_skinCoins.TryGetCoins(&reward)) return _skinCoins.CoinIcon();
  const PurchasableObject* main = reward.mainReward;
  if (reward.alternativeReward &&
      (!main || main->item->IsConsumable() || _inventory.HasPersistentItem(main->item)))
    return reward.alternativeReward->Icon();
  return reward.GetIcon();
}

std::string ProfileLevelingProvider::GetRewardTitle(const ProfileLevelRewardData& reward) const {
  auto write = [](WordIDs title, int count) {
    std::string text = Ln::Get(title);
    // A count of 50 is written as "title x50", a count of 1 as the bare title.
    return count > 1 ? Ln::Fill("{0} x{1}", {text, count}) : text;
  };
  // What was really given comes before what would be given now: once he owns the main item,
  // GetRewardItem could name the alternative instead.
  if (auto state = GetRewardItemStateData(reward)) return write(state->Title, state->Count);
  if (const PurchasableObject* item = GetRewardItem(reward)) return write(item->Title(), item->Count());
  return Ln::Get(reward.titleOverride);
}

// --- giving ------------------------------------------------------------------------------------------------------

// His records tell, not the number of the session: that counts starts which were cut short too.
bool ProfileLevelingProvider::HasPlayedBefore() const {
  const state::PlayerData& player = _save.PlayerStorage->GetData();
  return _registration.GetPlayTimeMinutes() > 0 || !player.enteredVehicles.IsEmpty() || player.killsCount > 0;
}

// Where a damaged record no longer tells his level, it is that of the last reward he has got: else he would lose all of
// them, or be given all there are. More experience than any level asks for would soon give him the next one.
void ProfileLevelingProvider::MendLevel() {
  // Experience is possible if it is no more than the highest that any level asks for. With needs
  // of 100, 200 and 300, 250 stays and 350 is set to 0.
  const bool isPossible = std::ranges::any_of(
      _data.levelRewards, [this](Reward reward) { return reward && GetExp() <= reward->requiredExp; });
  if (!isPossible && GetExp() > 0) {
    Record().Exp = 0;
    _save.ProfileLevelingStorage->RequestFlush();
  }
  const int last = _data.LastLevel();
  // StartLevel itself does not return here: a record that fell back to it may still hold claimed
  // rewards that prove a higher level.
  if (GetLevel() > StartLevel && GetLevel() <= last) return;
  auto hasRewardOf = [this](int level) {
    const Reward reward = GetRewardByIndex(GetRewardIndexByLevel(level));
    return reward && IsRewardClaimed(*reward);
  };
  int level = last;
  while (level > StartLevel && !hasRewardOf(level)) --level;
  if (level == GetLevel()) return;
  Record().Level = level;
  _save.ProfileLevelingStorage->RequestFlush();
}

void ProfileLevelingProvider::TrySetStartLevelForOldPlayers() {
  if (Record().HandledOldPlayers) return;
  // The mark and what it stands for are written together.
  state::Trade trade{_save.ProfileLevelingStorage};
  // Set for new players too. Otherwise they would have played by their next start and be taken for
  // old ones.
  Record().HandledOldPlayers = true;
  if (HasPlayedBefore() && GetLevel() <= StartLevel) SetStartLevelForOldPlayers();
}

void ProfileLevelingProvider::SetStartLevelForOldPlayers() {
  // The configured level may lie beyond the end of the reward list, hence the min.
  Record().Level = std::min(_data.startLevelForOldPlayers, _data.LastLevel());
  // Claimed before the event, so that its listeners find the rewards in place. No notifications
  // are queued on this way, so he is not shown a toast for each level skipped.
  ConsumeUnclaimedRewards();
  OnLeveledEvent();
}

void ProfileLevelingProvider::ConsumeUnclaimedRewards() {
  // The reward of the current level is included: with an offset of -2, level 4 covers the indices
  // 0 to 2. Claimed ones are passed over by TryClaimReward, so repeating this gives nothing twice.
  for (int i = 0; i <= GetRewardIndexByLevel(GetLevel()); ++i) {
    const Reward reward = GetRewardByIndex(i);
    if (!reward) continue;
    TryClaimReward(reward);
    // A damaged record may have lost it, and nothing else would ever open it again.
    if (reward->unlockableFeature != Feature::None) UnlockFeature(reward->unlockableFeature);
  }
}

void ProfileLevelingProvider::Grant(const PurchasableObject& item, RewardItemStateData& state) {
  // Title and count are kept in the claim; by them GivenItem can recognise an item whose source is
  // unknown.
  state.Title = item.Title();
  state.Count = item.Count();
  _purchases->Apply(&item);
  if (item.ShowOnBuy()) _inventory.ShowItem(item.item);
}

void ProfileLevelingProvider::TryClaimReward(Reward reward) {
  // ConsumeUnclaimedRewards skips empty entries itself, so this concerns a level-up, where
  // TryLevelUp catches and logs it.
  if (!reward) throw engine::NullReference("A level has an empty reward.");
  if (IsRewardClaimed(*reward)) return;
  // Covers each storage that a reward may change, so that the goods and the mark that they were
  // given are written together.
  state::Trade trade{_save.ProfileLevelingStorage, _save.InventoryStorage, _save.SkinStorage,
                     _save.ItemSkinsStorage};
  RewardItemStateData state{.Id = reward->id};
  bool isNewFeature = false;
  if (reward->unlockableFeature != Feature::None) {
    // Only a first choice: if goods are given as well, their source replaces it below.
    state.IconSource = RewardItemIconSource::Override;
    state.Title = reward->titleOverride;
    isNewFeature = UnlockFeature(reward->unlockableFeature);
  }
  const PurchasableObject *main = reward->mainReward, *alternative = reward->alternativeReward;
  const skins::SkinCoinReward* coins = main ? _skinCoins.TryGetCoins(reward) : nullptr;
  // Must be asked before anything is granted, as granting the main item would make it look as if
  // he had owned it all along.
  const bool hasMain = main && !main->item->IsConsumable() && _inventory.HasPersistentItem(main->item);
  // Coins go first. The alternative is given if he already owns the main item or, where there is
  // no main item, if no new feature was opened. Otherwise he gets the main item. So a car that he
  // owns becomes its alternative, while a reward with a new feature and no main item gives the
  // feature alone.
  if (coins) {
    state.IconSource = RewardItemIconSource::SkinCoin;
    state.Count = coins->coins;
    _skinCoins.Grant(coins->coins, coins->source);
  } else if (alternative && (main ? hasMain : !isNewFeature)) {
    state.IconSource = RewardItemIconSource::AlternativeReward;
    Grant(*alternative, state);
  } else if (main) {
    state.IconSource = RewardItemIconSource::MainReward;
    Grant(*main, state);
  }
  // The extras belong to the main reward or to the coins that stand in for it, and do not come
  // with the alternative.
  if (state.IconSource == RewardItemIconSource::SkinCoin ||
      state.IconSource == RewardItemIconSource::MainReward) {
    for (const PurchasableObject* extra : reward->extraRewards) _purchases->Apply(extra);
  }
  SetLook(*reward, state);
  if (_data.logging) engine::log::Info("[Leveling] Claimed reward {}", reward->Key());
  // Marked only after the goods were given: an exception on the way leaves the reward unclaimed.
  Record().ClaimedRewardStates.push_back(state);

  Reward current = GetCurrentReward();
  const float needed = current ? current->requiredExp : 0;
  // Tells the display that the bar was emptied: after a level-up whose new level has a need of
  // 100, Old is 100, New 0 and Amount -100. It is fired directly, not through OnExpChanged, so it
  // does not announce any earned experience.
  OnExpChangedEvent({.Old = needed, .New = GetExp(), .Placement = LevelUpPlacement, .Amount = -needed});
}

// --- levelling up ------------------------------------------------------------------------------------------------

void ProfileLevelingProvider::TryLevelUp(std::function<void()> onComplete) {
  // With no level to gain, the caller is answered at once; otherwise onComplete waits until the
  // toast has been shown.
  if (ReachedMaxLevel() || !_expController->ExpReachedMax()) {
    if (onComplete) onComplete();
    return;
  }
  // Listeners to the events of a level-up may call this again. Such a call turns back here, and
  // the loop below looks for further levels itself.
  if (std::exchange(_isLevelingUp, true)) return;
  // Caught here so that the flag is reset in any case; if it stayed set, no later call could raise
  // the level.
  try {
    do {
      // The callback goes with the first level gained, and the exchange leaves it empty for the
      // others, so it is not called once for each.
      LevelUp(std::exchange(onComplete, {}));
    } while (!ReachedMaxLevel() && _expController->ExpReachedMax());
  } catch (...) {
    CrashLogger::LogException(std::current_exception());
  }
  _isLevelingUp = false;
  // One coroutine serves the whole queue. If it is already running, it will come to the new
  // entries by itself.
  if (!_showingLevelNotifications) ShowPendingLevelNotifications(this).Forget();
}

void ProfileLevelingProvider::LevelUp(std::function<void()> onShown) {
  {
    // The inner block ends this trade before the notification is queued and the listeners of
    // OnLeveledEvent run.
    state::Trade trade{_save.ProfileLevelingStorage};
    ++Record().Level;
    // What was earned beyond the need is not carried over: 130 where 100 were needed also starts
    // the new level at 0, not 30.
    Record().Exp = 0;
    TryClaimReward(GetCurrentReward());
  }
  // The reward cannot be null here, since TryClaimReward would have thrown; the toast relies on
  // that when it dereferences it.
  _pendingLevelNotifications.push_back({GetCurrentReward(), std::move(onShown)});
  OnLeveledEvent();
  if (_data.logging) engine::log::Info("[Leveling] Level up. Current lvl {}", GetLevel());
}

// One after another, each once the screen is free and the display has shown what was earned.
engine::Task<> ProfileLevelingProvider::ShowPendingLevelNotifications(
    engine::Ref<ProfileLevelingProvider> self) {
  self->_showingLevelNotifications = true;
  while (!self->_pendingLevelNotifications.empty()) {
    double start = engine::TheClock().TimeExact();
    // Blockers are waited for without limit, but the animation only until the timeout, so that a
    // display which never reports its end cannot hold up the queue.
    while (self->_blockersCount != 0 ||
           (!self->_expReceiveAnimationCompleted &&
            engine::TheClock().TimeExact() - start < ExpReceiveAnimationTimeout)) {
      // Time spent behind a window does not count: with a timeout of 2 seconds and a window open
      // for 10, the 2 seconds begin when it closes.
      if (self->_blockersCount != 0) start = engine::TheClock().TimeExact();
      co_await engine::NextFrame();
      // The provider may be destroyed between frames, so nothing of it may be touched before this
      // test.
      if (!self) co_return;
    }
    // Used up by this toast; the next one waits for an animation or a timeout of its own.
    self->_expReceiveAnimationCompleted = false;
    // Taken out of the queue before any foreign code runs: that code may add entries, and one that
    // throws is not tried again for ever.
    Notification next = std::move(self->_pendingLevelNotifications.front());
    self->_pendingLevelNotifications.pop_front();
    try {
      self->ShowRewardToast(*next.reward);
      if (next.onShown) next.onShown();
    } catch (...) {
      CrashLogger::LogException(std::current_exception());
    }
    // The callback may have destroyed the provider.
    if (!self) co_return;
  }
  self->_showingLevelNotifications = false;
}

core::WordIDs ProfileLevelingProvider::GetRewardPlace(const ProfileLevelRewardData& reward) const {
  if (reward.unlockableFeature != Feature::None)
    return reward.whereText != core::kEmptyWord ? reward.whereText
                                                : WordIDs::progression_road_feature_unlocked;
  const auto state = GetRewardItemStateData(reward);
  // Goes by what was given, or by what would be given if there is no record of it.
  const PurchasableObject* given = state ? GivenItem(reward, *state) : GetRewardItem(reward);
  const state::ItemObject* item = given ? given->item : nullptr;
  // A dynamic_cast of null gives null, so a reward without an item falls through to the general
  // text.
  return dynamic_cast<const state::WeaponObject*>(item)       ? WordIDs::level_new_with_weapons
         : dynamic_cast<const state::SkinObject*>(item)       ? WordIDs::level_new_in_wardrobe
         : dynamic_cast<const state::VehicleObject*>(item)    ? WordIDs::level_new_by_phone
         : dynamic_cast<const state::ConsumableObject*>(item) ? WordIDs::level_new_in_wallet
                                                              : WordIDs::inventory_item_got;
}

void ProfileLevelingProvider::ShowRewardToast(const ProfileLevelRewardData& reward) {
  const bool isFeature = reward.unlockableFeature != Feature::None;
  auto state = GetRewardItemStateData(reward);
  // Remembered until the road is next opened, from this toast or by another way.
  _hasPendingRoadFillAnimation = true;
  _eventMachine.FireRewardUnlockToast(
      {.Icon = state ? state->Icon : GetRewardIcon(reward),
       .HeadlineText = Ln::Get(isFeature ? GetRewardPlace(reward) : WordIDs::inventory_item_got),
       .SubtitleText = GetRewardTitle(reward),
       .GoButtonText = Ln::Get(isFeature ? WordIDs::title_show : WordIDs::title_lets_go),
       .OnGoClicked =
           [self = engine::Ref(this), &reward] {
             // The click may come long after the toast was made, when the provider is gone. The
             // reward is captured by reference and so has to outlive the toast.
             if (!self) return;
             self->ShowRewards();
             self->_rewardsScreen->ShowReward(reward);
           },
       .BadgeIcon =
           reward.whereToFind.IsValid() ? core::IconSource(reward.whereToFind) : core::IconSource()});
}

void ProfileLevelingProvider::ShowRewards() {
  _rewardsScreen->Open({});
  // The exchange plays the animation once, however many toasts came before the screen was opened.
  if (std::exchange(_hasPendingRoadFillAnimation, false)) _rewardsScreen->ShowLevelUpAnimation();
}
bool ProfileLevelingProvider::IsRewardsOpened() const { return _rewardsScreen->IsOpened(); }

// --- what was earned appears once no window hides the display ----------------------------------------------------

void ProfileLevelingProvider::OnExpChanged(const ExpChangeData& change) {
  OnExpChangedEvent(change);
  // Only a flag is kept, not each change: three gains behind a window lead to a single event when
  // it closes.
  if (_blockersCount != 0) {
    _waitingForFreeScreenEvent = true;
  } else {
    InvokeFreeScreenReceivedExp();
  }
}

void ProfileLevelingProvider::OnBlockingCalled(int delta) {
  // Blockers may overlap, so they are counted: +1, +1, -1 leaves 1, and the screen is still taken.
  _blockersCount += delta;
  if (_data.logging) engine::log::Info("[Leveling] Blocking state changed: {}", _blockersCount);
  if (_blockersCount == 0 && _waitingForFreeScreenEvent) InvokeFreeScreenReceivedExp();
}

void ProfileLevelingProvider::InvokeFreeScreenReceivedExp() {
  // Both flags are cleared before the event, so that a listener which finishes its animation at
  // once does not have its report wiped out. Until such a report, a waiting toast holds back.
  _waitingForFreeScreenEvent = _expReceiveAnimationCompleted = false;
  OnFreeScreenReceivedExpEvent();
}

}  // namespace profile
