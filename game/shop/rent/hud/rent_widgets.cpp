// The bar of the rents, and the button that gives the most urgent one more time.

#include "engine/feedback/feedback.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/text/strings.h"
#include "game/shop/rent/hud/rent_gameplay_screen.h"
#include "game/shop/rent/rent_provider.h"
#include "game/ui/animation/shows.h"
#include "game/ui/widgets/animated_slider.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
namespace shows = ui::shows;
using engine::Place;

// --- the bar ---

make::Element RentWidget::Make() {
  // The chain ends in Hidden, so the bar comes up only when a count above zero reaches SetVisible.
  return pieces::Gauge("Rent", "clock", "orange", 248, 32)
      .Component<ui::AnimatedSlider>()
      .With(make::Text("", "hud small").Fill({48, 0, 12, 0}).Align(Place::Center).OneLine(18))
      .Component<RentWidget>()
      .Do([](engine::Node& node) {
        auto& self = node.Require<RentWidget>();
        self.slider = node.Require<ui::AnimatedSlider>();
        self.title = node.GetFirstBelow<engine::Label>(true);
        self.showWidget = shows::PopIn(node);
        self.hideWidget = shows::FadeOut(node);
        // All four animations work on this one node. OnCount therefore leaves out the punch while
        // the alert pulse is running.
        self.triggerWidget = shows::Punch(node, 1.15f);
        self.alertStateWidget = shows::Pulse(node, 1.06f, 0.35f);
        // The node has to be active for the pop-in to be seen, and it goes inactive only when the
        // fade has run to its end.
        self.showWidget->Events().onStarted.Add([&node] { node.SetActive(true); });
        self.hideWidget->Events().onComplete.Add([&node] { node.SetActive(false); });
      })
      .Hidden();
}

// Init must have come first, for the provider is null until then. Each Add has its Remove below,
// with the same object and method.
void RentWidget::AddListeners() {
  _rentProvider->OnCountChangedEvent.Add(this, &RentWidget::OnCount);
  _rentProvider->OnRemainingTimeChangedEvent.Add(this, &RentWidget::OnRemainingTime);
}
void RentWidget::RemoveListeners() {
  _rentProvider->OnCountChangedEvent.Remove(this, &RentWidget::OnCount);
  _rentProvider->OnRemainingTimeChangedEvent.Remove(this, &RentWidget::OnRemainingTime);
}

void RentWidget::OnCount(int count) {
  // Tested before SetVisible changes the flag: going from 0 to 1 only pops the bar in, while 1 to
  // 2, or 2 to 1, gives a punch. At 0 it fades without one.
  if (count > 0 && _visible && !_alerted) triggerWidget->Run();
  SetVisible(count > 0);
  title->SetText(core::Strings::GetRentedCountTitle(count));
}
void RentWidget::SetVisible(bool visible) {
  // The exchange gives back the former value, so a repeated call ends here and does not start the
  // animation again.
  if (std::exchange(_visible, visible) == visible) return;
  // The alert ends together with the bar, so the next rent starts calm and with a full slider.
  if (!visible) SetAlerted(false);
  (visible ? hideWidget : showWidget)->Stop();
  if (visible) slider->InitValue(1);
  ui::AniShorts::Restart(visible ? *showWidget : *hideWidget);
}
void RentWidget::OnRemainingTime(float share) {
  // While the bar is hidden the share is dropped, so it cannot start the pulse.
  if (!_visible) return;
  slider->SetValue(share);
  // Both numbers are on one scale. With a limit of 0.2, a share of 0.25 leaves the bar calm and
  // 0.2 itself alerts; a share that rises above the limit calms it again.
  SetAlerted(share <= _rentProvider->GetAlertPercent());
}
void RentWidget::SetAlerted(bool alerted) {
  if (std::exchange(_alerted, alerted) == alerted) return;
  if (alerted) return alertStateWidget->Run();
  alertStateWidget->Stop();
  // A pulse can be stopped at any point of its swing, so the node is put back to how it began.
  alertStateWidget->SetStartState();
}
void RentWidget::OnDisabled() {
  // The reference is empty until the last step of Make has filled it, hence the test.
  if (alertStateWidget) alertStateWidget->Stop();
}

