#pragma once
// The screen after an order. The rewards pop up one by one, the ladder slides in, the experience is counted up, and
// then the buttons show. It only shows: the MiniGameHandler pays when it closes.

#include "engine/anim/tween.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/assets/instantiate.h"
#include "game/core/screens/windows/screen_presenters.h"
#include "game/minigames/rewards/rewards_screen_data.h"
#include "game/minigames/rewards/rewards_screen_view.h"

namespace minigames {

class MiniGameHandler;

class MiniGameRewardsScreenPresenter
    : public core::BasePrefabScreenPresenter<MiniGameRewardsScreenView, MiniGameRewardsScreenData> {
 public:
  static constexpr const char *ButtonContinue = "mg_order_rew_continue", *ButtonClose = "mg_order_rew_close";

  MiniGameRewardsScreenPresenter(const MiniGameHandler& handler, state::EventMachine& eventMachine);

  engine::Event<> OnMultiplyEvent;
  engine::Event<> OnVisibleEvent;  // it has faded in
  void UpdateData(MiniGameRewardsScreenData data);

 private:
  void Initialize() override;
  void Release() override;
  void BuildLadder();
  void ShowOrder();
  void ShowXp(int xp);
  void OnButton(const char* title);

  engine::Tween Animate(std::function<void(float)> step, engine::TweenOptions options);  // in a pause too
  void StopAnimations();
  void ShowButtons(bool shown);
  void PlayIntro();
  void PlayMain();
  void CountXp();
  void UnlockUpTo(int xp);

  const MiniGameHandler& _handler;
  state::EventMachine& _eventMachine;
  core::IconScope _icons{"MiniGameRewards"};
  std::vector<engine::Ref<engine::Node>> _orderRewardsItems;  // rewards and plus signs in turn
  std::vector<engine::Ref<MiniGameLevelRewardItemView>> _levelRewardsItems;
  std::vector<engine::Tween> _animations;
};

}  // namespace minigames
