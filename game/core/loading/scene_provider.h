#pragma once
// Switches between the main menu and the gameplay scene behind a loader screen whose bar never moves
// backwards. The loader of a gameplay scene stays until that scene reports that its world is ready.

#include <cstdint>
#include <exception>
#include <functional>
#include <string>

#include "engine/async/routine.h"
#include "engine/base/event.h"
#include "engine/content/content.h"
#include "game/core/base/forward.h"

namespace core {

class BootstrapLoader;
class LoaderScreen;

class SceneProvider : public engine::Tracked {
 public:
  using Completed = std::function<void()>;
  using Failed = std::function<void(const std::exception_ptr&)>;

  SceneProvider(ProviderContainer& container, SceneData* data);

  // False, and nothing happens, while a load is running.
  bool LoadMainMenu(Completed onComplete = {}, Failed onFailure = {});
  bool LoadGameplay(Completed onComplete = {}, Failed onFailure = {});
  bool IsLoading() const { return _isLoading; }

  // Raised once each for every load, also for one that fails.
  engine::Event<> OnLoadingStartedEvent, OnLoadingFinishedEvent;
  bool IsSceneTransition() const { return _sceneTransition; }
  bool IsGameplayScene() const { return _isGameplayScene; }  // the last one that was loaded
  bool IsBootstrap() const;

  int64_t GetLoadDurationSeconds() const;
  int64_t GetLoadDurationRounded() const;  // to 5 seconds

  // The gameplay scene tells what it is doing, and at last whether it is ready ("ok") or "failed".
  void SetGameplayStage(std::string stage);
  void ReleaseGameplayLoader(std::string result, std::string stage);

  // The next load takes over the bar of the start.
  static void HandOverBootLoader(BootstrapLoader* loader);

 private:
  bool Start(const std::string& scene, bool gameplay, Completed onComplete, Failed onFailure);
  engine::Routine Load(std::string scene, bool gameplay, Completed onComplete, Failed onFailure);
  engine::Routine HoldForGameplay();
  void Begin(bool gameplay);
  void ShowLoader(bool gameplay);
  void Complete(const engine::ContentHandle<engine::LoadedScene>& scene, bool gameplay);
  void Fail(const engine::ContentHandle<engine::LoadedScene>& scene, const std::exception_ptr& error,
            const Failed& onFailure);
  void EndTransition();
  void Progress(float value);
  void Creep();

  ProviderContainer& _container;
  SceneData* _data;
  static engine::Ref<BootstrapLoader> _pendingBootLoader;
  engine::Ref<BootstrapLoader> _bootLoader;
  engine::Ref<LoaderScreen> _loaderScreen;
  engine::ContentHandle<engine::LoadedScene> _previousScene;
  float _progress = 0;
  int64_t _startLoadingTime = 0;
  bool _isLoading = false, _sceneTransition = false, _isGameplayScene = false;
  bool _startupSceneMarked = false, _startupLoaderHiddenMarked = false, _gameplayReleased = false;
  std::string _gameplayResult, _gameplayStage;
};

}  // namespace core
