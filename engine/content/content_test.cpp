#include "engine/content/content.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/temp_folder.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class TestCity : public Asset {
 public:
  int people = 10;
  TestCity* twin = nullptr;
  ContentReference<Template> statue;
  std::vector<TestCity*> suburbs;
  void Fields(Archive& a) override {
    TestCity* like = nullptr;
    a("like", like, MayBeMissing);
    if (like) people = like->people;
    a("people", people)("twin", twin, MayBeMissing)("statue", statue, MayBeMissing)("suburbs", suburbs);
  }
  void Check(const std::function<void(std::string)>& report) const override {
    if (people < 0) report("people: nobody lives there");
  }
};
class TestRiver : public Asset {
 public:
  void Fields(Archive&) override {}
};
// Can't do without its city.
class TestFerry : public Asset {
 public:
  struct Stop {
    TestCity* city = nullptr;
    int fare = 5;
    void Fields(Archive& a) { a("city", city)("fare", fare, Price); }
  };
  TestCity* home = nullptr;
  TestFerry* relief = nullptr;
  std::vector<Stop> stops;
  void Fields(Archive& a) override { a("home", home)("relief", relief, MayBeMissing)("stops", stops); }
};
ENGINE_ASSET(TestFerry);
ENGINE_ASSET(TestCity);
ENGINE_ASSET(TestRiver);

void BuildStatue(Node& node) { Node::Create("Hat", &node); }
ENGINE_TEMPLATE("test/statue", BuildStatue);

Task<> FillSquare(Scene& scene, SceneProgress progress) {
  for (int i = 0; i < 4; ++i) {
    co_await NextFrame();
    Node::Create("House", scene);
    progress(float(i + 1) / 5);
  }
}
ENGINE_SCENE("test/square", FillSquare);
Task<> FailToFill(Scene&, SceneProgress) {
  co_await NextFrame();
  throw IoError("the plan is lost");
}
ENGINE_SCENE("test/ruin", FailToFill);

class ContentSystemTest : public testing::Test {
 protected:
  // Before the engine: it reads the files at its first need.
  void Write(const std::string& file, const std::string& text) { test::WriteFile(_folder / file, text); }
  test::TempFolder _folder;
  test::TestEngine _engine{[this](EngineOptions& options) { options.contentFolder = _folder.Path(); }};
};

TEST_F(ContentSystemTest, AssetsAreOneObjectPerKeyAlsoInARing) {
  Write("a.json", R"({"TestCity": {"paris": {"people": 2, "twin": "rome", "statue": "test/statue"}}})");
  Write("deep/b.json", R"({"TestCity": {"rome": {"twin": "paris"}}, "Others": [1, 2]})");
  auto* paris = TheContent().Find<TestCity>("paris");
  ASSERT_TRUE(paris && paris->twin);
  EXPECT_EQ(paris->twin->twin, paris);
  EXPECT_EQ(paris->twin->people, 10);
  EXPECT_EQ(TheContent().Find<TestRiver>("paris"), nullptr);
  EXPECT_THAT(TheContent().CheckAll(), ElementsAre());
}

TEST_F(ContentSystemTest, MistakesNameFileAndField) {
  Write("a.json", R"({"TestCity": {"paris": {"people": "many"}, "oslo": {"twin": "nowhere"},
                                   "bonn": {"twin": "rhine", "statue": "test/none"}, "ur": {"people": -1}}})");
  Write("b.json", R"({"TestRiver": {"rhine": {}, "paris": {}}})");
  Write("c.json", "{\n\"TestCity\": }");
  EXPECT_THAT(TheContent().CheckAll(),
              testing::UnorderedElementsAre("a.json: paris.people: expected a whole number, found a text",
                                            "a.json: oslo.twin: there is no asset \"nowhere\"",
                                            "a.json: bonn.twin: the asset \"rhine\" is of another type",
                                            "a.json: bonn.statue: there is no content \"test/none\"",
                                            "a.json: ur: people: nobody lives there",
                                            "b.json: the key \"paris\" stands in a.json too",
                                            testing::AllOf(HasSubstr("c.json"), HasSubstr("line 2"))));
}

TEST_F(ContentSystemTest, WhatIsLikeItselfIsNamed) {
  Write("a.json", R"({"TestCity": {
      "alone": {"like": "alone"}, "east": {"like": "north"}, "north": {"like": "south", "people": 3}, "south": {"like": "north"},
      "copy": {"like": "model"}, "model": {"people": 7}}})");
  EXPECT_THAT(TheContent().CheckAll(), ElementsAre("a.json: alone.like: leads back to \"alone\" itself",
                                                   "a.json: north.like: leads back to \"north\" itself"));
  EXPECT_EQ(TheContent().Find<TestCity>("east")->people, 3);
  EXPECT_EQ(TheContent().Find<TestCity>("south")->people, 3);
  EXPECT_EQ(TheContent().Find<TestCity>("copy")->people, 7);
}

