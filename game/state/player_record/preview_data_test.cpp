#include <gtest/gtest.h>

#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"
#include "game/core/assets/local_asset_go_reference_creator.h"
#include "game/state/player_record/inventory_mapper_data.h"

namespace state {
namespace {

void BuildNothing(engine::Node&) {}
ENGINE_TEMPLATE("TestStatue", BuildNothing);
ENGINE_TEMPLATE("TestSketch", BuildNothing);

struct PreviewDataTest : testing::Test {
  engine::test::TestEngine running;
};

TEST_F(PreviewDataTest, LoadsTheModelOrTakesTheOneAtHand) {
  engine::Node& stage = engine::Node::Create("stage");
  PreviewData preview;
  ModelLoader loader;
  EXPECT_EQ(preview.InstantiateModelAsync(&stage, loader).Result(), nullptr);
  EXPECT_EQ(loader, nullptr);

  preview.model.key = "TestSketch";
  engine::Node* sketch = preview.InstantiateModelAsync(&stage, loader).Result();
  EXPECT_EQ(sketch, stage.Find("TestSketch"));
  loader->Release();
  preview.modelRef.key = "TestStatue";
  engine::Task<engine::Node*> task = preview.InstantiateModelAsync(&stage, loader);
  EXPECT_TRUE(running.RunUntil([&] { return task.IsDone(); }));
  EXPECT_EQ(stage.ChildCount(), 1);
  EXPECT_EQ(loader->GetResource(), &stage.Child(0));
  loader->Release();
  running.Frames(2);
  EXPECT_EQ(stage.ChildCount(), 0);
}

TEST_F(PreviewDataTest, CreatorMakesOneObjectForAll) {
  core::LocalAssetGOReferenceCreator creator({"TestStatue", {}});
  engine::Task<engine::Node*> first = creator.InstantiateAsync(), second = creator.InstantiateAsync();
  running.Frames(3);
  EXPECT_EQ(first.Result(), second.Result());
  first.Result()->Destroy();  // by somebody else
  running.Frames(1);
  engine::Task<engine::Node*> late = creator.InstantiateAsync();
  creator.Release();
  running.Frames(3);
  EXPECT_TRUE(late.IsCancelled());
  EXPECT_EQ(creator.GetResource(), nullptr);
}

TEST_F(PreviewDataTest, FailedCreatorTriesAgain) {
  core::LocalAssetGOReferenceCreator creator({"TestNowhere", {}});
  for (int i = 0; i < 2; ++i) {
    engine::Task<engine::Node*> task = creator.InstantiateAsync();
    EXPECT_FALSE(task.IsDone());
    running.Frames(3);
    EXPECT_THROW(task.Result(), engine::ContentError);
  }
}

}  // namespace
}  // namespace state
