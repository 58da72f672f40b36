#pragma once
// Shows the level on the display. What he has earned flies to it as stars, at most every half minute.

#include <limits>

#include "engine/anim/tween.h"
#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace profile {

class ProfileLevelingRewardsButtonView;

class ProfileLevelingRewardsButtonPresenter : public engine::Tracked {
 public:
  static constexpr float UpdateProgressDuration = 0.3f, ReceiveEffectCooldown = 30;  // seconds

  ProfileLevelingRewardsButtonPresenter(ProfileLevelingProvider& provider,
                                        ProfileLevelingRewardsButtonView& view,
                                        state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();
  void UpdateValues();

 private:
  void OnViewActiveChanged(bool isActive);
  void OnFreeScreenReceivedExp();
  void OnExpReceivedUI();
  static engine::Task<> PlayReceiveAnimation(engine::Ref<ProfileLevelingRewardsButtonPresenter> self,
                                             int request);

  ProfileLevelingProvider& _provider;
  engine::Ref<ProfileLevelingRewardsButtonView> _view;
  state::EventMachine& _eventMachine;
  core::Subscriptions _listening;
  bool _playingReceiveAnimation = false;
  double _lastReceiveEffectTime = -std::numeric_limits<double>::infinity();  // unscaled seconds
  int _request = 0;  // a newer one ends those before it
  engine::Tween _progressTween;
};

}  // namespace profile
