// The small services between the game and the device.

#include <gtest/gtest.h>

#include "engine/app/application.h"
#include "engine/content/prefs.h"
#include "engine/scene/node.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/device/consent_data.h"
#include "game/core/device/consent_provider.h"
#include "game/core/device/media_provider.h"
#include "game/core/device/memory_observer_provider.h"
#include "game/core/device/review_provider.h"
#include "game/core/device/screen_share_provider.h"
#include "game/core/device/service_data.h"
#include "game/core/time/registration_provider.h"
#include "game/minigames/jobs/adaptive_difficulty_provider.h"
#include "game/profile/game_service_data.h"
#include "game/services/adverts/house/house_adverts.h"
#include "game/services/adverts/max_sdk_provider.h"
#include "game/state/storage/storage.h"
#include "game/state/storage/storage_record.h"

namespace core {
namespace {

TEST(ConsentProviderTest, AsksOnceAndObeysARefusal) {
  engine::test::TestEngine running;
  RegistrationProvider registration;
  engine::Node& node = engine::Node::Create("Services");
  node.AddComponent<services::HouseAdverts>();
  auto& component = node.AddComponent<services::MaxSdkServiceComponent>();
  services::MaxSdkProvider network(&component, registration);
  state::Storage<ConsentData> storage("consent.storage");
  ConsentServiceData data;
  int updates = 0;
  {
    ConsentProvider consent(network, storage, &data);
    consent.OnConsentUpdated.Add([&] { ++updates; });
    consent.Initialize();
    EXPECT_FALSE(consent.IsResolved());
    EXPECT_TRUE(consent.AllowDataCollection());
    consent.RequireConsent();
    running.Frames(1);
    EXPECT_TRUE(consent.IsResolved());
    EXPECT_EQ(updates, 2);
    consent.SetDataCollectionState(false);
    consent.Save();
  }
  storage.GetData() = {};
  ConsentProvider later(network, storage, &data);
  later.Initialize();
  EXPECT_FALSE(later.AllowDataCollection());
  EXPECT_TRUE(later.AllowAdsPersonalization());
}

TEST(MediaProviderTest, OpensOnlySafeAddresses) {
  engine::test::TestEngine running;
  std::vector<std::string> opened;
  engine::TheApplication().opener = [&](const std::string& target) {
    opened.push_back(target);
    return true;
  };
  MediaServiceData data;
  data.linkDiscord = "https://zelvorin.example/chat";
  data.linkYoutube = "http://zelvorin.example";
  data.linkTelegram = "file:///etc/passwd";
  MediaProvider media(&data);
  media.OpenDiscord();
  media.OpenYoutube();
  media.OpenTelegram();
  media.OpenURL("https://a; rm -rf /");
  EXPECT_EQ(opened, std::vector<std::string>{data.linkDiscord});
}

TEST(AdaptiveDifficultyProviderTest, LastFittingEntryCounts) {
  engine::test::TestEngine running;
  state::Storage<profile::GameServiceData> storage("services.storage");
  AdaptiveDifficultyData data;
  minigames::AdaptiveDifficultyProvider difficulty(storage, &data);
  auto at = [&](int count) {
    storage.GetData().SetCount(profile::AchievementCounterType::MissionTaxi, count);
    return difficulty.GetOrderTimeMultiplier(profile::AchievementCounterType::MissionTaxi);
  };
  data.orders = {{5, 0.9f}, {10, 0.8f}};
  EXPECT_EQ(std::tuple(at(3), at(7), at(12)), std::tuple(1, 0.9f, 0.8f));
  data.orders = {{10, 0.8f}, {5, 0.9f}};
  EXPECT_EQ(at(12), 0.9f);
}

TEST(MemoryObserverProviderTest, TellsOnceAndRoundsTheMemory) {
  engine::test::TestEngine running;
  MemoryObserverProvider observer;
  int told = 0;
  observer.OnLowMemoryEvent.Add([&] { ++told; });
  observer.AddListeners();
  for (int i = 0; i < 2; ++i) engine::TheApplication().OnLowMemory();
  observer.RemoveListeners();
  engine::TheApplication().OnLowMemory();
  EXPECT_EQ(told, 1);
  EXPECT_TRUE(observer.IsLowMemory());
  for (auto [memory, rounded] : {std::pair(5632, 6144), {4608, 4096}}) {
    engine::TheApplication().PretendDevice(memory, -1);
    EXPECT_EQ(MemoryObserverProvider::GetTotalMemoryRounded(), float(rounded));
  }
}

TEST(ReviewProviderTest, AsksUntilThePlayerHasAnswered) {
  struct Store : ReviewManager {
    int& asked;
    explicit Store(int& asked) : asked(asked) {}
    engine::Task<std::shared_ptr<Info>> RequestReviewFlow() override {
      return engine::Task<std::shared_ptr<Info>>::Done(std::make_shared<Info>());
    }
    engine::Task<> LaunchReviewFlow(std::shared_ptr<Info>) override {
      if (++asked == 1) return engine::Task<>::Failed(std::make_exception_ptr(engine::IoError("no network")));
      return engine::Task<>::Done();
    }
  };
  engine::test::TestEngine running;
  int asked = 0;
  ReviewProvider review(std::make_unique<Store>(asked));
  for (int i = 0; i < 3; ++i) {
    engine::TheRoutines().Start(review.Show(), nullptr);
    running.Frames(5);
  }
  EXPECT_EQ(asked, 2);
}

struct ScreenShareTest : testing::Test {
  MediaServiceData data;
  ScreenShareProvider share{&data};
  int saved = 0, failed = 0;
  ShareTaskContext context;
  void Make() {
    share.MakeScreenshot([&](const ShareTaskContext& made) { ++saved, context = made; }, [&] { ++failed; });
  }
};

TEST_F(ScreenShareTest, TakesAPictureThatCanBeShownAndShared) {
  engine::test::TestEngine running([](engine::EngineOptions& options) {
    options.draws = true;
    options.width = 64, options.height = 36;
  });
  Make();
  running.Frames(3);
  ASSERT_EQ(std::pair(saved, failed), std::pair(1, 0));
  auto picture = share.CreateSprite(context);
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->size, engine::Vec2(64, 36));
  std::string opened;
  engine::TheApplication().opener = [&](const std::string& target) { return opened = target, true; };
  share.ShareScreenshot(context);
  EXPECT_EQ(opened, running.Options().dataFolder);

  context.Path = running.Options().dataFolder + "/none.png";
  engine::test::ExpectLogs("none.png");
  EXPECT_FALSE(share.CreateSprite(context));
}

TEST_F(ScreenShareTest, FailsWhereNothingIsDrawn) {
  engine::test::TestEngine running;
  engine::test::ExpectLog("Unable to save screenshot");
  Make();
  running.Frames(3);
  EXPECT_EQ(std::pair(saved, failed), std::pair(0, 1));
}

}  // namespace
}  // namespace core
