#pragma once
// The actions that run other actions, or wait, are known only by their kinds; cues call this one by name.

#include "game/story/tutorial/parts/branches.h"
#include "game/story/tutorial/parts/tutorial_action.h"

namespace story {

// Gives its start cues again and again, the first time after one pause.
class RepeatingTutorialAction : public TutorialAction {
 public:
  static constexpr int kEndless = -1;

  engine::Task<> HandleStepStart(const TutorialStepData* step) override;
  engine::Task<> HandleStepEnd() override;
  void Repeat(const TutorialStepData*) { FireStart(); }

  void Fields(engine::Archive& a) override;
  void MakeInnerParts() override { _statement.MakeBelow(GetNode()); }

 private:
  engine::Routine Run(const TutorialStepData* step);

  int _count = kEndless;
  float _sleep = 0.5f;                   // seconds
  Part<BranchTreeStatement> _statement;  // if there is one, only while it holds
  engine::RoutineHandle _routine;
};

}  // namespace story
