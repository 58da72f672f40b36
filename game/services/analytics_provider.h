#pragma once

#include <string>

#include "game/core/base/forward.h"
#include "game/services/analytics_event.h"

namespace player {
class PlayerHandler;
}
namespace passes {
class SbpDqProvider;
}

namespace services {

// Not built yet: no event is recorded or sent.
class AnalyticsProvider {
 public:
  AnalyticsProvider(core::RegistrationProvider&, shop::SegmentationProvider&) {}
  void Initialize(FirebaseModule&, AdvertsProvider&, core::ConsentProvider&, shop::ShopProvider&,
                  state::EventMachine&, state::InventoryMachine&, profile::VoteProvider&,
                  profile::HamsterProvider&, shop::GiftsProvider&, AppMetricaAnalyticsProvider&,
                  FirebaseAnalyticsProvider&, passes::BpProvider*, passes::DailyQuestsProvider*,
                  shop::DiscountOfferProvider&, state::PlayerProvider&, core::SessionTimerProvider&,
                  pets::ProgressionProvider&, core::SceneProvider&, machines::ArcadeProvider&,
                  passes::SbpDqProvider*, passes::SbpProvider&, PingPongProvider&,
                  profile::CollectionsProvider&, core::SettingsProvider&) {}
  void SetPlayerHandler(player::PlayerHandler*) {}  // whose place goes with the events; null in the menu
  void AddListeners() {}
  void RemoveListeners() {}
  void LogConfigLoad() {}
  void LogGameStart() {}
  void LogEvent(const std::string& name) { (void)name; }
  void LogEvent(const std::string& /*name*/, const std::vector<Param>&, bool /*toBothBackEnds*/ = false) {}
  void LogGamePlayBeforeReady() {}
  void LogGamePlayAfterReady() {}
  void LogLoaderGate(const std::string& result, const std::string& stage, float waitSeconds) {
    (void)result, (void)stage, (void)waitSeconds;
  }
  void LogStartupDeferredConfigFail(const std::string& reason) { (void)reason; }
};

}  // namespace services
