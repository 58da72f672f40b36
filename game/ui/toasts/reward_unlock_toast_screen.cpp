#include "game/ui/toasts/reward_unlock_toast_screen.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/ui/finger_rules.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/top_message.h"
#include "game/core/time/time_scale_provider.h"
#include "game/state/events/event_machine.h"
#include "game/ui/animation/shows.h"

namespace ui {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

constexpr float kWords = 304;  // units

RewardUnlockToastScreen& RewardUnlockToastScreen::Build(Node& node) {
  auto& self = node.AddComponent<RewardUnlockToastScreen>();
  node.AddComponent<engine::FeedbackPlayer>("ui/toast");
  auto badge = pieces::Plate("Badge", "tag")
                   .At(Place::RightBottom, -20, -12)
                   .Pad({6, 0, 12, 0})
                   .Keep(self._badge)
                   .With(make::Row(2).With(make::Picture("Picture", 36, 36).Keep(self._badgeIcon),
                                           make::Text("", "message").Keep(self._badgeText)));
  auto picture = pieces::Plate("Frame", "showcase")
                     .Size(104, 104)
                     .With(make::Picture("Picture", 0, 0).Fill(6).Keep(self._icon), badge);
  auto words = make::Column(4).Named("Words").Width(kWords).With(
      make::Text("", "tag").Named("Headline").OneLine(20).Keep(self._headlineText),
      make::Text("", "heading").Named("Subtitle").OneLine(20).Keep(self._subtitleText), make::Space(4),
      make::Bar("TimeLeft").Size(kWords, 8).Keep(self._progress));
  auto go = core::WithKey(make::Button("Go", "", "primary", "film")
                              .Keep(self._goButton)
                              .OnClick(&self, &RewardUnlockToastScreen::OnGo),
                          "AcceptCall");
  engine::Ref<Node> toast;
  auto plate =
      pieces::Plate("Toast", "toast")
          .Component<core::TopMessage>(core::TopRank::Gain)
          .Component<core::Unasked>()
          .Component<engine::PressedAtRest>()
          .Pad({16, 14, 0, 14})
          .Keep(toast)
          .With(make::Row(0).With(picture, make::Space(32).Named("BesideFrame"), words, make::Space(16), go,
                                  make::IconButton("Dismiss", "close", "plain")
                                      .OnClick(&self, &RewardUnlockToastScreen::OnDismiss)));
  make::Screen("Toasts", core::CanvasOrder::kToasts)
      .Hidden()
      .Keep(self._screen)
      .With(make::Layer("Room").With(
          core::BelowLasting::Place(make::Column(0).Across(Align::Center)).With(plate)))
      .Build(node);
  self._adsIcon = self._goButton->Find("Icon");
  self._goButtonText = self._goButton->Require<engine::Button>().label;
  self._show = shows::InPauseToo(shows::SlideIn(*toast, {0, 120}));
  self._hide = shows::InPauseToo(shows::SlideOut(*toast, {0, 120}));
  self._hide->Events().onComplete.Add(&self, [&self] { self._screen->SetActive(false); });
  self._hide->Events().onComplete.Add(&self, &RewardUnlockToastScreen::ReleaseFadingIcons);
  self._hide->Events().onStopped.Add(&self, &RewardUnlockToastScreen::ReleaseFadingIcons);
  return self;
}

void RewardUnlockToastScreen::Init(state::EventMachine& eventMachine, core::TimeScaleProvider& timeScale) {
  _eventMachine = &eventMachine;
  _timeScale = timeScale;
}

void RewardUnlockToastScreen::AddListeners() {
  _listening.Add(_eventMachine->OnRewardUnlockToast, this, &RewardUnlockToastScreen::Enqueue);
  _listening.Add(_timeScale->OnPauseEvent, this, &RewardUnlockToastScreen::Suspend);
  _listening.Add(_timeScale->OnPlayEvent, this, &RewardUnlockToastScreen::Resume);
}

bool RewardUnlockToastScreen::IsBlocked() const {
  return _timeScale->Paused() || core::IsGameCovered() || !core::TopMessage::IsFreeFor(core::TopRank::Gain);
}

void RewardUnlockToastScreen::OnUpdate() {
  if (!_current && _pending.empty()) return;
  IsBlocked() ? Suspend() : Resume();
}

void RewardUnlockToastScreen::Enqueue(const state::RewardUnlockToastData& data) {
  _pending.push_back(std::make_shared<state::RewardUnlockToastData>(data));
  if (!_current && !IsBlocked()) ShowNext();
}

void RewardUnlockToastScreen::ShowNext() {
  ReleaseIcons();
  _current = nullptr;
  if (_pending.empty()) return;
  _current = std::move(_pending.front());
  _pending.pop_front();
  LoadAndPresent(this, _current).Forget();
}

engine::Task<> RewardUnlockToastScreen::LoadAndPresent(engine::Ref<RewardUnlockToastScreen> self,
                                                       Toast toast) {
  auto loadingIcon = self->_icons.Load(toast->Icon), loadingBadge = self->_icons.Load(toast->BadgeIcon);
  const engine::Sprite* icon = co_await loadingIcon;
  const engine::Sprite* badge = co_await loadingBadge;
  if (!self) co_return;  // its icons went with it
  if (self->_current != toast) {
    self->_icons.Release(toast->Icon);
    self->_icons.Release(toast->BadgeIcon);
    co_return;
  }
  self->_iconSprite = icon;
  self->_badgeSprite = badge;
  self->_iconsReady = true;
  if (!self->_suspended) self->Present();
}

// On a narrow screen it stands between the mission and the weapon; a long word on its button gets smaller.
void RewardUnlockToastScreen::FitIn() {
  const bool isNarrow = core::IsNarrowScreen();
  const float room = isNarrow ? 60 : 0;  // for what stands at its right
  GetNode().FindBelow("Room")->Require<engine::Box>().Fill(0, 0, room, 0);
  for (const char* part : {"Words", "TimeLeft"}) {
    auto& box = GetNode().FindBelow(part)->Require<engine::Box>();
    box.SetSize({isNarrow ? 212 : core::IsLongPhone() ? 240 : kWords, box.Size().y});
  }
  auto& place = GetNode().FindBelow("Toast")->Parent()->Require<engine::Box>();
  place.fitsWidth = !isNarrow;
  place.SetSize({508, place.Size().y});
  auto& button = _goButton->Require<engine::LayoutGroup>();
  button.padding = {isNarrow ? 16.0f : 36.0f, 0};
  button.Mark();
}

void RewardUnlockToastScreen::Present() {
  FitIn();
  const state::RewardUnlockToastData& toast = *_current;
  _icon->SetSprite(_iconSprite);
  _icon->SetEnabled(_iconSprite);
  _headlineText->SetText(toast.HeadlineText);
  _subtitleText->SetText(toast.SubtitleText);
  _goButtonText->SetText(toast.GoButtonText);
  ShowGoButton();
  _adsIcon->SetActive(toast.ShowAdsIcon);  // the button's row makes room for it
  _badge->SetActive(_badgeSprite);
  _badgeIcon->SetSprite(_badgeSprite);
  _badgeText->SetText(toast.BadgeText);

  ReleaseFadingIcons();
  _hide->Stop();
  _screen->SetActive(true);
  _show->Run();
  GetNode().Require<engine::FeedbackPlayer>().PlayFeedbacks();
  _dismissRoutine =
      StartCoroutine(Countdown(toast.DisplayDuration > 0 ? toast.DisplayDuration : AutoDismissDelay));
}

void RewardUnlockToastScreen::ShowGoButton() {
  const bool canGo = _current->OnGoClicked && (!_current->CanGo || _current->CanGo());
  _goButton->SetActive(canGo);
  for (const char* part : {"Frame", "BesideFrame"})
    GetNode().FindBelow(part)->SetActive(!canGo || !core::IsNarrowScreen());  // no room for both
}

engine::Routine RewardUnlockToastScreen::Countdown(float duration) {
  for (float remaining = duration; remaining > 0; remaining -= engine::TheClock().UnscaledDeltaTime()) {
    _progress->SetValue(remaining / duration);
    ShowGoButton();
    co_yield engine::Wait::Frame();
  }
  _progress->SetValue(0);
  OnDismiss();
}

// The callbacks come last, and from a toast that is held here: they may raise the next one.
void RewardUnlockToastScreen::OnDismiss() {
  if (!_dismissRoutine) return;
  Toast toast = _current;
  Close();
  if (toast->OnDismissed) toast->OnDismissed();
}

void RewardUnlockToastScreen::OnGo() {
  if (!_dismissRoutine) return;
  Toast toast = _current;
  Close();
  toast->OnGoClicked();
}

void RewardUnlockToastScreen::Close() {
  StopCoroutine(std::exchange(_dismissRoutine, {}));
  ShowNext();
  if (_current) return;
  _show->Stop();
  _hide->Run();
}

void RewardUnlockToastScreen::Suspend() {
  if (!_current || _suspended) return;
  _suspended = true;
  StopCoroutine(std::exchange(_dismissRoutine, {}));
  _show->Stop();
  _screen->SetActive(false);
}

void RewardUnlockToastScreen::Resume() {
  if (IsBlocked()) return;
  if (std::exchange(_suspended, false)) {
    if (_iconsReady) Present();
  } else if (!_current) {
    ShowNext();
  }
}

void RewardUnlockToastScreen::ReleaseIcons() {
  if (std::exchange(_iconsReady, false))
    _fadingIcons.insert(_fadingIcons.end(), {_current->Icon, _current->BadgeIcon});
}

void RewardUnlockToastScreen::ReleaseFadingIcons() {
  for (const core::IconSource& icon : std::exchange(_fadingIcons, {})) _icons.Release(icon);
}

}  // namespace ui
