#pragma once
// The gifts of the days, over the running street: a card for each, and what waits at the end of them.

#include <vector>

#include "engine/base/event.h"
#include "game/shop/gifts/gift_item_view.h"

namespace engine {
class FeedbackPlayer;
class ScrollView;
}  // namespace engine

namespace ui {
class AbstractRunnable;
}

namespace shop {

class GiftsScreen : public engine::Component {
 public:
  static constexpr const char *WindowName = "gift", *WindowNameAuto = "gift_auto";
  static constexpr const char *ButtonWindowClose = "gift_close", *ButtonClaimMain = "claim_main";
  static constexpr float AutoScrollDuration = 0.4f;  // seconds

  static GiftsScreen& Open();  // a new one, in a node of its own

  engine::Event<> OnEnableEvent, OnDisableEvent;

  void Init(const std::vector<GiftData>& rows, const GiftListContext& context,
            state::EventMachine& eventMachine);
  void UpdateData(const std::vector<GiftData>& rows);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override { _icons.Dispose(); }

 private:
  void Build();
  GiftItemView* ReadyCard() const;
  void ScrollToPresent();
  void ShowFinish();
  void ShowClose();
  void ClaimMain();
  void OnClaimed();
  void Close();
  void OnHidden();
  void OnAutoHidden();

  engine::Ref<ui::AbstractRunnable> _show, _hide, _autoHide;
  engine::Ref<engine::Button> _closeButton;
  engine::Ref<core::PriceButtonView> _claimButton;
  engine::Ref<ui::UniListView> _list;
  engine::Ref<engine::ScrollView> _scrollRect;
  engine::Ref<engine::FeedbackPlayer> _claimFeedback;
  engine::Ref<engine::Label> _finishItemDayText, _finishItemTitleText;
  engine::Ref<engine::Image> _finishItemIcon;

  std::vector<GiftItemView*> _cards;
  GiftListContext _context, _cardContext;
  state::EventMachine* _eventMachine = nullptr;
  std::vector<GiftData> _rows;
  core::IconScope _icons{"Gifts"};
};

}  // namespace shop
