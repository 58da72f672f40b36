/*
 * Loads the menu or the gameplay scene behind a loader, one load at a time. Start launches the
 * coroutine Load, which goes through Begin, ShowLoader, the scene load and the release of the
 * former scene, and ends in Complete or Fail; both free the provider for the next load. A gameplay
 * load first waits for the deferred configs and later holds the loader until ReleaseGameplayLoader
 * is called or the time runs out. Progress feeds whichever bar is in use, that of the start or
 * that of the loader screen.
 */
#include "game/core/loading/scene_provider.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/anim/tween.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/core/config/deferred_configs_provider.h"
#include "game/core/diagnostics/anr_breadcrumbs.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/diagnostics/startup_probes.h"
#include "game/core/diagnostics/startup_timeline.h"
#include "game/core/loading/loader_screen.h"
#include "game/core/loading/loading_priority_provider.h"
#include "game/core/loading/scene_data.h"
#include "game/core/start/bootstrap_loader.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/startup_boost.h"
#include "game/services/analytics_provider.h"

namespace core {
namespace {

// Shares of the bar.
constexpr float kLoadingStepProgress = 0.6f;
// Where the bar stands once the gameplay scene is active but not yet ready. From here Creep moves
// it towards the cap below, so it still moves but is not full before the hold ends.
constexpr float kGameplayHoldProgress = 0.8f;
constexpr float kGameplayHoldCreepCap = 0.99f;

constexpr float kGameplayHoldCreepSeconds = 4;
constexpr float kGameplayReadyTimeout = 30;
constexpr float kDestroyDelay = 1;
// A frame of 3 seconds counts as 0.5, so the hold can last longer by the clock than its 30
// seconds.
constexpr float kMaxFrameDelta = 0.5f;  // one long frame must not eat the time-out

float FrameTime() { return std::min(engine::TheClock().UnscaledDeltaTime(), kMaxFrameDelta); }

// An error of a listener or a callback never breaks a load.
template <class Work>
void Reporting(Work work) {
  // Catches everything, logs it and goes on, so the steps after a callback still run.
  try {
    work();
  } catch (...) {
    CrashLogger::LogException(std::current_exception());
  }
}

}  // namespace

// Static, so a start loader can be handed over apart from any provider. Begin takes it out, and
// Fail puts it back.
engine::Ref<BootstrapLoader> SceneProvider::_pendingBootLoader;

SceneProvider::SceneProvider(ProviderContainer& container, SceneData* data)
    : _container(container), _data(data) {}

void SceneProvider::HandOverBootLoader(BootstrapLoader* loader) { _pendingBootLoader = loader; }

bool SceneProvider::LoadMainMenu(Completed onComplete, Failed onFailure) {
  return Start(_data->MenuSceneReference().key, false, std::move(onComplete), std::move(onFailure));
}
bool SceneProvider::LoadGameplay(Completed onComplete, Failed onFailure) {
  return Start(_data->gameplaySceneReference.key, true, std::move(onComplete), std::move(onFailure));
}

bool SceneProvider::Start(const std::string& scene, bool gameplay, Completed onComplete, Failed onFailure) {
  // A second request is refused, not queued, and neither of its callbacks is called.
  if (_isLoading) return false;
  _isLoading = true;
  // Key and callbacks go into the coroutine by value, because it lives on after Start has
  // returned.
  _container.StartCoroutine(Load(scene, gameplay, std::move(onComplete), std::move(onFailure)));
  return true;
}

engine::Routine SceneProvider::Load(std::string key, bool gameplay, Completed onComplete, Failed onFailure) {
  using engine::Wait;
  engine::ContentHandle<engine::LoadedScene> scene;
  // Errors are collected here and not thrown on, so the steps below are skipped and all failures
  // end in the one call of Fail.
  std::exception_ptr error;
  Begin(gameplay);
  Reporting([&] { ShowLoader(gameplay); });

  if (gameplay) {
    double start = engine::TheClock().RealTime();
    DeferredConfigsProvider& configs = *_container.DeferredConfigsProvider;
    // This wait comes before the scene load starts, so the bar stands still during it.
    if (!configs.IsReady()) co_yield configs.WaitSettled();
    engine::log::Info("{} DeferredConfigsWait waited={:.2f}s ready={}", StartupTimeline::Tag,
                      engine::TheClock().RealTime() - start, configs.IsReady() ? "True" : "False");
    // Asked again, because the wait ends when the configs have settled, which can also mean that
    // they failed.
    if (!configs.IsReady()) {
      error = std::make_exception_ptr(
          engine::InvalidOperation("Deferred configs not loaded: " + configs.FailReason()));
    }
  }

  if (!error) {
    try {
      scene = engine::TheContent().LoadScene(key);
    } catch (...) {
      error = std::current_exception();
    }
  }
  if (!error) {
    while (!scene.IsDone()) {
      // Half of the scene load puts the bar at 0.3, as this step owns the first 0.6.
      Progress(scene.Percent() * kLoadingStepProgress);
      co_yield Wait::Frame();
    }
    if (!_startupSceneMarked) StartupTimeline::Mark("SceneLoadOpDone");
    // A load that is done may still have failed, so the error is fetched before the result is
    // used.
    error = scene.Error();
  }
  if (!error) {
    try {
      Progress(kLoadingStepProgress);
      scene.Result()->Activate();
    } catch (...) {
      error = std::current_exception();
    }
  }
  if (error) {
    Fail(scene, error, onFailure);
    co_return;
  }
  co_yield Wait::Frame();
  if (!std::exchange(_startupSceneMarked, true)) StartupTimeline::Mark("SceneLoaded");
  // The menu has nothing more to wait for and fills the bar; gameplay stops at 0.8 for the hold.
  Progress(gameplay ? kGameplayHoldProgress : 1);
  co_yield Wait::Frame();

  // The former scene is let go only after the new one is active. A failed load does not get here
  // and so keeps the former scene's handle. exchange empties the member, so the handle is released
  // once.
  if (_previousScene.IsValid()) {
    engine::TheContent().Release(std::exchange(_previousScene, {}));
    engine::Task<> unloading = engine::TheContent().UnloadUnused();
    while (!unloading.IsDone()) {
      if (gameplay) Creep();
      co_yield Wait::Frame();
    }
  }
  if (gameplay) {
    co_yield HoldForGameplay();
    // The hold ends below a full bar, so it is filled before the cover goes.
    Progress(1);
    // The first picture of the world takes long: it is drawn while the loader still hides it.
    engine::TheRenderer().isCovered = false;
    co_yield Wait::Frame();
  }
  // Complete clears _loaderScreen, so a copy is kept for destroying the node later.
  engine::Ref<LoaderScreen> screen = _loaderScreen;
  Complete(scene, gameplay);
  // By now _isLoading is false, so the callback may start the next load.
  if (onComplete) Reporting(onComplete);
  if (screen) {
    co_yield Wait::RealSeconds(kDestroyDelay);
    // Asked again after the second of waiting, in which the node may have been destroyed by
    // others.
    if (screen) screen->GetNode().Destroy();
  }
}

void SceneProvider::Begin(bool gameplay) {
  _startLoadingTime = engine::TheClock().UnixSeconds();
  _sceneTransition = true;
  Reporting([&] { OnLoadingStartedEvent(); });
  AnrBreadcrumbs::Mark(AnrBreadcrumbs::PhaseSceneLoading);
  engine::TheTweens().StopAll();
  // Asks for fast loading; Complete and Fail each give this one request back.
  _container.LoadingPriorityProvider->Fast();
  _bootLoader = std::exchange(_pendingBootLoader, {});
  _progress = 0;
  if (gameplay) {
    // Reset before the scene loads, so a release that comes during the load still counts, and the
    // hold then ends at once.
    _gameplayReleased = false;
    _gameplayResult.clear();
    _gameplayStage = "start";
  }
}

// A menu goes on with the bar of the start; everything else gets a loader screen of its own.
void SceneProvider::ShowLoader(bool gameplay) {
  if (_bootLoader && !gameplay) {
    _bootLoader->SetSceneProgress(0);
  } else {
    engine::Node& node = engine::Node::Build("LoaderScreen", &_container.GetNode(), _data->loader->build);
    // The bar, the layout and the cover flag are set before the start's loader is hidden, so one
    // loader takes over from the other without a gap.
    _loaderScreen = &node.Require<LoaderScreen>();
    if (_bootLoader) _progress = _bootLoader->GetProgress();  // its bar goes on where the start's stood
    _loaderScreen->SetProgress(_progress);
    _loaderScreen->ShowLoader(gameplay);
    engine::TheRenderer().isCovered = true;
    if (_bootLoader) _bootLoader->Hide();
    // From here on Progress goes to the loader screen, as it prefers the start's loader while
    // there is one.
    _bootLoader.Clear();
  }
  if (!_startupSceneMarked) StartupTimeline::Mark("SceneLoaderShown");
}

// Waits until the game reports that it is ready, or for 30 counted seconds. A time-out or a result
// other than "ok" is logged as an error, yet the load goes on and completes.
engine::Routine SceneProvider::HoldForGameplay() {
  double start = engine::TheClock().RealTime();
  float waited = 0;
  while (!_gameplayReleased && waited < kGameplayReadyTimeout) {
    co_yield engine::Wait::Frame();
    waited += FrameTime();
    Creep();
  }
  std::string result = _gameplayReleased ? _gameplayResult : "timeout";
  std::string stage = _gameplayStage.empty() ? "start" : _gameplayStage;
  _gameplayReleased = true;  // a late report counts no more
  engine::log::Info("{} GameplayReadyWait waited={:.2f}s wall={:.2f}s result={} stage={}",
                    StartupTimeline::Tag, waited, engine::TheClock().RealTime() - start, result, stage);
  // Sent for good results too, with the counted and not the real seconds.
  Reporting([&] { _container.AnalyticsProvider->LogLoaderGate(result, stage, waited); });
  if (result != "ok") {
    CrashLogger::LogError(fmt::format("Gameplay loader gate: {} at {} after {:.1f}s", result, stage, waited));
  }
}

void SceneProvider::Complete(const engine::ContentHandle<engine::LoadedScene>& scene, bool gameplay) {
  _container.LoadingPriorityProvider->Performance();
  StartupBoost::End();
  // Keeps the handle, and with it the content, until the next load has activated its scene.
  _previousScene = scene;
  _isLoading = false;
  AnrBreadcrumbs::Mark(AnrBreadcrumbs::PhaseSceneLoaded);
  if (_loaderScreen) {
    _loaderScreen->HideLoader();
    // Only hidden here; Load destroys the node a second later.
    _loaderScreen->GetNode().SetActive(false);
  }
  _loaderScreen.Clear();
  if (_bootLoader) _bootLoader->Hide();
  _bootLoader.Clear();

  // The startup marks are taken once, at the first load that completes, whichever scene it was.
  if (!std::exchange(_startupLoaderHiddenMarked, true)) {
    StartupTimeline::Mark("LoadingScreenHidden");
    StartupTimeline::MemorySnapshot("LoadingScreenHidden");
    StartupTimeline::DumpResident("menu");
    StartupProbes::CountObjects("LSHidden");
    StartupProbes::Dump();
  }
  if (gameplay) {
    StartupTimeline::MemorySnapshot("WorldLoaded");
    StartupTimeline::DumpResident("world");
  }
  _isGameplayScene = gameplay;
  EndTransition();
  // The menu starts the deferred configs that a later gameplay load waits for.
  if (!gameplay) _container.DeferredConfigsProvider->Begin();
}

void SceneProvider::Fail(const engine::ContentHandle<engine::LoadedScene>& scene,
                         const std::exception_ptr& error, const Failed& onFailure) {
  CrashLogger::LogException(error);
  _container.LoadingPriorityProvider->Performance();
  StartupBoost::End();
  if (_loaderScreen) {
    _loaderScreen->HideLoader();
    _loaderScreen->GetNode().Destroy();
  }
  _loaderScreen.Clear();
  // Lets a retry go on with the same start loader and not build one of its own.
  if (_bootLoader) _pendingBootLoader = _bootLoader;  // the next load takes it over again
  _bootLoader.Clear();
  engine::TheContent().Release(scene);
  // Set before onFailure runs, so the callback can start another load.
  _isLoading = false;
  EndTransition();
  AnrBreadcrumbs::Mark(AnrBreadcrumbs::PhaseSceneLoaded);
  if (onFailure) Reporting([&] { onFailure(error); });
}

void SceneProvider::EndTransition() {
  engine::TheRenderer().isCovered = false;
  // The finished event is raised once for each Begin, after success and failure alike, since the
  // flag is cleared as it is read.
  if (std::exchange(_sceneTransition, false)) Reporting([&] { OnLoadingFinishedEvent(); });
}

void SceneProvider::Progress(float value) {
  // The bar does not go back. If it was taken over at 0.5, it stands still until the scene load is
  // past 0.5 / 0.6, about 83 percent.
  _progress = std::max(_progress, value);
  if (_bootLoader) {
    _bootLoader->SetSceneProgress(_progress);
  } else if (_loaderScreen) {
    _loaderScreen->SetProgress(_progress);
  }
}

void SceneProvider::Creep() {
  // Closes a share of the gap to 0.99 that depends on time and not on the frame rate. From 0.8, a
  // frame of 0.04 seconds gives a share of about 0.01 and a bar of 0.802; after 4 seconds it
  // stands near 0.92.
  float share = std::clamp(1 - std::exp(-FrameTime() / kGameplayHoldCreepSeconds), 0.0f, 1.0f);
  Progress(_progress + (kGameplayHoldCreepCap - _progress) * share);
}

bool SceneProvider::IsBootstrap() const {
  // Compares the name of the active scene with the key of the first one, so the two have to be
  // spelled alike.
  return engine::TheScenes().Active().Name() == _data->bootstrapScene.key;
}

int64_t SceneProvider::GetLoadDurationSeconds() const {
  // Gives 0 before the first load. The start time is not reset at the end of a load, so the value
  // goes on growing.
  return _startLoadingTime < 1 ? 0 : engine::TheClock().UnixSeconds() - _startLoadingTime;
}
// To the nearest 5 seconds in whole numbers: 7 gives 9 / 5 * 5 = 5, and 8 gives 10 / 5 * 5 = 10.
int64_t SceneProvider::GetLoadDurationRounded() const { return (GetLoadDurationSeconds() + 2) / 5 * 5; }

void SceneProvider::SetGameplayStage(std::string stage) { _gameplayStage = std::move(stage); }
void SceneProvider::ReleaseGameplayLoader(std::string result, std::string stage) {
  // The first report wins. One that comes after the time-out is dropped, as the hold sets the flag
  // itself.
  if (std::exchange(_gameplayReleased, true)) return;
  _gameplayResult = std::move(result);
  _gameplayStage = std::move(stage);
}

}  // namespace core
