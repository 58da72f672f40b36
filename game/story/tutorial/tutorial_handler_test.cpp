// Steps and their parts, on a stage without a city.

#include <gtest/gtest.h>

#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/make.h"
#include "game/story/tutorial/stage/tutorial_stage.h"

namespace story {
namespace {

using engine::Node;

std::string heard;

// Writes its text down at the start, and with a dot at the end.
class Say : public InstantAction {
 public:
  void Fields(engine::Archive& a) override { a("text", _text); }

 private:
  void AtStart(const TutorialStepData*) override { heard += _text; }
  void AtEnd() override { heard += _text + '.'; }
  std::string _text;
};
const PartKind<Say> say("Say");

class TutorialStepTest : public testing::Test {
 protected:
  // The scene has a node "Lamp" and a button "Go".
  void Play(const std::string& actions,
            const std::string& trackers = R"({"kind":"TimerTracker","timer":5})") {
    heard.clear();
    TutorialStage stage;
    engine::Archive::Read(
        engine::Json::Parse(R"({"things":[{"name":"Lamp"}], "steps":[{"step":"welcome/look", "actions":[)" +
                            actions + R"(], "trackers":[)" + trackers + "]}]}"),
        stage, &engine::TheContent());
    engine::make::Screen("Buttons").With(engine::make::Button("Go", "").Keep(go)).Build();
    root = Node::Create("Stage");
    TutorialHandler& handler = stage.Build(*root, [](auto) { return 0.0f; });
    handler.OnStepCompletedEvent.Add([](auto&&...) { heard += "!"; });
    handler.HandleStep(stage.steps[0].step).Forget();
  }

  engine::test::TestEngine engine;
  engine::Ref<Node> root;
  engine::Ref<engine::Button> go;
};

TEST_F(TutorialStepTest, AWaitingActionHoldsBackTheRestAndTheLastTrackerEndsTheStep) {
  Play(R"({"kind":"ActionsStack", "actions":[{"kind":"Say","text":"a"},
            {"kind":"WaitTill","tracker":{"kind":"TimerTracker","timer":1}}, {"kind":"Say","text":"b"}]})",
       R"({"kind":"TimerTracker","timer":1}, {"kind":"TimerTracker","timer":2})");
  engine.Seconds(0.9);
  EXPECT_EQ(heard, "a");
  engine.Seconds(1.9);
  EXPECT_EQ(heard, "ab");
  engine.Seconds(0.4);
  EXPECT_EQ(heard, "aba.b.!");
}

TEST_F(TutorialStepTest, NothingGoesOnOnceTheSceneIsGone) {
  Play(R"({"kind":"WaitTill","tracker":{"kind":"TimerTracker","timer":1}}, {"kind":"Say","text":"a"})");
  root->Destroy();
  engine.Seconds(7);
  EXPECT_EQ(heard, "");
}

TEST_F(TutorialStepTest, ABranchWaitsForItsButtonAndEndsTheSideOfItsSecondReading) {
  Play(R"({"kind":"BranchTree", "branches":[{
            "Ignitor":{"kind":"AnyButtonPressedIgnitor","buttons":["Go"]},
            "Statement":{"kind":"ObjectDisabledOrDestroyedStatement","obj":"Lamp"},
            "One":{"kind":"Say","text":"off"},
            "Two":{"kind":"ActionsStack","onStart":[{"do":"Deactivate","to":"Lamp"}],"actions":[{"kind":"Say","text":"on"}]}}]})");
  engine.Seconds(6);
  EXPECT_EQ(heard, "");
  go->Click();
  engine.Seconds(5.2);
  EXPECT_EQ(heard, "onoff.!");
}

TEST_F(TutorialStepTest, RepeatersAndButtonsActOnlyWhileTheStepLasts) {
  Play(R"({"kind":"Repeating","count":3,"onStart":[{"do":"Start","to":"Tick"}]},
          {"kind":"OnButtonClick","button":"Go","action":{"kind":"Say","name":"Tick","text":"t"}})");
  EXPECT_EQ(heard, "");
  engine.Seconds(4);
  go->Click();
  engine.Seconds(2);
  go->Click();
  EXPECT_EQ(heard, "tttt!");
}

TEST_F(TutorialStepTest, MistakesInContentAreNamed) {
  std::vector<engine::Archive::Problem> problems;
  TutorialStage stage;
  engine::Archive::Read(engine::Json::Parse(R"({"steps":[{"step":"welcome/look","actions":[
                          {"kind":"Dance"}, {"kind":"TimerTracker"}, {"kind":"Repeating","slep":1}]}]})"),
                        stage, &engine::TheContent(), &problems);
  ASSERT_EQ(problems.size(), 3u);
  EXPECT_EQ(problems[1].where, "steps[0].actions[1]");

  engine::test::ExpectLog("\"Lump\", which is not in the scene");
  Play(R"({"kind":"ObjectActivity","hideOnStart":["Lump","Lamp"]})");
  EXPECT_FALSE(root->Find("Lamp")->IsActiveSelf());
}

}  // namespace
}  // namespace story
