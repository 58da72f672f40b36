#include "game/shop/gifts/gift_item_view.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/strings.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/ui/animation/shows.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::RewardState;
using core::Strings;
using engine::Place;
using Align = engine::LayoutGroup::Align;

static make::Element Worth(const char* name, const char* sprite) {
  return make::Row(6)
      .Named(name)
      .Along(Align::Center)
      .Across(Align::Center)
      .With(make::Icon(sprite, 34), make::Text("", "hud small").Named("Amount"));
}

make::Element GiftItemView::Make() {
  auto time = pieces::Plate("Wait", "pill")
                  .Edge(Place::Bottom, 52, {8, 0, 8, 10})
                  .With(make::Text("", "message").Named("Time").Fill().Align(Place::Center).OneLine(18));
  return make::Column(10)
      .Named("Day")
      .Size(kWidth, kHeight)
      .Across(Align::Center)
      .With(make::Text("", "hud").Named("Title").Align(Place::Center).OneLine(24),
            pieces::RewardCard("Claim", kWidth).With(time),
            make::Text("", "hud small").Named("Content").Width(kWidth).Align(Place::Center).OneLine(18),
            make::Column(2).With(Worth("Money", "money"), Worth("Gold", "gold")))
      .Do([](engine::Node& node) {
        auto& self = node.AddComponent<GiftItemView>();
        auto label = [&node](const char* part) -> engine::Label& {
          engine::Node* found = node.FindBelow(part);
          return (found->GetComponent<engine::Label>() ? *found : *found->FindBelow("Amount"))
              .Require<engine::Label>();
        };
        self.card = node.FindBelow("Claim")->Require<core::RewardCardView>();
        self.claim = self.card->Button();
        self.dayTitle = label("Title"), self.contentDescription = label("Content");
        self.money = label("Money"), self.gold = label("Gold"), self.timer = label("Time");
        self.moneyContainer = node.FindBelow("Money"), self.goldContainer = node.FindBelow("Gold");
        self.timerContainer = node.FindBelow("Wait");
      });
}

void GiftItemView::Init(GiftData model, GiftListContext* context) {
  _model = model;
  _context = context;
  const GiftDayItem& gift = *_model.Item;
  dayTitle->SetText(Strings::GetDayTitle(_model.Day));
  contentDescription->SetText(gift.Description());
  moneyContainer->SetActive(gift.GetMoneyValue() > 0);
  money->SetText(Strings::GetPositiveSignedCount(int(gift.GetMoneyValue())));
  goldContainer->SetActive(gift.GetGoldValue() > 0);
  gold->SetText(Strings::GetPositiveSignedCount(int(gift.GetGoldValue())));
  ShowState();
  if (_model.State != GiftState::Future) BindIcon();
}

void GiftItemView::UpdateState(const GiftData& model) {
  _lastState = _model.Item ? _model.State : GiftState::Future;
  _model = model;
  ShowState();
}
void GiftItemView::UpdateState(GiftState state) {
  GiftData next = _model;
  next.State = state;
  UpdateState(next);
}

void GiftItemView::BindIcon() { _context->Icons->Bind(card->icon, _model.Item->Icon()); }

void GiftItemView::ShowState() {
  const GiftState state = _model.State;
  const bool isHidden = state == GiftState::Future;
  card->Set({.rarity = _model.Item->GetGoldValue() > 0 ? core::Rarity::Legendary : core::Rarity::Common,
             .state = state == GiftState::Received   ? RewardState::Taken
                      : state == GiftState::Ready    ? RewardState::Ready
                      : state == GiftState::Progress ? RewardState::Next
                                                     : RewardState::Locked});
  claim->SetInteractable(state == GiftState::Ready);
  timerContainer->SetActive(state == GiftState::Progress);
  contentDescription->GetNode().SetActive(!isHidden);
  if (state == GiftState::Progress) ShowTime();
  if (isHidden) {
    card->icon->SetSprite("gift");  // what it is stays a surprise
  } else if (state == GiftState::Received || state == GiftState::Next || state == GiftState::FutureVisible) {
    BindIcon();
  }
  if (state == GiftState::Received && _lastState == GiftState::Ready && IsActive())
    ui::AniShorts::RunOrForce(ui::shows::InPauseToo(ui::shows::Punch(card->GetNode(), 1.2f)));
}

void GiftItemView::ShowTime() {
  timer->SetText(
      Strings::GetRemainingTimeHms(core::TimeSpan::FromSeconds(_context->Controller->GetRemainingSeconds())));
}

void GiftItemView::OnUpdate() {
  if (!_context || _model.State != GiftState::Progress) return;
  _sinceSecond += engine::TheClock().DeltaTime();
  if (_sinceSecond < 1) return;
  _sinceSecond = 0;
  ShowTime();
  if (_context->Controller->GetRemainingSeconds() > 0) return;
  UpdateState(GiftState::Ready);
  _context->OnReadyByTimerEvent(_model);
}

void GiftItemView::OnEnabled() { claim->OnClick.Add(this, &GiftItemView::OnClaim); }
void GiftItemView::OnDisabled() { claim->OnClick.Remove(this, &GiftItemView::OnClaim); }
void GiftItemView::OnClaim() {
  if (_model.State == GiftState::Ready) _context->OnClaimEvent(_model, ButtonClaimCard);
}

}  // namespace shop
