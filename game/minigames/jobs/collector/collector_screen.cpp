// The display of the collector's run: its title, then the clock and the count, then the summary.

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/minigames/jobs/collector/collector_activity_data.h"
#include "game/minigames/jobs/collector/collector_handler.h"
#include "game/minigames/jobs/screens/job_screen.h"
#include "game/minigames/mini_game_machine.h"
#include "game/passes/quests/tracking/sbp_dq_controller.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/screens/game_screen.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/state/events/event_machine.h"
#include "game/ui/animation/shows.h"
#include "game/ui/screens/fade_screen.h"
#include "game/ui/widgets/ribbon.h"

namespace minigames {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
namespace shows = ui::shows;
using Align = engine::LayoutGroup::Align;
using core::Ln;
using core::ScreenPlan;
using core::Strings;
using core::WordIDs;
using engine::Place;
using engine::Ref;

// Shows one of three parts at a time, following the state: the title until collecting starts, the
// score while it lasts, the summary after it. The buttons and the end of the title call the
// handler, the handler changes the state, and the state's events come back here to switch the
// parts.
class CollectorScreen final : public engine::Component, public scene::IPausable {
 public:
  static constexpr float WarningTime = 10, kTitleTime = 2.5f;  // seconds
  static constexpr const char *ContinueTapBtn = "collector_tap_continue", *LeaveBtn = "collector_leave";
  static constexpr engine::Color kGoodColor{}, kWarningColor = engine::Color::Hex(0xFF6B5E);

  // Must come before AddListeners, which uses the state. OnUpdate may run earlier and therefore
  // tests for null.
  void Init(scene::GamePlayHandler& game) {
    _game = &game;
    _handler = game.CollectorHandler;
    _state = &game.MiniGameMachine->CollectorState;
  }

  void AddListeners() {
    _listening.Add(_state->OnEnterStateEvent, this, &CollectorScreen::OnEnterState);
    _listening.Add(_state->OnStartCollectingEvent, [this](auto&) { OnStartCollecting(); });
    _listening.Add(_state->OnCollectEvent, this, &CollectorScreen::OnCollect);
    _listening.Add(_state->OnFinishCollectingEvent, this, &CollectorScreen::OnFinishCollecting);
    // Only hidden, not destroyed, so the next run uses the same display again.
    _listening.Add(_state->OnExitStateEvent, [this] { _canvas->SetActive(false); });
  }
  void RemoveListeners() { _listening.Clear(); }

  void Pause() override { ShowWhileActive(false); }
  void Resume() override { ShowWhileActive(true); }
  bool IsPaused() const override { return _canvas && _canvas->IsActiveSelf(); }

  void OnUpdate() override {
    // Once collecting has finished neither branch below runs, and the clock keeps its last text
    // behind the summary.
    if (!_state || !_state->IsActive()) return;
    if (!_state->IsCollectingStarted()) return UpdateTitle();
    if (_state->IsCollectingActive()) UpdateTimer();
  }

 private:
  // Few ever get here, so it is built for the first run.
  void Build(const CollectorActivityData& activity) {
    make::Screen("Display", core::CanvasOrder::kMenus)
        .Keep(_canvas)
        .With(ScreenPlan::kToasts(Title(activity)), ScreenPlan::kStars(Score(activity)), Summary(activity))
        .Build(GetNode());
    // These need the labels, which the Keep calls fill in as the display is built, so they come
    // after Build.
    _scoreTrigger = shows::Punch(_counter->GetNode());
    _timerTrigger = shows::Punch(_timer->GetNode());
    // Each sound gets a player of its own, so one can start without cutting into the setup of
    // another.
    auto sound = [this](const char* key) { return &GetNode().AddComponent<engine::FeedbackPlayer>(key); };
    _startFeedback = sound("jobs/start");
    _lowTimeFeedback = sound("jobs/low_time");
    _tickFeedback = sound("jobs/tick");
    _ringFeedback = sound("jobs/bell");
  }

