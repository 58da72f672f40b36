#pragma once
// One day on the gifts' window: what it brings, and how near it is.

#include <string>

#include "game/core/assets/icon_scope.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/pieces/reward_card.h"
#include "game/shop/gifts/gift_data.h"
#include "game/ui/widgets/uni_list_view.h"

namespace shop {

class GiftsController;

// What all cards of the window share.
struct GiftListContext {
  GiftsController* Controller = nullptr;
  std::function<void(const GiftData&, const std::string& placement)> OnClaimEvent;
  std::function<void(const GiftData&)> OnReadyByTimerEvent;
  core::IconScope* Icons = nullptr;
};

class GiftItemView : public engine::Component, public ui::IListItemView<GiftData, GiftListContext*> {
 public:
  static constexpr const char* ButtonClaimCard = "claim_card";
  static constexpr float kWidth = 212, kHeight = 412;
  static engine::make::Element Make();

  engine::Ref<core::RewardCardView> card;
  engine::Ref<engine::Button> claim;
  engine::Ref<engine::Label> money, gold, timer, dayTitle, contentDescription;
  engine::Ref<engine::Node> moneyContainer, goldContainer, timerContainer;

  void Init(GiftData model, GiftListContext* context) override;
  void UpdateState(const GiftData& model);
  void UpdateState(GiftState state);
  const GiftData& GetModel() const { return _model; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void OnClaim();
  void ShowState();
  void BindIcon();
  void ShowTime();

  GiftData _model;
  GiftListContext* _context = nullptr;
  GiftState _lastState = GiftState::Future;
  float _sinceSecond = 0;
};

}  // namespace shop
