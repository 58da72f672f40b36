#include "game/shop/gifts/gifts_screen.h"

#include <algorithm>

#include "engine/feedback/feedback.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/scroll_rect_extensions.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/screens/windows/window_hold.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/state/events/event_machine.h"
#include "game/ui/animation/shows.h"
#include "game/ui/widgets/ribbon.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
namespace shows = ui::shows;
using core::Ln;
using core::WordIDs;
using engine::Place;
using Align = engine::LayoutGroup::Align;

constexpr float kGap = 16;

GiftsScreen& GiftsScreen::Open() {
  engine::Node& node = engine::Node::Create("Gifts");
  node.SetActive(false);
  auto& self = node.AddComponent<GiftsScreen>();
  self.Build();
  node.SetActive(true);
  return self;
}

void GiftsScreen::Build() {
  engine::Ref<engine::Node> window;
  auto title = make::Row()
                   .Pad({72, 16, 72, 14})
                   .Turn(2)
                   .With(ui::Ribbon(ui::RibbonColors::kGold, 36),
                         make::Text(Ln::Get(WordIDs::app_gifts), "shout").OneLine());
  // What he plays for: the last one.
  auto finish = pieces::Plate("Finish", "window")
                    .Pad({32, 12, 48, 12})
                    .With(make::Row(24)
                              .Across(Align::Center)
                              .With(make::Picture("Icon", 128, 128).Keep(_finishItemIcon),
                                    make::Column(0)
                                        .Across(Align::Start)
                                        .With(make::Text("", "small").Named("When").Keep(_finishItemDayText),
                                              make::Title("", "heading")
                                                  .Named("What")
                                                  .Tint("accent")
                                                  .Keep(_finishItemTitleText))));
  auto list = make::Row(kGap).Named("Days").Component<ui::UniListView>(GiftItemView::Make()).Keep(_list);
  auto days = make::Scroll("List", list, true)
                  .Size(0, GiftItemView::kHeight + 32)
                  .At(Place::Bottom, 0, 164)
                  .Keep(_scrollRect);
  auto close = make::IconButton("Close", "close", "hud")
                   .Size(112, 112)
                   .Component<core::PressedByKey>(std::string("Menu"))
                   .With(pieces::KeyHint("Esc").At(Place::Bottom, 0, -20))
                   .Keep(_closeButton);
  engine::Node& screen =
      make::Screen("Screen", core::CanvasOrder::kWindows)
          .Component<core::TakesMenuKey>()
          .Component<core::HoldsGame>(core::WindowNeeds{})
          .With(make::Shade(0.66f),
                make::Layer("Window").Keep(window).With(
                    make::Column(20).At(Place::Top, 0, 56).Across(Align::Center).With(title, finish), days,
                    pieces::ActButton("TakeGift").At(Place::Bottom, 0, 48).Keep(_claimButton)),
                core::ScreenPlan::kPause(close))
          .Build(GetNode());
  _claimButton->SetText(Ln::Get(WordIDs::button_take));
  _claimFeedback = GetNode().AddComponent<engine::FeedbackPlayer>("ui/gift");
  _show = shows::InPauseToo(shows::Together(GetNode(), {shows::FadeIn(screen), shows::PopIn(*window, 0.8f)}));
  _hide = shows::InPauseToo(shows::FadeOut(screen));
  _autoHide =
      shows::InPauseToo(shows::Sequence(GetNode(), {shows::Hold(*window, 0.9f), shows::FadeOut(screen)}));
}

void GiftsScreen::Init(const std::vector<GiftData>& rows, const GiftListContext& context,
                       state::EventMachine& eventMachine) {
  _rows = rows, _context = context, _eventMachine = &eventMachine;
  _icons.MarkOpened();
  _cardContext = {.Controller = context.Controller,
                  .OnClaimEvent =
                      [this](const GiftData& gift, const std::string& placement) {
                        _context.OnClaimEvent(gift, placement);
                        OnClaimed();
                      },
                  .OnReadyByTimerEvent = [this](const GiftData&) { ShowClose(); },
                  .Icons = &_icons};
  _list->Init(rows, &_cardContext);
  _cards = _list->GetList<GiftItemView>();
  // In the middle, or from side to side on a narrow screen.
  auto& days = _scrollRect->GetNode().Require<engine::Box>();
  const float room = days.GetCanvas()->ActualSize().x - 2 * core::ScreenPlan::kMargin;
  days.SetSize({std::min(room, float(rows.size()) * (GiftItemView::kWidth + kGap) - kGap), days.Size().y});
  ScrollToPresent();
  eventMachine.FireWindowShow(WindowName);
  ShowClose();
  ShowFinish();
}

