#include "game/story/tutorial/parts/cues.h"

#include "engine/feedback/feedback.h"
#include "game/story/tutorial/parts/composite_actions.h"
#include "game/story/tutorial/parts/scene_actions.h"
#include "game/story/tutorial/stage/tutorial_tip.h"

namespace story {
namespace {

void Call(CueCall call, engine::Node& target) {
  switch (call) {
    case CueCall::Activate:
      return target.SetActive(true);
    case CueCall::Deactivate:
      return target.SetActive(false);
    case CueCall::ShowTip:
      target.SetActive(true);
      return target.Require<TutorialTip>().Show();
    case CueCall::Play:
      return target.Require<engine::FeedbackPlayer>().PlayFeedbacks();
    case CueCall::Start:
      return target.Require<TutorialAction>().HandleStepStart(nullptr).Forget();
    case CueCall::End:
      return target.Require<TutorialAction>().HandleStepEnd().Forget();
    case CueCall::Repeat:
      return target.Require<RepeatingTutorialAction>().Repeat(nullptr);
    case CueCall::HideNavigationArrow:
      return target.Require<TutorialAction_NavigationArrowControl>().HideNavigationArrow();
  }
}

}  // namespace

void Invoke(const Cues& cues, const engine::Component& from) {
  for (const Cue& cue : cues) {
    if (engine::Node* target = cue.target.From(from)) Call(cue.call, *target);
  }
}

}  // namespace story
