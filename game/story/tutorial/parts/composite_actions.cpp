#include "game/story/tutorial/parts/composite_actions.h"

#include "engine/ui/controls.h"
#include "game/core/screens/subscriptions.h"
#include "game/story/tutorial/parts/tutorial_tracker.h"

namespace story {
using engine::Archive;
using engine::Task;

Task<> RepeatingTutorialAction::HandleStepStart(const TutorialStepData* step) {
  StopCoroutine(_routine);
  _routine = StartCoroutine(Run(step));
  return Done();
}

Task<> RepeatingTutorialAction::HandleStepEnd() {
  FireEnd();
  StopCoroutine(_routine);
  return Done();
}

engine::Routine RepeatingTutorialAction::Run(const TutorialStepData* step) {
  for (int done = 0; _count == kEndless || done < _count; ++done) {
    co_yield engine::Wait::Seconds(_sleep);
    if (!_statement || _statement->State()) Repeat(step);
  }
}

void RepeatingTutorialAction::Fields(Archive& a) {
  TutorialAction::Fields(a);
  a("count", _count)("sleep", _sleep)("statement", _statement);
}

namespace {

class ActionsStack : public TutorialAction {
 public:
  Task<> HandleStepStart(const TutorialStepData* step) override {
    FireStart();
    for (const auto& action : _actions) co_await action->HandleStepStart(step);
  }
  Task<> HandleStepEnd() override {
    FireEnd();
    for (const auto& action : _actions) co_await action->HandleStepEnd();
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("actions", _actions);
  }
  void MakeInnerParts() override {
    for (auto& action : _actions) action.MakeBelow(GetNode());
  }

 private:
  std::vector<Part<TutorialAction>> _actions;
};

// Branch after branch: waits for its ignitor, then starts one of two actions.
class BranchTreeTutorialAction : public TutorialAction {
 public:
  Task<> HandleStepStart(const TutorialStepData* step) override {
    FireStart();
    for (Branch& branch : _branches) {
      if (branch.Ignitor) {
        branch.Ignitor->Listen();
        co_await Until([&] { return branch.Ignitor->Fire(); });
        branch.Ignitor->Stop();
      }
      if (const auto& side = branch.Side(branch.Statement->State())) co_await side->HandleStepStart(step);
      // It is this second reading that says which side is ended.
      branch.record = branch.Statement->State();
    }
  }
  Task<> HandleStepEnd() override {
    FireEnd();
    for (const Branch& branch : _branches) {
      if (branch.record && branch.Side(*branch.record)) co_await branch.Side(*branch.record)->HandleStepEnd();
    }
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("branches", _branches);
  }
  void MakeInnerParts() override {
    for (Branch& branch : _branches) {
      branch.Statement.MakeBelow(GetNode());
      branch.One.MakeBelow(GetNode());
      branch.Two.MakeBelow(GetNode());
      branch.Ignitor.MakeBelow(GetNode());
    }
  }

 private:
  struct Branch {
    Part<BranchTreeStatement> Statement;
    Part<TutorialAction> One, Two;  // when it holds, and when not; each may be none
    Part<BranchTreeIgnitor> Ignitor;
    std::optional<bool> record;

    const Part<TutorialAction>& Side(bool holds) const { return holds ? One : Two; }
    void Fields(Archive& a) { a("Statement", Statement)("One", One)("Two", Two)("Ignitor", Ignitor); }
  };

  std::vector<Branch> _branches;
};

// Gives cues whenever a statement changes.
class TutorialAction_LoopedToggle : public InstantAction {
 public:
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("statement", _statement)("toggleStart", _toggleStart)("toggleEnd", _toggleEnd);
  }
  void MakeInnerParts() override { _statement.MakeBelow(GetNode()); }

 private:
  void AtStart(const TutorialStepData*) override {
    StopAllCoroutines();
    StartCoroutine(Loop());
  }
  void AtEnd() override { StopAllCoroutines(); }
  engine::Routine Loop() {
    while (true) {
      bool state = _statement->State();
      if (std::exchange(_state, state) != state) Invoke(state ? _toggleStart : _toggleEnd, *this);
      co_yield engine::Wait::Frame();
    }
  }

  Part<BranchTreeStatement> _statement;
  Cues _toggleStart, _toggleEnd;
  bool _state = false;
};

class TutorialAction_OnButtonClick : public InstantAction {
 public:
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("button", _button)("action", _action);
  }
  void MakeInnerParts() override { _action.MakeBelow(GetNode()); }

 private:
  void AtStart(const TutorialStepData* step) override {
    if (auto* button = _button.From(*this))
      _listening.Add(button->OnClick, [this, step] { _action->HandleStepStart(step).Forget(); });
  }
  void AtEnd() override { _listening.Clear(); }

  Named<engine::Button> _button;
  Part<TutorialAction> _action;
  core::Subscriptions _listening;
};

class TutorialAction_WaitTill : public TutorialAction {
 public:
  Task<> HandleStepStart(const TutorialStepData*) override {
    _tracker->Track();
    FireStart();
    return Until([this] { return _tracker->Completed(); });
  }
  Task<> HandleStepEnd() override {
    _tracker->Stop();
    return TutorialAction::HandleStepEnd();
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("tracker", _tracker);
  }
  void MakeInnerParts() override { _tracker.MakeBelow(GetNode()); }

 private:
  Part<TutorialTracker> _tracker;
};

// It gives each tracker a single frame; they run on until the step ends.
class TutorialAction_WaitTillOneOfMany : public TutorialAction {
 public:
  Task<> HandleStepStart(const TutorialStepData*) override {
    FireStart();
    for (const auto& tracker : _trackers) tracker->Track();
    for (const auto& tracker : _trackers) {
      if (tracker->Completed()) co_return;
      co_await NextFrame();
    }
  }
  Task<> HandleStepEnd() override {
    for (const auto& tracker : _trackers) tracker->Stop();
    return TutorialAction::HandleStepEnd();
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("trackers", _trackers);
  }
  void MakeInnerParts() override {
    for (auto& tracker : _trackers) tracker.MakeBelow(GetNode());
  }

 private:
  std::vector<Part<TutorialTracker>> _trackers;
};

const PartKind<ActionsStack> stack("ActionsStack");
const PartKind<RepeatingTutorialAction> repeating("Repeating");
const PartKind<BranchTreeTutorialAction> branchTree("BranchTree");
const PartKind<TutorialAction_LoopedToggle> loopedToggle("LoopedToggle");
const PartKind<TutorialAction_OnButtonClick> onButtonClick("OnButtonClick");
const PartKind<TutorialAction_WaitTill> waitTill("WaitTill");
const PartKind<TutorialAction_WaitTillOneOfMany> waitTillOneOfMany("WaitTillOneOfMany");

}  // namespace
}  // namespace story
