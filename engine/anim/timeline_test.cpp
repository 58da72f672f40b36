/*
 * Plays a two-second timeline with one moving track and one track of marks, and checks the bound
 * node, the director's time and the marks heard. Each mark adds its first letter to _heard, so a
 * repeated or lost mark shows in the string.
 */
#include "engine/anim/timeline.h"

#include <gtest/gtest.h>

#include "engine/data/archive.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

class TimelineTest : public testing::Test {
 protected:
  TimelineTest() {
    Archive::Read(Json::Parse(R"({ "tracks": [
      { "name": "Camera", "keys": [ { "time": 0, "position": [0, 1, 0], "ease": "Linear" }, { "time": 2, "position": [4, 1, 0] } ] },
      { "name": "Story", "marks": [ { "time": 0, "name": "begin" }, { "time": 1, "name": "middle" }, { "time": 2, "name": "end" } ] } ] })"),
                  _timeline);
    _director = &_stage.AddComponent<TimelineDirector>(&_timeline);
    _director->OnMark.Add([this](const std::string&, const TimelineMark& mark) { _heard += mark.name[0]; });
  }
  test::TestEngine _engine;
  Timeline _timeline;
  Node& _stage = Node::Create("Stage");
  Node& _camera = Node::Create("Camera");
  TimelineDirector* _director;
  std::string _heard;
};

TEST_F(TimelineTest, MovesWhatIsBoundAndTellsOfEachMarkOnce) {
  _director->Bind("Camera", &_camera);
  _director->Bind("No such track", &_stage);
  _director->Play();
  _engine.Frames(5, 0.1);
  // Half a second of two is a quarter of the way to x = 4.
  EXPECT_NEAR(_camera.LocalPosition().x, 1, 0.01f);
  EXPECT_EQ(_heard, "b");
  _director->SetSpeed(0);
  _engine.Frames(5, 0.1);
  EXPECT_NEAR(_director->Time(), 0.5f, 0.01f);
  _director->SetSpeed(1);
  _director->SetMuted("Camera", true);
  // Three seconds run well past the end, so the director stops by itself; the muted camera stays
  // at 1.
  _engine.Frames(30, 0.1);
  EXPECT_NEAR(_camera.LocalPosition().x, 1, 0.01f);
  EXPECT_EQ(_heard, "bme");
  EXPECT_FALSE(_director->IsPlaying());
}

TEST_F(TimelineTest, PlaysOnlyWhileItsNodeIsActive) {
  _stage.SetActive(false);
  _director->Play();
  EXPECT_FALSE(_director->IsPlaying());
  _stage.SetActive(true);
  // The Play on the inactive node was ignored and isn't made up for, so it has to be asked again.
  _director->Play();
  _engine.Frames(12, 0.1);
  _director->Pause();
  _engine.Frames(10, 0.1);
  _director->Play();
  EXPECT_NEAR(_director->Time(), 1.2f, 0.01f);  // on from where it was
  _stage.SetActive(false);
  EXPECT_EQ(_director->Time(), 0);
  // No second "b": the resume didn't raise the mark at zero again.
  EXPECT_EQ(_heard, "bm");
}

}  // namespace
}  // namespace engine