void GiftsScreen::ScrollToPresent() {
  for (GiftItemView* card : _cards) {
    const GiftState state = card->GetModel().State;
    if (state != GiftState::Progress && state != GiftState::Ready) continue;
    _scrollRect->ScrollTo(card->GetNode().Require<engine::Box>());
    return;
  }
}

void GiftsScreen::ShowFinish() {
  const GiftDayItem* last = _rows.empty() ? nullptr : _rows.back().Item;
  _finishItemIcon->GetNode().SetActive(last);
  if (!last) return;
  _finishItemDayText->SetText(Ln::Get(WordIDs::novice_daily_reward_finish_day, int(_rows.size())));
  _finishItemTitleText->SetText(Ln::Get(WordIDs::novice_daily_reward_finish_item_title, last->Description()));
  _icons.Bind(_finishItemIcon, last->Icon());
}

void GiftsScreen::UpdateData(const std::vector<GiftData>& rows) {
  _rows = rows;
  for (GiftItemView* card : _cards) {
    for (const GiftData& row : rows) {
      if (row.Day == card->GetModel().Day && row.Item == card->GetModel().Item) card->UpdateState(row);
    }
  }
  ShowClose();
}

GiftItemView* GiftsScreen::ReadyCard() const {
  GiftItemView* ready = nullptr;
  for (GiftItemView* card : _cards) {
    if (card->GetModel().State == GiftState::Ready) ready = card;
  }
  return ready;
}
void GiftsScreen::ShowClose() {
  const bool isReady = ReadyCard();
  _closeButton->GetNode().SetActive(!isReady);
  _claimButton->GetNode().SetActive(isReady);
}

void GiftsScreen::ClaimMain() {
  GiftItemView* ready = ReadyCard();
  if (!ready) return;
  _context.OnClaimEvent(ready->GetModel(), ButtonClaimMain);
  OnClaimed();
}
void GiftsScreen::OnClaimed() {
  _claimFeedback->PlayFeedbacks();
  _claimButton->GetNode().SetActive(false);
  _closeButton->GetNode().SetActive(true);
  _context.Controller->ShowGiftCloseInterstitial([self = engine::Ref(*this)] {
    if (self && self->IsActive() && !self->_hide->InProgress()) self->_autoHide->Run();
  });
}

void GiftsScreen::Close() {
  _closeButton->SetInteractable(false);
  _autoHide->Stop();
  _context.Controller->ShowGiftCloseInterstitial([self = engine::Ref(*this)] {
    if (self && self->IsActive()) self->_hide->Run();
  });
  _eventMachine->FireButtonClick(ButtonWindowClose);
}

void GiftsScreen::OnHidden() {
  _eventMachine->FireWindowClose(WindowName);
  GetNode().SetActive(false);
}
void GiftsScreen::OnAutoHidden() {
  _eventMachine->FireWindowClose(WindowNameAuto);
  OnHidden();
}

void GiftsScreen::OnEnabled() {
  _closeButton->OnClick.Add(this, &GiftsScreen::Close);
  _claimButton->OnBuyEvent.Add(this, &GiftsScreen::ClaimMain);
  _hide->Events().onComplete.Add(this, &GiftsScreen::OnHidden);
  _autoHide->Events().onComplete.Add(this, &GiftsScreen::OnAutoHidden);
  OnEnableEvent();
  _show->Run();
}
void GiftsScreen::OnDisabled() {
  _closeButton->SetInteractable(true);
  _closeButton->OnClick.Remove(this, &GiftsScreen::Close);
  _claimButton->OnBuyEvent.Remove(this, &GiftsScreen::ClaimMain);
  _hide->Events().onComplete.Remove(this, &GiftsScreen::OnHidden);
  _autoHide->Events().onComplete.Remove(this, &GiftsScreen::OnAutoHidden);
  OnDisableEvent();
}

}  // namespace shop
