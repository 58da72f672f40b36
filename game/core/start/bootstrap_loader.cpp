/*
 * Drives the start from one coroutine: content first, then the bundle of service data, then the
 * registry, which is built, initialised and set loading. Loading steps only raise a target for the
 * bar, and OnUpdate moves the slider there frame by frame. Before the registry is initialised, the
 * loader hands itself to the scene provider and survives scene changes until Hide. Start and
 * ObserveStartLoading catch what is thrown and pass it on with the name of its stage to
 * ReportBootFailure.
 */
#include "game/core/start/bootstrap_loader.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <ctime>

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/assets/atlas_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/device/weak_profile.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/diagnostics/startup_probes.h"
#include "game/core/diagnostics/startup_timeline.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/boot_failure.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/startup_boost.h"
#include "game/core/text/csv_loader.h"
#include "game/core/text/numbers.h"
#include "game/services/journal.h"
#include "game/services/outside/firebase_module.h"

namespace core {
namespace {

// Shares of the bar.
constexpr float kContentProgress = 0.3f;
// Content fills the bar from 0 to 0.3, the bundle from there to 0.45, and the first scene has the
// remaining 0.55.
constexpr float kServiceContainerLoadingProgress = 0.45f;
constexpr float kIdleCreepCap = 0.95f;

constexpr float kProgressSpeed = 0.5f;   // of the bar a second
constexpr float kIdleCreepRate = 0.08f;  // of the way to the cap a second

constexpr const char* kContentStage = "ContentInit";

// The first such calls are slow; they are over before anybody waits for them.
void WarmUpFirstCallCosts() {
  // The results are thrown away; the calls matter. The first localtime_r may have to read time
  // zone data, so it runs on a worker.
  engine::Scheduler::Current().OnWorker([] {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
  });
  CSVLoader::PreloadJson();
}

}  // namespace

// The slider and the label are both optional, and each is served without the other.
void BootstrapLoader::SetProgress(float value) {
  if (progress) progress->SetNormalized(value);
  if (!percents) return;
  const long shown = std::lrint(value * 100);  // a half goes to the even neighbour
  // Until the services are there nobody knows his language, and the words are still being read.
  percents->SetText(ProviderContainer::Instance ? Number(double(shown), Unit::Percent)
                                                : fmt::format("{}%", shown));
}
// The slider itself holds the value, so there is no second copy to keep in step; without a slider
// it is 0.
float BootstrapLoader::GetProgress() const { return progress ? progress->Normalized() : 0; }

// A lower target is ignored: with 0.45 reached, a call with 0.3 changes nothing.
void BootstrapLoader::SetTargetProgress(float target) { _targetProgress = std::max(_targetProgress, target); }

void BootstrapLoader::MoveProgressTowards(float target) {
  float step = kProgressSpeed * engine::TheClock().UnscaledDeltaTime();
  // Lands exactly on the target when less than a step is left. At 60 frames a second a step is 0.5
  // / 60, about 0.008.
  SetProgress(target - GetProgress() <= step ? target : GetProgress() + step);
}

void BootstrapLoader::SetSceneProgress(float sceneProgress) {
  constexpr float start = kServiceContainerLoadingProgress;
  // Half a scene gives 0.45 + 0.5 * 0.55 = 0.725. A negative progress counts as none.
  SetTargetProgress(sceneProgress < 0 ? start : start + std::min(sceneProgress, 1.0f) * (1 - start));
  // The bar may go with the next frame, so a finished scene does not wait for OnUpdate.
  if (sceneProgress >= 1) SetProgress(_targetProgress);
}

void BootstrapLoader::OnUpdate() {
  float value = GetProgress();
  if (value < _targetProgress) {
    // Below the target the bar catches up. Once there it creeps on, ever slower, so that a long
    // step does not look frozen: at 0.45 it gains (0.95 - 0.45) * 0.08 = 0.04 a second.
    MoveProgressTowards(_targetProgress);
  } else if (value < kIdleCreepCap) {
    SetProgress(value + (kIdleCreepCap - value) * kIdleCreepRate * engine::TheClock().UnscaledDeltaTime());
  }
}

void BootstrapLoader::Hide() {
  // The root of the bar is a node of its own and has to be destroyed beside the loader's.
  if (screen) screen->Destroy();
  GetNode().Destroy();
}

// Made here because Start, which runs from OnStarted, already uses it.
void BootstrapLoader::OnCreated() { _atlasProvider = std::make_shared<AtlasProvider>(); }
void BootstrapLoader::OnStarted() { StartCoroutine(Start()); }

engine::Routine BootstrapLoader::TrackProgress(engine::ContentHandleBase handle, float from, float to,
                                               const char* markName) {
  // Also ends when the load fails, so the caller must look at the error afterwards. A bundle half
  // loaded puts the target at 0.3 + 0.15 * 0.5 = 0.375.
  while (handle.IsValid() && !handle.IsDone()) {
    StartupProbes::EnableOpTrace();
    SetTargetProgress(from + (to - from) * std::clamp(handle.Percent(), 0.0f, 1.0f));
    co_yield engine::Wait::Frame();
  }
  StartupTimeline::Mark(markName);
  StartupTimeline::MemorySnapshot(markName);
  if (handle.IsValid()) SetTargetProgress(to);
}

namespace {
// Turns a stored error into an exception, so that all failures in Start meet in its one catch.
void ThrowIfFailed(const engine::ContentHandleBase& handle) {
  if (handle.Error()) std::rethrow_exception(handle.Error());
}
}  // namespace

engine::Routine BootstrapLoader::Start() {
  engine::Content& content = engine::TheContent();
  engine::ContentHandleBase initialisation;
  engine::ContentHandle<ServiceContainerData> bundle;
  // Moved on before each step; when something throws, it names the step in the report.
  const char* stage = kContentStage;
  std::exception_ptr error;
  try {
    StartupTimeline::Begin();
    WeakProfile::ApplyAtStartup();
    _firebaseModule = std::make_shared<services::FirebaseModule>(services::Journal::Begin());
    _firebaseModule->Initialize();
    StartupFrameProbe::OnBegin();
    StartupBoost::Begin();
    // Set directly, because SetTargetProgress could only raise it.
    _targetProgress = 0;
    SetProgress(0);
    initialisation = content.Initialize();
    StartupFrameProbe::Mark("initCalled");
    StartupProbes::EnableOpTrace();
    co_yield engine::Wait::Frame();

    StartupFrameProbe::Mark("resume");
    engine::log::Info("[Bootstrapper] Started");
    engine::TheApplication().SetSleepAllowed(false);
    {
      StartupTimeline::Scope measure = StartupTimeline::Measure("WarmUp");
      WarmUpFirstCallCosts();
    }
    co_yield TrackProgress(initialisation, 0, kContentProgress, kContentStage);
    StartupFrameProbe::Finish();
    // Must come before the release, which gives up the handle that holds the error.
    ThrowIfFailed(initialisation);
    content.Release(initialisation);
    StartupProbes::CountObjects("BeforeLSCD");

    stage = "LoadServiceContainerData";
    bundle = content.Load<ServiceContainerData>(ServiceContainerDataKey);
    co_yield TrackProgress(bundle, kContentProgress, kServiceContainerLoadingProgress, stage);
    ThrowIfFailed(bundle);
    // A load may end without an error and still bring nothing; Initialize needs the data.
    if (!bundle.Result()) throw engine::InvalidOperation("ServiceContainerData is null");
    StartupProbes::CountObjects("AfterLSCD");

    stage = "ResourcesLoad";
    auto* registryTemplate = content.Find<engine::Template>(ServiceContainerResource);
    StartupTimeline::Mark(stage);
    if (!registryTemplate) throw engine::InvalidOperation("ServiceContainer resource is missing");

    stage = "AtlasKick";
    // Started here but not awaited: the registry receives the running task and the provider
    // together.
    engine::Task<> atlasLoader;
    {
      StartupTimeline::Scope measure = StartupTimeline::Measure(stage);
      atlasLoader = _atlasProvider->Initialize(bundle.Result()->atlasServiceData);
    }
    stage = "InstantiateSC";
    ProviderContainer* registry = nullptr;
    {
      StartupTimeline::Scope measure = StartupTimeline::Measure(stage);
      engine::Node& node = engine::Node::Build(ServiceContainerResource, nullptr, registryTemplate->build);
      node.KeepAcrossScenes();
      registry = &node.Require<ProviderContainer>();
    }
    StartupTimeline::Mark("Instantiate");
    // Before Initialize and StartLoading, so the bar is already safe from scene changes when the
    // first scene is loaded.
    HandOverToSceneProvider();

    stage = "Initialize";
    registry->Initialize(bundle.Result(), _atlasProvider, atlasLoader, _firebaseModule);
    StartupTimeline::Mark(stage);
    StartupTimeline::MemorySnapshot(stage);
    // Nobody awaits this task, so it has to catch and report its own errors; the catch below does
    // not see them once it is suspended.
    ObserveStartLoading(*registry, _firebaseModule).Forget();
  } catch (...) {
    error = std::current_exception();
  }
  if (!error) co_return;  // the bundle stays loaded for the whole run
  content.Release(initialisation);
  // The services that were built before a failure still hold the bundle's assets.
  if (!ProviderContainer::Instance) content.Release(bundle);
  ReportBootFailure(_firebaseModule.get(), stage, error);
}

void BootstrapLoader::HandOverToSceneProvider() {
  GetNode().KeepAcrossScenes();
  if (screen) screen->KeepAcrossScenes();
  SceneProvider::HandOverBootLoader(this);
}

// Static, with its own share of the module: the loader may be destroyed while this still waits.
engine::Task<> BootstrapLoader::ObserveStartLoading(
    ProviderContainer& serviceContainer, std::shared_ptr<services::FirebaseModule> firebaseModule) {
  std::exception_ptr error;
  try {
    co_await serviceContainer.StartLoading();
  } catch (...) {
    error = std::current_exception();
  }
  StartupTimeline::Mark("StartLoading");
  if (error) {
    ReportBootFailure(firebaseModule.get(), "StartLoading", error);
  } else {
    StartupTimeline::Mark("ProgressBarWait");
    StartupTimeline::Finish();
  }
}

void BootstrapLoader::ReportBootFailure(services::FirebaseModule* firebaseModule, const std::string& stage,
                                        const std::exception_ptr& error) {
  // A run that was called off is no failure: nothing is logged and no screen appears.
  if (engine::IsCancellation(error)) return;
  // The callback may run later, so it takes a copy of the stage, not the reference.
  if (firebaseModule) firebaseModule->OnReady([stage] { CrashLogger::SetCustomKey(BootStageKey, stage); });
  CrashLogger::Log("[Boot] failed stage=" + stage + " type=" + engine::TypeNameOf(error));
  CrashLogger::LogException(error);
  StartupBoost::End();
  ShowBootFailure(stage, error);
}

}  // namespace core
