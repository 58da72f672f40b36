/*
 * Tests how AtlasProvider answers requests before, during and after its loading, and that one
 * failed load makes the whole start fail. Ask sends a request through the engine's event, as an
 * image would, and notes who was answered and in which order. The last test checks the shipped
 * list against the content.
 */
#include "game/core/assets/atlas_provider.h"

#include <gmock/gmock.h>

#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/testing/test_engine.h"
#include "game/core/assets/atlas_service_data.h"

namespace core {
namespace {

const std::string kIcons = "atlases/icons", kItems = "atlases/items";

struct AtlasProviderTest : testing::Test {
  AtlasProviderTest() { data.atlases = {{kIcons, {}}, {kItems, {}}}; }
  void Ask(const std::string& atlas, const std::string& who) {
    engine::AtlasRequested()(atlas, [this, atlas, who](const engine::SpriteAtlas& given) {
      EXPECT_EQ(given.Key(), atlas);
      answered.push_back(who);
    });
  }
  // Declared before the provider, so the engine runs when the provider subscribes and is still
  // there when it is destroyed.
  engine::test::TestEngine running;
  AtlasServiceData data;
  AtlasProvider provider;
  std::vector<std::string> answered;
};

TEST_F(AtlasProviderTest, AnswersThoseWhoAskedBeforeItWasThere) {
  // Holds back only the items. The icons arrive earlier but must not be handed out until these are
  // there as well.
  engine::TheContent().DelayLoadsOf(kItems, 5);
  engine::Task<> loading = provider.Initialize(&data);
  Ask(kIcons, "first");
  Ask("atlases/none", "never");
  Ask(kIcons, "second");
  running.Frames(4);
  EXPECT_TRUE(answered.empty()) << "all come together";
  EXPECT_EQ(provider.TryGetSprite(kIcons, "walk"), nullptr);
  // Eight frames in all are more than the delay of 5, so both atlases are registered now.
  running.Frames(4);
  EXPECT_TRUE(loading.IsSucceeded());
  Ask(kItems, "late");
  // Those who waited are answered in the order they asked; "never" is missing because its atlas
  // does not exist.
  EXPECT_THAT(answered, testing::ElementsAre("first", "second", "late"));
  EXPECT_NE(provider.TryGetSprite(kIcons, "walk"), nullptr);
  EXPECT_EQ(provider.TryGetSprite(kIcons, "no such picture"), nullptr);
  provider.Dispose();
  // After Dispose a request reaches nobody, even for an atlas that is loaded, so the count stays
  // at 3.
  Ask(kIcons, "nobody listens");
  EXPECT_EQ(answered.size(), 3u);
}

TEST_F(AtlasProviderTest, OneFailureFailsTheStart) {
  engine::TheContent().FailLoadsOf(kItems, "torn");
  engine::Task<> loading = provider.Initialize(&data);
  running.Frames(4);
  EXPECT_THROW(loading.Result(), engine::ContentError);
  // The icons loaded well, yet they must not be available either.
  EXPECT_EQ(provider.TryGetSprite(kIcons, "walk"), nullptr);
}

// An atlas that is left out would never reach the images that name it.
TEST_F(AtlasProviderTest, TheStartLoadsAllThereAre) {
  auto* shipped = engine::TheContent().Find<AtlasServiceData>("settings/atlases");
  for (auto* atlas : engine::TheContent().FindAll<engine::SpriteAtlas>()) {
    // Checks one direction only: each atlas in the content must be listed, while a listed key
    // without an atlas goes unnoticed here.
    EXPECT_THAT(shipped->atlases, testing::Contains(testing::Field(
                                      &engine::ContentReference<engine::SpriteAtlas>::key, atlas->Key())));
  }
}

}  // namespace
}  // namespace core
