#include "game/story/scenarios/timeline/story_tracks.h"

#include <gtest/gtest.h>

#include "engine/data/archive.h"
#include "engine/testing/test_engine.h"
#include "game/story/dialogues/dialogue_controller.h"
#include "game/testing/routine_host.h"

namespace story {
namespace {

using engine::Node;

class StoryTracksTest : public testing::Test {
 protected:
  engine::TimelineDirector& Play(const std::string& tracks) {
    engine::Archive::Read(engine::Json::Parse(R"({"duration":10,"tracks":[)" + tracks + "]}"), timeline);
    dialogue.OnShow.Add([this](auto...) { heard += '+'; });
    dialogue.OnHide.Add([this] { heard += '-'; });
    auto& director = Node::Create("Director").AddComponent<engine::TimelineDirector>(&timeline);
    Node::Create("Lines").AddComponent<DialogueTrack>(director, TrackLinks{handler, dialogue});
    Node::Create("Jumps").AddComponent<TimeMachineTrack>(director, TrackLinks{handler, dialogue},
                                                         scene::TimeMachineControlType::All);
    director.Play();
    return director;
  }

  std::string heard;
  engine::Timeline timeline;
  engine::test::TestEngine engine;
  game::test::RoutineHost host;
  scene::TimelineHandler handler;
  DialogueController dialogue{host};
};

TEST_F(StoryTracksTest, AJumpLoopsAndALineThatSpansItsTargetBeginsAgain) {
  auto& director = Play(R"({"name":"Dialogue","marks":[{"time":1,"duration":2,"data":{}}]},
      {"name":"TimeMachine","marks":[{"time":5,"duration":1,"data":{"action":"JumpToTime","timeToJump":2}},
                                     {"time":4,"duration":1,"data":{"action":"JumpToTime","condition":"Never"}}]})");
  engine.Seconds(8.5);
  EXPECT_NEAR(director.Time(), 2.5, 0.1);
  EXPECT_EQ(heard, "+-+-+");
}

TEST_F(StoryTracksTest, PausesHoldUntilResumedAndAClipPausesOnce) {
  auto& director = Play(R"({"name":"Dialogue","marks":[{"time":2,"duration":1,"data":{"pause":true}}]},
      {"name":"TimeMachine","marks":[{"time":1,"duration":0.5,"data":{"action":"Pause"}}]})");
  engine.Seconds(3);
  EXPECT_NEAR(director.Time(), 1, 0.05);
  handler.Resume();
  director.SetTime(0);
  engine.Seconds(5);
  EXPECT_NEAR(director.Time(), 3, 0.05);
  EXPECT_EQ(heard, "+");
  handler.Resume();
  EXPECT_EQ(heard, "+-");
}

TEST_F(StoryTracksTest, ALineThatAPauseInterruptsIsReadOn) {
  Play(R"({"name":"Dialogue","marks":[{"time":1,"duration":4,"data":{}}]},
      {"name":"TimeMachine","marks":[{"time":2,"duration":0.5,"data":{"action":"Pause"}}]})");
  engine.Seconds(3);
  handler.Resume();
  engine.Seconds(1);
  EXPECT_EQ(heard, "+");
  engine.Seconds(3);
  EXPECT_EQ(heard, "+-");
}

TEST_F(StoryTracksTest, SteppingBetweenMarkersWrapsRound) {
  auto& director = Play(R"({"name":"TimeMachine","marks":[{"time":1,"data":{"markerLabel":"a"}},
      {"time":4,"data":{"markerLabel":"b"}}, {"time":6,"data":{"markerLabel":"a"}}]})");
  handler.PreviousMarker();
  EXPECT_EQ(director.Time(), 4);
  handler.NextMarker();
  EXPECT_EQ(director.Time(), 1);
}

}  // namespace
}  // namespace story
