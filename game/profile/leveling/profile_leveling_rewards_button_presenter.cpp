#include "game/profile/leveling/profile_leveling_rewards_button_presenter.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pieces/flights.h"
#include "game/core/text/strings.h"
#include "game/profile/leveling/profile_leveling_rewards_button_view.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/state/events/event_machine.h"

namespace profile {

using Self = ProfileLevelingRewardsButtonPresenter;

Self::ProfileLevelingRewardsButtonPresenter(ProfileLevelingProvider& provider,
                                            ProfileLevelingRewardsButtonView& view,
                                            state::EventMachine& eventMachine)
    : _provider(provider), _view(&view), _eventMachine(eventMachine) {
  UpdateValues();
}

void Self::AddListeners() {
  _listening.Add(_view->GetNode().Require<engine::Button>().OnClick, [this] { _provider.ShowRewards(); });
  _listening.Add(_provider.OnFreeScreenReceivedExpEvent, this, &Self::OnFreeScreenReceivedExp);
  _listening.Add(_provider.OnLeveledEvent, [this] { OnViewActiveChanged(true); });
  _listening.Add(_view->OnActiveChangedEvent, this, &Self::OnViewActiveChanged);
}
void Self::RemoveListeners() { _listening.Clear(); }

void Self::UpdateValues() {
  if (!_view) return;
  _view->levelText->SetText(std::to_string(_provider.GetLevel()));
  _view->expSlider->SetValue(_provider.GetCurrentLevelProgress());
  _view->progressionText->SetText(
      _provider.ReachedMaxLevel()
          ? ""
          : core::Strings::GetCounter(int(_provider.GetExp()), int(_provider.GetNextRewardRequiredExp())));
}

void Self::OnViewActiveChanged(bool isActive) {
  if (!isActive) {
    _progressTween.Stop();
    _playingReceiveAnimation = false;
  } else if (_progressTween.IsOver() && !_provider.WaitingForFreeScreenEvent() && !_playingReceiveAnimation) {
    UpdateValues();
  }
}

void Self::OnFreeScreenReceivedExp() {
  const double now = engine::TheClock().UnscaledTime();
  if (now - _lastReceiveEffectTime < ReceiveEffectCooldown) {
    UpdateValues();
    _eventMachine.FireProfileLevelingExpReceiveAnimationCompleted();
    return;
  }
  _lastReceiveEffectTime = now;
  _playingReceiveAnimation = true;
  PlayReceiveAnimation(this, ++_request).Forget();
}

engine::Task<> Self::PlayReceiveAnimation(engine::Ref<Self> self, int request) {
  while (self->_view && !self->_view->GetNode().IsActive()) {
    co_await engine::NextFrame();
    if (!self || self->_request != request) co_return;
  }
  if (!self->_view) co_return;
  core::Flights::Send({.sprite = "star",
                       .count = 5,
                       .fromPixels = engine::TheUi().ScreenSize() * 0.5f,
                       .to = self->_view->GetNode(),
                       .size = 56,
                       .onLast = [self] {
                         if (self && self->_view) self->OnExpReceivedUI();
                       }});
}

void Self::OnExpReceivedUI() {
  float target = _provider.GetCurrentLevelProgress();
  if (target <= 0) target = 1;  // a level has just been completed
  _progressTween.Stop();
  engine::Slider& slider = *_view->expSlider;
  _progressTween = engine::TheTweens().Float(
      _view.Get(), slider.Value(), target, [&slider](float value) { slider.SetValue(value); },
      {.duration = UpdateProgressDuration, .ease = engine::ease::OutBack, .onComplete = [this] {
         UpdateValues();
         _playingReceiveAnimation = false;
         _eventMachine.FireProfileLevelingExpReceiveAnimationCompleted();
       }});
}

}  // namespace profile
