#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>

#include "engine/app/clipboard.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/scene/scene.h"
#include "engine/testing/local_servers.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/profile/hamster_provider.h"
#include "game/profile/hamster_storage.h"
#include "game/state/saved_game/save_machine.h"

namespace profile {
namespace {

using engine::test::LocalHttpServer;

core::ProviderContainer& Registry() { return *core::ProviderContainer::Instance; }
HamsterProvider& Partner() { return *Registry().HamsterProvider; }

// Stands in for the partner: the fifth deed brings a code.
struct PartnerTest : testing::Test {
  PartnerTest() {
    core::StartInMenu();
    core::WaitForMenu(running);
    core::ConfigProvider::Config->HamsterEnabled = true;
  }
  ~PartnerTest() override {
    data->urlStaging.clear();
    core::ConfigProvider::Config->HamsterEnabled = false;
  }
  void Open() {
    data->urlStaging = server.Address();
    data->methodLogin = "/login", data->methodRegisterEvent = "/event", data->methodCreateCode = "/code";
    data->tokenStaging = "app", data->promoId = "promo";
  }
  LocalHttpServer::Answer Answer(const LocalHttpServer::Request& request) {
    const std::string token = request.path == "/login" ? "" : "Bearer secret";
    if (request.path == "/login") ++logins;
    if (refuses && request.path != "/login") return {401, "{}"};
    if (request.headers.find(token) == std::string::npos) return {401, "{}"};
    if (request.path == "/login") return {200, R"({"clientToken":"secret"})"};
    if (request.path == "/code") return {200, R"({"promoCode":")" + code + R"("})"};
    events.push_back(request.body);
    if (events.size() == 5) code = "ZELV-1234";
    return {200, events.size() == 5 ? R"({"hasCode":true})" : "{}"};
  }
  static void Press(const char* button) {
    engine::Node* found = engine::TheUi().FindElement(button);
    ASSERT_TRUE(found) << button;
    found->Require<engine::Button>().OnClick();
  }
  bool Comes(const std::function<bool()>& what) { return engine::test::NetworkFrames(running, what); }

  engine::test::TestEngine running;
  HamsterServiceData* data = engine::TheContent().Find<HamsterServiceData>("settings/partner");
  std::vector<std::string> events;
  std::string code;
  std::atomic<int> logins = 0;
  std::atomic<bool> refuses = false;  // the tokens that he gives
  LocalHttpServer server{[this](const LocalHttpServer::Request& request) { return Answer(request); }};
};

TEST_F(PartnerTest, WithoutAnAddressNothingIsAsked) {
  Partner().RegisterEvent();
  running.Seconds(1);
  EXPECT_FALSE(Partner().IsEnabled() || Partner().IsLoggedIn());
  EXPECT_TRUE(Registry().SaveMachine->HamsterStorage->GetData().clientId.empty());
}

TEST_F(PartnerTest, TheFifthDeedBringsACodeThatIsHeldUntilItIsRedeemed) {
  Open();
  Partner().RegisterEvent();  // logs in
  ASSERT_TRUE(Comes([] { return Partner().IsLoggedIn(); }));
  for (int deed = 1; deed <= 5; ++deed) {
    Partner().RegisterEvent();
    ASSERT_TRUE(Comes(
        [&] { return int(events.size()) == deed && Partner().GetRegisteredUsefulActions() != deed - 1; }));
  }
  ASSERT_TRUE(Comes([] { return Partner().GetLastCode() == "ZELV-1234"; }));
  EXPECT_THAT(events[0], testing::StartsWith(R"({"promoId":"promo","eventId":")"));
  EXPECT_NE(events[0], events[1]);
  EXPECT_EQ(Partner().GetRegisteredUsefulActions(), 0);
  EXPECT_EQ(Partner().GetRequiredUsefulActions(), 7);

  Partner().ShowWelcomeScreen();
  running.Seconds(0.5);
  Press("PartnerWindow/Close");
  running.Seconds(0.5);
  Partner().ShowPromoScreen("test");
  running.Seconds(0.5);
  Press("PartnerWindow/Copy");
  EXPECT_EQ(engine::Clipboard(), "ZELV-1234");
  Partner().RegisterEvent();  // not while he holds one
  running.Seconds(0.2);
  EXPECT_EQ(events.size(), 5u);
  code.clear();
  Partner().CreateCode();
  EXPECT_TRUE(Comes([] { return Partner().GetLastCode().empty(); }));
  EXPECT_EQ(Registry().SaveMachine->HamsterStorage->GetData().activationsCount, 1);
}

TEST_F(PartnerTest, WhoRefusesHisOwnTokensIsAskedWithPauses) {
  Open();
  refuses = true;
  const double begin = engine::TheClock().Time();
  Partner().Login();
  ASSERT_TRUE(Comes([&] { return logins == 3; }));
  EXPECT_GE(engine::TheClock().Time() - begin, 2);
}

TEST_F(PartnerTest, ItsWindowGoesWithTheSceneAndTheGiftIsHis) {
  Open();
  int closed = 0;
  core::Subscriptions listening;
  listening.Add(Partner().OnWelcomeClosedEvent, [&] { ++closed; });
  core::SceneProvider& scenes = *Registry().SceneProvider;
  ASSERT_TRUE(running.RunUntil([&] { return !scenes.IsLoading(); }));
  Partner().ShowWelcomeScreen();
  ASSERT_TRUE(scenes.LoadMainMenu());
  ASSERT_TRUE(running.RunUntil([&] { return !scenes.IsLoading(); }));
  EXPECT_EQ(closed, 1);
  EXPECT_FALSE(Partner().IsOnScreen());
  Press("PartnerPromo/Partner");  // in the menu, now that he has been told of it
  EXPECT_TRUE(Partner().IsOnScreen());
}

TEST_F(PartnerTest, AStrangeCodeIsRefused) {
  Open();
  code = "a\\u0007b";
  const char* failed = nullptr;
  core::Subscriptions listening;
  listening.Add(Partner().OnRequestFailedEvent,
                [&](const char* method, const ApiError&) { failed = method; });
  Partner().Login();
  EXPECT_TRUE(Comes([&] { return failed != nullptr; }));
  EXPECT_STREQ(failed, HamsterProvider::MethodCreateCode);
  EXPECT_TRUE(Partner().GetLastCode().empty());
}

}  // namespace
}  // namespace profile