TEST_F(ContentSystemTest, WhatLacksSomethingNeededIsLeftOutAndSaysWhy) {
  Write("a.json", R"({"TestCity": {"paris": {"suburbs": ["rome", "", "nowhere"]}, "rome": {}}})");
  Write("b.json", R"({"TestFerry": {
      "sound": {"home": "paris", "relief": "lost",
                "stops": [{"city": "rome", "fare": 2}, {"fare": 2}, {"city": "paris", "fare": -2}, {"city": "paris"}]},
      "lost": {"home": "nowhere"}, "homeless": {}}})");
  auto* ferry = TheContent().Find<TestFerry>("sound");
  ASSERT_NE(ferry, nullptr);
  EXPECT_EQ(ferry->relief, nullptr);
  ASSERT_EQ(ferry->stops.size(), 1u);
  EXPECT_EQ(ferry->home->suburbs, std::vector{ferry->stops[0].city});
  EXPECT_EQ(TheContent().FindAll<TestFerry>(), std::vector{ferry});
  try {
    TheContent().Require<TestFerry>("lost");
    ADD_FAILURE();
  } catch (const ContentError& error) {
    EXPECT_THAT(error.what(), HasSubstr("b.json: lost.home: there is no asset \"nowhere\""));
  }
  EXPECT_THAT(
      TheContent().CheckAll(),
      testing::UnorderedElementsAre(
          "a.json: paris.suburbs[1]: is missing", "a.json: paris.suburbs[2]: there is no asset \"nowhere\"",
          "b.json: lost.home: there is no asset \"nowhere\"", "b.json: homeless.home: is missing",
          "b.json: sound.relief: \"lost\" can't be used: b.json: lost.home: there is no asset \"nowhere\"",
          "b.json: sound.stops[1].city: is missing",
          "b.json: sound.stops[2].fare: the number is out of range (at least 0)",
          "b.json: sound.stops[3].fare: is missing"));
}

TEST_F(ContentSystemTest, HandlesTellHowALoadEnded) {
  Write("a.json", R"({"TestCity": {"paris": {}}})");
  auto good = TheContent().Load<TestCity>("paris");
  auto wrongType = TheContent().Load<TestRiver>("paris"), missing = TheContent().Load<TestRiver>("nowhere");
  TheContent().DelayLoadsOf("slow", 3);
  TheContent().FailLoadsOf("slow", "no signal");
  auto slow = TheContent().Load<TestCity>("slow");
  int completed = 0;
  good.OnCompleted([&] { ++completed; });
  EXPECT_FALSE(good.IsDone());  // never at once
  _engine.Frames(2);
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(good.Result(), TheContent().Find<TestCity>("paris"));
  EXPECT_THAT(MessageOf(wrongType.Error()), HasSubstr("another type"));
  EXPECT_THAT(MessageOf(missing.Error()), HasSubstr("nowhere"));
  EXPECT_FALSE(slow.IsDone());
  _engine.Frames(2);
  EXPECT_EQ(MessageOf(slow.Error()), "no signal");
  auto copy = good;
  TheContent().Release(good);
  EXPECT_FALSE(copy.IsValid());
  TheContent().Release(copy);  // a second time does nothing
}

TEST_F(ContentSystemTest, AnInstanceGivenBackWhileItLoadsNeverAppears) {
  auto kept = TheContent().Instantiate("test/statue"), dropped = TheContent().Instantiate("test/statue");
  TheContent().ReleaseInstance(dropped);
  _engine.Frames(2);
  ASSERT_EQ(TheScenes().Active().Roots().size(), 1u);
  EXPECT_NE(kept.Result()->Find("Hat"), nullptr);
  TheContent().ReleaseInstance(kept);
  _engine.Frames(1);
  EXPECT_EQ(TheScenes().Active().Roots().size(), 0u);
}

TEST_F(ContentSystemTest, AScenesLoadReportsItsProgressAndWaitsToBeShown) {
  size_t scenes = TheScenes().All().size();
  auto square = TheContent().LoadScene("test/square");
  auto ruin = TheContent().LoadScene("test/ruin"), dropped = TheContent().LoadScene("test/square");
  _engine.Frames(3);
  EXPECT_GT(square.Percent(), 0.3f);
  EXPECT_LT(square.Percent(), 0.7f);
  TheContent().Release(dropped);
  ASSERT_TRUE(_engine.RunUntil([&] { return square.IsDone(); }));
  _engine.Frames(1);
  EXPECT_EQ(MessageOf(ruin.Error()), "the plan is lost");
  EXPECT_EQ(TheScenes().All().size(), scenes + 1);  // the other two are gone again
  EXPECT_NE(TheScenes().Active().Name(), "test/square");
  square.Result()->Activate();
  EXPECT_EQ(TheScenes().Active().Name(), "test/square");
  EXPECT_EQ(TheScenes().Active().Roots().size(), 4u);
}

Task<> HoldDuringLoad(std::shared_ptr<int> held) {
  ContentHandle<Template> handle = TheContent().Load<Template>("nothing");
  co_await handle.Wait();
  ++*held;
}

TEST(ContentEndTest, WhoWaitsForALoadAtTheEndOfTheRunIsEndedToo) {
  auto held = std::make_shared<int>(0);
  {
    test::TestEngine engine;
    HoldDuringLoad(held).Forget();
  }
  EXPECT_EQ(held.use_count(), 1);
}

}  // namespace
}  // namespace engine
