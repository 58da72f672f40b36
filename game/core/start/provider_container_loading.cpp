// What the registry does once it is built: it starts the first scene, then serves the run.

#include <fmt/format.h>

#include "engine/app/application.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/deferred_configs_provider.h"
#include "game/core/device/consent_provider.h"
#include "game/core/device/device_notices.h"
#include "game/core/device/screen_resolution_provider.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/diagnostics/startup_probes.h"
#include "game/core/diagnostics/startup_timeline.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/boot_failure.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/registration_provider.h"
#include "game/core/time/session_timer_provider.h"
#include "game/npc/info/npc_info_provider.h"
#include "game/passes/bp_provider.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/analytics_provider.h"
#include "game/services/outside/appmetrica_provider.h"
#include "game/services/outside/apps_flyer_provider.h"
#include "game/services/outside/facebook_provider.h"
#include "game/services/outside/tik_tok_provider.h"
#include "game/services/telemetry/anr_telemetry_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/offers/discount_offer_provider.h"
#include "game/state/storage/storage_save_scheduler.h"
#include "game/vehicles/physics/traffic_observation_provider.h"

namespace core {
namespace {

// The same task; its time counts as a span of the start.
engine::Task<> Measured(std::string name, engine::Task<> task) {
  StartupTimeline::Scope measure = StartupTimeline::Measure(std::move(name));
  co_await task;
}

}  // namespace

engine::Task<> ProviderContainer::StartLoading() {
  engine::TheApplication().OnPause.Add(this, &ProviderContainer::OnPause);
  engine::TheApplication().OnFocus.Add(this, &ProviderContainer::OnFocus);
  engine::TheApplication().OnQuit.Add(this, &ProviderContainer::OnQuit);

  ConfigProvider->OnConfigUpdatedEvent.Add(this, &ProviderContainer::OnConfigLoaded);
  engine::Task<> config = ConfigProvider->LoadConfig();
  Measured("NpcBg", NpcInfoProvider->Initialize()).Forget();
  Measured("ShopBg", UniteShopProvider->Initialize()).Forget();
  std::vector<engine::Task<>> needed{Measured("Atlases", _atlasLoader), Measured("Config", config)};
  co_await engine::WhenAll(std::move(needed));
  StartupTimeline::Mark("WhenAll");

  StartupProbes::Laps laps = StartupProbes::BeginLaps("PostWhenAll");
  ConsentProvider->Initialize();
  laps.Lap("ConsentProvider.Initialize");
  ScreenResolutionProvider->Initialize();
  laps.Lap("ScreenResolutionProvider.Initialize");
  laps.Flush();
  co_await engine::NextFrame();

  StartupTimeline::Mark("PreScene");
  laps = StartupProbes::BeginLaps("PreScene");
  StartSceneLoad();
  GetNode().AddComponent<DeviceNotices>();
  laps.Lap("StartSceneLoad");
  _allowUpdates = true;
  InitializeSdks();
  laps.Lap("InitializeSdks");
  StartupTimeline::Mark("SdkInit");
  AnalyticsProvider->LogGameStart();
  laps.Lap("LogGameStart");
  AnrTelemetryProvider->ReportExitInfo();
  laps.Lap("ReportExitInfo");
  laps.Flush();
}

// The first sessions open in the game itself, later ones in the menu.
void ProviderContainer::StartSceneLoad() {
  if (RegistrationProvider->GetSessions() < ::core::ConfigProvider::Config->ShowMenuSession) {
    LoadFirstGameplay(false);
  } else {
    LoadFirstMenu("[Startup] menu failed: {}");
  }
}

void ProviderContainer::LoadFirstGameplay(bool isRetry) {
  SceneProvider->LoadGameplay([this] { ConsentProvider->RequireConsent(); },
                              [this, isRetry](const std::exception_ptr&) { OnFirstGameplayFailed(isRetry); });
}

void ProviderContainer::OnFirstGameplayFailed(bool wasRetry) {
  if (!wasRetry) {
    CrashLogger::Log("[Startup] first gameplay load failed, retrying");
    DeferredConfigsProvider->Begin();
    LoadFirstGameplay(true);
  } else {
    CrashLogger::Log("[Startup] first gameplay load failed twice, falling back to menu");
    LoadFirstMenu("[Startup] menu fallback failed: {}");
  }
}

// Without a menu there is nothing left to show: the player is told.
void ProviderContainer::LoadFirstMenu(const char* failure) {
  SceneProvider->LoadMainMenu(
      [this] { ConsentProvider->RequireConsent(); },
      [failure](const std::exception_ptr& error) {
        CrashLogger::LogError(fmt::format(fmt::runtime(failure), engine::MessageOf(error)));
        ShowBootFailure("the main menu", error);
      });
}

void ProviderContainer::InitializeSdks() {
  StartupProbes::Laps laps = StartupProbes::BeginLaps("Sdk");
  AppsFlyerProvider->Initialize(*AdvertsProvider);
  laps.Lap("AppsFlyer");
  AppMetricaProvider->Initialize(*AdvertsProvider, *AnalyticsProvider);
  laps.Lap("AppMetrica");
  FacebookProvider->Initialize();
  laps.Lap("Facebook");
  TikTokProvider->Initialize(*ConsentProvider);
  laps.Lap("TikTok");
  AppsFlyerProvider->AddListeners();
  AppMetricaProvider->AddListeners();
  laps.Lap("AddListeners");
  laps.Flush();
}

void ProviderContainer::OnConfigLoaded() {
  StartupProbes::Laps laps = StartupProbes::BeginLaps("ConfigLoaded");
  AnalyticsProvider->LogConfigLoad();
  laps.Lap("LogConfigLoad");
  if (BattlePassProvider) BattlePassProvider->Initialize();
  laps.Lap("BattlePassProvider.Initialize");
  DiscountOfferProvider->Initialize();
  laps.Lap("DiscountOfferProvider.Initialize");
  AdvertsProvider->UpdateConfigDependencies();
  laps.Lap("AdvertsProvider.UpdateConfigDependencies");
  laps.Flush();
}

void ProviderContainer::OnUpdate() {
  if (AnrTelemetryProvider) AnrTelemetryProvider->Tick();
  ::state::StorageSaveScheduler::Update();
  if (_allowUpdates) SessionTimerProvider->UpdateFrame();
}

// Whatever was asked to be written is on the disk before the system may end the process.
void ProviderContainer::OnPause(bool paused) {
  if (AnrTelemetryProvider) AnrTelemetryProvider->OnPause(paused);
  if (paused) ::state::StorageSaveScheduler::FlushToDisk();
}
void ProviderContainer::OnFocus(bool hasFocus) {
  if (!hasFocus) ::state::StorageSaveScheduler::FlushToDisk();
}
void ProviderContainer::OnQuit() { ::state::StorageSaveScheduler::FlushToDisk(); }

void ProviderContainer::OnDestroyed() {
  TrafficObservationProvider->Dispose();
  if (ConfigProvider) ConfigProvider->OnConfigUpdatedEvent.Remove(this, &ProviderContainer::OnConfigLoaded);
  RemoveListeners();
  DisposeServices();
}

}  // namespace core
