// Everything that owns one thing of the content: whatever happens while it loads, it is given back once.

#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/assets/addressable_image_sprite_behaviour.h"
#include "game/core/assets/local_asset_reference_creator.h"
#include "game/core/assets/local_asset_reference_loader.h"
#include "game/core/assets/local_memory_asset_creator.h"

namespace core {
namespace {

struct Lamp : engine::Component {};
void BuildLamp(engine::Node& node) { node.AddComponent<Lamp>(); }
void BuildNothing(engine::Node&) {}
ENGINE_TEMPLATE("TestLamp", BuildLamp);
ENGINE_TEMPLATE("TestStone", BuildNothing);

const char* const kWalk = "atlases/icons#walk";

struct ContentLoadersTest : testing::Test {
  static int Count(const char* name) {
    int count = 0;
    for (auto& root : engine::TheScenes().Active().Roots()) count += root->name == name;
    return count;
  }
  engine::test::TestEngine running;
  engine::Content& content = engine::TheContent();
};

TEST_F(ContentLoadersTest, CreatorMakesOneObjectUntilItIsReleased) {
  LocalAssetReferenceCreator<Lamp> creator({"TestLamp", {}});
  engine::Task<Lamp*> first = creator.InstantiateAsync(), second = creator.InstantiateAsync();
  EXPECT_EQ(creator.GetResource(), nullptr);
  running.Frames(2);
  EXPECT_EQ(first.Result(), second.Result());
  EXPECT_EQ(first.Result(), creator.GetResource());
  EXPECT_TRUE(creator.InstantiateAsync().IsDone());
  EXPECT_EQ(Count("TestLamp"), 1);
  for (int i = 0; i < 2; ++i) creator.Release();
  running.Frames(1);
  EXPECT_EQ(Count("TestLamp"), 0);
}

// Released while it loads: nothing turns up later, and whoever waits is told that it is no failure.
TEST_F(ContentLoadersTest, ReleaseDuringALoadIsHonoured) {
  content.DelayLoadsOf("TestLamp", 3);
  content.DelayLoadsOf(kWalk, 3);
  LocalAssetAddressCreator<Lamp> creator("TestLamp");
  LocalAssetAddressLoader<engine::Sprite> loader(kWalk);
  LocalAssetsAddressLoader<engine::Sprite> all({kWalk});
  LocalAssetGOReferenceLoader<Lamp> source({"TestLamp", {}});
  auto lamp = creator.InstantiateAsync();
  auto sprite = loader.LoadAsync();
  auto sprites = all.LoadAsync();
  auto lampSource = source.LoadAsync();
  running.Frames(1);
  creator.Release(), loader.Release(), all.Release(), source.Release();
  auto next = creator.InstantiateAsync();  // asked for again before the first has ended
  running.Frames(6);
  EXPECT_TRUE(lamp.IsCancelled());
  EXPECT_EQ(engine::MessageOf(lamp.Error()), "Instantiation was released.");
  EXPECT_TRUE(sprite.IsCancelled() && sprites.IsCancelled() && lampSource.IsCancelled());
  EXPECT_EQ(next.Result(), creator.GetResource());
  EXPECT_EQ(Count("TestLamp"), 1);
}

TEST_F(ContentLoadersTest, LoadersKeepWhatTheyLoadedAndTryAgainAfterAFailure) {
  LocalAssetReferenceLoader<engine::Sprite> loader({"atlases/icons", "walk"}),
      missing({"atlases/icons", "?"});
  std::vector<std::string> addresses{kWalk, "atlases/icons#run"};
  LocalAssetsAddressLoader<engine::Sprite> all(addresses);
  addresses.clear();
  auto sprite = loader.LoadAsync();
  auto sprites = all.LoadAsync();
  running.Frames(2);
  EXPECT_EQ(sprite.Result()->Name(), "walk");
  EXPECT_EQ(loader.GetResource(), sprite.Result());
  EXPECT_EQ(sprites.Result().size(), 2u);
  loader.Release(), all.Release();
  EXPECT_EQ(loader.GetResource(), nullptr);
  EXPECT_TRUE(all.GetResources().empty());
  for (int i = 0; i < 2; ++i) {
    auto load = missing.LoadAsync();
    EXPECT_FALSE(load.IsDone());
    running.Frames(2);
    EXPECT_THROW(load.Result(), engine::ContentError);
  }
}

TEST_F(ContentLoadersTest, AnObjectWithoutTheComponentIsAnError) {
  const std::string problem = "Can't get component of type core::(anonymous namespace)::Lamp from TestStone";
  LocalAssetReferenceCreator<Lamp> creator({"TestStone", {}});
  auto making = creator.InstantiateAsync();
  running.Frames(2);
  EXPECT_EQ(engine::MessageOf(making.Error()), problem);
  EXPECT_EQ(Count("TestStone"), 1) << "until it is released";
  creator.Release();
  running.Frames(1);
  EXPECT_EQ(Count("TestStone"), 0);
}

TEST_F(ContentLoadersTest, MemoryCreatorKeepsOneCopy) {
  const auto& source = *content.Find<engine::Template>("TestLamp");
  LocalMemoryAssetCreator<Lamp> creator(source);
  Lamp* lamp = creator.Instantiate();
  EXPECT_EQ(creator.Instantiate(), lamp);
  EXPECT_EQ(creator.GetResource(), &source);
  lamp->GetNode().Destroy();
  running.Frames(1);
  creator.Instantiate();
  EXPECT_EQ(Count("TestLamp"), 1);
}

TEST_F(ContentLoadersTest, ImageGetsItsSpriteAndIsShownThen) {
  auto& image = engine::Node::Create("image").AddComponent<engine::Image>();
  image.GetNode().SetActive(false);
  auto show = [&](const char* sprite) -> engine::Node& {
    return engine::Node::Build("show", nullptr, [&](engine::Node& node) {
      auto& behaviour = node.AddComponent<AddressableImageSpriteBehaviour>();
      behaviour.image = image;
      behaviour.spriteReference = {"atlases/icons", sprite};
    });
  };
  engine::Node& shown = show("walk");
  running.Frames(3);
  EXPECT_TRUE(image.GetNode().IsActive());
  EXPECT_EQ(image.GetSprite()->Name(), "walk");
  shown.Destroy();
  running.Frames(1);
  EXPECT_EQ(image.GetSprite(), nullptr);
  engine::Node& gone = show("run");
  running.Frames(1);
  gone.Destroy();  // while it loads
  running.Frames(3);
  EXPECT_EQ(image.GetSprite(), nullptr);
}

}  // namespace
}  // namespace core
