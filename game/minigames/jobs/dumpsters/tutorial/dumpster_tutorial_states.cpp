/*
 * Holds the five steps of the tutorial and the machine that moves between them. Entering a step
 * makes it subscribe to the events that can end it and, for the middle three, lead the player to a
 * target; its handlers then ask the machine for another step, forward or back. Leaving a step
 * drops its subscriptions and its lead. The end step stores the completion and closes the run
 * itself.
 */
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_states.h"

#include "game/core/time/coroutine_handler.h"
#include "game/map/navigation/navigator_module.h"
#include "game/minigames/jobs/dumpsters/dumpsters_bonus_handler.h"
#include "game/player/player_handler.h"
#include "game/state/events/event_machine.h"
#include "game/story/tutorial/stage/tutorial_screen.h"

namespace minigames {
namespace {

// A step that listens while it lasts, and may lead the player to one thing.
template <int kId>
class Step : public IState {
 public:
  // Refers to the machine's own copy of the links, so a step must not outlive its machine.
  explicit Step(TutorialStateMachine& machine) : _machine(machine), _links(machine.Links) {}
  int Id() const final { return kId; }
  void Exit() override {
    // Without this, a step already left would still answer events and pull the machine out of its
    // current one.
    _listening.Clear();
    StopLeading();
  }

 protected:
  void LeadTo(const char* listId, engine::Node& target, float radius) {
    _targets = std::make_shared<map::TargetList>(listId);
    _targets->AddTarget(&target, map::TargetOptions{.Radius = radius, .Line = true});
    _links.navigator.Navigate(_targets);
  }
  void StopLeading() {
    // Lets a step release the navigator only if it holds a lead, and makes a second call do
    // nothing, as when the button step stops leading on the click and again on Exit.
    if (!_targets) return;
    std::exchange(_targets, nullptr)->Release();
    _links.navigator.Release();
  }
  bool IsDumpsterEmpty() const { return _machine.GetDumpster().CountGarbageCollected() < 1; }

  TutorialStateMachine& _machine;
  const DumpsterTutorialLinks& _links;
  core::Subscriptions _listening;

 private:
  std::shared_ptr<map::TargetList> _targets;
};

class TutorialStartScreenState : public Step<1> {
 public:
  TutorialStartScreenState(TutorialStateMachine& machine, story::TutorialScreen& screen)
      : Step(machine), _screen(screen) {}
  void Enter() override;

 private:
  engine::Ref<story::TutorialScreen> _screen;
};

class GarbageTargetState : public Step<2> {
 public:
  using Step::Step;
  // Covers a machine destroyed in the middle of this step, without Exit; the search would
  // otherwise run on with a dead object.
  ~GarbageTargetState() override { _links.world.routines.StopCoroutine(_search); }
  void Enter() override { _search = _links.world.routines.StartCoroutine(Search()); }
  void Exit() override;

