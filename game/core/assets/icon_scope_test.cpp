#include "game/core/assets/icon_scope.h"

#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pictures/sprite.h"

namespace core {
namespace {

using testing::ElementsAre;

struct IconScopeTest : testing::Test {
  engine::Image& MakeImage() { return engine::Node::Create("image").AddComponent<engine::Image>(); }
  static IconSource Icon(const char* name) { return SpriteReference{"atlases/icons", name}; }
  static void Delay(const char* name, int frames) {
    engine::TheContent().DelayLoadsOf(std::string("atlases/icons#") + name, frames);
  }
  static std::string Shown(const engine::Image& image) {
    return image.IsEnabled() && image.GetSprite() ? image.GetSprite()->Name() : "";
  }
  // Loads of the content that have begun.
  int loads = 0;
  std::vector<std::string> lines;
  engine::log::Listener listener{[this](engine::log::Level, std::string_view text) {
    if (text.starts_with("[IconScope]")) lines.emplace_back(text);
  }};
  engine::test::TestEngine running;
  IconScope icons{"Shop"};
  IconScopeTest() {
    engine::TheContent().trace = [this](const void*, const std::string&, const std::string&, bool ended) {
      loads += !ended;
    };
  }
};

TEST_F(IconScopeTest, TheLatestBindWinsHoweverTheLoadsEnd) {
  engine::Image &slowFirst = MakeImage(), &direct = MakeImage(), &emptied = MakeImage();
  Delay("walk", 5);
  for (auto* image : {&slowFirst, &direct, &emptied}) icons.Bind(image, Icon("walk"));
  icons.Bind(slowFirst, Icon("run"));
  icons.Bind(direct, engine::FindSprite("jump"));
  icons.Bind(emptied, {});
  EXPECT_EQ(Shown(direct), "jump");
  running.Frames(8);
  EXPECT_EQ(Shown(slowFirst), "run");
  EXPECT_EQ(Shown(direct), "jump");
  EXPECT_EQ(Shown(emptied), "");
  EXPECT_EQ(loads, 2) << "three images of one icon share its load";
}

TEST_F(IconScopeTest, IconsAreLoadedOnceAndGivenBackWithTheLastUse) {
  engine::Image &first = MakeImage(), &second = MakeImage();
  int told = 0;
  icons.Bind(first, Icon("walk"));
  running.Frames(2);
  icons.Bind(second, Icon("walk"), [&](engine::Image& image) { told += &image == &second; });
  EXPECT_EQ(told, 1) << "at once, since it is there";
  icons.Release(Icon("walk"));
  EXPECT_NE(icons.GetLoaded(Icon("walk")), nullptr);
  icons.Release(Icon("walk"));
  EXPECT_EQ(icons.GetLoaded(Icon("walk")), nullptr);

  icons.Bind(first, Icon("run"));
  icons.Release(Icon("run"));  // while it loads
  running.Frames(3);
  EXPECT_EQ(Shown(first), "");
  EXPECT_EQ(icons.PendingCount(), 0);
}

TEST_F(IconScopeTest, AFailedIconIsToldOfAndTriedAgain) {
  engine::Image &first = MakeImage(), &second = MakeImage();
  for (int i = 0; i < 2; ++i) {
    icons.Bind(first, Icon("nothing"));
    icons.Bind(second, Icon("nothing"));
    running.Frames(3);
    EXPECT_EQ(lines.size(), size_t(2 * (i + 1))) << "one for each who waited";
    EXPECT_EQ(loads, i + 1);
  }
  EXPECT_EQ(lines[0],
            "[IconScope] Failed to load icon atlases/icons#nothing: There is no content "
            "\"atlases/icons#nothing\".");
  EXPECT_EQ(Shown(first), "");
}

TEST_F(IconScopeTest, AClosedScreenHearsNothingMoreAndMayOpenAgain) {
  engine::Image& image = MakeImage();
  Delay("walk", 5);
  icons.Bind(image, Icon("walk"));
  engine::Task<const engine::Sprite*> waiting = icons.Load(Icon("walk"));
  running.Frames(1);
  EXPECT_EQ(icons.PendingCount(), 2);
  icons.Dispose();
  EXPECT_EQ(icons.PendingCount(), 0);
  EXPECT_EQ(waiting.Result(), nullptr);
  icons.Bind(image, Icon("run"));
  running.Frames(8);
  EXPECT_EQ(Shown(image), "run");
  EXPECT_EQ(icons.PendingCount(), 0);

  engine::CancellationSource impatient;
  waiting = icons.Load(Icon("walk"), impatient.Token());
  impatient.Cancel();
  EXPECT_EQ(waiting.Result(), nullptr);
  {
    IconScope gone;
    gone.Bind(image, Icon("jump"));
  }
  running.Frames(8);
  EXPECT_EQ(Shown(image), "");
  EXPECT_THAT(lines, ElementsAre());
}

TEST_F(IconScopeTest, OnlyLongLoadsShowTheIndicator) {
  engine::Node& indicator = engine::Node::Create("loading");
  indicator.SetActive(false);
  IconScope scope("", indicator);
  Delay("walk", 10);
  Delay("run", 30);
  scope.Bind(MakeImage(), Icon("walk"));
  EXPECT_FALSE(running.RunUntil([&] { return indicator.IsActive(); }, 1));
  scope.Bind(MakeImage(), Icon("run"));
  running.Frames(14);
  EXPECT_FALSE(indicator.IsActive());
  running.Frames(4);
  EXPECT_TRUE(indicator.IsActive());
  running.Frames(14);
  EXPECT_FALSE(indicator.IsActive());
}

TEST_F(IconScopeTest, TellsOnceHowLongAScreenTook) {
  Delay("walk", 5);
  icons.MarkOpened();
  icons.MarkOpened();
  icons.Bind(MakeImage(), Icon("walk"));
  running.Frames(10);
  EXPECT_THAT(lines, ElementsAre("[IconScope] Shop open->icons bound 100 ms, handles 1->1"));
}

// A long-lived screen shows thousands of images that come and go.
TEST_F(IconScopeTest, ForgetsOnlyImagesThatAreGone) {
  engine::Image& kept = MakeImage();
  Delay("walk", 20);
  icons.Bind(kept, Icon("walk"));
  for (int i = 0; i < 300; ++i) {
    engine::Image& image = MakeImage();
    icons.Bind(image, engine::FindSprite("run"));
    image.GetNode().Destroy();
    if (i % 50 == 0) running.Frames(1);
  }
  running.Frames(20);
  EXPECT_EQ(Shown(kept), "walk");
}

}  // namespace
}  // namespace core
