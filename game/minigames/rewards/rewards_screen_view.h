#pragma once
// How the screen after an order looks: what it pays in a row, and below that the ladder of the job's levels.

#include "engine/ui/make.h"
#include "game/core/screens/windows/base_screen_view.h"

namespace engine {
class FeedbackPlayer;
}

namespace minigames {

// What a level gives: more pay, and perhaps a vehicle.
class MiniGameLevelRewardItemView : public engine::Component {
 public:
  engine::Ref<engine::Label> multiplierText;
  engine::Ref<engine::Image> backgroundImage, rewardImage;
  engine::Ref<engine::Node> rewardLockerImageGo;
  int xp = 0;  // that unlocks it

  bool IsLocked() const { return _isLocked; }
  void SetLocked(bool locked, engine::Color background);

 private:
  bool _isLocked = false;
};

class MiniGameRewardsScreenView : public core::BaseScreenView {
 public:
  static constexpr const char* kTemplate = "jobs/rewards_screen";
  static void Build(engine::Node& root);

  struct MiniGameOrderRewardItemView {
    engine::Ref<engine::Node> content;
    engine::Ref<engine::Image> iconImage;
  };
  MiniGameOrderRewardItemView AddOrderReward(const std::string& title, int count);
  engine::Node& AddPlusSign();
  // The first level takes no experience and gives nothing: it has no card, and null is returned.
  MiniGameLevelRewardItemView* AddLevel(int level, int score);

  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::Label> professionTitleText, currentXpValueText, multiplyValueText;
  engine::Ref<engine::Image> mascotImage;
  engine::Ref<engine::Node> orderRewardsContainer, levelsContainer, currentXpValueContainer, buttons;
  engine::Ref<engine::Button> continueButton, closeButton, multiplyButton;
  engine::Ref<engine::Slider> progressSlider;
  engine::Ref<engine::ScrollView> pageScrollRect;
  engine::Ref<engine::FeedbackPlayer> screenShowFeedback, orderShowFeedback, sliderCountFeedback,
      slideFeedback, unlockFeedback;
};

}  // namespace minigames