  // The texts stay empty here and are set in OnEnterState, because this is built once but shown
  // for each run.
  make::Element Title(const CollectorActivityData& activity) {
    auto ribbon = make::Element("Ribbon").Size(760, 112).With(
        ui::Ribbon(ui::RibbonColors::kSuccess, 32),
        make::Icon(activity.collectibleIcon, 80).Tint("accent").At(Place::Left, 48, 0),
        make::Title("", "shout").Fill({140, 0, 48, 0}).Align(Place::Center).OneLine(32).Keep(_title));
    auto words = pieces::Plate("Description", "message").Pad({24, 12});
    return make::Column(12)
        .Named("CollectorTitle")
        .Across(Align::Center)
        .Hidden()
        .Keep(_start.node)
        .With(ribbon, words.With(make::Text("", "heading").Keep(_description)));
  }

  make::Element Score(const CollectorActivityData& activity) {
    auto numbers = make::Row(12).Across(Align::Center);
    numbers.With(make::Icon("clock", 48), make::Text("", "number").Named("Timer").Width(150).Keep(_timer),
                 make::Icon(activity.collectibleIcon, 48).Tint("accent"),
                 make::Text("", "number").Named("Counter").Width(190).Keep(_counter));
    // Placed by its corner and not in the row, so the numbers do not shift when the bonus appears.
    // Its node is kept for showing and hiding, its label for the text.
    auto bonus = make::Title("", "heading").Size(120, 48).At(Place::LeftBottom, 80, -56).Tint("accent");
    auto plate = pieces::Plate("Numbers", "panel").Pad({24, 16});
    plate.With(numbers, bonus.Hidden().Keep(_addition.node).Keep(_timerAddition));
    auto leave = pieces::WordButton("LeaveCollector", WordIDs::menu_quit, "danger");
    return make::Row(16)
        .Named("CollectorScore")
        .Across(Align::Center)
        .Hidden()
        .Keep(_play.node)
        .With(plate, core::WithKey(leave, "RejectCall").OnClick(this, &CollectorScreen::OnLeaveClicked));
  }

  make::Element Summary(const CollectorActivityData& activity) {
    auto row = [] { return make::Row(12).Along(Align::Center).Across(Align::Center); };
    auto star = [&](float size) { return make::Icon(activity.collectibleIcon, size).Tint("accent"); };
    auto count = row().With(star(96), make::Text("", "banner").Named("Collected").Keep(_summaryCounter));
    auto progress = row().With(make::Text("", "heading").Keep(_summaryProgressText),
                               make::Bar("Progress").Size(400, 24).Keep(_summaryProgress),
                               make::Text("", "heading").Keep(_summaryProgressMaxCount), star(40));
    // Icon and text share one row so that OnFinishCollecting can hide both with one call when
    // there is no record to speak of. The pay row below works the same way.
    auto result = row().Keep(_summaryResult);
    result.With(make::Icon(activity.winIcon, 56).Tint("accent").Keep(_summaryResultIcon),
                make::Text("", "heading").Named("Record").Keep(_summaryRecord));
    auto pay = row().Named("Pay").Keep(_summaryPay);
    pay.With(make::Icon("trophy", 56).Tint("accent"),
             make::Text("", "number").Named("RewardXp").Keep(_summaryRewardXp), make::Space(),
             make::Icon(activity.rewardIcon, 56),
             make::Text("", "number").Named("RewardMoney").Keep(_summaryRewardMoney));
    auto go = pieces::WordButton("ContinueCollector", WordIDs::settings_continue, "primary");
    return make::Panel("CollectorSummary", "window")
        .Width(760)
        .Center()
        .Pad(40)
        .Gap(24)
        .Component<core::FreesCursor>()
        .Hidden()
        .Keep(_finish.node)
        .With(count, progress, result, pay,
              core::WithKey(go, "AcceptCall").OnClick(this, &CollectorScreen::OnContinueClicked));
  }

