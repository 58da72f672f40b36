// For a driver with somebody on board: it asks before he gets out, and counts down the seconds that he has to get in
// again.

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/top_message.h"
#include "game/core/screens/windows/window_hold.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/above_map.h"
#include "game/minigames/jobs/screens/job_screen.h"
#include "game/minigames/mini_game_machine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/screens/game_screen.h"
#include "game/state/events/event_machine.h"

namespace minigames {
namespace {

namespace make = engine::make;
using core::Ln;
using core::WordIDs;

// Watches the taxi and the ambulance alike. A request to quit opens the question, and the cancel
// timer of the job drives the countdown. A completed or cancelled order, or the end of the job,
// clears both through Reset.
class OrdersScreen final : public engine::Component, public scene::IPausable {
 public:
  void Build() {
    // The plate is built hidden and stays so until a job reports that its cancel timer has
    // started.
    auto plate = core::pieces::Plate("LeaveCountdown", "panel")
                     .Pad({40, 16})
                     .Gap(0)
                     .Hidden()
                     .Component<core::TopMessage>(core::TopRank::Order)
                     .Keep(_timer.node);
    plate.Across(engine::LayoutGroup::Align::Center)
        .With(core::pieces::Word(WordIDs::order_come_back, "heading"),
              make::Text("", "banner").Named("Seconds").Tint("danger").Keep(_timerText));
    make::Screen("Countdown", core::CanvasOrder::kMenus)
        .With(core::BelowLasting::Place(plate))
        .Build(GetNode());
    _tick = GetNode().AddComponent<engine::FeedbackPlayer>("jobs/tick");
  }

  void Init(MiniGameMachine& miniGameMachine, state::EventMachine& eventMachine,
            map::MiniMapModule& miniMap) {
    _miniGameMachine = &miniGameMachine;
    _eventMachine = &eventMachine;
    map::KeepAboveMap(*GetNode().GetFirstBelow<engine::Canvas>(true), miniMap);
  }

  // Init has to come first, because both machines are used here without a null check.
  void AddListeners() {
    _listening.Add(_eventMachine->OnOrderQuitRequested, this, &OrdersScreen::Ask);
    Follow(_miniGameMachine->TaxiState);
    Follow(_miniGameMachine->AmbulanceState);
  }
  void RemoveListeners() { _listening.Clear(); }

  // The countdown hides with the rest of the display.
  void Pause() override { ShowDialogue(false); }
  void Resume() override { ShowDialogue(true); }
  // True only while the question is on screen: false without a dialogue, and false with one that
  // Pause has switched off.
  bool IsPaused() const override { return _dialogue && _dialogue->IsActiveSelf(); }

 private:
  // A template, as it needs only that both job states have events of the same names.
  template <class State>
  void Follow(State& job) {
    _listening.Add(job.OnCancelOrderEvent, [this](auto&) {
      // The cancel event does not say why the order ended. If the countdown ran out in this same
      // frame, that was the reason and the driver is told; any other cancellation only clears the
      // screen.
      if (_ranOutInFrame == engine::TheClock().FrameCount())
        _eventMachine->FireFailNotify(WordIDs::order_time_over);
      Reset();
    });
    _listening.Add(job.OnCompleteOrderEvent, [this](auto&) { Reset(); });
    _listening.Add(job.OnExitStateEvent, this, &OrdersScreen::Reset);
    _listening.Add(job.OnCancelOrderTimerStartedEvent, [this](float seconds) {
      _timer.Show();
      ShowSeconds(seconds);
    });
    _listening.Add(job.OnCancelOrderTimerUpdatedEvent, this, &OrdersScreen::ShowSeconds);
    // The timer stops both when it has run out and when he is back in time, so the seconds left
    // decide. With 0.2 left the frame is noted, with 3 left it is not. The stop has to come before
    // the cancel for the notice to appear.
    _listening.Add(job.OnCancelOrderTimerStoppedEvent, [this, &job] {
      const float left = std::min(_secondsLeft, job.RemainingTime());  // the order's own time may end first
      // A frame number goes stale by itself: if he gets in again at 0.3 seconds, no cancel follows
      // in that frame, and a later one no longer matches.
      if (left < kLastMoment) _ranOutInFrame = engine::TheClock().FrameCount();
      _timer.Hide();
    });
  }

  void Ask() {
    // A second request changes nothing while the question exists. Reset does not clear the
    // reference, so this relies on it testing empty once the dialogue is destroyed.
    if (_dialogue) return;
    // The answer holds the event machine and not this screen, so it does not need the screen to
    // call it.
    _dialogue = core::YesNoDialog::Ask({.title = Ln::Get(WordIDs::order_quit_title),
                                        .text = Ln::Get(WordIDs::order_quit_text),
                                        .onYes = [events = _eventMachine] { events->FireOrderAcceptQuit(); }})
                    .GetNode();
    _dialogue->AddComponent<core::HoldsGame>(core::WindowNeeds{.time = true});  // his order's clock runs
  }

  void ShowDialogue(bool shown) {
    if (_dialogue) _dialogue->SetActive(shown);
  }

  void ShowSeconds(float seconds) {
    _secondsLeft = seconds;
    // Rounded up, so the last part of a second still reads 1. From 4.2 to 4.1 the text stays 5 and
    // there is no tick; at 3.9 it becomes 4 and ticks.
    std::string text = std::to_string(int(std::ceil(seconds)));
    if (text != _timerText->Text()) _tick->PlayFeedbacks();
    _timerText->SetText(text);
  }

  void Reset() {
    if (_dialogue) _dialogue->Destroy();
    _timer.Hide();
  }

  static constexpr float kLastMoment = 0.5f;  // longer than from one report to the next

  MiniGameMachine* _miniGameMachine = nullptr;
  state::EventMachine* _eventMachine = nullptr;
  engine::Ref<engine::Node> _dialogue;
  engine::Ref<engine::Label> _timerText;
  engine::Ref<engine::FeedbackPlayer> _tick;
  Popup _timer;
  float _secondsLeft = 0;
  int _ranOutInFrame = -1;  // the countdown, and the order with it
  core::Subscriptions _listening;
};

// Build makes nodes only and needs nothing of the game; the links to the machines and the map come
// with Init below.
const scene::ScenePart part("OrdersScreen", [](scene::SceneBuild& build) {
  AddJobScreenNode(build, "OrdersScreen").AddComponent<OrdersScreen>().Build();
});
const scene::GameScreen<OrdersScreen> row("OrdersScreen", [](auto& game, OrdersScreen& self) {
  self.Init(*game.MiniGameMachine, *game.EventMachine, *game.MiniMapModule);
});

}  // namespace
}  // namespace minigames