// --- more time ---

make::Element RentExtendWidget::Make() {
  constexpr float kSize = 104;
  auto film = pieces::Badge("film", "purple", 44).At(Place::RightBottom, -6, -6);
  auto picture = make::Picture("Thing", 72, 72).Center();
  return core::WithKey(make::Button("ExtendRent", "", "advert"), "ExtendRent", Place::Top)
      .Component<core::Unasked>()
      .Size(kSize, kSize)
      .With(picture, film)
      .Component<engine::FeedbackPlayer>(std::string("ui/rent_low"))
      .Component<RentExtendWidget>()
      .Do([](engine::Node& node) {
        auto& self = node.Require<RentExtendWidget>();
        self.icon = node.Find("Thing")->Require<engine::Image>();
        self.extendButton = node.Require<engine::Button>();
        self.warning = node.Require<engine::FeedbackPlayer>();
        self.showRunnable = shows::PopIn(node);
        self.hideRunnable = shows::FadeOut(node);
        self.triggerRunnable = shows::Punch(node);
        // This pulse moves the picture only, while the other three move the whole button, so it
        // can go on beside them.
        self.iconSizeRunnable = shows::Pulse(self.icon->GetNode(), 1.2f);
        self.showRunnable->Events().onStarted.Add([&node] { node.SetActive(true); });
        self.hideRunnable->Events().onComplete.Add([&node] { node.SetActive(false); });
      })
      .Hidden();
}

void RentExtendWidget::AddListeners() {
  _rentProvider->OnAlertItemChangedEvent.Add(this, &RentExtendWidget::OnAlertItem);
  extendButton->OnClick.Add(this, &RentExtendWidget::OnExtend);
  showRunnable->Events().onComplete.Add(this, &RentExtendWidget::OnShown);
}
void RentExtendWidget::RemoveListeners() {
  _rentProvider->OnAlertItemChangedEvent.Remove(this, &RentExtendWidget::OnAlertItem);
  extendButton->OnClick.Remove(this, &RentExtendWidget::OnExtend);
  showRunnable->Events().onComplete.Remove(this, &RentExtendWidget::OnShown);
}

void RentExtendWidget::OnAlertItem(RentBase* rent) {
  // Item and icon are set first, so that an animation that starts next already has the new rent on
  // it.
  SetItem(rent);
  SetVisibleFor(rent);
}
void RentExtendWidget::SetItem(RentBase* rent) {
  _item = rent;
  // The former icon is kept aside until the new one is bound, and is released only then. With no
  // rent the source becomes empty and nothing is bound.
  const core::IconSource before = std::exchange(_shownIcon, rent ? rent->Icon() : core::IconSource());
  if (rent) _icons.Bind(icon, _shownIcon);
  if (!before.IsEmpty()) _icons.Release(before);
}
void RentExtendWidget::SetVisibleFor(RentBase* rent) {
  // One rent taking the place of another while the button is up gives a punch and no second
  // pop-in.
  if (rent && _visible) return triggerRunnable->Run();
  if (std::exchange(_visible, rent != nullptr) == _visible) return;
  if (_visible) {
    hideRunnable->Stop();
    ui::AniShorts::Restart(*showRunnable);
    iconSizeRunnable->Run();
    warning->PlayFeedbacks();
  } else {
    iconSizeRunnable->Stop();
    showRunnable->Stop();
    ui::AniShorts::Restart(*hideRunnable);
  }
}
void RentExtendWidget::OnShown() {
  // When the pop-in is over the provider is asked once more, and a different item goes the same
  // way as one from the event.
  if (_rentProvider->GetAlertItem() != _item.Get()) OnAlertItem(_rentProvider->GetAlertItem());
}
void RentExtendWidget::OnExtend() {
  // Prolongs the item that the button holds, which is the last one given to SetItem. With none,
  // the press does nothing.
  if (_item) _rentProvider->TryProlongation(*_item, false);
}
void RentExtendWidget::OnDisabled() {
  if (iconSizeRunnable) iconSizeRunnable->Stop();
}

}  // namespace shop
