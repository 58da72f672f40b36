#pragma once
// The road of a pass: at each level the premium reward above it and the regular one below. A finger points at the first
// one that waits.

#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/pieces/reward_card.h"
#include "game/core/screens/pieces/road.h"
#include "game/passes/seasons/pass_data_provider.h"

namespace passes {

class PassRewardsTab : public engine::Component {
 public:
  static constexpr float kRoadTop = 216;  // below the upper edge

  static engine::make::Element Make(PassDataProvider& data, const SbpSeasonData& season);
  PassRewardsTab(PassDataProvider& data, const SbpSeasonData& season) : _data(data), _season(season) {}

  void UpdateState();  // all of it
  // Shows the last level's reward while that is out of view, and leads there.
  void SetTopButton(engine::Button& button);

  // For whoever shows a reward.
  static std::string AmountOf(const shop::GiftDayItem& gift);
  static core::Rarity RarityOf(const shop::GiftDayItem& gift);

  void OnStarted() override { UpdateState(); }
  void OnLateUpdate() override;
  void OnDisabled() override {
    if (_top) _top->GetNode().SetActive(false);
  }

 private:
  void FillStop(core::RoadStop& stop);
  void FillReward(core::RewardCardView& card, const shop::GiftPickupItem* reward, int level);
  void OnRewardCardClicked(int level, bool isPremium);
  void FindNextReward();
  const shop::GiftPickupItem* TopReward() const;

  PassDataProvider& _data;
  const SbpSeasonData& _season;
  core::IconScope _icons{"PassRewards"};
  engine::Ref<core::RoadView> _road;
  engine::Ref<engine::Button> _top;
  const shop::GiftPickupItem* _next = nullptr;  // that he can take
  int _nextLevel = 0;
};

}  // namespace passes