 private:
  engine::Routine Search();
  engine::RoutineHandle _search;
};

class DumpsterTargetState : public Step<3> {
 public:
  using Step::Step;
  void Enter() override;
};

class BonusButtonTargetState : public Step<4> {
 public:
  using Step::Step;
  void Enter() override;
};

class TutorialEndScreenState : public Step<5> {
 public:
  using Step::Step;
  void Enter() override;
};

void TutorialStartScreenState::Enter() {
  _screen->ShowStart();
  _listening.Add(_screen->OnStartHiding, [this] { _machine.Enter<GarbageTargetState>(); });
}

// The first piece may still be to come, as when he was brought here a moment ago.
engine::Routine GarbageTargetState::Search() {
  constexpr float kRadius = 1, kRetry = 0.5f;  // metres, seconds
  // Asks again every half second until there is a piece; the lead and the listeners come only
  // after that.
  Garbage* garbage = nullptr;
  while (!(garbage = _links.garbageHandler.TryGetNearestGarbage())) co_yield engine::Wait::Seconds(kRetry);
  LeadTo("garbage", garbage->GetTransform(), kRadius);
  _listening.Add(_links.world.player.OnOwnItemEvent,
                 [this](auto&) { _machine.Enter<DumpsterTargetState>(); });
  // Garbage can land in the dumpster without the step between, so this goes straight to the
  // button.
  _listening.Add(_machine.GetDumpster().OnGarbagePut, [this] { _machine.Enter<BonusButtonTargetState>(); });
}

void GarbageTargetState::Exit() {
  // Leaving may come while the search still waits. The handle is emptied, and the base then clears
  // listeners and lead, which this override would otherwise skip.
  _links.world.routines.StopCoroutine(std::exchange(_search, {}));
  Step::Exit();
}

void DumpsterTargetState::Enter() {
  constexpr float kRadius = 3;  // metres
  LeadTo("dumpsters", _machine.GetDumpster().Transform(), kRadius);
  _listening.Add(_machine.GetDumpster().OnGarbagePut, [this] { _machine.Enter<BonusButtonTargetState>(); });
  _listening.Add(_links.world.player.OnUnOwnItemEvent, [this](auto&) {
    // Letting go sends him back for garbage only if nothing is inside; with one piece in, the step
    // stays.
    if (IsDumpsterEmpty()) _machine.Enter<GarbageTargetState>();
  });
}

void BonusButtonTargetState::Enter() {
  constexpr float kRadius = 0.5f;  // metres
  LeadTo("dumpster_buttons", _machine.GetDumpster().InteractiveButton(), kRadius);
  // The click ends only the lead; the step lasts until the bonus appears.
  _listening.Add(_links.dumpstersHandler.OnButtonClicked, [this] { StopLeading(); });
  _listening.Add(_links.bonusHandler.OnBonusSpawned, [this] { _machine.Enter<TutorialEndScreenState>(); });
  _listening.Add(_machine.GetDumpster().OnGarbageDropped, [this] {
    // If one of two pieces falls out, the button still makes sense. When the last is gone, he
    // returns to the dumpster step with something in hand, or to the garbage step without.
    if (!IsDumpsterEmpty()) return;
    if (_links.world.player.IsGrab) return _machine.Enter<DumpsterTargetState>();
    _machine.Enter<GarbageTargetState>();
  });
}

void TutorialEndScreenState::Enter() {
  // Stored before Exit raises the finish event, so its listeners already see the tutorial as
  // completed.
  _links.storage.GetData().tutorialCompleted = true;
  _links.storage.Flush();
  _machine.Exit();
}

}  // namespace

TutorialStateMachine::TutorialStateMachine(DumpsterTutorialLinks links, story::TutorialScreen& screen,
                                           Dumpster& dumpster)
    : Links(links), _dumpster(dumpster) {
  Add<TutorialStartScreenState>(screen);
  Add<GarbageTargetState>();
  Add<DumpsterTargetState>();
  Add<BonusButtonTargetState>();
  Add<TutorialEndScreenState>();
}

void TutorialStateMachine::EnterFirst() { Enter<TutorialStartScreenState>(); }

IState& TutorialStateMachine::ChangeState(IState& next) {
  if (_activeState) _activeState->Exit();
  // Set before the caller runs Enter, because a step may leave again from within its own Enter, as
  // the end step does.
  _activeState = &next;
  return next;
}

void TutorialStateMachine::Exit() {
  if (!_activeState) return;
  OnStepCompleted(_activeState->Id());
  // Only the end step counts as finishing; a run abandoned in another step raises no finish event.
  if (dynamic_cast<TutorialEndScreenState*>(_activeState)) OnTutorialFinished();
  // The pointer is cleared first, so a call back into Exit during the clean-up returns at once.
  std::exchange(_activeState, nullptr)->Exit();
  Links.events.FireTargetChooseDefault();  // the story gets the navigator back
}

}  // namespace minigames
