#include "game/core/config/deferred_configs_provider.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/core/config/service_container_data.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/diagnostics/startup_timeline.h"
#include "game/core/start/provider_container.h"
#include "game/services/analytics_provider.h"
#include "game/shop/rent/inventory/rent_inventory_config.h"
#include "game/wanted/zones/zones_settings.h"
#include "game/world/hiding/hiding_activities_config.h"

namespace core {
namespace {

constexpr int kMaxAttempts = 2;
constexpr float kAttemptTimeoutSeconds = 10;
constexpr float kMaxFrameDeltaSeconds = 0.5f;

}  // namespace

struct DeferredConfigsProvider::Attempt {
  explicit Attempt(const ServiceContainerData& data) {
    try {
      rent = engine::TheContent().Load(data.rentInventoryConfigRef);
      zones = engine::TheContent().Load(data.zonesSettingsRef);
      activities = engine::TheContent().Load(data.hidingActivitiesConfigRef);
    } catch (...) {
      startError = std::current_exception();
    }
  }
  bool IsDone() const { return startError || (rent.IsDone() && zones.IsDone() && activities.IsDone()); }
  bool IsSucceeded() const { return rent.IsSucceeded() && zones.IsSucceeded() && activities.IsSucceeded(); }
  std::string Reason() const {
    if (startError) return "start:" + engine::TypeNameOf(startError);
    if (!IsDone()) return "timeout";
    for (const std::exception_ptr& error : {rent.Error(), zones.Error(), activities.Error()}) {
      if (error) return "failed:" + engine::TypeNameOf(error);
    }
    return "failed:null_result";
  }
  std::string Details() const {
    for (const std::exception_ptr& error : {startError, rent.Error(), zones.Error(), activities.Error()}) {
      if (error) return ": " + engine::MessageOf(error);
    }
    return "";
  }
  void Release() {  // also of those that still load
    engine::TheContent().Release(rent);
    engine::TheContent().Release(zones);
    engine::TheContent().Release(activities);
  }

  engine::ContentHandle<shop::RentInventoryConfig> rent;
  engine::ContentHandle<wanted::ZonesSettings> zones;
  engine::ContentHandle<world::HidingActivitiesConfig> activities;
  std::exception_ptr startError;
};

DeferredConfigsProvider::DeferredConfigsProvider(ProviderContainer& container, ServiceContainerData& data)
    : _container(container), _data(data) {}

void DeferredConfigsProvider::Begin() {
  if (_state == State::Loading || _state == State::Ready) return;
  _state = State::Loading;
  _failReason.clear();
  _container.StartCoroutine(Load());
}

engine::Routine DeferredConfigsProvider::WaitSettled() {
  Begin();
  while (_state == State::Loading) co_yield engine::Wait::Frame();
}

engine::Routine DeferredConfigsProvider::Load() {
  engine::Clock& clock = engine::TheClock();
  double begin = clock.RealTime();
  std::string reason;
  for (int number = 1; number <= kMaxAttempts; ++number) {
    double start = clock.RealTime();
    float waited = 0;
    Attempt attempt(_data);
    while (!attempt.IsDone() && waited < kAttemptTimeoutSeconds) {
      co_yield engine::Wait::Frame();
      waited += std::min(clock.UnscaledDeltaTime(), kMaxFrameDeltaSeconds);
    }
    if (!attempt.startError && attempt.IsSucceeded()) {
      _data.SetDeferredConfigs(attempt.rent.Result(), attempt.zones.Result(), attempt.activities.Result());
      _state = State::Ready;
      engine::log::Info("{} DeferredConfigsReady attempt={} load={:.2f}s sinceBegin={:.2f}s",
                        StartupTimeline::Tag, number, clock.RealTime() - start, clock.RealTime() - begin);
      co_return;  // they stay loaded for the rest of the run
    }
    reason = attempt.Reason();
    engine::log::Warning("[DeferredConfigs] attempt {}/{} failed: {}{}", number, kMaxAttempts, reason,
                         attempt.Details());
    attempt.Release();
  }
  _failReason = reason;
  _state = State::Failed;
  CrashLogger::LogException(
      std::make_exception_ptr(engine::InvalidOperation("Deferred configs failed to load: " + reason)));
  try {
    if (_container.AnalyticsProvider) _container.AnalyticsProvider->LogStartupDeferredConfigFail(reason);
  } catch (...) {
    CrashLogger::LogException(std::current_exception());
  }
}

}  // namespace core
