#pragma once

#include <functional>

#include "engine/anim/tween.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/screens/windows/screen_presenters.h"
#include "game/profile/leveling/profile_leveling_rewards_screen_view.h"
#include "game/state/storage/storage.h"

namespace profile {

class ProfileLevelRewardData;
struct ProfileLevelingStorage;

struct ProfileLevelingRewardsScreenData : core::BaseScreenData {
  ProfileLevelingRewardsScreenData() {
    PlacementId = "profile_leveling_rewards";
    ScreenId = "level_up";
  }
};

class ProfileLevelingRewardsScreenPresenter
    : public core::BasePrefabScreenPresenter<ProfileLevelingRewardsScreenView,
                                             ProfileLevelingRewardsScreenData> {
 public:
  static constexpr const char* ShopBalanceSource = "profile_leveling_rewards";

  ProfileLevelingRewardsScreenPresenter(const ProfileLevelingProvider& provider,
                                        const ProfileLevelingData& data, state::EventMachine& eventMachine,
                                        shop::UniteShopProvider& uniteShop,
                                        state::Storage<ProfileLevelingStorage>& storage);

  void Close(bool isUserAction, bool isSilent) override;
  // He drives from the last level to this one, and takes its reward.
  void ShowLevelUpAnimation();
  engine::Event<> OnVisibleEvent;  // the page has faded in for it
  // In the large, with where he finds it or when it comes.
  void ShowReward(const ProfileLevelRewardData& reward);

 protected:
  void Initialize() override;
  void Release() override;

 private:
  using Reward = const ProfileLevelRewardData*;
  void FillStop(core::RoadStop& stop);
  void UpdateProgressBar();
  void UpdateFocusRewardView();
  void UpdateExpRulesInfo();
  void SetLevelToScreen(int level);
  void SetBusy(bool busy);
  void RunAnimations();
  float StopOfHisLevel() const;

  const ProfileLevelingProvider& _provider;
  const ProfileLevelingData& _data;
  state::EventMachine& _eventMachine;
  shop::UniteShopProvider& _uniteShop;
  state::Storage<ProfileLevelingStorage>& _storage;
  core::IconScope _icons{"ProfileLevelingRewards"};
  core::Subscriptions _listening;
  bool _isClaiming = false;  // the reward of his level is still on its way to him
  engine::Tween _animation;
  const ProfileLevelRewardData* _shown = nullptr;  // in the large
};

}  // namespace profile
