#pragma once
// The display's widget that names the player's goal, the one after it and the time left. A tap on it shows or hides
// the way. The goal is the story's, unless another feature raises one of its own (i_target_item.h). Changes are shown
// one after the other.

#include <deque>
#include <optional>
#include <string>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace core {
class LocalisedText;
}
namespace engine {
class Button;
class FeedbackPlayer;
class Image;
class Label;
}  // namespace engine
namespace map {
class NavigatorModule;
}
namespace state {
class EventMachine;
class PlayerMachine;
}  // namespace state
namespace ui {
class AbstractRunnable;
}

namespace story {

class IMission;
class ITargetItem;
class MissionsHandler;

class TargetController : public engine::Component {
 public:
  static TargetController& Build(engine::Node& column);  // it switches that node on and off

  void Init(MissionsHandler& missions, map::NavigatorModule& navigator, state::EventMachine& eventMachine,
            state::PlayerMachine& playerMachine);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void RecoverState();  // after somebody else has had the navigator
  void TriggerDefaultState() { ShowCurrentMission(); }

  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  using Animation = engine::Ref<ui::AbstractRunnable>;

  // A goal as it was when it was raised.
  struct Goal {
    explicit Goal(const ITargetItem& item);
    std::string Title() const;  // in today's language
    std::string id, title;
    core::WordIDs titleWord;
    std::optional<std::string> nextTitle;
    bool isMission, isFailed, hasTimer, isNextSilent = false;
  };
  enum class Change { Show, Trigger, Hide, HideFailed };
  struct RunnableCommand {
    Goal item;
    Change change;
  };
  // The second line, or the countdown.
  struct Part {
    Animation show, hide;
    bool isPresented = false;
  };

  void OnMissionStarted(IMission* mission);
  void ShowMission(IMission* mission);
  void ShowCurrentMission();
  bool IsSayingGoodbye() const;
  bool IsStoryShown(const IMission& mission) const;
  void OnMissionUpdated(IMission* mission, const std::string& stage);
  bool ReachesTrigger(float end);  // units above the foot of the screen
  void MakeRoom();
  void TellStoryStep();
  const IMission* StoryBesideWork() const;
  void ShowStoryBesideWork();
  void OnMissionWon();
  void OnMissionOver(IMission* mission, Change change);
  void OnTargetChanged(ITargetItem* item);
  void OnExploration();
  void OnLanguageChanged();
  void OnMissionButton();

  void Enqueue(const ITargetItem& item, Change change);
  void RunHead();
  void OnAnimationComplete();
  void Play(ui::AbstractRunnable& animation);
  void Present(Part& part, bool shown);
  void UpdateSubmission(const Goal& item);
  void ShowSubmissionAtOnce();
  void UpdateTimer(float seconds);

  std::string NavigationId() const;
  bool IsStoryLeading() const;
  bool IsNavigatorTaken() const;
  void UpdateMissionNavigator();
  void UpdateIconState();
  void UpdateWayHint();

  Animation _showWidget, _hideWidget, _hideFailedWidget, _triggerWidget;
  Part _timer, _submission;
  float _submissionHeight = 0;  // units, also while it gives way
  engine::Ref<engine::Node> _trigger;
  engine::Ref<engine::Label> _title, _submissionTitle, _timerTitle;
  engine::Ref<core::LocalisedText> _submissionKind;
  engine::Ref<engine::Button> _missionButton, _submissionButton;
  engine::Ref<engine::Image> _questIcon;
  engine::Ref<engine::Node> _wayHint;
  engine::Ref<engine::FeedbackPlayer> _jingle;

  engine::Ref<MissionsHandler> _missionsHandler;
  engine::Ref<map::NavigatorModule> _navigator;
  state::EventMachine* _eventMachine = nullptr;
  state::PlayerMachine* _playerMachine = nullptr;
  core::Subscriptions _listening;

  std::deque<RunnableCommand> _animationQueue;  // the first is being shown
  std::optional<Goal> _currentItem;
  std::optional<std::string> _ownerItem;  // the id of another feature's goal, which keeps the story out
  bool _isMissionNavigatorVisible = true;
  bool _isWayHidden = false;
  std::string _storyWay;  // the id of the last list by which the story has led
  bool _isStepUntold = false;
  bool _hasMovedOnAtWork = false;  // the story, since another feature's goal has held the widget
  bool _isMissionWon = false;      // its reward is being shown
};

}  // namespace story
