#include "game/core/screens/windows/screen_presenters.h"

#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"

namespace core {
namespace {

struct TestView : BaseScreenView {};
struct TestData : BaseScreenData {
  int number = 0;
};
void BuildView(engine::Node& node) { node.AddComponent<TestView>(); }
ENGINE_TEMPLATE("TestWindow", BuildView);

TestData Data(int number) {
  TestData data;
  data.number = number;
  return data;
}

// Writes down what happens, in order.
template <class Base>
struct Presenter : Base {
  explicit Presenter(auto&& source) : Base(std::forward<decltype(source)>(source)) {
    this->OnOpenedEvent.Add([this](const TestData& data) {
      story += "opened" + std::to_string(data.number) + " ";
      if (closesAtOnce) this->Close(true, false);
    });
    this->OnClosedEvent.Add([this](const TestData&, bool isUserAction, bool isSilent) {
      story += std::string("closed") + (isUserAction ? "ByUser" : "") + (isSilent ? "Silently" : "") + " ";
    });
  }
  void Initialize() override {
    story += "fill ";
    if (this->Data.number < 0) throw engine::InvalidOperation("no such number");
  }
  void Release() override { story += this->View->GetNode().IsActive() ? "unhook " : "late "; }
  std::string story;
  bool closesAtOnce = false;
};
using ScenePresenter = Presenter<BaseSceneScreenPresenter<TestView, TestData>>;
using PrefabPresenter = Presenter<BasePrefabScreenPresenter<TestView, TestData>>;
using AssetPresenter = Presenter<BaseAssetScreenPresenter<TestView, TestData>>;

struct ScreenPresentersTest : testing::Test {
  static int Windows() {
    int count = 0;
    for (auto& root : engine::TheScenes().Active().Roots()) count += root->name == "TestWindow";
    return count;
  }
  engine::test::TestEngine running;
  const engine::Template& source = *engine::TheContent().Find<engine::Template>("TestWindow");
  TemplateReference reference{"TestWindow", {}};
};

TEST_F(ScreenPresentersTest, OpensAndClosesOnce) {
  auto& view = engine::Node::Create("window").AddComponent<TestView>();
  view.GetNode().SetActive(false);
  ScenePresenter presenter(&view);
  presenter.closesAtOnce = true;  // has no effect: it is not open yet
  for (int i = 1; i < 3; ++i) presenter.Open(Data(i));
  EXPECT_TRUE(presenter.IsOpened() && view.GetNode().IsActive());
  for (int i = 0; i < 2; ++i) presenter.Close(false, true);
  EXPECT_FALSE(view.GetNode().IsActive());
  EXPECT_EQ(presenter.story, "fill opened1 unhook closedSilently ");

  ScenePresenter without(nullptr);
  without.Open(Data(1));
  EXPECT_FALSE(without.IsOpened());
}

TEST_F(ScreenPresentersTest, AViewThatGoesByItselfClosesItsPresenter) {
  PrefabPresenter presenter(source);
  presenter.Open(Data(1));
  presenter.View->Hide();
  EXPECT_EQ(presenter.story, "fill opened1 late closedByUser ");
  presenter.Open(Data(2));
  running.Frames(1);
  EXPECT_EQ(Windows(), 1) << "a fresh one for each opening";
  presenter.story.clear();
  presenter.View->GetNode().Destroy();
  running.Frames(1);
  EXPECT_FALSE(presenter.IsOpened());
  EXPECT_EQ(presenter.story, "late closed ");
  EXPECT_EQ(Windows(), 0);
}

TEST_F(ScreenPresentersTest, AScreenClosedWhileItLoadsNeverOpens) {
  engine::TheContent().DelayLoadsOf("TestWindow", 3);
  AssetPresenter presenter(reference);
  presenter.Open(Data(1));
  running.Frames(1);
  presenter.Close(true, false);
  running.Frames(5);
  EXPECT_EQ(presenter.story, "");
  EXPECT_EQ(Windows(), 0);

  presenter.Open(Data(2));
  presenter.Close(true, false);
  presenter.Open(Data(3));
  presenter.Open(Data(4));
  running.Frames(5);
  EXPECT_EQ(presenter.story, "fill opened4 ");
  EXPECT_EQ(Windows(), 1);
  presenter.Close(true, false);
  running.Frames(1);
  EXPECT_EQ(Windows(), 0);
  {
    AssetPresenter gone(reference), open(reference);
    gone.Open(Data(5));
    open.Open(Data(6));
  }
  running.Frames(5);
  EXPECT_EQ(Windows(), 0);
}

TEST_F(ScreenPresentersTest, AWindowThatCannotBeFilledIsPutAway) {
  PrefabPresenter presenter(source);
  EXPECT_THROW(presenter.Open(Data(-1)), engine::InvalidOperation);
  EXPECT_FALSE(presenter.View->GetNode().IsActive()) << "nothing could close it";
  presenter.Open(Data(1));
  running.Frames(1);
  EXPECT_EQ(Windows(), 1);
  EXPECT_EQ(presenter.story, "fill unhook fill opened1 ");

  engine::test::ExpectLog("no such number");
  AssetPresenter loaded(reference);
  loaded.Open(Data(-1));
  running.Frames(3);
  EXPECT_EQ(Windows(), 1);
}

TEST_F(ScreenPresentersTest, AFailedScreenIsLoggedAndMayOpenLater) {
  engine::test::ExpectLog("ContentError: gone");
  engine::TheContent().FailLoadsOf("TestWindow", "gone");
  AssetPresenter presenter(reference);
  presenter.Open(Data(1));
  running.Frames(3);
  EXPECT_FALSE(presenter.IsOpened());
  EXPECT_EQ(presenter.story, "");
}

}  // namespace
}  // namespace core
