#pragma once
// Shows what the player has got, one toast after another, each for some seconds of real time. A pause, a window or what
// matters more hides the toast, and it comes back with its whole time. Anybody raises one by
// EventMachine::FireRewardUnlockToast.

#include <deque>
#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"
#include "game/state/events/reward_unlock_toast_data.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

namespace ui {

class AbstractRunnable;

class RewardUnlockToastScreen : public engine::Component {
 public:
  static constexpr float AutoDismissDelay = 5;  // seconds

  static RewardUnlockToastScreen& Build(engine::Node& node);
  void Init(state::EventMachine& eventMachine, core::TimeScaleProvider& timeScale);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  void Enqueue(const state::RewardUnlockToastData& data);
  bool IsBlocked() const;
  void OnUpdate() override;

 private:
  using Toast = std::shared_ptr<const state::RewardUnlockToastData>;
  static engine::Task<> LoadAndPresent(engine::Ref<RewardUnlockToastScreen> self, Toast toast);
  void ShowNext();
  void FitIn();
  void Present();
  void ShowGoButton();
  engine::Routine Countdown(float duration);
  void OnDismiss();
  void OnGo();
  void Close();
  void Suspend();
  void Resume();
  void ReleaseIcons();
  void ReleaseFadingIcons();

  engine::Ref<engine::Image> _icon, _badgeIcon;
  engine::Ref<engine::Label> _headlineText, _subtitleText, _goButtonText, _badgeText;
  engine::Ref<engine::Node> _screen, _goButton, _adsIcon, _badge;
  engine::Ref<engine::Slider> _progress;
  engine::Ref<AbstractRunnable> _show, _hide;

  state::EventMachine* _eventMachine = nullptr;
  engine::Ref<core::TimeScaleProvider> _timeScale;
  core::Subscriptions _listening;
  std::deque<Toast> _pending;
  Toast _current;  // on the screen, hidden by a pause, or waiting for its icons
  core::IconScope _icons{"RewardUnlockToast"};
  const engine::Sprite *_iconSprite = nullptr, *_badgeSprite = nullptr;
  std::vector<core::IconSource> _fadingIcons;  // of the toast before, which may still be seen
  engine::RoutineHandle _dismissRoutine;       // while its buttons count
  bool _iconsReady = false, _suspended = false;
};

}  // namespace ui
