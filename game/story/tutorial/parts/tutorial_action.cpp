/*
 * Runs the two moments of an action: the cues fire first, then an InstantAction does its own work,
 * and the returned task leaves nothing to wait for.
 */
#include "game/story/tutorial/parts/tutorial_action.h"

namespace story {

static const PartKind<TutorialAction> plain("Action");

engine::Task<> TutorialAction::HandleStepStart(const TutorialStepData*) {
  FireStart();
  return Done();
}

engine::Task<> TutorialAction::HandleStepEnd() {
  FireEnd();
  return Done();
}

engine::Task<> InstantAction::HandleStepStart(const TutorialStepData* step) {
  FireStart();
  AtStart(step);
  return Done();
}

engine::Task<> InstantAction::HandleStepEnd() {
  FireEnd();
  AtEnd();
  return Done();
}

}  // namespace story
