#pragma once
// The profile level: what the player's deeds have earned, what each level opens and gives.
//
//   if (!levels.FeatureUnlocked(Feature::ActivityTaxi))
//     Say(levels.LevelOfReward(levels.GetFeatureReward(Feature::ActivityTaxi)));

#include <deque>
#include <functional>
#include <memory>
#include <optional>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/pets/earning_type.h"
#include "game/profile/leveling/exp_change_data.h"
#include "game/state/storage/storage.h"

namespace core {
class IconSource;
}
namespace shop {
class PurchaseDirector;
}
namespace state {
class SaveMachine;
}

namespace profile {

class ProfileLevelRewardData;
class ProfileLevelingExpController;
class ProfileLevelingExpGainController;
class ProfileLevelingRewardsScreenPresenter;
class SkinEquipTrackingController;
struct ProfileLevelingStorage;
struct RewardItemStateData;

class ProfileLevelingProvider : public engine::Tracked {
 public:
  using Feature = core::ProfileLevelingUnlockableFeature;
  using Reward = const ProfileLevelRewardData*;  // null: there is none
  static constexpr int StartLevel = 1;
  static constexpr const char* LevelUpPlacement = "level_up";
  static constexpr float ExpReceiveAnimationTimeout = 2;  // seconds of game time

  ProfileLevelingProvider(state::EventMachine& eventMachine, state::SaveMachine& save,
                          core::RegistrationProvider& registration, ProfileLevelingData* data,
                          state::InventoryMachine& inventory, state::InventoryMapperProvider& mapper,
                          state::PlayerProvider& player, skins::SkinProvider& skins,
                          shop::UniteShopProvider& uniteShop, story::MissionsProvider& missions,
                          skins::SkinCoinRewards& skinCoins);
  ~ProfileLevelingProvider();
  void Initialize();  // gives what is due: to players of old, and for levels that have got a reward since
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnLeveledEvent;
  engine::Event<Feature> OnFeatureUnlockedEvent;
  engine::Event<const ExpChangeData&> OnExpChangedEvent;
  engine::Event<> OnFreeScreenReceivedExpEvent;  // no window hides the display: show what was earned

  int GetLevel() const;
  float GetExp() const;  // within this level
  bool ReachedMaxLevel() const;
  float GetNextRewardRequiredExp() const;  // 0 on the last level
  float GetCurrentLevelProgress() const;   // 0 to 1
  bool FeatureUnlocked(Feature feature) const;

  // The reward of a level is that for reaching it, so level 1 has none.
  Reward GetCurrentReward() const { return GetRewardByIndex(GetRewardIndexByLevel(GetLevel())); }
  Reward GetNextReward() const { return GetRewardByIndex(GetRewardIndexByLevel(GetLevel()) + 1); }
  Reward GetPreviousReward() const { return GetRewardByIndex(GetRewardIndexByLevel(GetLevel()) - 1); }
  Reward GetReward(int level) const {
    return GetRewardByIndex(GetRewardIndexByLevel(level) + 1);
  }  // of the next
  Reward GetRewardByIndex(int index) const;
  int GetRewardIndexByLevel(int level) const;
  Reward GetNextFocusReward() const;
  Reward GetFeatureReward(Feature feature) const;
  int LevelOfReward(Reward reward) const;  // 1 without one
  static Feature EarningTypeToFeature(pets::EarningType type);

  bool IsRewardClaimed(const ProfileLevelRewardData& reward) const;
  std::optional<RewardItemStateData> GetRewardItemStateData(const ProfileLevelRewardData& reward) const;
  // What the reward would give now; null for a mere feature.
  state::PurchasableObject* GetRewardItem(const ProfileLevelRewardData& reward) const;
  core::IconSource GetRewardIcon(const ProfileLevelRewardData& reward) const;
  // "Revolver", "Tokens x25": what was given, or would be.
  std::string GetRewardTitle(const ProfileLevelRewardData& reward) const;
  core::WordIDs GetRewardPlace(const ProfileLevelRewardData& reward) const;  // where he finds it

  // Levels up as often as there is experience for it. The callback comes with the notice, or at once without one.
  void TryLevelUp(std::function<void()> onComplete);
  void ShowRewards();  // the road of levels
  bool IsRewardsOpened() const;
  bool WaitingForFreeScreenEvent() const { return _waitingForFreeScreenEvent; }
  void InvokeFreeScreenReceivedExp();

  bool ExpDisabled = false;  // by a tutorial: gains are ignored

 private:
  struct Notification {
    Reward reward;
    std::function<void()> onShown;
  };

  ProfileLevelingStorage& Record() const;
  bool HasPlayedBefore() const;
  void MendLevel();
  void TrySetStartLevelForOldPlayers();
  void SetStartLevelForOldPlayers();
  void ConsumeUnclaimedRewards();
  bool UnlockFeature(Feature feature);
  void TryClaimReward(Reward reward);
  void Grant(const state::PurchasableObject& item, RewardItemStateData& state);
  // Null for a mere feature.
  const state::PurchasableObject* GivenItem(const ProfileLevelRewardData& reward,
                                            const RewardItemStateData& state) const;
  void SetLook(const ProfileLevelRewardData& reward, RewardItemStateData& state) const;
  void LevelUp(std::function<void()> onShown);
  static engine::Task<> ShowPendingLevelNotifications(engine::Ref<ProfileLevelingProvider> self);
  void ShowRewardToast(const ProfileLevelRewardData& reward);
  void OnExpChanged(const ExpChangeData& change);
  void OnBlockingCalled(int delta);
  void OnExpReceiveAnimationCompleted() { _expReceiveAnimationCompleted = true; }

  state::EventMachine& _eventMachine;
  state::SaveMachine& _save;
  core::RegistrationProvider& _registration;
  const ProfileLevelingData& _data;
  state::InventoryMachine& _inventory;
  story::MissionsProvider& _missions;
  skins::SkinCoinRewards& _skinCoins;
  std::unique_ptr<shop::PurchaseDirector> _purchases;
  const std::unique_ptr<ProfileLevelingRewardsScreenPresenter> _rewardsScreen;
  std::unique_ptr<SkinEquipTrackingController> _skinEquipTracking;
  std::unique_ptr<ProfileLevelingExpController> _expController;
  std::unique_ptr<ProfileLevelingExpGainController> _expGainController;

  std::deque<Notification> _pendingLevelNotifications;
  int _blockersCount = 0;  // windows that hide the display
  bool _waitingForFreeScreenEvent = false, _expReceiveAnimationCompleted = false;
  bool _isLevelingUp = false, _showingLevelNotifications = false, _hasPendingRoadFillAnimation = false;
};

}  // namespace profile
