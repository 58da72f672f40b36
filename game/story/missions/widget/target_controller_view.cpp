// How the goal's widget looks and moves.

#include "engine/feedback/feedback.h"
#include "engine/ui/controls.h"
#include "engine/ui/finger_rules.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/localised_text.h"
#include "game/core/text/word_ids.h"
#include "game/story/missions/widget/target_controller.h"
#include "game/ui/animation/shows.h"

namespace story {

namespace make = engine::make;
namespace pieces = core::pieces;
namespace shows = ui::shows;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

namespace {

constexpr float kWidth = 384, kHeight = 104;  // a thumb presses both

make::Element Pressable(const char* name, const char* style, engine::Ref<engine::Button>& button) {
  return make::Panel(name, style)
      .Width(kWidth)
      .Component<engine::Button>()
      .Component<engine::PressedAtRest>()  // close below may lie the left trigger
      .Keep(button);
}

// A line that takes no room while it is away.
void MakeFold(Node& node, engine::Ref<ui::AbstractRunnable>& show, engine::Ref<ui::AbstractRunnable>& hide) {
  show = shows::PopIn(node);
  hide = shows::FadeOut(node);
  show->Events().onStarted.Add([&node] { node.SetActive(true); });
  hide->Events().onComplete.Add([&node] { node.SetActive(false); });
}

}  // namespace

TargetController& TargetController::Build(Node& column) {
  auto& self = column.AddComponent<TargetController>();
  auto hint = make::Row(8)
                  .Named("ShowWay")
                  .Keep(self._wayHint)
                  .Hidden()
                  .With(pieces::Word(core::WordIDs::goal_show_way, "tag").Grow(), pieces::KeyHint("V"));
  auto goal = Pressable("Goal", "message", self._missionButton)
                  .MinSize(0, kHeight)
                  .Pad({16, 12})
                  .Along(Align::Center)
                  .With(make::Row(12).With(
                      make::Icon("map", 48).Keep(self._questIcon),
                      make::Column(2).Grow().With(
                          make::Text("", "message").Named("GoalTitle").Keep(self._title), hint)));
  auto timer = pieces::Plate("GoalTimer", "pill")
                   .Pad({16, 6, 24, 6})
                   .Hidden()
                   .With(make::Row(8).With(
                       make::Icon("clock", 32).Tint("accent"),
                       make::Text("", "number").Named("GoalTime").FontSize(34).Keep(self._timerTitle)));
  // Smaller, greyer and under words that say so: it is not yet its turn.
  auto next = Pressable("NextGoal", "message", self._submissionButton)
                  .Pad({24, 8, 16, 8})
                  .MinSize(0, kHeight)
                  .Along(Align::Center)
                  .Hidden()
                  .With(make::Column(0).With(
                      pieces::Word(core::WordIDs::goal_after_that, "small").Keep(self._submissionKind),
                      make::Text("", "small").Named("NextGoalTitle").Keep(self._submissionTitle)));

  Node& widget = make::Column(8).Named("Goals").Across(Align::Start).With(goal, next, timer).Build(column);
  Node& plate = self._missionButton->GetNode();
  self._showWidget = shows::PopIn(widget, 0.8f);
  self._triggerWidget = shows::Punch(plate, 1.12f);
  self._hideWidget = shows::Sequence(widget, {shows::Punch(plate, 1.12f), shows::FadeOut(widget)});
  self._hideFailedWidget = shows::Sequence(widget, {shows::Shake(plate), shows::FadeOut(widget)});
  MakeFold(*widget.Find("GoalTimer"), self._timer.show, self._timer.hide);
  MakeFold(*widget.Find("NextGoal"), self._submission.show, self._submission.hide);
  self._jingle = column.AddComponent<engine::FeedbackPlayer>("ui/mission_step");
  return self;
}

}  // namespace story