  // Pausing and resuming reach the screen outside a run too. Without the state's test, resuming
  // would bring up an old display in the city, and before the first run there is no canvas at all.
  void ShowWhileActive(bool shown) {
    if (_canvas && _state->IsActive()) _canvas->SetActive(shown);
  }

  void OnEnterState() {
    const CollectorActivityData& activity = _handler->GetActivity();
    if (!_canvas) Build(activity);
    _title->SetText(Ln::Get(activity.title));
    _description->SetText(Ln::Get(activity.description));
    // The summary of the last run is still marked as shown, since leaving the state hides just the
    // canvas. Without this it would reappear with the next title.
    for (Popup* part : {&_start, &_play, &_addition, &_finish}) part->HideAtOnce();
    _canvas->SetActive(true);
  }

  // The title waits until the arena can be seen, and the clock waits for the title.
  void UpdateTitle() {
    // Returning here also keeps _titleEnd from being set, so the 2.5 seconds count from the moment
    // the arena is visible.
    if (_game->UIGameHandler->Get<ui::FadeScreen>()->IsFaded()) return;
    float now = engine::TheClock().Time();
    // True in the first pass only, as Show makes the next test fail. If that is at second 100,
    // collecting starts in the first update at or after 102.5.
    if (!_start.IsShown()) {
      _start.Show();
      _startFeedback->PlayFeedbacks();
      _titleEnd = now + kTitleTime;
    }
    // The handler starts the state's clock, and its event then calls OnStartCollecting, which
    // swaps the title for the score.
    if (now >= _titleEnd) _handler->StartCollecting();
  }

  void OnStartCollecting() {
    // Both are filled before the score is shown, or it would open with the numbers of the last
    // run. This also brings _lastRemainingTime up to the new time limit.
    UpdateTimer();
    UpdateCounter();
    _start.Hide();
    _play.Show();
  }

  void UpdateTimer() {
    float remaining = _state->RemainingTime();
    bool isLow = remaining <= WarningTime;
    // True only in the update that crosses the mark, say from 10.02 to 9.98, so the warning comes
    // once. A bonus that lifts the time above 10 again makes it ready for the next crossing.
    if (isLow && _lastRemainingTime > WarningTime) {
      _timerTrigger->Run();
      _lowTimeFeedback->PlayFeedbacks();
    } else if (isLow && remaining > 0 && std::ceil(remaining) < std::ceil(_lastRemainingTime)) {
      _tickFeedback->PlayFeedbacks();
    }
    _timer->color = isLow ? kWarningColor : kGoodColor;
    // Written after both tests, which compare the new time with the one from the update before.
    _lastRemainingTime = remaining;
    _timer->SetText(Strings::GetRemainingTimeMS(remaining));
  }

  void UpdateCounter() {
    _counter->SetText(Strings::GetCounter(_state->CollectedCount(), _state->StartData()->CurrentMaximum));
  }

  void OnCollect(const CollectorCollectData& data) {
    // Without a bonus the small label stays away, though the clock and the count still pulse
    // below. The number is cut to whole seconds, so 2.5 shows as 2.
    if (data.BonusTime > 0) {
      _timerAddition->SetText(Strings::GetPositiveSignedCount(int(data.BonusTime)));
      _addition.ShowFor(0.8f);
    }
    UpdateCounter();
    _scoreTrigger->Run();
    _timerTrigger->Run();
  }

