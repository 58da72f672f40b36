#include "game/story/missions/widget/target_controller.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/ln.h"
#include "game/core/text/localisation.h"
#include "game/core/text/localised_text.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/map/navigation/navigator_module.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/story/missions/kinds/story_missions.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/widget/mission_target.h"
#include "game/ui/animation/abstract_runnable.h"

namespace story {

TargetController::Goal::Goal(const ITargetItem& item)
    : id(item.GetId()),
      title(item.GetTitle()),
      titleWord(item.GetTitleWord()),
      isMission(dynamic_cast<const MissionTarget*>(&item) != nullptr),
      isFailed(item.IsFailed()),
      hasTimer(item.HasTimer()) {
  if (auto next = item.GetNextSubmission()) {
    nextTitle = next->GetTitle();
    isNextSilent = next->IsSilent();
  }
}

std::string TargetController::Goal::Title() const {
  return titleWord == core::kEmptyWord ? title : core::Ln::Get(titleWord);
}

void TargetController::Init(MissionsHandler& missions, map::NavigatorModule& navigator,
                            state::EventMachine& eventMachine, state::PlayerMachine& playerMachine) {
  _missionsHandler = missions;
  _navigator = navigator;
  _eventMachine = &eventMachine;
  _playerMachine = &playerMachine;
}

void TargetController::AddListeners() {
  using Self = TargetController;
  for (const Animation& animation : {_showWidget, _hideWidget, _triggerWidget, _hideFailedWidget}) {
    _listening.Add(animation->Events().onComplete, this, &Self::OnAnimationComplete);
  }
  MissionsHandler& missions = *_missionsHandler;
  _listening.Add(missions.OnStartedEvent, this, &Self::OnMissionStarted);
  _listening.Add(missions.OnUpdatedEvent, this, &Self::OnMissionUpdated);
  _listening.Add(missions.OnTitleChangedEvent, [this](IMission* mission) { OnMissionUpdated(mission, {}); });
  _listening.Add(missions.OnCompleteEvent,
                 [this](IMission* mission) { OnMissionOver(mission, Change::Hide); });
  _listening.Add(missions.OnFailedEvent,
                 [this](IMission* mission) { OnMissionOver(mission, Change::HideFailed); });
  _listening.Add(missions.OnClosingEvent, [this](int, const MissionReward&) { OnMissionWon(); });
  _listening.Add(missions.OnTimerUpdatedEvent, [this](IMission*, float seconds) {
    if (!_ownerItem) UpdateTimer(seconds);  // a job's goal has a clock of its own
  });
  _listening.Add(_eventMachine->OnTargetChooseDefault, [this] {
    _isMissionNavigatorVisible = true;
    ShowCurrentMission();
  });
  _listening.Add(_eventMachine->OnTargetChanged, this, &Self::OnTargetChanged);
  _listening.Add(_eventMachine->OnTargetTimerUpdated, [this](const std::string& id, float seconds) {
    if (_currentItem && _currentItem->id == id) UpdateTimer(seconds);
  });
  _listening.Add(_missionButton->OnClick, this, &Self::OnMissionButton);
  _listening.Add(_submissionButton->OnClick, [this] { _eventMachine->FireSubmissionWidgetClicked(); });
  _listening.Add(_navigator->OnNavigationUpdated, this, &Self::UpdateIconState);
  _listening.Add(_playerMachine->ExplorationState.OnEnterStateEvent, this, &Self::OnExploration);
  _listening.Add(core::Localisation::Current().OnLanguageChanged, this, &Self::OnLanguageChanged);
}

void TargetController::OnUpdate() {
  UpdateWayHint();
  if (_currentItem && engine::TheClock().TimeScale() > 0 && engine::TheInput().WentDown("Goal") &&
      core::IsUncovered(_missionButton->GetNode()))
    OnMissionButton();
}

void TargetController::OnLateUpdate() {
  MakeRoom();
  TellStoryStep();  // in a message, when the line for it has given way
}

// Who is armed may have one above the left thumb's stick.
bool TargetController::ReachesTrigger(float end) {
  constexpr float kHighest = core::ScreenPlan::kThumbWidth + 80;
  if (end > kHighest) return false;
  if (!_trigger) _trigger = engine::TheUi().FindElement("LeftFire");
  if (!_trigger || !_trigger->IsActive() || !core::IsSeen(_trigger.Get())) return false;
  return end < _trigger->Require<engine::Box>().ScreenRect().Top() / engine::Canvas::Scale();
}

// In long words both goals and the time would reach down to the left thumb's buttons. What comes later gives way.
void TargetController::MakeRoom() {
  if (!_submission.isPresented) return;
  constexpr float kGap = 8;
  auto heightOf = [](engine::Node& node) { return node.Require<engine::Box>().ActualSize().y; };
  engine::Node& next = _submissionButton->GetNode();
  if (next.IsActiveSelf()) _submissionHeight = heightOf(next);
  float height = heightOf(_missionButton->GetNode()) + kGap + _submissionHeight;
  if (_timer.isPresented) height += kGap + heightOf(_timer.show->GetNode());
  const float top = GetNode().Require<engine::Box>().ScreenRect().Top() / engine::Canvas::Scale();
  // Whoever plays with a captured mouse or a gamepad doesn't see the buttons.
  const engine::Input& input = engine::TheInput();
  const bool showsButtons = input.Device() != engine::InputDevice::Gamepad && !input.IsMouseCaptured();
  const float end = top - height;
  const bool hasRoom = !showsButtons || (end >= core::ScreenPlan::kThumbWidth && !ReachesTrigger(end));
  if (hasRoom == next.IsActiveSelf()) return;
  hasRoom ? ShowSubmissionAtOnce() : next.SetActive(false);
}

// --- which goal ---

void TargetController::OnMissionStarted(IMission* mission) {
  _isMissionWon = false;
  ShowMission(mission);
  ShowStoryBesideWork();
}

void TargetController::ShowMission(IMission* mission) {
  if (!mission->IsSilent()) Enqueue(MissionTarget(*mission), Change::Show);
}

void TargetController::ShowCurrentMission() {
  IMission* mission = _missionsHandler->GetCurrentMission();
  if (mission && !_isMissionWon) return ShowMission(mission);
  // What still waits to be shown would switch it on again, and stay.
  if (_animationQueue.size() > 1) _animationQueue.erase(_animationQueue.begin() + 1, _animationQueue.end());
  _currentItem.reset();
  if (!IsSayingGoodbye()) GetNode().SetActive(false);
}

// A goal that is done goes by its own animation, also when nothing follows.
bool TargetController::IsSayingGoodbye() const {
  return IsActive() && !_animationQueue.empty() && _animationQueue.front().change == Change::Hide;
}

bool TargetController::IsStoryShown(const IMission& mission) const {
  return !mission.IsSilent() && !_ownerItem && (!_currentItem || _currentItem->isMission);
}

// A last step that has nothing left to do, as an escape without police, wins the mission before it is told of.
void TargetController::OnMissionUpdated(IMission* mission, const std::string&) {
  if (_isMissionWon) return;
  if (IsStoryShown(*mission)) Enqueue(MissionTarget(*mission), Change::Trigger);
  _isStepUntold = true;
  ShowStoryBesideWork();
}

// What the story asks for now, when that is no longer the work which he is still doing. Null: nothing new.
const IMission* TargetController::StoryBesideWork() const {
  const IMission* mission = _missionsHandler->GetCurrentMission();
  const bool isNew = _hasMovedOnAtWork && mission && !mission->IsSilent() && !_isMissionWon;
  return isNew && !mission->IsAtWork() ? mission : nullptr;
}

// It stands under the job's goal, and leads while the job does not: he would wait for a call that he need not take.
void TargetController::ShowStoryBesideWork() {
  if (!_ownerItem) return;
  _hasMovedOnAtWork = true;
  if (!_currentItem || _currentItem->isMission) return;
  UpdateSubmission(*_currentItem);
  UpdateMissionNavigator();
}

// Who works for the story sees the job's goal in the widget, and has to hear how far he is. A job that has just begun
// raises its goal after the story's; the rewards of an order lie over the display until he has read them.
void TargetController::TellStoryStep() {
  if (!_isStepUntold || engine::TheClock().TimeScale() <= 0 || !core::IsUncovered(_missionButton->GetNode()))
    return;
  if (_ownerItem && _currentItem && _currentItem->isMission) return;  // the step still stands in the widget
  _isStepUntold = false;
  const IMission* mission = _missionsHandler->GetCurrentMission();
  if (!_ownerItem || !mission || mission->IsSilent()) return;
  if (StoryBesideWork() && _submissionButton->GetNode().IsActiveSelf()) return _jingle->PlayFeedbacks();
  _eventMachine->FireQuickMessage(mission->GetTitle());
}

// Its reward is shown some seconds before it completes, and then there is nothing left to do.
void TargetController::OnMissionWon() {
  OnMissionOver(_missionsHandler->GetCurrentMission(), Change::Hide);
  _isMissionWon = true;
  UpdateIconState();
}

void TargetController::OnMissionOver(IMission* mission, Change change) {
  if (!mission || mission->IsSilent() || _isMissionWon) return;
  // Also for whoever is at work and comes back to the next one.
  if (change == Change::Hide && !dynamic_cast<MissionDialogue*>(mission)) _isMissionNavigatorVisible = true;
  if (!IsStoryShown(*mission)) return;
  Present(_timer, false);
  Enqueue(MissionTarget(*mission), change);
}

void TargetController::OnTargetChanged(ITargetItem* item) {
  if (!item) {
    _ownerItem.reset();
    _hasMovedOnAtWork = false;
    return ShowCurrentMission();
  }
  if (item->IsSilent()) return;
  if (item->IsComplete() || item->IsFailed()) {
    Present(_timer, false);
    return Enqueue(*item, item->IsComplete() ? Change::Hide : Change::HideFailed);
  }
  _ownerItem = item->GetId();
  Enqueue(*item, Change::Show);
}

void TargetController::OnExploration() {
  if (!_currentItem) return RecoverState();
  if (!IsNavigatorTaken()) UpdateMissionNavigator();
  UpdateIconState();
}

void TargetController::OnLanguageChanged() {
  if (!_currentItem) return;
  if (!_currentItem->isMission) {
    _title->SetText(_currentItem->Title());
    return UpdateSubmission(*_currentItem);
  }
  IMission* mission = _missionsHandler->GetCurrentMission();
  if (!mission || !IsStoryShown(*mission)) return;
  const Goal goal{MissionTarget(*mission)};
  _title->SetText(goal.title);
  UpdateSubmission(goal);
}

void TargetController::RecoverState() {
  if (!_missionsHandler || (_currentItem && _currentItem->id == _ownerItem)) return;
  if (_currentItem && !_currentItem->isMission) _currentItem.reset();
  if (!_currentItem) return ShowCurrentMission();
  UpdateMissionNavigator();
  UpdateIconState();
}

void TargetController::OnMissionButton() {
  if (_currentItem && _currentItem->isMission && IsNavigatorTaken()) UpdateMissionNavigator();
  _eventMachine->FireMissionWidgetClicked();
  UpdateIconState();
}

// --- showing it ---

void TargetController::Enqueue(const ITargetItem& item, Change change) {
  _animationQueue.push_back({Goal(item), change});
  if (_animationQueue.size() == 1) RunHead();
}

void TargetController::OnAnimationComplete() {
  if (!_animationQueue.empty()) _animationQueue.pop_front();
  RunHead();
}

void TargetController::RunHead() {
  while (_ownerItem && !_animationQueue.empty() && _animationQueue.front().item.isMission)
    _animationQueue.pop_front();
  if (_animationQueue.empty()) {
    if (!_currentItem) GetNode().SetActive(false);
    return;
  }
  GetNode().SetActive(true);
  const auto [item, change] = _animationQueue.front();
  bool isOver = change == Change::Hide || change == Change::HideFailed;
  bool isAnother = _currentItem && _currentItem->id != item.id;
  _currentItem = item;
  UpdateSubmission(item);
  if (!item.hasTimer || isAnother) Present(_timer, false);  // it is back with its next update
  if (!isOver) {
    UpdateMissionNavigator();
    _title->SetText(item.Title());
  }
  bool wasVisible = _isMissionNavigatorVisible;
  if (isOver && item.isMission) _navigator->Release();
  UpdateIconState();
  if (isOver) _isMissionNavigatorVisible = wasVisible;  // it is not the player who has put the way away
  switch (change) {
    case Change::Show:
      return Play(*_showWidget);
    case Change::Hide:
      return Play(*_hideWidget);
    case Change::HideFailed:
      return Play(*_hideFailedWidget);
    case Change::Trigger:
      if (IsActive()) _jingle->PlayFeedbacks();
      return Play(*_triggerWidget);
  }
}

// While the display is away a change takes no time.
void TargetController::Play(ui::AbstractRunnable& animation) {
  if (IsActive()) return animation.Run();
  animation.Events().onStarted();
  animation.SetFinishState();
  animation.Events().onComplete();
}

void TargetController::Present(Part& part, bool shown) {
  if (std::exchange(part.isPresented, shown) == shown) return;
  (shown ? part.hide : part.show)->Stop();
  Play(shown ? *part.show : *part.hide);
}

void TargetController::UpdateSubmission(const Goal& item) {
  if (item.isNextSilent) return;
  const IMission* story = item.isMission ? nullptr : StoryBesideWork();
  const bool hasNext = story || (item.nextTitle && !item.isFailed);
  if (hasNext) {
    _submissionTitle->SetText(story ? story->GetTitle() : *item.nextTitle);
    _submissionKind->SetWord(story ? core::WordIDs::map_group_mission : core::WordIDs::goal_after_that);
  }
  // It may have given way to longer words.
  if (hasNext && _submission.isPresented && !_submissionButton->GetNode().IsActiveSelf())
    ShowSubmissionAtOnce();
  Present(_submission, hasNext);
}

void TargetController::ShowSubmissionAtOnce() {
  _submission.show->Stop();
  _submission.show->SetFinishState();
  _submissionButton->GetNode().SetActive(true);
}

void TargetController::UpdateTimer(float seconds) {
  _timerTitle->SetText(core::Strings::GetRemainingTimeMS(seconds));
  Present(_timer, true);
}

// --- the way ---

// A mission of several steps leads by the list of the step that runs.
std::string TargetController::NavigationId() const {
  IMission* mission = _currentItem->isMission ? _missionsHandler->GetCurrentMission() : nullptr;
  return mission && mission->GetTargets() ? mission->GetTargets()->Id : _currentItem->id;
}

bool TargetController::IsStoryLeading() const {
  IMission* mission = _missionsHandler->GetCurrentMission();
  return mission && mission->GetTargets() && _navigator->ActiveTargetId() == mission->GetTargets()->Id;
}

bool TargetController::IsNavigatorTaken() const {
  const std::string& id = _navigator->ActiveTargetId();
  return id != map::TargetList::Empty()->Id && id != NavigationId();
}

void TargetController::UpdateMissionNavigator() {
  IMission* mission = _missionsHandler->GetCurrentMission();
  const bool isJob = _currentItem && !_currentItem->isMission;
  const std::string& way = _navigator->ActiveTargetId();
  const bool isFree = way == map::TargetList::Empty()->Id || way == _storyWay;
  const bool isItsTurn = !isJob || (StoryBesideWork() && isFree);
  if (!isItsTurn || !mission || !mission->GetTargets() || _isMissionWon) return;
  bool isVisible = _isMissionNavigatorVisible;  // Navigate gets to UpdateIconState, which writes it
  _storyWay = mission->GetTargets()->Id;
  _navigator->Navigate(mission->GetTargets());
  _navigator->SetVisible(isVisible && !_navigator->HasOwnDestination());
}

void TargetController::UpdateIconState() {
  // A job may name its ways otherwise than its goals. One without a way leaves the navigator to the story.
  bool isJob = _currentItem && !_currentItem->isMission, isOfStory = isJob && IsStoryLeading();
  bool isItsWay = _currentItem && (isJob ? !isOfStory : _navigator->ActiveTargetId() == NavigationId());
  // Where no list leads, a pointer of the story may, as from gate to gate.
  bool isLeading = (isItsWay || !_navigator->IsEnabled()) && _navigator->IsLeading();
  // Between two missions there is no way that the player could have put away.
  bool isStoryOn =
      _currentItem && _currentItem->isMission && _missionsHandler->GetCurrentMission() && !_isMissionWon;
  // Where he arrives, and at the last gate, a way ends by itself; that does not put the next one away. Nor does a quest
  // or an island that leads him meanwhile.
  if (isStoryOn && !IsNavigatorTaken() && _navigator->HasWay() && !_navigator->HasEnded() &&
      !_navigator->HasOwnDestination())
    _isMissionNavigatorVisible = isLeading;

  bool hasWay = _navigator->HasWay() && !isOfStory;
  _isWayHidden = hasWay && !isLeading;
  _questIcon->SetSprite(hasWay ? "map" : "list");
  _questIcon->color = _isWayHidden ? engine::Color::Hex(0xB8C4DC, 0.6f) : engine::Color::Hex(0xFFC531);
  UpdateWayHint();
}

// At the goal there is none to show.
void TargetController::UpdateWayHint() { _wayHint->SetActive(_isWayHidden && !_navigator->HasArrived()); }

}  // namespace story
