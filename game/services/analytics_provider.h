#pragma once
// The one entry for reports of what players do. Features don't use it: they raise events of their own, and the families
// in game/services/reports turn those into named reports.
//
// Nothing is sent or kept while the player has not agreed (Consent). LogEvent may be called from any thread; from
// another than the main one the common values are those of the last report.

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/services/analytics_event.h"

namespace core {
enum class GameSetting : int;
}
namespace player {
class PlayerHandler;
}
namespace passes {
class SbpDqProvider;
}
namespace state {
enum class SettingsShowContext : int;
}

namespace services {

struct AdRevenue;
class EventFamily;
class Journal;

// What the families listen to and read.
struct AnalyticsLinks {
  FirebaseModule& firebaseModule;
  AdvertsProvider& adverts;
  core::ConsentProvider& consent;
  shop::ShopProvider& shop;
  state::EventMachine& events;
  state::InventoryMachine& inventory;
  profile::VoteProvider& votes;
  profile::HamsterProvider& hamster;
  shop::GiftsProvider& gifts;
  AppMetricaAnalyticsProvider& appMetrica;
  FirebaseAnalyticsProvider& firebase;
  passes::BpProvider* battlePass;            // may be missing
  passes::DailyQuestsProvider* dailyQuests;  // may be missing
  shop::DiscountOfferProvider& discounts;
  state::PlayerProvider& player;
  core::SessionTimerProvider& session;
  pets::ProgressionProvider& progression;
  core::SceneProvider& scenes;
  machines::ArcadeProvider& arcade;
  passes::SbpDqProvider* starterQuests;
  passes::SbpProvider& starterPass;
  PingPongProvider& pings;
  profile::CollectionsProvider& collections;
  core::SettingsProvider& settings;
  core::RegistrationProvider& registration;
  Journal& journal;
};

class AnalyticsProvider : public engine::Tracked {
 public:
  AnalyticsProvider(core::RegistrationProvider& registration, shop::SegmentationProvider& segmentation);
  ~AnalyticsProvider();
  void Initialize(const AnalyticsLinks& links);
  void AddListeners();
  void RemoveListeners();
  // Whose place goes with the events; null in the menu.
  void SetPlayerHandler(player::PlayerHandler* handler);

  void LogEvent(const std::string& name) { LogEvent(Event(name)); }
  void LogEvent(const std::string& name, const std::string& parameterName, double value) {
    LogEvent(Event::One(name, Param(parameterName, value)));
  }
  void LogEvent(const std::string& name, const std::string& parameterName, int32_t value) {
    LogEvent(Event::One(name, Param(parameterName, value)));
  }
  void LogEvent(const std::string& name, const std::string& parameterName, int64_t value) {
    LogEvent(Event::One(name, Param(parameterName, value)));
  }
  void LogEvent(const std::string& name, const std::string& parameterName, const std::string& value) {
    LogEvent(Event::One(name, Param(parameterName, value)));
  }
  void LogEvent(const std::string& name, std::vector<Param> parameters) {
    LogEvent(Event(name, std::move(parameters)));
  }
  // With `fb` it also goes to the second back-end.
  void LogEvent(Event ev, bool fb = false);

  void LogAdRevenue(AdRevenue adRevenue);

  // The common values of an event that is sent now.
  EventExtraParams GetExtraParams();
  bool IsCollecting() const { return _collect; }

  // --- the start and the session (analytics_startup_events.cpp) ---
  void LogConfigLoad();
  void LogGameStart();
  void LogStartPlaying();
  void LogGamePlayBeforeReady();
  void LogGamePlayAfterReady();
  void LogLoaderGate(const std::string& result, const std::string& stage, float waitSeconds);
  void LogStartupDeferredConfigFail(const std::string& reason);

 private:
  void SetState(bool collect);
  void TellFirebase();
  void OnConsentUpdated();
  void LogGameSettingChanged(core::GameSetting setting, bool value, state::SettingsShowContext context);
  EventPlayerParams GetPlayerParams() const;
  std::vector<Param> CreateSessionParameters(std::vector<Param> more = {}) const;

  core::RegistrationProvider& _registrationProvider;
  shop::SegmentationProvider& _segmentationProvider;
  std::unique_ptr<AnalyticsLinks> _links;  // null until Initialize
  std::vector<std::unique_ptr<EventFamily>> _families;
  std::atomic<bool> _collect = false;
  engine::Ref<player::PlayerHandler> _playerHandler;
  const std::thread::id _mainThreadId = std::this_thread::get_id();
  std::mutex _extraParamsLock;
  EventExtraParams _mainThreadExtraParams;
};

}  // namespace services