  // The quest of the day pays for one whole run.
  void OnFinishCollecting(const CollectorFinishData& data) {
    // The bell is for the clock alone; leaving early or collecting everything ends the run without
    // it.
    if (data.IsTimeOut) _ringFeedback->PlayFeedbacks();
    int maximum = _state->StartData()->CurrentMaximum;
    _summaryCounter->SetText(core::Number(data.PlayerCount));
    _summaryProgress->SetValue(data.Progress);
    // Whole-number division rounds down, so 7 of 40 gives 700 / 40 = 17 percent. The maximum is
    // raised to at least 1 to keep a zero from dividing.
    _summaryProgressText->SetText(Strings::GetPercents(100 * data.PlayerCount / std::max(maximum, 1)));
    _summaryProgressMaxCount->SetText(core::Number(maximum));

    // One who leaves early sees no pay, and neither does one who plays while the quest's action is
    // not active.
    _summaryPay->SetActive(!data.IsLeave && _game->SbpDqController->IsEventActionActive());
    _summaryRewardXp->SetText(Strings::GetPositiveSignedCount(data.PlayerRewardXp));
    _summaryRewardMoney->SetText(Strings::GetPositiveSignedCount(data.PlayerRewardMoney));

    const CollectorActivityData& activity = _handler->GetActivity();
    // The handler stores a new record before it sends this data, so the record is 0 only if
    // nothing was collected now or in an earlier run.
    _summaryResult->SetActive(data.PlayerRecord > 0);
    // A new record equals the count by now and an equalled one does too, so both get the winner's
    // icon. The text tells them apart: with 15 collected and an old record of 15 it names the
    // previous record.
    _summaryResultIcon->SetSprite(data.PlayerCount >= data.PlayerRecord ? activity.winIcon
                                                                        : activity.failIcon);
    _summaryRecord->SetText(data.IsRecord ? Ln::Get(WordIDs::minigame_new_record)
                                          : Ln::Get(WordIDs::minigame_prev_record, data.PlayerRecord));
    // The score goes and the summary comes while the state is still active; the state itself ends
    // later, through the continue button.
    _play.Hide();
    _finish.Show();
  }

  // The summary stays up until the state is left and the canvas is hidden, so the button can be
  // pressed again. The handler ignores the second press while the first is at work.
  void OnContinueClicked() {
    _game->EventMachine->FireButtonClick(ContinueTapBtn);
    _handler->FinishActivity();
  }

  // Does not go back to the city directly. The handler finishes the collecting as left early, and
  // its event brings up the summary, from where the continue button leads out.
  void OnLeaveClicked() {
    _game->EventMachine->FireButtonClick(LeaveBtn);
    _handler->LeaveActivity();
  }

  // These three are borrowed from the game and are null until Init.
  scene::GamePlayHandler* _game = nullptr;
  CollectorHandler* _handler = nullptr;
  CollectorState* _state = nullptr;
  // The first is the time shown in the last update, against which the warning and the ticks are
  // judged; the second is a moment on the engine's clock.
  float _lastRemainingTime = 0, _titleEnd = 0;

  // All the Refs from here on are empty until Build, which OnEnterState runs before anything uses
  // them.
  Ref<engine::Node> _canvas, _summaryResult, _summaryPay;
  Popup _start, _play, _addition, _finish;
  Ref<engine::Label> _title, _description, _timer, _timerAddition, _counter;
  Ref<engine::Label> _summaryCounter, _summaryRecord, _summaryProgressText, _summaryProgressMaxCount;
  Ref<engine::Label> _summaryRewardXp, _summaryRewardMoney;
  Ref<engine::Image> _summaryResultIcon;
  Ref<engine::Slider> _summaryProgress;
  Ref<ui::AbstractRunnable> _scoreTrigger, _timerTrigger;
  Ref<engine::FeedbackPlayer> _startFeedback, _lowTimeFeedback, _tickFeedback, _ringFeedback;
  core::Subscriptions _listening;
};

// Adds the node with the screen on it to the scene; the entry below gives it the game through
// Init.
const scene::ScenePart part("CollectorScreen", [](scene::SceneBuild& build) {
  AddJobScreenNode(build, "CollectorScreen").AddComponent<CollectorScreen>();
});
const scene::GameScreen<CollectorScreen> row("CollectorScreen",
                                             [](auto& game, CollectorScreen& self) { self.Init(game); });

}  // namespace
}  // namespace minigames
